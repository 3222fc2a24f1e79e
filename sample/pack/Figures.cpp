/*
 * Reads figures described in XML, with their skeletons, poses and shapes, and draws them as
 * pictures for atlases. The constructor gathers colours, patterns and the named things of all
 * files first and only then makes figures and tasks, since a figure may refer to another file. A
 * task holds the indices of its figures and a recipe, a text that follows what they are made from.
 * Draw later goes through the poses of those figures, bends the skeleton and hands the mesh of
 * each shape to a Toon. MakeAtlas uses none of this state: it sorts finished pictures by the
 * number in their names.
 */
#include "sample/pack/Figures.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <iterator>
#include <sstream>

#include "client/base/types/E_Pose.h"
#include "client/base/types/Numbers.h"
#include "client/base/types/TextParts.h"
#include "client/base/types/gGameSysConst.h"
#include "sample/pack/Atlases.h"
#include "sample/pack/Shape.h"
#include "sample/pack/Sources.h"

namespace fs = std::filesystem;

namespace {

constexpr float kLookDown = 17;   // degrees that the eye looks down on figures
constexpr int kPatternScale = 4;  // pixels to a unit of a pattern

// Leaves of a picture's lower half what a round frame holds; the upper half may look out of the frame.
void CutRound(Image& image, float radius) {
    // Rows above the middle are held to half the height, rows below it to the radius. The added
    // 0.5 gives an edge one pixel wide: with a radius of 50, a lower pixel 49.5 away keeps its
    // alpha, one 50 away keeps half and one 50.5 away loses it.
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
        // Unless "size" says otherwise, the ground lies 96 pixels down, in the middle of the
        // width.
        Vec2 origin{64, 96};
        float zoom = 1;
        float round = 0;  // how much room a round frame has for its lower half; 0 when there is no frame
        bool dyed = false;
        std::string recipe;  // all that the pictures depend on
    };
    // Works on a copy, so the stored figure stays as it is for other poses. All measures have to
    // grow together, or the figure would slip out of its picture: size 1.5 turns 128 by 128 into
    // 192 by 192 and moves the origin from 64, 96 to 96, 144. Fractions of width and height are
    // cut off.
    static Figure Scaled(Figure figure, float size) {
        figure.width = int(figure.width * size), figure.height = int(figure.height * size);
        figure.origin = figure.origin * size, figure.zoom *= size, figure.round *= size;
        return figure;
    }
    using Names = std::map<std::string, std::string>;  // and what they stand for

    Names colors;  // of Style.css
    // Figures keep pointers to these, which works because a map doesn't move its elements when
    // others join.
    std::map<std::string, Skeleton> skeletons;
    std::map<std::string, Picture> patterns;
    std::vector<XmlText> texts;
    // The text stands beside the node so that a mistake inside a part is reported in the part's
    // own file, not where it is used.
    std::map<std::string, std::pair<const XmlText*, pugi::xml_node>> parts;
    std::map<std::string, const XmlText*> poseSets;  // the files that have them
    // Who wears things: a figure "for" somebody is drawn on that body, which itself stays out of the picture.
    std::map<std::string, pugi::xml_node> wearers;
    // Tasks refer to these by index, as the vector may move its elements while it grows.
    std::vector<Figure> figures;

    // A part may leave names to those who use it, and one name may stand for another.
    static std::string Resolve(std::string name, const Names& names) {
        // Three steps at most, so names that stand for each other in a circle come to an end too.
        // A name that stands for nothing comes back unchanged, which lets plain values pass
        // through.
        for (int i = 0; i < 3; ++i) {
            if (const auto given = names.find(name); given != names.end()) name = given->second;
        }
        return name;
    }

    // Looks through the names handed in, then the style sheet, and reads what is left as six hex
    // digits without a "#": "ff8000" gives 255, 128, 0. The mistake shows the name that was asked
    // for, not what it led to.
    Image::Pixel ReadColor(const std::string& name, const Names& names, const std::string& place) const {
        std::string hex = Resolve(name, names);
        if (const auto known = colors.find(hex); known != colors.end()) hex = known->second;
        unsigned value = 0;
        if (hex.size() != 6 || std::sscanf(hex.c_str(), "%6x", &value) != 1)
            throw Mistake(place, "there is no colour " + name);
        return {uint8_t(value >> 16), uint8_t(value >> 8), uint8_t(value), 255};
    }

