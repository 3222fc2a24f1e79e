#pragma once
// Bodies that can be bent: joints that hang on each other, and poses that turn them.
#include <map>
#include <string>
#include <vector>

#include "engine/core/Math.h"
#include "engine/resource/XmlText.h"

// A place and a direction in space. x runs to the left hand of the figure, y up, z to where it looks.
struct Frame {
    Vec3 x{1, 0, 0}, y{0, 1, 0}, z{0, 0, 1}, at;

    Vec3 Turn(Vec3 v) const { return x * v.x + y * v.y + z * v.z; }
    Vec3 Place(Vec3 v) const { return at + Turn(v); }
    Frame operator*(const Frame& inner) const {
        return {Turn(inner.x), Turn(inner.y), Turn(inner.z), Place(inner.at)};
    }
    static Frame Turned(Vec3 degrees);  // about z, then x, then y
};

struct Joint {
    std::string name;
    int parent = -1;  // stands before it in the list
    Vec3 at;          // in the parent's frame
};
using Skeleton = std::vector<Joint>;

// One picture of a pose: what each joint does, and what the face does.
struct Bend {
    std::map<std::string, Vec3> turns, moves, sizes;  // by joint; degrees, units, times the usual size
    Vec3 sway;                                        // how far loose ends hang away
    std::string face;                                 // of several faces: "closed"
    bool operator==(const Bend&) const = default;
};

struct Pose {
    std::string names;         // of its pictures, with blanks between; empty when they are numbered
    std::vector<int> numbers;  // of its first picture; several when the same pictures serve several poses
    bool allAround = true;     // drawn from five sides, from behind to the front; otherwise from one
    float yaw = 0;             // of that one side, 90 looks left
    float size = 1;            // of the picture, times that of the other poses
    float water = -1e9f;       // how high it stands; it hides what is in it
    std::vector<Bend> frames;
};

// Where all joints are.
std::vector<Frame> Pull(const Skeleton& skeleton, const Bend& bend);

std::map<std::string, Skeleton> ReadSkeletons(const XmlText& xml);
std::vector<Pose> ReadPoses(const XmlText& xml, const std::string& name);
// "1,2,3"; a single number stands for all three.
Vec3 ReadVector(const XmlText& xml, const pugi::xml_node& node, const char* attribute, Vec3 fallback = {});
Vec3 ReadVector(const std::string& text, const std::string& place);
