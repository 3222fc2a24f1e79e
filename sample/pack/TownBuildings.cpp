// What becomes of sample/content/town/Buildings.xml: the atlases of the town's buildings and of their icons.
// docs/town.md tells how a building is modelled.
#include <fmt/format.h>
#include <unistd.h>

#include <fstream>
#include <sstream>

#include "client/base/types/TextParts.h"
#include "sample/pack/Atlases.h"
#include "sample/pack/Sources.h"

namespace fs = std::filesystem;

namespace {

constexpr int kScale = 2, kCell = 50, kIconSize = 64;
constexpr int kWidth = 420,
              kHeight = 360;  // of the sheet, with the foremost corner in the middle of its foot

// u leads to the upper left, v to the upper right, z upwards.
struct Point {
    double u = 0, v = 0, z = 0;
    Point operator+(Point other) const { return {u + other.u, v + other.v, z + other.z}; }
    // A step of u goes 1 left and half up, one of v 1 right and half up. The signs turn because y
    // grows downwards in SVG: 50,0,10 becomes -50 -35.
    std::string OnSheet() const { return fmt::format("{:g} {:g}", v - u, -(u + v) / 2 - z); }
};

// What is missing stays 0, so "10,20" lies on the ground and an absent attribute adds nothing.
Point Read(const pugi::xml_node& node, const char* attribute) {
    Point point;
    std::sscanf(node.attribute(attribute).value(), "%lf,%lf,%lf", &point.u, &point.v, &point.z);
    return point;
}

std::string Inner(const pugi::xml_node& node) {
    std::ostringstream text;
    for (const auto& child : node.children()) child.print(text, "", pugi::format_raw);
    return text.str();
}

// Turns the shapes of a model into SVG, in the order in which they stand: from the back to the front.
class Painter {
public:
    Painter(const XmlText& models, int stage) : m_models(models), m_stage(stage) {}

    // Shape calls this again for a part, with the place of its user as origin. Nothing is sorted:
    // later shapes cover earlier ones, so the XML has to name them from the back to the front.
    std::string Paint(const pugi::xml_node& model, Point origin = {}) const {
        std::string svg;
        for (const auto& shape : model.children()) {
            // Both ends are included: from 2 until 3 shows at stages 2 and 3.
            if (m_stage < shape.attribute("from").as_int(0) ||
                m_stage > shape.attribute("until").as_int(INT_MAX))
                continue;
            Point at = origin + Read(shape, "at");
            for (int i = shape.attribute("repeat").as_int(1); i > 0; --i, at = at + Read(shape, "step"))
                svg += Shape(shape, at);
        }
        return svg;
    }

    pugi::xml_node Part(const pugi::xml_node& user) const {
        const auto part =
            m_models.Root().find_child_by_attribute("part", "name", user.attribute("part").value());
        if (!part) throw Mistake(m_models.Place(user), "there is no such part");
        return part;
    }

private:
    // Indexes kTints in Face, so both have to keep one order.
    enum Light { kTop, kLeft, kRight };

