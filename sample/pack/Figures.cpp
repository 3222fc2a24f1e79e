#include "sample/pack/Figures.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <iterator>
#include <numbers>
#include <sstream>

#include "client/types/TextParts.h"
#include "client/types/gGameSysConst.h"
#include "engine/resource/Files.h"
#include "sample/pack/Packer.h"
#include "sample/pack/Toon.h"

namespace fs = std::filesystem;

namespace {

constexpr float kPi = std::numbers::pi_v<float>;
constexpr float kLookDown = 17;   // degrees that the eye looks down on figures
constexpr int kPatternScale = 4;  // pixels to a unit of a pattern

Vec3 Cross(Vec3 a, Vec3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }
float Dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }

enum class Form { Ball, Lathe, Tube, Limb };

using Ring = std::array<float, 4>;  // what it means depends on the form

// A shape of the model. The attributes in docs/figures.md.
struct Shape {
    Form form = Form::Ball;
    std::string joint, end;  // a limb runs from the one to the other
    Frame place;
    Vec3 size{1, 1, 1};
    std::vector<Ring> rings;
    float flat = 1, loose = 0;
    bool sharp = false, aroundPattern = false;
    std::string pattern, mask;
    Toon::Look look;
};

// A ring in the space of the figure, on the way to becoming a mesh.
struct Loop {
    Vec3 center, across, out;  // with their radii
    Vec3 along;
    float down = 0;  // from 0 at its top to 1 at its bottom
};

float Curve(float a, float b, float c, float d, float t) {  // through b and c
    return 0.5f *
           (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * t * t + (3 * b - a - 3 * c + d) * t * t * t);
}

std::vector<Ring> Refine(const std::vector<Ring>& rings, int steps) {
    if (rings.size() < 2) return rings;
    std::vector<Ring> fine;
    for (size_t i = 0; i + 1 < rings.size(); ++i) {
        const Ring &a = rings[i > 0 ? i - 1 : 0], &b = rings[i], &c = rings[i + 1],
                   &d = rings[std::min(i + 2, rings.size() - 1)];
        for (int step = 0; step < steps; ++step) {
            Ring ring;
            for (size_t k = 0; k < ring.size(); ++k)
                ring[k] = Curve(a[k], b[k], c[k], d[k], float(step) / steps);
            fine.push_back(ring);
        }
    }
    fine.push_back(rings.back());
    return fine;
}

// Rings around a path of points with radii; both ends are round.
std::vector<Loop> Wrap(const std::vector<Ring>& path, float flat, const std::function<Vec3(Vec3)>& outwards) {
    std::vector<Loop> loops;
    const auto point = [&](size_t i) { return Vec3{path[i][0], path[i][1], path[i][2]}; };
    const auto add = [&](Vec3 center, Vec3 along, float radius) {
        const Vec3 out = outwards(center);
        Vec3 across = Direction(Cross(along, out));
        if (across == Vec3{}) across = Direction(Cross(along, {0, 0, 1}));
        if (across == Vec3{}) across = {1, 0, 0};
        loops.push_back(
            {center, across * radius, Direction(Cross(across, along)) * (radius * flat), along, 0});
    };
    for (size_t i = 0; i < path.size(); ++i) {
        const Vec3 along = Direction(point(std::min(i + 1, path.size() - 1)) - point(i > 0 ? i - 1 : 0));
        const float radius = std::max(0.0f, path[i][3]);
        if (i == 0)
            for (const float t : {1.0f, 0.9f, 0.6f})
                add(point(i) - along * (radius * t * flat), along, radius * std::sqrt(1 - t * t));
        add(point(i), along, radius);
        if (i + 1 == path.size())
            for (const float t : {0.6f, 0.9f, 1.0f})
                add(point(i) + along * (radius * t * flat), along, radius * std::sqrt(1 - t * t));
    }
    for (size_t i = 0; i < loops.size(); ++i) loops[i].down = float(i) / (loops.size() - 1);
    return loops;
}

