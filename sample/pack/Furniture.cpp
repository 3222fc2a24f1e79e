// Draws furniture, floors and walls from their models in content/furniture; docs/houses.md has the format.
#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <sstream>

#include "sample/pack/Atlases.h"
#include "sample/pack/Pictures.h"
#include "sample/pack/Sources.h"

namespace fs = std::filesystem;

namespace {

// kScale is pixels to a unit; the other two are in units. A canvas is thus 600 pixels wide and an
// icon 128.
constexpr int kScale = 2, kCanvas = 300, kIcon = 64;  // the first cell lies in the middle of the canvas

// A place in the room: on the screen x runs down to the right, y down to the left and z straight
// up.
struct Point {
    double x = 0, y = 0, z = 0;
    Point operator+(const Point& other) const { return {x + other.x, y + other.y, z + other.z}; }
};

// Numbers left out stay 0: "10,20" gives {10, 20, 0}, and an attribute that isn't there gives the
// origin.
Point ReadPoint(pugi::xml_attribute attribute) {
    Point point;
    std::sscanf(attribute.value(), "%lf,%lf,%lf", &point.x, &point.y, &point.z);
    return point;
}

// 30 along x goes 30 right and 15 down, 30 along y goes 30 left and 15 down. Height is subtracted
// because y grows downwards on the screen.
Point OnScreen(Point at) { return {at.x - at.y, (at.x + at.y) / 2 - at.z}; }

// Andrew's monotone chain: the points sorted from left to right give one side of the outline, and
// the same points reversed give the other. There must be at least one point, as each pass ends
// with a pop_back.
std::vector<Point> ConvexHull(std::vector<Point> points) {
    std::ranges::sort(points, {}, [](const Point& p) { return std::pair(p.x, p.y); });
    std::vector<Point> hull;
    for (int half = 0; half < 2; ++half, std::ranges::reverse(points)) {
        // What the first half has found lies before this mark, and the second half mustn't pop it.
        const size_t first = hull.size();
        for (const Point& p : points) {
            for (; hull.size() >= first + 2; hull.pop_back()) {
                const Point &a = hull.end()[-2], &b = hull.back();
                // b stays if the way from a over b to p makes a real turn; points on a straight
                // line and doubles go. For (0,0), (0,1), (1,0) it compares 0 with 1, so (0,1) is
                // dropped here and found again in the second half.
                if ((b.x - a.x) * (p.y - a.y) > (b.y - a.y) * (p.x - a.x)) break;
            }
            hull.push_back(p);
        }
        // The last point opens the other half and would otherwise be in the hull twice.
        hull.pop_back();
    }
    return hull;
}

// One picture of a piece, as SVG. A turned one is mirrored, but its light is not.
struct Drawing {
    // This and the colours are references, so both must outlive the drawing.
    const XmlText& xml;
    const std::map<std::string, std::string>& colors;
    // `turned` changes nothing but the light here; the mirroring is done by the group that Pack
    // puts around the result.
    bool turned = false, onlyMask = false;
    int frame = 1;
    std::string svg;
    // Numbers the gradients, whose ids must differ within a drawing. An icon of several cells
    // repeats the ids, but with the same gradients behind them.
    int gradients = 0;

    // Shapes are drawn in the order of the model, so a later one covers an earlier one. `shift` is
    // the sum of the steps of the repeats around them.
    void Add(pugi::xml_node parent, Point shift = {}) {
        for (const pugi::xml_node node : parent.children()) {
            const std::string_view kind = node.name();
            if (kind == "repeat") {
                Point moved = shift;
                // count="3" step="30" draws the children at 0, 30 and 60 along x; without a count
                // nothing is drawn. A frame, mask or place given on the repeat itself has no
                // effect.
                for (int i = 0; i < node.attribute("count").as_int();
                     ++i, moved = moved + ReadPoint(node.attribute("step")))
                    Add(node, moved);
            } else if (node.attribute("frame").as_int(frame) == frame &&
                       (!onlyMask || node.attribute("mask").as_bool())) {
                // A shape without a frame falls back to the one being drawn, so it shows in all of
                // them. For the mask it has to be marked.
                AddShape(node, kind, shift + ReadPoint(node.attribute("at")));
            }
        }
    }