    // Takes in a hash of the pixels, so that a redrawn pattern changes the recipe although its
    // name stays. The variants for faces belong to it as well, because Add may choose one of them
    // in place of the plain pattern.
    void AddPattern(const std::string& name, std::string& recipe) const {
        if (name.empty()) return;
        for (const auto& [key, picture] : patterns) {
            if (key != name && !key.starts_with(name + "_")) continue;
            const std::string_view pixels(reinterpret_cast<const char*>(picture.image.pixels.data()),
                                          picture.image.pixels.size() * sizeof(Image::Pixel));
            recipe += fmt::format("{}:{:x} ", key, std::hash<std::string_view>()(pixels));
        }
    }
    void ReadFile(const fs::path& file);
    Figure ReadFigure(const XmlText& xml, const pugi::xml_node& node, const pugi::xml_node& wearer) const;
    void ReadShapes(const XmlText& xml, const pugi::xml_node& parent, const Names& names, bool counts,
                    Figure& figure) const;
    Shape ReadShape(const XmlText& xml, const pugi::xml_node& node, const Names& names) const;
    void Draw(const Figure& figure, const Pose& pose, int scale, std::vector<Picture>& pictures) const;
    void Add(Toon& toon, const Shape& shape, const Figure& figure, const std::vector<Frame>& frames,
             const Bend& bend, const Frame& eye) const;
};

// Adds shapes to the figure and lines to its recipe, in the order of the nodes. Whatever is
// neither "hidden" nor "use" has to be a shape, or ReadShape throws. Once counts is false it stays
// so for everything further down, parts included.
void Figures::Private::ReadShapes(const XmlText& xml, const pugi::xml_node& parent, const Names& names,
                                  bool counts, Figure& figure) const {
    for (const auto& node : parent.children()) {
        const std::string_view kind = node.name();
        if (kind == "hidden") {  // hides what lies behind it, and isn't drawn
            ReadShapes(xml, node, names, false, figure);
        } else if (kind == "use") {
            const auto part = parts.find(node.attribute("part").value());
            if (part == parts.end())
                throw Mistake(xml.Place(node),
                              fmt::format("there is no part \"{}\"", node.attribute("part").value()));
            const auto& [partXml, partNode] = part->second;
            // The part's attributes are the defaults and those of the "use" replace them, so the
            // order matters. If the part says color="red" and the use says color="coat", where
            // coat stands for "blue" outside, a shape in the part with color="color" becomes blue.
            // Outer names reach the part in no other way.
            Names inner;
            for (const auto& attribute : partNode.attributes()) inner[attribute.name()] = attribute.value();
            for (const auto& attribute : node.attributes())
                inner[attribute.name()] = Resolve(attribute.value(), names);
            ReadShapes(*partXml, partNode, inner, counts, figure);
        } else {
            Shape shape = ReadShape(xml, node, names);
            shape.look.counts = counts;
            figure.shapes.push_back(shape);
            if (node.attribute("twice").as_bool()) figure.shapes.push_back(shape.Mirrored());

            // Values go in resolved, so one part used with two colours gives two recipes. The
            // colour follows as digits, because its name alone wouldn't show a change in the style
            // sheet.
            figure.recipe += fmt::format("{} {} ", kind, counts);
            for (const auto& attribute : node.attributes())
                figure.recipe += fmt::format("{}={} ", attribute.name(), Resolve(attribute.value(), names));
            const auto& color = shape.look.color;
            figure.recipe += fmt::format("{:02x}{:02x}{:02x}\n", color.r, color.g, color.b);
            AddPattern(shape.pattern, figure.recipe), AddPattern(shape.mask, figure.recipe);
        }
    }
}