// Leaves of a picture's lower half what a round frame holds; the upper half may look out of the frame.
void CutRound(Image& image, float radius) {
    const float middle = image.height / 2.0f;
    for (int y = 0; y < image.height; ++y) {
        const float reach = y < middle ? middle : radius;
        for (int x = 0; x < image.width; ++x) {
            const float distance = std::hypot(x + 0.5f - image.width / 2.0f, y + 0.5f - middle);
            auto& alpha = image.At(x, y).a;
            alpha = uint8_t(alpha * std::clamp(reach - distance + 0.5f, 0.0f, 1.0f));
        }
    }
}

}  // namespace

struct Figures::Private {
    // One picture to take or one set of poses.
    struct Figure {
        std::string place;  // "file:line"
        std::string name;   // of its only picture; empty when the poses name their own
        const Skeleton* skeleton = nullptr;
        std::vector<Pose> poses;
        std::vector<Shape> shapes;
        int width = 128, height = 128;
        Vec2 origin{64, 96};
        float zoom = 1;
        float round = 0;  // how much room a round frame has for its lower half; 0 when there is no frame
        bool dyed = false;
        std::string recipe;  // all that the pictures depend on
    };
    static Figure Scaled(Figure figure, float size) {
        figure.width = int(figure.width * size), figure.height = int(figure.height * size);
        figure.origin = figure.origin * size, figure.zoom *= size, figure.round *= size;
        return figure;
    }
    using Colors = std::map<std::string, std::string>;

    const Pictures& pictures;
    std::map<std::string, Skeleton> skeletons;
    std::map<std::string, Picture> patterns;
    std::vector<XmlText> texts;
    std::map<std::string, std::pair<const XmlText*, pugi::xml_node>> parts;
    std::vector<Figure> figures;

    // A part may leave names to those who use it, and one name may stand for another.
    static std::string Resolve(std::string name, const Colors& colors) {
        for (int i = 0; i < 3; ++i) {
            if (const auto given = colors.find(name); given != colors.end()) name = given->second;
        }
        return name;
    }

    Image::Pixel ReadColor(const std::string& name, const Colors& colors, const std::string& place) const {
        std::string hex = Resolve(name, colors);
        if (const auto known = pictures.ColorOf(hex); !known.empty()) hex = known;
        unsigned value = 0;
        if (hex.size() != 6 || std::sscanf(hex.c_str(), "%6x", &value) != 1)
            throw Mistake(place, "there is no colour " + name);
        return {uint8_t(value >> 16), uint8_t(value >> 8), uint8_t(value), 255};
    }

    void AddPattern(const std::string& name, std::string& recipe) const {
        if (name.empty()) return;
        for (const auto& [key, picture] : patterns) {
            if (key != name && !key.starts_with(name + "_")) continue;
            const std::string_view pixels(reinterpret_cast<const char*>(picture.image.pixels.data()),
                                          picture.image.pixels.size() * sizeof(Image::Pixel));
            recipe += fmt::format("{}:{:x} ", key, std::hash<std::string_view>()(pixels));
        }
    }
    void ReadShapes(const XmlText& xml, const pugi::xml_node& parent, const Colors& colors, bool counts,
                    Figure& figure) const;
    std::vector<Loop> Bent(const Shape& shape, const Skeleton& skeleton, const std::vector<Frame>& frames,
                           Vec3 sway) const;
    void Draw(const Figure& figure, const Pose& pose, int scale, std::vector<Picture>& pictures) const;
    void Add(Toon& toon, const Shape& shape, const Figure& figure, const std::vector<Frame>& frames,
             const Bend& bend, const Frame& eye) const;
};