    static std::string Face(std::string_view color, Light light, Point at,
                            std::initializer_list<Point> corners) {
        static constexpr const char* kTints[] = {R"(fill="#fffbe8" fill-opacity=".25")", R"(fill="none")",
                                                 R"(fill="#5a2244" fill-opacity=".2")"};
        std::string path;
        for (const Point corner : corners) path += (path.empty() ? "M" : "L") + (at + corner).OnSheet();
        // Drawn twice: first in the colour of its class, then with the tint. Only the second path
        // takes the outline, which it inherits from the group in Workshop::Draw, so the tint can't
        // dull the line.
        return fmt::format(R"(<path d="{0}z" class="{1}" stroke="none"/><path d="{0}z" {2}/>)", path, color,
                           kTints[light]);
    }

    // A box whose top has this share of its width: 0 makes it a pyramid.
    static std::string Box(std::string_view color, Point at, Point size, double top) {
        const auto [u, v, z] = size;
        // The top draws in equally from both ends: with u 40 and top .5 it reaches from 10 to 30.
        // With top 0 both ends meet at 20.
        const double u0 = u * (1 - top) / 2, v0 = v * (1 - top) / 2, u1 = u - u0, v1 = v - v0;
        std::string svg;
        // Leaning walls can let the two rear ones show. They come first, so that the front covers
        // what it hides.
        if (top < 1)
            svg = Face(color, kTop, at, {{u, 0, 0}, {u, v, 0}, {u1, v1, z}, {u1, v0, z}}) +
                  Face(color, kTop, at, {{0, v, 0}, {u, v, 0}, {u1, v1, z}, {u0, v1, z}});
        return svg + Face(color, kLeft, at, {{}, {u, 0, 0}, {u1, v0, z}, {u0, v0, z}}) +
               Face(color, kRight, at, {{}, {0, v, 0}, {u0, v1, z}, {u0, v0, z}}) +
               Face(color, kTop, at, {{u0, v0, z}, {u1, v0, z}, {u1, v1, z}, {u0, v1, z}});
    }

    static std::string Roof(const pugi::xml_node& roof, Point at) {
        constexpr double kEaves = 4, kThick = 4;
        constexpr int kRows = 4;  // of tiles
        const bool alongU = std::string_view(roof.attribute("along").value()) == "u";
        // Lets one roof serve both directions: along follows the ridge, across runs from the front
        // eaves at 0 to the rear ones at span.
        const auto p = [&](double along, double across, double z) {
            return alongU ? Point{along, across, z} : Point{across, along, z};
        };
        const Point size = Read(roof, "size");
        const double length = alongU ? size.u : size.v, span = alongU ? size.v : size.u, top = size.z;
        const char* color = roof.attribute("color").value();
        const Light gable = alongU ? kRight : kLeft;
        // The rear slope and the gable wall come first, since the front slope and the edges have
        // to cover them. The wall stands kEaves behind the edge of the roof.
        std::string svg =
            Face(color, kTop, at,
                 {p(0, span, 0), p(length, span, 0), p(length, span / 2, top), p(0, span / 2, top)}) +
            Face(roof.attribute("wall").as_string("cream"), gable, at,
                 {p(kEaves, kEaves, 0), p(kEaves, span - kEaves, 0), p(kEaves, span / 2, top - kThick)});
        // row is a double so that the divisions keep their fractions. With span 40 and top 20 the
        // second row climbs from 5 to 10, both across and up.
        for (double row = 0; row < kRows; ++row) {
            const double low = row / kRows, high = (row + 1) / kRows;
            svg += "<g stroke-opacity=\".3\">" +
                   Face(color, alongU ? kTop : kLeft, at,
                        {p(0, span / 2 * low, top * low), p(length, span / 2 * low, top * low),
                         p(length, span / 2 * high, top * high), p(0, span / 2 * high, top * high)}) +
                   "</g>";
        }
        // The rows have faint strokes, so the slope gets its full outline only now. Then come the
        // roof's thickness over the gable and along the front eaves.
        return svg +
               Face("line", kLeft, at,
                    {p(0, 0, 0), p(length, 0, 0), p(length, span / 2, top), p(0, span / 2, top)}) +
               Face(color, kRight, at,
                    {p(0, 0, 0), p(0, span / 2, top), p(0, span, 0), p(0, span, -kThick),
                     p(0, span / 2, top - kThick), p(0, 0, -kThick)}) +
               Face(color, kRight, at,
                    {p(0, 0, 0), p(length, 0, 0), p(length, 0, -kThick), p(0, 0, -kThick)});
    }

    std::string Shape(const pugi::xml_node& shape, Point at) const {
        // The first four numbers of an SVG matrix; the place gives the last two. A step to the
        // right sinks by half on a left wall and rises by half on a right one; on flat, x follows
        // v and y follows u.
        static const std::map<std::string_view, const char*> kPlanes{
            {"left", "1 .5 0 1"}, {"right", "1 -.5 0 1"}, {"upright", "1 0 0 1"}, {"flat", "1 -.5 -1 -.5"}};
        const std::string_view kind = shape.name();
        if (kind == "box")
            return Box(shape.attribute("color").value(), at, Read(shape, "size"),
                       shape.attribute("top").as_double(1));
        if (kind == "roof") return Roof(shape, at);
        // {with} is replaced in the finished SVG, so a part can use it for a colour as well as
        // inside a drawing.
        if (kind == "use")
            return ReplaceAll(Paint(Part(shape), at), "{with}", shape.attribute("with").value());
        const auto plane = kPlanes.find(kind);
        if (plane == kPlanes.end()) throw Mistake(m_models.Place(shape), "there is no such shape");
        const auto show = shape.attribute("show");
        return fmt::format(R"svg(<g transform="matrix({} {})">{}</g>)svg", plane->second, at.OnSheet(),
                           show ? fmt::format(R"(<use xlink:href="#{}"/>)", show.value()) : Inner(shape));
    }

    // Only a reference, so the models have to outlive the Painter.
    const XmlText& m_models;
    int m_stage;
};

// Each kind of model goes the same way: Painter gives the SVG, Draw the images, Cut the strips.
// Strips and icons gather in two lists until Make packs them.
class Workshop {
public:
    explicit Workshop(const fs::path& content)
        : m_pictures(content / "pictures"),
          m_folder(content / "town"),
          m_models(ReadXml(m_folder / "Buildings.xml")) {}

    // Works once, since the lists are moved into the atlases.
    Packer::Output Make() {
        for (const auto& model : m_models.Root().children("building")) Building(model);
        for (const auto& model : m_models.Root().children("site")) Site(model);
        for (const auto& model : m_models.Root().children("piece")) Piece(model);
        for (Picture& flame : m_pictures.Draw(m_folder / "Fire.svg", kScale))
            m_strips.push_back(std::move(flame));
        auto files = Place("Atlas_Town", MakeAtlas("Atlas_Town", std::move(m_strips), kScale));
        files.merge(Place("Atlas_TownIcons", MakeAtlas("Atlas_TownIcons", std::move(m_icons), kScale)));
        return files;
    }

private:
    // One image for each word, which takes the place of {each}.
    std::vector<Picture> Draw(const std::string& svg, const std::string& words,
                              const std::string& frame) const {
        // The process id keeps runs at the same time apart. Within one run the name stays the
        // same, so two drawings mustn't overlap.
        const fs::path file = fs::temp_directory_path() / fmt::format("town-{}.svg", getpid());
        // The stream closes at the end of this statement, so the file is complete before it is
        // read.
        std::ofstream(file) << fmt::format(
            R"(<svg data-parts="{}"><defs>{}</defs><svg id="_{{n}}" data-each="{}" {}>)"
            R"(<g stroke="#5c3a36" stroke-width="1.3" stroke-linejoin="round" stroke-linecap="round">{}</g></svg></svg>)",
            m_models.Root().attribute("data-parts").value(), Inner(m_models.Root().child("defs")), words,
            frame, svg);
        auto frames = m_pictures.Draw(file, kScale);
        fs::remove(file);
        return frames;
    }
    std::vector<Picture> Draw(const std::string& svg, const std::string& words = "0") const {
        // Puts 0 0 in the middle of the foot, which Cut and Icon count on.
        return Draw(svg, words,
                    fmt::format(R"(width="{0}" height="{1}" viewBox="{2} {3} {0} {1}")", kWidth, kHeight,
                                -kWidth / 2, -kHeight));
    }

    // Each strip stands on its own cell, and reaches a little
    // below its inner neighbour so that no seam shows.
    void Cut(const std::vector<Picture>& frames, const std::string& name, const char* ending = "") {
        struct Strip {
            int middle, foot, left, right;
        };
        // Units from the middle of the sheet; foot counts upwards. The ground rises by half of the
        // way outwards, so the strip from 48 on stands at 24. Outer strips begin 2 units inside
        // their neighbour: at 48 instead of 50.
        static constexpr Strip kStrips[] = {
            {0, 0, -50, 50},   {-48, 24, -100, -48},   {48, 24, 48, 100},  {-98, 49, -150, -98},
            {98, 49, 98, 150}, {-148, 74, -200, -148}, {148, 74, 148, 200}};
        constexpr int kHalf = 52;
        for (int number = 1; const Strip& strip : kStrips) {
            const Image::Area column{(kWidth / 2 + strip.left) * kScale, 0,
                                     (strip.right - strip.left) * kScale, (kHeight - strip.foot) * kScale};
            // All frames share one top, so that they get the same size. If it stays at the full
            // height, the strip is empty.
            int top = column.height;
            // Up to 3 units of width count as nothing, since the overlap alone brings in 2.
            for (const Picture& frame : frames)
                if (const auto content = frame.image.Cut(column).Content(); content.width > 3 * kScale)
                    top = std::min(top, content.y / kScale * kScale);
            for (const Picture& frame : frames) {
                if (top == column.height) break;
                Image image(2 * kHalf * kScale, column.height - top);
                // Brings the strip's middle to the centre of the image: the first fills columns 4
                // to 203, the second 0 to 103.
                for (int y = 0; y < image.height; ++y)
                    std::copy_n(&frame.image.At(column.x, top + y), column.width,
                                &image.At((kHalf + strip.left - strip.middle) * kScale, y));
                m_strips.push_back(
                    {fmt::format("{}-{}{}", name, number, frames.size() > 1 ? frame.name : ending),
                     std::move(image)});
            }
            // Counts empty strips too, so that a number keeps its place in the sheet.
            ++number;
        }
    }

    static std::string Worn(const std::string& svg, const char* filter) {
        return fmt::format(R"svg(<g filter="url(#{})">{}</g>)svg", filter, svg);
    }

    void Icon(const std::string& svg, const std::string& word, const Image& whole,
              const std::string& number) {
        const Image::Area area = whole.Content();
        const int side = std::max(area.width, area.height) / kScale + 4;
        // A square around the middle of the content, with 2 units to spare on each side. Content
        // of 200 by 160 pixels at 320,560 gives a side of 104 and a viewBox of -52 -92 104 104.
        auto icon = Draw(svg, word,
                         fmt::format(R"(width="{0}" height="{0}" viewBox="{1} {2} {3} {3}")", kIconSize,
                                     (area.x + area.width / 2) / kScale - kWidth / 2 - side / 2,
                                     (area.y + area.height / 2) / kScale - kHeight - side / 2, side));
        m_icons.push_back({fmt::format("Icon_Fm{}0", number), std::move(icon.front().image)});
    }

    void Building(const pugi::xml_node& model) {
        const std::string words = model.attribute("frames").as_string("0"),
                          first = words.substr(0, words.find(' '));
        for (int stage = 1; stage <= model.attribute("stages").as_int(1); ++stage) {
            const std::string svg = Painter(m_models, stage).Paint(model);
            // Picture 12 at stage 3 has the number 14, and its first strip is called fm140-1.
            const std::string number = std::to_string(model.attribute("picture").as_int() + stage - 1);
            // Without moves-from no stage moves. A moving one gets all frames, but no worn
            // picture.
            const bool moves = stage >= model.attribute("moves-from").as_int(INT_MAX);
            const auto frames = Draw(svg, moves ? words : first);
            Cut(frames, (moves ? "M" : "fm") + number + "0");
            if (!moves) Cut(Draw(Worn(svg, "worn"), first), "B" + number + "0", "_01");
            Icon(svg, first, frames.front().image, number);
        }
    }

    // The same part on each of its cells; its fourth stage is the ruin.
    void Site(const pugi::xml_node& model) {
        const Point cells = Read(model, "cells");
        const std::string word = model.attribute("name").value();
        for (int stage = 1; stage <= 4; ++stage) {
            const Painter painter(m_models, stage);
            std::string svg;
            // From the farthest cell to the nearest, so that each covers what stands behind it.
            for (double u = cells.u - 1; u >= 0; --u)
                for (double v = cells.v - 1; v >= 0; --v)
                    svg += painter.Paint(painter.Part(model), {u * kCell, v * kCell});
            Cut(Draw(svg), stage < 4 ? fmt::format("p_{}-{}", word, stage) : "a_" + word);
        }
    }

    // Of road or wall.
    void Piece(const pugi::xml_node& model) {
        const std::string svg = Painter(m_models, 1).Paint(model);
        // One drawing serves all codes: "12 13" cuts it twice, as fm12 and fm13.
        const auto whole = Draw(svg);
        std::istringstream codes(model.attribute("codes").value());
        for (std::string code; codes >> code;) {
            Cut(whole, "fm" + code);
            if (!model.attribute("wears").as_bool()) continue;
            Cut(Draw(Worn(svg, "worn")), "B" + code + "_01", "_01");
            Cut(Draw(Worn(svg, "wrecked")), "B" + code + "_02", "_02");
        }
        if (const auto icon = model.attribute("icon")) Icon(svg, "0", whole.front().image, icon.value());
    }

    Pictures m_pictures;
    // Has to stay before m_models: members are initialised in the order of their declaration, and
    // m_models reads from this folder.
    fs::path m_folder;
    XmlText m_models;
    std::vector<Picture> m_strips, m_icons;
};

void PackTown(Packer& packer, const fs::path& content) {
    if (!fs::exists(content / "town")) return;
    auto sources = CodeOf({"TownBuildings.cpp", "Pictures.cpp", "Atlases.cpp"});
    sources.push_back(content / "town");
    for (const char* shared : {"Common.svg", "Style.css", "parts/Trees.svg", "elements/Nature.svg"})
        sources.push_back(content / "pictures" / shared);
    packer.Add("town", sources, [content] { return Workshop(content).Make(); });
}

const PackStep kTown{PackTown};

}  // namespace