// Only colour, pattern, mask and rings look through the names; the other attributes are taken as
// written.
Shape Figures::Private::ReadShape(const XmlText& xml, const pugi::xml_node& node, const Names& names) const {
    static const std::map<std::string_view, Shape::Form> kForms = {{"ball", Shape::Form::Ball},
                                                                   {"lathe", Shape::Form::Lathe},
                                                                   {"tube", Shape::Form::Tube},
                                                                   {"limb", Shape::Form::Limb}};
    // These values mark regions and are not colours to be seen. A shape without "dye" gets the
    // black one.
    static const std::map<std::string_view, Image::Pixel> kRegions = {{"", {0, 0, 0, 255}},
                                                                      {"skin", {255, 0, 0, 255}},
                                                                      {"hair", {0, 255, 0, 255}},
                                                                      {"clothes", {0, 0, 255, 255}},
                                                                      {"eyes", {255, 255, 255, 255}}};
    const std::string place = xml.Place(node);
    const auto given = [&](const char* attribute) {
        return Resolve(node.attribute(attribute).value(), names);
    };
    const auto form = kForms.find(node.name());
    if (form == kForms.end()) throw Mistake(place, fmt::format("there is no shape <{}>", node.name()));

    Shape shape;
    shape.form = form->second;
    shape.joint = node.attribute("on").value();
    shape.end = node.attribute("to").value();
    // This sets the whole frame, so "at" has to come after it or it would be lost.
    shape.place = Frame::Turned(ReadVector(xml, node, "turn"));
    shape.place.at = ReadVector(xml, node, "at");
    shape.size = ReadVector(xml, node, "size", {1, 1, 1});
    shape.flat = node.attribute("flat").as_float(1);
    shape.loose = node.attribute("loose").as_float();
    shape.sharp = node.attribute("sharp").as_bool();
    shape.pattern = given("pattern");
    shape.mask = given("mask");
    shape.aroundPattern = std::string_view(node.attribute("pattern-lies").value()) == "around";
    // Two numbers are enough for a ring and the others stay 0: "0 1, 2 1.5 1" gives 0 1 0 0 and 2
    // 1.5 1 0. Without the attribute there are no rings, which is allowed for a ball alone.
    std::istringstream rings(given("rings"));
    for (std::string text; std::getline(rings, text, ',');) {
        Shape::Ring ring{};
        if (std::sscanf(text.c_str(), "%f %f %f %f", &ring[0], &ring[1], &ring[2], &ring[3]) < 2)
            throw Mistake(place, "rings are numbers, with a comma between rings");
        shape.rings.push_back(ring);
    }
    if (shape.form != Shape::Form::Ball && shape.rings.size() < 2)
        throw Mistake(place, "needs at least two rings");

    const auto region = kRegions.find(node.attribute("dye").value());
    if (region == kRegions.end()) throw Mistake(place, "dye is skin, hair, clothes or eyes");
    shape.look.region = region->second;
    shape.look.color = ReadColor(node.attribute("color").as_string("white"), names, place);
    shape.look.shine = node.attribute("shine").as_float();
    shape.look.closed = shape.form != Shape::Form::Lathe && shape.mask.empty();
    // Shapes with the same "group", or without one the same colour as written, get the same
    // number. Keeping 24 bits makes it fit an int and never negative.
    const std::string group = node.attribute("group").as_string(node.attribute("color").value());
    shape.look.group = int(std::hash<std::string>()(group) & 0xffffff);
    return shape;
}