void Figures::Private::ReadShapes(const XmlText& xml, const pugi::xml_node& parent, const Colors& colors,
                                  bool counts, Figure& figure) const {
    static const std::map<std::string_view, Form> kForms = {
        {"ball", Form::Ball}, {"lathe", Form::Lathe}, {"tube", Form::Tube}, {"limb", Form::Limb}};
    static const std::map<std::string_view, Image::Pixel> kRegions = {{"", {0, 0, 0, 255}},
                                                                      {"skin", {255, 0, 0, 255}},
                                                                      {"hair", {0, 255, 0, 255}},
                                                                      {"clothes", {0, 0, 255, 255}},
                                                                      {"eyes", {255, 255, 255, 255}}};
    for (const auto& node : parent.children()) {
        const std::string_view kind = node.name();
        const std::string place = xml.Place(node);
        if (kind == "hidden") {  // hides what lies behind it, and isn't drawn
            ReadShapes(xml, node, colors, false, figure);
            continue;
        }
        if (kind == "use") {
            const auto part = parts.find(node.attribute("part").value());
            if (part == parts.end())
                throw Mistake(place, fmt::format("there is no part \"{}\"", node.attribute("part").value()));
            Colors inner;
            for (const auto& attribute : part->second.second.attributes())
                inner[attribute.name()] = attribute.value();
            for (const auto& attribute : node.attributes()) {
                inner[attribute.name()] = Resolve(attribute.value(), colors);
            }
            ReadShapes(*part->second.first, part->second.second, inner, counts, figure);
            continue;
        }
        for (const auto& attribute : node.attributes()) {
            figure.recipe += fmt::format("{}={} ", attribute.name(), Resolve(attribute.value(), colors));
        }
        figure.recipe += fmt::format("{} {}\n", kind, counts);
        const auto form = kForms.find(kind);
        if (form == kForms.end()) throw Mistake(place, fmt::format("there is no shape <{}>", kind));
        const auto given = [&](const char* attribute) {
            return Resolve(node.attribute(attribute).value(), colors);
        };
        Shape shape;
        shape.form = form->second;
        shape.joint = node.attribute("on").value();
        shape.end = node.attribute("to").value();
        shape.place = Frame::Turned(ReadVector(xml, node, "turn"));
        shape.place.at = ReadVector(xml, node, "at");
        shape.size = ReadVector(xml, node, "size", {1, 1, 1});
        shape.flat = node.attribute("flat").as_float(1);
        shape.loose = node.attribute("loose").as_float();
        shape.sharp = node.attribute("sharp").as_bool();
        shape.pattern = given("pattern");
        shape.aroundPattern = std::string_view(node.attribute("pattern-lies").value()) == "around";
        std::istringstream rings(given("rings"));
        for (std::string text; std::getline(rings, text, ',');) {
            Ring ring{};
            if (std::sscanf(text.c_str(), "%f %f %f %f", &ring[0], &ring[1], &ring[2], &ring[3]) < 2)
                throw Mistake(place, "rings are numbers, with a comma between rings");
            shape.rings.push_back(ring);
        }
        if (shape.form != Form::Ball && shape.rings.size() < 2)
            throw Mistake(place, "needs at least two rings");
        const auto region = kRegions.find(node.attribute("dye").value());
        if (region == kRegions.end()) throw Mistake(place, "dye is skin, hair, clothes or eyes");
        shape.look.color = ReadColor(node.attribute("color").as_string("white"), colors, place);
        shape.look.region = region->second;
        const auto& color = shape.look.color;
        figure.recipe += fmt::format("{:02x}{:02x}{:02x} ", color.r, color.g, color.b);
        shape.look.shine = node.attribute("shine").as_float();
        shape.mask = given("mask");
        AddPattern(shape.pattern, figure.recipe), AddPattern(shape.mask, figure.recipe);
        shape.look.counts = counts;
        shape.look.closed = shape.form != Form::Lathe && shape.mask.empty();
        shape.look.group =
            int(std::hash<std::string>()(node.attribute("group").as_string(node.attribute("color").value())) &
                0xffffff);

        const auto mirror = [](std::string name) {
            if (const auto at = name.find("-left"); at != name.npos) name.replace(at, 5, "-right");
            return name;
        };
        figure.shapes.push_back(shape);
        if (!node.attribute("twice").as_bool()) continue;
        shape.joint = mirror(shape.joint), shape.end = mirror(shape.end);
        shape.place.at.x *= -1;
        shape.place.x.y *= -1, shape.place.x.z *= -1, shape.place.y.x *= -1, shape.place.z.x *= -1;
        if (shape.form == Form::Tube)
            for (Ring& ring : shape.rings) ring[0] *= -1;
        figure.shapes.push_back(std::move(shape));
    }
}

