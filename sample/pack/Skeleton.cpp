/*
 * Reads skeletons and poses from XML and works out where the joints of a bent skeleton are.
 * ReadSkeletons lists each parent before its children, and Pull depends on that order to place all
 * joints in a single pass. ReadPoses makes a Bend for each picture, whose entries Pull looks up by
 * the names of the joints.
 */
#include "sample/pack/Skeleton.h"

#include <cmath>
#include <cstdio>
#include <functional>
#include <iterator>
#include <numbers>
#include <sstream>

#include "sample/pack/Packer.h"

// The rightmost turn is done first. 90 about y brings z to x, so the figure looks to its left; 90
// about x tips y forward to z.
Frame Frame::Turned(Vec3 degrees) {
    const auto part = [](float angle, auto&& make) {
        angle *= std::numbers::pi_v<float> / 180;
        return make(std::cos(angle), std::sin(angle));
    };
    const Frame z =
        part(degrees.z, [](float c, float s) { return Frame{{c, s, 0}, {-s, c, 0}, {0, 0, 1}, {}}; });
    const Frame x =
        part(degrees.x, [](float c, float s) { return Frame{{1, 0, 0}, {0, c, s}, {0, -s, c}, {}}; });
    const Frame y =
        part(degrees.y, [](float c, float s) { return Frame{{c, 0, -s}, {0, 1, 0}, {s, 0, c}, {}}; });
    return y * x * z;
}

// Frames come out in the order of the skeleton, in the space of the figure. Names in the bend that
// no joint has are passed over.
std::vector<Frame> Pull(const Skeleton& skeleton, const Bend& bend) {
    std::vector<Frame> frames;
    frames.reserve(skeleton.size());
    for (const Joint& joint : skeleton) {
        const auto turn = bend.turns.find(joint.name), move = bend.moves.find(joint.name);
        Frame frame = Frame::Turned(turn == bend.turns.end() ? Vec3{} : turn->second);
        // Stretches along the joint's own axes, after its turn. Children inherit it: with a size
        // of 2,1,1 a child at 3,0,0 lands 6 away.
        if (const auto size = bend.sizes.find(joint.name); size != bend.sizes.end())
            frame.x = frame.x * size->second.x, frame.y = frame.y * size->second.y,
            frame.z = frame.z * size->second.z;
        frame.at = joint.at + (move == bend.moves.end() ? Vec3{} : move->second);
        // The parent's frame must be finished already, which holds as long as parents stand first.
        frames.push_back(joint.parent < 0 ? frame : frames[joint.parent] * frame);
    }
    return frames;
}

Vec3 ReadVector(const std::string& text, const std::string& place) {
    Vec3 v;
    char rest = 0;
    // The last field catches anything after the third number: "1,2,3x" counts 4 and is refused,
    // like "1,2" with 2.
    const int count = std::sscanf(text.c_str(), "%f,%f,%f%c", &v.x, &v.y, &v.z, &rest);
    if (count == 1 && text.find(',') == text.npos) return {v.x, v.x, v.x};
    if (count != 3) throw Mistake(place, "\"" + text + "\" should be three numbers, as in 1,2,3");
    return v;
}

// The fallback is for a lacking attribute only; an empty one is a Mistake.
Vec3 ReadVector(const XmlText& xml, const pugi::xml_node& node, const char* attribute, Vec3 fallback) {
    const auto value = node.attribute(attribute);
    return value ? ReadVector(value.value(), xml.Place(node)) : fallback;
}

std::map<std::string, Skeleton> ReadSkeletons(const XmlText& xml) {
    std::map<std::string, Skeleton> skeletons;
    for (const auto& node : xml.Root().children("skeleton")) {
        // A second skeleton of the same name adds its joints to the first.
        Skeleton& skeleton = skeletons[node.attribute("name").value()];
        const std::function<void(const pugi::xml_node&, int)> add = [&](const pugi::xml_node& above,
                                                                        int parent) {
            for (const auto& joint : above.children("joint")) {
                skeleton.push_back({joint.attribute("name").value(), parent, ReadVector(xml, joint, "at")});
                // The index is taken right after the joint is added, before its own children
                // lengthen the list. A hip with two legs of two joints has the second leg at 3,
                // with parent 0.
                add(joint, int(skeleton.size()) - 1);
            }
        };
        add(node, -1);
    }
    return skeletons;
}

std::vector<Pose> ReadPoses(const XmlText& xml, const std::string& name) {
    const auto set = xml.Root().find_child_by_attribute("poses", "name", name.c_str());
    if (!set) throw Mistake(xml.Place(xml.Root()), "there are no poses called " + name);

    // What a frame doesn't say, its pose says for all of them.
    const auto read = [&](Bend bend, const pugi::xml_node& node) {
        // The bend is a copy, so a frame can override its pose without touching the next frame.
        for (const auto& attribute : node.attributes()) {
            const std::string key = attribute.name(), value = attribute.value();
            // These belong to the pose itself. Any key not dealt with here or below counts as a
            // joint to turn.
            if (key == "name" || key == "as" || key == "number" || key == "yaw" || key == "size" ||
                key == "water")
                continue;
            if (key == "face")
                bend.face = value;
            else if (key == "sway")
                bend.sway = ReadVector(value, xml.Place(node));
            else if (key.ends_with(".at"))
                bend.moves[key.substr(0, key.size() - 3)] = ReadVector(value, xml.Place(node));
            else if (key.ends_with(".size"))
                bend.sizes[key.substr(0, key.size() - 5)] = ReadVector(value, xml.Place(node));
            else
                bend.turns[key] = ReadVector(value, xml.Place(node));
        }
        return bend;
    };
    std::vector<Pose> poses;
    for (const auto& node : set.children("pose")) {
        // "3 7" gives both numbers; without the attribute the list is empty.
        std::istringstream numbers(node.attribute("number").value());
        // The values follow the order of the fields in Pose. Any yaw, even 0, means a single side.
        Pose pose{node.attribute("as").value(),
                  {std::istream_iterator<int>(numbers), {}},
                  !node.attribute("yaw"),
                  node.attribute("yaw").as_float(),
                  node.attribute("size").as_float(1),
                  node.attribute("water").as_float(-1e9f),
                  {}};
        const Bend common = read({}, node);
        for (const auto& frame : node.children("frame")) pose.frames.push_back(read(common, frame));
        // A pose without frames is one picture of its own, so `frames` is never empty.
        if (pose.frames.empty()) pose.frames.push_back(common);
        poses.push_back(std::move(pose));
    }
    return poses;
}