void Figures::Private::Add(Toon& toon, const Shape& shape, const Figure& figure,
                           const std::vector<Frame>& frames, const Bend& bend, const Frame& eye) const {
    // A copy, since the pattern depends on the face of this bend while the shape serves all poses.
    Toon::Look look = shape.look;
    const auto find = [&](const std::string& name) -> const Picture* {
        if (name.empty()) return nullptr;
        // The face's own variant wins: for "eyes" and the face "sad", "eyes_sad" is tried before
        // "eyes". The error below has no place in it; Figures::Draw catches it and adds the
        // figure's.
        auto pattern = patterns.find(name + "_" + bend.face);
        if (pattern == patterns.end()) pattern = patterns.find(name);
        if (pattern == patterns.end()) throw std::runtime_error("there is no pattern " + name);
        return &pattern->second;
    };
    if (const Picture* pattern = find(shape.pattern))
        look.pattern = &pattern->image, look.patternRegions = &pattern->regions;
    if (const Picture* mask = find(shape.mask)) look.mask = &mask->image;
    auto mesh = shape.MakeMesh(*figure.skeleton, frames, bend.sway, figure.zoom);
    // Normals are only turned, as the zoom would spoil their length.
    for (auto& corner : mesh.corners) {
        corner.place = eye.Turn(corner.place) * figure.zoom;
        corner.normal = eye.Turn(corner.normal);
    }
    toon.AddMesh(std::move(mesh.corners), mesh.columns, toon.AddLook(look));
}