std::vector<Loop> Figures::Private::Bent(const Shape& shape, const Skeleton& skeleton,
                                         const std::vector<Frame>& frames, Vec3 sway) const {
    const auto indexOf = [&](const std::string& name) {
        const auto joint = std::ranges::find(skeleton, name, &Joint::name);
        if (joint == skeleton.end()) throw std::runtime_error("there is no joint " + name);
        return int(joint - skeleton.begin());
    };
    const int joint = indexOf(shape.joint);
    const Frame place = frames[joint] * shape.place;
    std::vector<Loop> loops;
    switch (shape.form) {
        case Form::Ball:
            for (int row = 0; row <= 12; ++row) {
                const float angle = kPi * row / 12;
                loops.push_back({place.Place({0, std::cos(angle) * shape.size.y, 0}),
                                 place.x * (std::sin(angle) * shape.size.x),
                                 place.z * (std::sin(angle) * shape.size.z), place.y * -1,
                                 (1 - std::cos(angle)) / 2});
            }
            break;
        case Form::Lathe: {  // height, radius, forward
            const float bottom = shape.rings.front()[0], top = shape.rings.back()[0];
            for (const Ring& ring : shape.sharp ? shape.rings : Refine(shape.rings, 3)) {
                const float radius = std::max(0.0f, ring[1]), down = (top - ring[0]) / (top - bottom);
                loops.push_back({place.Place({0, ring[0], ring[2]}) + sway * (shape.loose * down * down),
                                 place.x * radius, place.z * (radius * shape.flat), place.y, down});
            }
            break;
        }
        case Form::Tube: {  // x, y, z, radius
            auto path = Refine(shape.rings, 3);
            for (size_t i = 0; i < path.size(); ++i) {
                const float t = float(i) / (path.size() - 1);
                const Vec3 at =
                    place.Place({path[i][0], path[i][1], path[i][2]}) + sway * (shape.loose * t * t);
                path[i] = {at.x, at.y, at.z, path[i][3]};
            }
            loops = Wrap(path, shape.flat, [&](Vec3 at) { return Direction(at - frames[joint].at); });
            break;
        }
        case Form::Limb: {  // how far along, radius
            std::vector<Ring> bones;
            for (int i = indexOf(shape.end); i >= 0; i = skeleton[i].parent) {
                bones.push_back({frames[i].at.x, frames[i].at.y, frames[i].at.z, 0});
                if (i == joint) break;
            }
            std::ranges::reverse(bones);
            const auto line = Refine(bones, 8);
            std::vector<Ring> path;
            for (const Ring& ring : Refine(shape.rings, 3)) {
                const float at = std::clamp(ring[0], 0.0f, 1.0f) * (line.size() - 1);
                const size_t i = std::min(size_t(at), line.size() - 2);
                Ring point{};
                for (int k = 0; k < 3; ++k) point[k] = line[i][k] + (line[i + 1][k] - line[i][k]) * (at - i);
                point[3] = ring[1];
                path.push_back(point);
            }
            loops = Wrap(path, shape.flat, [&](Vec3) { return frames[joint].z; });
            break;
        }
    }
    return loops;
}

