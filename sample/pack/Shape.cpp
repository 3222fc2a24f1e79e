#include "sample/pack/Shape.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <numbers>
#include <stdexcept>

namespace {

using Form = Shape::Form;
using Ring = Shape::Ring;

constexpr float kPi = std::numbers::pi_v<float>;

Vec3 Cross(Vec3 a, Vec3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }
float Dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }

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

std::vector<Loop> MakeLoops(const Shape& shape, const Skeleton& skeleton, const std::vector<Frame>& frames,
                            Vec3 sway) {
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

}  // namespace

Shape Shape::Mirrored() const {
    Shape shape = *this;
    for (std::string* name : {&shape.joint, &shape.end})
        if (const auto at = name->find("-left"); at != name->npos) name->replace(at, 5, "-right");
    Frame& to = shape.place;
    to.at.x *= -1, to.x.y *= -1, to.x.z *= -1, to.y.x *= -1, to.z.x *= -1;
    if (form == Form::Tube)
        for (Ring& ring : shape.rings) ring[0] *= -1;
    return shape;
}

Shape::Mesh Shape::MakeMesh(const Skeleton& skeleton, const std::vector<Frame>& frames, Vec3 sway,
                            float zoom) const {
    const auto loops = MakeLoops(*this, skeleton, frames, sway);
    const int rows = int(loops.size());

    // Patterns lie on the front, or go around with the front in their middle. The back is so far beyond them
    // that nothing of them shows between.
    constexpr float kBeyond = 1e4f;
    float widest = 0;
    for (const Loop& loop : loops) widest = std::max(widest, loop.across.Length());
    const int around = std::clamp(int(8 + widest * zoom), 10, 30);
    std::vector<Toon::Corner> corners;
    for (int row = 0; row < rows; ++row) {
        const Loop& loop = loops[row];
        for (int column = 0; column <= around; ++column) {
            const float angle = 2 * kPi * column / around - kPi;
            const float x = std::sin(angle), z = std::cos(angle);
            Toon::Corner corner;
            corner.place = loop.center + loop.across * x + loop.out * z;
            corner.pattern.y = loop.down;
            corner.pattern.x = aroundPattern
                                   ? float(column) / around
                                   : 0.5f + 0.5f * x * loop.across.Length() / std::max(widest, 0.01f) +
                                         (z < -0.01f ? kBeyond : 0);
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
    return {std::move(corners), columns};
}