    // A box is placed by its back corner, a drum by the middle of its base and a ball by its
    // centre.
    void AddShape(pugi::xml_node node, std::string_view kind, Point at) {
        const auto number = [&](const char* name, double otherwise = 0) {
            return node.attribute(name).as_double(otherwise);
        };
        const double r = number("r");
        if (kind == "box")
            return AddPrism(node, at, ReadPoint(node.attribute("size")), number("round", 1), 1);
        // Corners rounded by the whole radius make a circle. With r="10" and top-r="5" the taper
        // is 0.5, so the top is half as wide as the base.
        if (kind == "drum")
            return AddPrism(node, at + Point{-r, -r}, {2 * r, 2 * r, number("h")}, r, number("top-r", r) / r);
        if (kind == "ball") return AddBall(node, OnScreen(at), r);
        // The first four numbers of an SVG matrix: where a unit to the right and a unit down go on
        // the screen. They agree with OnScreen: (1, .5) is along x, (-1, .5) along y and (0, 1)
        // down a wall.
        static const std::map<std::string_view, const char*> kPlanes{
            {"front", "1 .5 0 1"}, {"side", "-1 .5 0 1"}, {"top", "1 .5 -1 .5"}, {"flat", "1 0 0 1"}};
        if (!kPlanes.contains(kind))
            throw Mistake(xml.Place(node), fmt::format("no shape is called {}", kind));
        const Point origin = OnScreen(at + Point{number("x"), number("y"), number("z")});
        std::ostringstream inner;
        // The children are SVG already and go in as they are; the matrix around them lays them
        // onto the plane.
        for (const pugi::xml_node child : node.children()) child.print(inner, "", pugi::format_raw);
        svg += fmt::format(R"svg(<g transform="matrix({} {} {})">{}</g>)svg", kPlanes.at(kind), origin.x,
                           origin.y, inner.str());
    }

    // Lighter above 0, and in a warm shade below.
    std::string Tone(pugi::xml_node node, double light) const {
        const std::string name = node.attribute("color").as_string("wood");
        const std::string hex = colors.contains(name) ? colors.at(name) : name;
        // Colours from the table are checked like those written in the model. Capitals are
        // refused, and std::stoi gets nothing it can't read.
        if (hex.size() != 6 || hex.find_first_not_of("0123456789abcdef") != std::string::npos)
            throw Mistake(xml.Place(node), fmt::format("no colour is called {}", name));
        // The size of `light` is the share of the way to the other tone, so it must stay between
        // -1 and 1. At -0.24 a red of 200 moves towards 90 and becomes 174, or "ae".
        const int from = std::stoi(hex, nullptr, 16), to = light > 0 ? 0xfffbe8 : 0x5a2244;
        std::string mixed = "#";
        for (const int bits : {16, 8, 0})
            mixed += fmt::format(
                "{:02x}", std::lround(std::lerp(from >> bits & 255, to >> bits & 255, std::abs(light))));
        return mixed;
    }

    void AddPolygon(const std::vector<Point>& points, const std::string& fill, double ink) {
        svg += R"(<polygon points=")";
        for (const Point& p : points) svg += fmt::format("{:.2f},{:.2f} ", p.x, p.y);
        svg += fmt::format(R"(" fill="{}" stroke="#5c3a36" stroke-opacity="{}" stroke-linejoin="round"/>)",
                           fill, ink);
    }

    // `taper` shrinks the top towards its middle, while the base keeps its size.
    void AddPrism(pugi::xml_node node, Point at, Point size, double round, double taper) {
        constexpr int kStepsInCorner = 8;
        // A rounding of more than half a side would make the corners overlap.
        round = std::min({round, size.x / 2, size.y / 2});
        const Point middle = at + Point{size.x / 2, size.y / 2};
        std::vector<Point> top, all;
        for (int corner = 0; corner < 4; ++corner)
            for (int step = 0; step <= kStepsInCorner; ++step) {
                // Four quarter circles of nine points, each moved out to its corner; joining them
                // gives the straight sides. The points go round in order, so the top needs no
                // hull.
                const double angle = (corner + double(step) / kStepsInCorner) * std::numbers::pi / 2;
                const double x = (corner % 3 == 0 ? 1 : -1) * (size.x / 2 - round) + round * std::cos(angle);
                const double y = (corner < 2 ? 1 : -1) * (size.y / 2 - round) + round * std::sin(angle);
                top.push_back(OnScreen(middle + Point{x * taper, y * taper, size.z}));
                all.insert(all.end(), {top.back(), OnScreen(middle + Point{x, y})});
            }
        // The front corner, where the two visible sides meet. The tone changes across the rounding
        // there, and over at least 0.3 units to either side if the corner is sharp.
        const double edge = OnScreen(at + size).x, soft = std::max(round, 0.3);
        svg += fmt::format(
            R"(<linearGradient id="g{}" gradientUnits="userSpaceOnUse" x1="{}" x2="{}"><stop stop-color="{}"/>)"
            R"(<stop offset="1" stop-color="{}"/></linearGradient>)",
            ++gradients, edge - soft, edge + soft, Tone(node, turned ? -0.24 : -0.03),
            Tone(node, turned ? -0.03 : -0.24));
        // The hull of base and top covers the top as well, so the top has to be painted after it.
        AddPolygon(ConvexHull(all), fmt::format("url(#g{})", gradients), 1);
        AddPolygon(top, Tone(node, 0.2), 0.45);
    }

    // `at` is on the screen already. The light sits at 0.35 from the left; a turned ball has it at
    // 0.65, which mirroring brings back to 0.35.
    void AddBall(pugi::xml_node node, Point at, double r) {
        svg += fmt::format(
            R"svg(<radialGradient id="g{0}" cx="{1}" cy=".3" r=".8"><stop stop-color="{2}"/><stop offset="1" stop-color="{3}"/>)svg"
            R"svg(</radialGradient><circle cx="{4}" cy="{5}" r="{6}" fill="url(#g{0})" stroke="#5c3a36"/>)svg",
            ++gradients, turned ? 0.65 : 0.35, Tone(node, 0.3), Tone(node, -0.28), at.x, at.y, r);
    }
};