void Figures::Private::Add(Toon& toon, const Shape& shape, const Figure& figure,
                           const std::vector<Frame>& frames, const Bend& bend, const Frame& eye) const {
    Toon::Look look = shape.look;
    const auto find = [&](const std::string& name) -> const Picture* {
        if (name.empty()) return nullptr;
        auto pattern = patterns.find(name + "_" + bend.face);
        if (pattern == patterns.end()) pattern = patterns.find(name);
        if (pattern == patterns.end()) throw std::runtime_error("there is no pattern " + name);
        return &pattern->second;
    };
    if (const Picture* pattern = find(shape.pattern))
        look.pattern = &pattern->image, look.patternRegions = &pattern->regions;
    if (const Picture* mask = find(shape.mask)) look.mask = &mask->image;
    const auto loops = Bent(shape, *figure.skeleton, frames, bend.sway);
    const int rows = int(loops.size());

    // Patterns lie on the front, or go around with the front in their middle.
    float widest = 0;
    for (const Loop& loop : loops) widest = std::max(widest, loop.across.Length());
    const int around = std::clamp(int(8 + widest * figure.zoom), 10, 30);
    std::vector<Toon::Corner> corners;
    for (int row = 0; row < rows; ++row) {
        const Loop& loop = loops[row];
        for (int column = 0; column <= around; ++column) {
            const float angle = 2 * kPi * column / around - kPi;
            const float x = std::sin(angle), z = std::cos(angle);
            Toon::Corner corner;
            corner.place = loop.center + loop.across * x + loop.out * z;
            corner.pattern.y = loop.down;
            corner.pattern.x = shape.aroundPattern
                                   ? float(column) / around
                                   : 0.5f + 0.5f * x * loop.across.Length() / std::max(widest, 0.01f) +
                                         (z < -0.01f ? 10 : 0);
            corners.push_back(corner);
        }
    }
    const int columns = around + 1;
    for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < columns; ++column) {
            const auto at = [&](int r, int c) {
                return corners[size_t(std::clamp(r, 0, rows - 1)) * columns + (c + around) % around].place;
            };
            Toon::Corner& corner = corners[size_t(row) * columns + column];
            Vec3 normal = Direction(
                Cross(at(row, column + 1) - at(row, column - 1), at(row + 1, column) - at(row - 1, column)));
            const Vec3 out = corner.place - loops[row].center;
            const bool tip = out.LengthSquared() < 1e-4f;
            if (tip)
                normal = loops[row].along * (row == 0 ? -1 : 1);
            else if (Dot(normal, out) < 0)
                normal = normal * -1;
            corner.normal = normal;
        }
    }
    for (auto& corner : corners) {
        corner.place = eye.Turn(corner.place) * figure.zoom;
        corner.normal = eye.Turn(corner.normal);
    }
    toon.AddMesh(std::move(corners), columns, toon.AddLook(look));
}

void Figures::Private::Draw(const Figure& figure, const Pose& pose, int scale,
                            std::vector<Picture>& pictures) const {
    const int ways = pose.allAround ? 5 : 1;
    for (int way = 0; way < ways; ++way) {
        const float yaw = pose.allAround ? 45.0f * (4 - way) : pose.yaw;
        const Frame eye = Frame::Turned({kLookDown, 0, 0}) * Frame::Turned({0, -yaw, 0});
        std::istringstream given(figure.name.empty() ? pose.names : figure.name);
        const std::vector<std::string> names{std::istream_iterator<std::string>(given), {}};
        std::vector<Picture> drawn;
        for (const Bend& bend : pose.frames) {
            const auto same = std::ranges::find(pose.frames, bend) - pose.frames.begin();
            if (size_t(same) < drawn.size()) {
                drawn.push_back(drawn[same]);
            } else {
                Toon toon(figure.width, figure.height, figure.origin, scale, std::pow(figure.zoom, 0.6f));
                const auto frames = Pull(*figure.skeleton, bend);
                for (const Shape& shape : figure.shapes) Add(toon, shape, figure, frames, bend, eye);
                ToonPicture picture = toon.Finish();
                if (figure.round) CutRound(picture.colors, figure.round * scale);
                if (!figure.dyed) picture.regions = {};
                drawn.push_back({{}, std::move(picture.colors), std::move(picture.regions), {}});
            }
            const auto add = [&](std::string name) {
                pictures.push_back(drawn.back());
                pictures.back().name = std::move(name);
            };
            for (const std::string& name : names) add(name);
            if (names.empty())
                for (const int number : pose.numbers)
                    add(fmt::format("{:02}-{}", number + way, drawn.size()));
        }
    }
}