void Figures::Private::Draw(const Figure& figure, const Pose& pose, int scale,
                            std::vector<Picture>& pictures) const {
    // Five views run from 180 degrees down to 0 in steps of 45, and each adds one to the pose's
    // number: from number 10 come "10-1" at 180 degrees and "14-1" at 0.
    const int ways = pose.allAround ? 5 : 1;
    for (int way = 0; way < ways; ++way) {
        const float yaw = pose.allAround ? 45.0f * (4 - way) : pose.yaw;
        const Frame eye = Frame::Turned({kLookDown, 0, 0}) * Frame::Turned({0, -yaw, 0});
        // The figure's name goes before those of the pose. Blanks part several names, and each
        // gets the picture; the pose's numbers are used only when there are no names.
        std::istringstream given(figure.name.empty() ? pose.names : figure.name);
        const std::vector<std::string> names{std::istream_iterator<std::string>(given), {}};
        std::vector<Picture> drawn;
        for (const Bend& bend : pose.frames) {
            // Equal frames are drawn once. The search ends at this frame at the latest, whose
            // index equals drawn.size(), so a lower index means a finished picture: with frames A,
            // B, A the third copies index 0. Each round has to add exactly one to drawn, as the
            // indices and the frame number in the name rest on it.
            const auto same = std::ranges::find(pose.frames, bend) - pose.frames.begin();
            if (size_t(same) < drawn.size()) {
                drawn.push_back(drawn[same]);
            } else {
                // The last value grows more slowly than the figure: about 1.5 at zoom 2.
                Toon toon(figure.width, figure.height, figure.origin, scale, std::pow(figure.zoom, 0.6f));
                // The height of the water takes the same zoom as the corners in Add, or it would
                // reach another part of the body once the figure is scaled.
                toon.SetWater(eye.Turn({0, 1, 0}), pose.water * figure.zoom);
                const auto frames = Pull(*figure.skeleton, bend);
                for (const Shape& shape : figure.shapes) Add(toon, shape, figure, frames, bend, eye);
                ToonPicture picture = toon.Finish();
                if (figure.round) CutRound(picture.colors, figure.round * scale);
                if (!figure.dyed) picture.regions = {};
                drawn.push_back({{}, std::move(picture.colors), std::move(picture.regions), {}});
            }
            const auto add = [&](std::string name) {
                // Copied, because further names and later equal frames need the same picture.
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

// Registers what one file offers to the others. Its figures wait for AddTasks, when all files are
// known.
void Figures::Private::ReadFile(const fs::path& file) {
    const XmlText& xml = texts.emplace_back(ReadXml(file));
    skeletons.merge(ReadSkeletons(xml));
    // The maps are shared by all files, so a part's name has to be unique in the whole folder,
    // though a wearer may have the same one.
    const auto add = [&](auto& list, const pugi::xml_node& node, auto&&... what) {
        if (!list.try_emplace(node.attribute("name").value(), what...).second)
            throw Mistake(xml.Place(node), "the name is taken");
    };
    for (const auto& set : xml.Root().children("poses")) add(poseSets, set, &xml);
    for (const auto& part : xml.Root().children("part")) add(parts, part, &xml, part);
    for (const auto& wearer : xml.Root().children("wearer")) add(wearers, wearer, wearer);
}

Figures::Private::Figure Figures::Private::ReadFigure(const XmlText& xml, const pugi::xml_node& node,
                                                      const pugi::xml_node& wearer) const {
    Figure figure;
    figure.place = xml.Place(node);
    figure.name = node.attribute("as").value();
    // With a wearer, the skeleton is the wearer's and the node's own attribute isn't looked at.
    const auto skeleton = skeletons.find((wearer ? wearer : node).attribute("skeleton").value());
    if (skeleton == skeletons.end()) throw Mistake(figure.place, "has no skeleton that exists");
    figure.skeleton = &skeleton->second;
    const std::string set = node.attribute("poses").as_string("person");
    const auto poses = poseSets.find(set);
    if (poses == poseSets.end()) throw Mistake(figure.place, "there are no poses " + set);
    figure.poses = ReadPoses(*poses->second, set);
    if (const auto size = node.attribute("size")) {  // width, height, and how far down the ground is
        // "128 160 140" gives a picture 128 wide and 160 high with its origin at 64, 140.
        const Vec3 v = ReadVector(size.value(), figure.place);
        figure.width = int(v.x), figure.height = int(v.y);
        figure.origin = {v.x / 2, v.z};
    }
    figure.zoom = node.attribute("zoom").as_float(1);
    figure.dyed = node.attribute("dyed").as_bool();
    figure.round = node.attribute("round").as_float();
    // The body's shapes don't count but still enter the recipe, so a change to the body also
    // changes the recipe of the clothes.
    if (wearer) ReadShapes(xml, wearer, {}, false, figure);
    ReadShapes(xml, node, {}, true, figure);

    std::ostringstream recipe;
    for (const auto& attribute : node.attributes()) recipe << attribute.name() << attribute.value();
    for (const Joint& joint : *figure.skeleton)
        recipe << joint.name << joint.parent << ' ' << joint.at.x << ' ' << joint.at.y << ' ' << joint.at.z;
    // Prints only the set in use, so that other poses in the same file leave this recipe alone.
    poses->second->Root().find_child_by_attribute("poses", "name", set.c_str()).print(recipe, "");
    figure.recipe += recipe.str();
    return figure;
}

// Colours and patterns have to be there before AddTasks, which reads colours and hashes patterns
// for the recipes. The two loops over the files stay apart so that a figure can use parts, poses
// and wearers of a later file.
Figures::Figures(const fs::path& folder, const Pictures& pictures) : m_private(new Private) {
    Private& all = *m_private;
    all.colors = pictures.Colors();
    for (const auto& file : FilesIn(folder, ".svg"))
        for (auto& picture : pictures.DrawDyed(file, kPatternScale))
            all.patterns[picture.name] = std::move(picture);
    const auto files = FilesIn(folder, ".xml");
    all.texts.reserve(files.size());  // others point at them
    for (const auto& file : files) all.ReadFile(file);
    for (const XmlText& xml : all.texts) AddTasks(xml);
}

// An atlas may have several names, and those of clothes one for each kind of wearer.
Figures::Task& Figures::AddTask(const char* atlasNames, const char* numbers) {
    Task& task = m_tasks.emplace_back();
    // Each number goes through all names: "A{n} B{n}" with "3 7" gives A3, B3, A7, B7. Callers
    // without a wearer pass "-", a single word, so that the names are taken once.
    std::istringstream wanted(numbers);
    for (std::string number; wanted >> number;) {
        std::istringstream names(atlasNames);
        for (std::string name; names >> name;)
            task.names.push_back(
                ReplaceAll(ReplaceAll(name, "{n}", number), "{plain}", gGameSysConst::C_DefaultFullPallet));
    }
    return task;
}

void Figures::AddTasks(const XmlText& xml) {
    Private& all = *m_private;
    // The index is noted before the figure joins the list, so it is the place the figure will get.
    // The recipes of a task's figures are strung together in order.
    const auto add = [&](Task& task, const pugi::xml_node& node, const pugi::xml_node& wearer = {}) {
        task.figures.push_back(int(all.figures.size()));
        task.recipe += all.figures.emplace_back(all.ReadFigure(xml, node, wearer)).recipe;
    };
    for (const auto& node : xml.Root().children("figure")) {
        const char* atlas = node.attribute("name").value();
        if (!*atlas) throw Mistake(xml.Place(node), "needs a name");
        // Without "for" there is one task, and the loop below finds no names. With it, each wearer
        // gets a task of its own, made from the same node on another body.
        if (!node.attribute("for")) add(AddTask(atlas, "-"), node);
        std::istringstream names(node.attribute("for").value());
        for (std::string name; names >> name;) {
            const auto wearer = all.wearers.find(name);
            if (wearer == all.wearers.end()) throw Mistake(xml.Place(node), "nobody is called " + name);
            add(AddTask(atlas, wearer->second.attribute("n").value()), node, wearer->second);
        }
    }
    for (const auto& node : xml.Root().children("atlas")) {
        // All figures inside go into this one task. No other task is added while the reference is
        // in use.
        Task& atlas = AddTask(node.attribute("name").value(), "-");
        for (const auto& figure : node.children("figure")) add(atlas, figure);
    }
}

// Stands after the definition of Private, which has to be complete where a smart pointer deletes
// it.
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
            // Errors from further down, such as a missing pattern, don't know which figure they
            // concern, so its place is added here.
            throw Mistake(figure.place, error.what());
        }
    }
    return pictures;
}

Packer::Output Figures::MakeAtlas(const std::string& name, std::vector<Picture> pictures, int scale) {
    constexpr size_t kFewestSpare = 20;                                     // are worth a sheet
    constexpr const char* kBrightens = "Unlit/Transparent Colored Bright";  // under the pointer
    // The partition moves pictures that pass the test to the front and returns the rest, so the
    // spare ones are those outside both ranges of poses. The pose is read from the first two
    // characters, 14 for "14-1", and is 0 when they give no number.
    const auto spare = std::ranges::stable_partition(pictures, [](const Picture& picture) {
        const auto pose = static_cast<E_Pose>(ParseNumber<int>(picture.name.substr(0, 2)).value_or(0));
        return pose < E_Pose::Prepare || (pose >= E_Pose::Sit && pose < E_Pose::shoot);
    });
    // With 25 spare pictures out of 60 there will be two sheets; with 12, or when all are spare,
    // one sheet takes everything.
    if (spare.size() < kFewestSpare || spare.size() == pictures.size())
        return ::MakeAtlas(name, std::move(pictures), scale, kBrightens);

    const std::string spareName = name + "_spare";
    // The spare pictures are copied before the erase below, which makes their range invalid.
    Packer::Output files = ::MakeAtlas(spareName, {spare.begin(), spare.end()}, scale);
    pictures.erase(spare.begin(), spare.end());
    files.merge(::MakeAtlas(name, std::move(pictures), scale, kBrightens));

    // Takes the list out of the files, so the spare sheet's own list isn't among the results. The
    // document keeps its own copy of the bytes.
    const auto read = [&](const std::string& atlas) {
        const auto bytes = std::move(files.extract(atlas + ".xml").mapped());
        pugi::xml_document list;
        list.load_buffer(bytes.data(), bytes.size());
        return list;
    };
    const pugi::xml_document list = read(name), spareList = read(spareName);
    // The main list names the second picture and takes over its entries, so that one list
    // describes both sheets.
    pugi::xml_node inner = list.document_element().append_child("spare");
    inner.append_attribute("picture") = (spareName + ".png").c_str();
    for (const auto& picture : spareList.document_element()) inner.append_copy(picture);
    std::ostringstream out;
    list.save(out, "  ", pugi::format_indent | pugi::format_no_declaration);
    // Puts the main list back under the name from which read took it.
    files[name + ".xml"].assign(out.view().begin(), out.view().end());
    return files;
}