Packer::Output Pack(const fs::path& content, const fs::path& file) {
    const Pictures pictures(content / "pictures");
    const auto colors = pictures.Colors();
    const XmlText xml = ReadXml(file);
    Packer::Output files;
    std::vector<Picture> all;
    for (const pugi::xml_node piece : xml.Root().children("piece")) {
        const auto svgOf = [&](bool turned, bool onlyMask, int frame) {
            Drawing drawing{xml, colors, turned, onlyMask, frame, {}};
            drawing.Add(piece);
            // A cell is 30 units wide, so its middle lies 15 below its back corner on the screen,
            // and lifting by 15 centres it. The axis of the mirroring runs through that middle, so
            // a turned piece stays on its cell.
            return drawing.svg.empty()
                       ? ""
                       : fmt::format(R"svg(<g transform="translate({} {}) scale({} 1)">{}</g>)svg",
                                     kCanvas / 2, kCanvas / 2 - 15, turned ? -1 : 1, drawing.svg);
        };
        const auto add = [&](std::string name, const std::string& svg) {
            if (!svg.empty())
                all.push_back({.name = std::move(name),
                               .image = pictures.DrawText(svg, kCanvas, kCanvas, kScale, xml.Place(piece))});
        };
        const size_t first = all.size();
        // A name in place of a number reads as 0: the piece is drawn under that name, without a
        // turned picture or an icon.
        const int number = piece.attribute("picture").as_int();
        // A piece with number 20 also takes 21 for its turned picture, unless it says
        // turned="false".
        for (int turned = 0; turned <= int{number && piece.attribute("turned").as_bool(true)}; ++turned) {
            const std::string name =
                number ? std::to_string(number + turned) : piece.attribute("picture").value();
            for (int frame = 1; frame <= piece.attribute("frames").as_int(1); ++frame)
                add(frame == 1 ? name : fmt::format("{}-{}", name, frame), svgOf(turned, false, frame));
            // A piece without shapes for the mask gives an empty SVG, which `add` skips.
            add(name + "_a", svgOf(turned, true, 1));
        }
        // A piece that drew nothing has to stop here, as all[first] is read below.
        if (!number || all.size() == first) continue;

        // What covers a room has no outline of its own, and one cell of a wall doesn't show its pattern.
        const int cells = piece.attribute("icon-cells").as_int();
        std::string shown = svgOf(false, false, 1);
        // Further cells follow along x: three of them start at (0, 0), (30, 15) and (60, 30).
        for (int i = 1; i < cells; ++i)
            shown += fmt::format(R"svg(<g transform="translate({} {})">{}</g>)svg", i * OnScreen({30}).x,
                                 i * OnScreen({30}).y, svgOf(false, false, 1));
        const Image whole = cells > 1 ? pictures.DrawText(shown, kCanvas, kCanvas, kScale, xml.Place(piece))
                                      : all[first].image;
        const Image::Area area = whole.Content();
        // Back from pixels to units, plus a margin: content of 200 by 120 pixels gives a square of
        // 102 units.
        const double side = std::max(area.width, area.height) / double{kScale} + (cells ? 8 : 2);
        // The inner transform works first: it moves the middle of the content to side / 2, which
        // the scale then brings to 32, the middle of the icon.
        const std::string fitted =
            fmt::format(R"svg(<g{}><g transform="scale({}) translate({} {})">{}</g></g>)svg",
                        cells ? R"svg( filter="url(#thing)")svg" : "", kIcon / side,
                        side / 2 - (area.x + area.width / 2.0) / kScale,
                        side / 2 - (area.y + area.height / 2.0) / kScale, shown);
        const std::string icon = fmt::format("Atlas_Item_{}", number);
        files.merge(
            Place("Android/Item/" + icon,
                  MakeAtlas(icon,
                            {{.name = std::to_string(number),
                              .image = pictures.DrawText(fitted, kIcon, kIcon, kScale, xml.Place(piece))}},
                            kScale)));
    }
    // The pictures of the whole file share this atlas, while each icon got one of its own.
    const std::string atlas = fmt::format("Atlas_Item_S_{}", xml.Root().attribute("atlas").value());
    files.merge(Place("Android/Item/" + atlas, MakeAtlas(atlas, std::move(all), kScale)));
    return files;
}

// Each model file is a job of its own. The style and the common shapes are sources too, since the
// drawing goes through Pictures. The job holds copies of its paths, so it doesn't depend on the
// loop.
const PackStep kFurniture{[](Packer& packer, const fs::path& content) {
    for (const fs::path& file : FilesIn(content / "furniture", ".xml")) {
        std::vector<fs::path> sources = CodeOf({"Furniture.cpp"});
        sources.insert(sources.end(),
                       {file, content / "pictures/Style.css", content / "pictures/Common.svg"});
        packer.Add("furniture " + file.stem().string(), sources, [=] { return Pack(content, file); });
    }
}};

}  // namespace