Figures::Figures(const fs::path& folder, const Pictures& pictures)
    : m_private(new Private{pictures, {}, {}, {}, {}, {}}) {
    Private& all = *m_private;
    std::vector<fs::path> files, drawings;
    for (const auto& entry : fs::directory_iterator(folder)) {
        if (entry.path().extension() == ".xml") files.push_back(entry.path());
        if (entry.path().extension() == ".svg") drawings.push_back(entry.path());
    }
    std::ranges::sort(files);
    for (const auto& file : drawings) {
        for (auto& picture : pictures.DrawDyed(file, kPatternScale))
            all.patterns[picture.name] = std::move(picture);
    }
    all.texts.reserve(files.size());
    const XmlText* poses = nullptr;
    for (const auto& file : files) {
        const XmlText& xml =
            all.texts.emplace_back(Files::ReadText(file.string()).value_or(""), file.string());
        if (!xml.Root()) throw Mistake(file.string(), "is no XML");
        if (file.stem() == "Poses") poses = &xml;
        all.skeletons.merge(ReadSkeletons(xml));
        for (const auto& part : xml.Root().children("part"))
            all.parts[part.attribute("name").value()] = {&xml, part};
    }
    // Who wears things: a figure "for" somebody is drawn on that body, which itself stays out of the picture.
    std::map<std::string, pugi::xml_node> wearers;
    for (const XmlText& xml : all.texts) {
        for (const auto& node : xml.Root().children("wearer")) wearers[node.attribute("name").value()] = node;
    }
    const auto add = [&](const XmlText& xml, const pugi::xml_node& node, const pugi::xml_node& wearer,
                         Task& task) {
        const std::string place = xml.Place(node);
        Private::Figure figure;
        figure.place = place;
        figure.name = node.attribute("as").value();
        const auto skeleton = all.skeletons.find((wearer ? wearer : node).attribute("skeleton").value());
        if (skeleton == all.skeletons.end()) throw Mistake(place, "has no skeleton that exists");
        figure.skeleton = &skeleton->second;
        const std::string set = node.attribute("poses").as_string("person");
        figure.poses = ReadPoses(*poses, set);
        if (const auto size = node.attribute("size")) {  // width, height, and how far down the ground is
            const Vec3 v = ReadVector(size.value(), place);
            figure.width = int(v.x), figure.height = int(v.y);
            figure.origin = {v.x / 2, v.z};
        }
        figure.zoom = node.attribute("zoom").as_float(1);
        figure.dyed = node.attribute("dyed").as_bool();
        figure.round = node.attribute("round").as_float();
        if (wearer) all.ReadShapes(xml, wearer, {}, false, figure);
        all.ReadShapes(xml, node, {}, true, figure);

        std::ostringstream recipe;
        for (const auto& attribute : node.attributes()) recipe << attribute.name() << attribute.value();
        for (const Joint& joint : *figure.skeleton) {
            recipe << joint.name << joint.parent << ' ' << joint.at.x << ' ' << joint.at.y << ' '
                   << joint.at.z;
        }
        poses->Root().find_child_by_attribute("poses", "name", set.c_str()).print(recipe, "");
        task.recipe += figure.recipe + recipe.str();
        task.figures.push_back(int(all.figures.size()));
        all.figures.push_back(std::move(figure));
    };
    // An atlas may have several names, and those of clothes one for each kind of wearer.
    const auto addTask = [&](const pugi::xml_node& node, const char* numbers) -> Task& {
        Task& task = m_tasks.emplace_back();
        std::istringstream wanted(numbers);
        for (std::string number; wanted >> number;) {
            std::istringstream names(node.attribute("name").value());
            for (std::string name; names >> name;)
                task.names.push_back(ReplaceAll(ReplaceAll(name, "{n}", number), "{plain}",
                                                gGameSysConst::C_DefaultFullPallet));
        }
        return task;
    };
    for (const XmlText& xml : all.texts) {
        for (const auto& node : xml.Root().children("figure")) {
            if (!node.attribute("name")) throw Mistake(xml.Place(node), "needs a name");
            if (!node.attribute("for")) add(xml, node, {}, addTask(node, "-"));
            std::istringstream names(node.attribute("for").value());
            for (std::string name; names >> name;) {
                if (!wearers.contains(name)) throw Mistake(xml.Place(node), "nobody is called " + name);
                add(xml, node, wearers[name], addTask(node, wearers[name].attribute("n").value()));
            }
        }
        for (const auto& node : xml.Root().children("atlas")) {
            Task& atlas = addTask(node, "-");
            for (const auto& figure : node.children("figure")) add(xml, figure, {}, atlas);
        }
    }
}

Figures::~Figures() = default;

std::vector<Picture> Figures::Draw(const Task& task, int scale) const {
    std::vector<Picture> pictures;
    for (const int index : task.figures) {
        const Private::Figure& figure = m_private->figures.at(index);
        try {
            for (const Pose& pose : figure.poses)
                m_private->Draw(pose.size == 1 ? figure : Private::Scaled(figure, pose.size), pose, scale,
                                pictures);
        } catch (const std::runtime_error& error) {
            throw Mistake(figure.place, error.what());
        }
    }
    return pictures;
}
