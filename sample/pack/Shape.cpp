/*
 * Turns a modelled shape into a grid of corners around a bent skeleton. MakeMesh first has
 * MakeLoops build the shape as a row of oval loops in the space of the figure; a lathe with an
 * `end` goes on through FollowLegs, while tubes and limbs become paths that Wrap surrounds with
 * loops. MakeMesh then samples every loop at the same number of angles and takes the normals from
 * neighbouring corners. Joints are found by name in the skeleton and by index in the frames, so
 * both must belong together.
 */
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

// Works one way only: "hand-left" becomes "hand-right", but a name with "-right" stays as it is. A
// joint in the middle keeps its name too, so a mirrored shape still hangs on it.
std::string OtherSide(std::string joint) {
    if (const auto at = joint.find("-left"); at != joint.npos) joint.replace(at, 5, "-right");
    return joint;
}

// A ring in the space of the figure, on the way to becoming a mesh.
struct Loop {
    // A corner at some angle lies at center + across * sin + out * cos, so `out` is the front of
    // the loop.
    Vec3 center, across, out;  // with their radii
    // Runs from the first loops to the last, down in a ball and up in a lathe; the normals at the
    // tips depend on it.
    Vec3 along;
    float down = 0;       // from 0 at its top to 1 at its bottom
    Vec3 apart;           // how far its left half lies from the center, and its right half on the other side
    bool inside = false;  // it is dim there
};

// Gives b at t = 0 and c at t = 1; a and d only shape the slopes. It can overshoot: 1, 0, 0, 1
// gives -0.125 halfway, which is why radii are clamped after refining.
float Curve(float a, float b, float c, float d, float t) {  // through b and c
    return 0.5f *
           (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * t * t + (3 * b - a - 3 * c + d) * t * t * t);
}

// Puts `steps` rings in place of each gap, so n rings become (n - 1) * steps + 1: 4 rings in 3
// steps make 10. At the ends, where a neighbour is lacking, the end ring stands in for it.
std::vector<Ring> Refine(const std::vector<Ring>& rings, int steps) {
    if (rings.empty()) return {};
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
    // The steps stop short of t = 1, so the last ring has to be added itself.
    fine.push_back(rings.back());
    return fine;
}

Vec3 PointOf(const Ring& ring) { return {ring[0], ring[1], ring[2]}; }

// Rings around a path of points with radii; both ends are round.
std::vector<Loop> Wrap(const std::vector<Ring>& path, float flat, const std::function<Vec3(Vec3)>& outwards) {
    std::vector<Loop> loops;
    const auto point = [&](size_t i) { return PointOf(path[i]); };
    const auto add = [&](Vec3 center, Vec3 along, float radius) {
        // Where the path runs straight outwards the cross product vanishes and gives no direction;
        // the figure's z, then a fixed x, take over.
        const Vec3 out = outwards(center);
        Vec3 across = Direction(Cross(along, out));
        if (across == Vec3{}) across = Direction(Cross(along, {0, 0, 1}));
        if (across == Vec3{}) across = {1, 0, 0};
        // `out` is what remains of outwards at a right angle to the path, and `flat` thins the
        // loop that way. The 0 for `down` is filled in once all loops are there.
        loops.push_back(
            {center, across * radius, Direction(Cross(across, along)) * (radius * flat), along, 0});
    };
    for (size_t i = 0; i < path.size(); ++i) {
        // The direction goes from the point before to the point after, so that loops at a bend
        // lean halfway; at the ends the point itself replaces the lacking neighbour.
        const Vec3 along = Direction(point(std::min(i + 1, path.size() - 1)) - point(i > 0 ? i - 1 : 0));
        const float radius = std::max(0.0f, path[i][3]);
        // Three smaller loops close the end. With radius 2 and flat 1 they lie 2, 1.8 and 1.2
        // before the point, with radii 0, 0.87 and 1.6. The other end has them in reverse order.
        if (i == 0)
            for (const float t : {1.0f, 0.9f, 0.6f})
                add(point(i) - along * (radius * t * flat), along, radius * std::sqrt(1 - t * t));
        add(point(i), along, radius);
        if (i + 1 == path.size())
            for (const float t : {0.6f, 0.9f, 1.0f})
                add(point(i) + along * (radius * t * flat), along, radius * std::sqrt(1 - t * t));
    }
    // Counts loops, caps included, rather than length. One point already makes seven loops, so the
    // divisor isn't zero.
    for (size_t i = 0; i < loops.size(); ++i) loops[i].down = float(i) / (loops.size() - 1);
    return loops;
}

// The points along the bones from one joint to another that hangs on it.
std::vector<Ring> Bones(const Skeleton& skeleton, const std::vector<Frame>& frames, int top, int end) {
    // Parents are only known upwards, so the walk starts at the end and the list is reversed. Each
    // bone becomes 8 steps, whatever its length.
    std::vector<Ring> bones;
    for (int i = end; i >= 0; i = skeleton[i].parent) {
        bones.push_back({frames[i].at.x, frames[i].at.y, frames[i].at.z, 0});
        if (i == top) break;
    }
    std::ranges::reverse(bones);
    return Refine(bones, 8);
}

// A skirt goes where the legs go: each ring keeps its place along them, and is drawn out as far as they part.
void FollowLegs(std::vector<Loop>& loops, const Skeleton& skeleton, const std::vector<Frame>& frames, int hip,
                int leftFoot, int rightFoot) {
    constexpr float kBend = 6;  // units within which it turns from the hip to the legs
    constexpr float kLeg = 6;   // from the bone to the cloth that lies on a leg
    // Climbs from the foot to the joint that hangs directly on the hip, so the line starts at the
    // top of the leg and not at the hip itself.
    const auto leg = [&](const std::vector<Frame>& pose, int foot) {
        int top = foot;
        while (top >= 0 && skeleton[top].parent != hip) top = skeleton[top].parent;
        if (top < 0) throw std::runtime_error(skeleton[foot].name + " doesn't hang on " + skeleton[hip].name);
        return Bones(skeleton, pose, top, foot);
    };
    // Heights are measured on the unbent skeleton, the one the skirt is modelled on. The index
    // found there is then used on both bent legs, so the right leg needs as many joints as the
    // left.
    const auto standing = Pull(skeleton, {});
    const auto rest = leg(standing, leftFoot), left = leg(frames, leftFoot), right = leg(frames, rightFoot);
    const auto middle = [&](size_t i) { return (PointOf(left[i]) + PointOf(right[i])) * 0.5f; };
    const auto half = [&](size_t i) { return (PointOf(left[i]) - PointOf(right[i])) * 0.5f; };
    const auto height = [&](size_t i) { return rest[i][1] - standing[hip].at.y; };  // above the hip
    const Frame& body = frames[hip];
    const float apart = rest.front()[0];
    for (Loop& loop : loops) {
        const Vec3 fromHip = loop.center - body.at;
        const float at = Dot(fromHip, body.y);
        // What is above the top of the legs stays stiff with the body.
        if (at >= height(0)) continue;
        size_t i = 1;
        while (i + 1 < rest.size() && height(i) > at) ++i;
        // Heights of -4 and -6 around a loop at -5 give 0.5. Under the last point the last piece
        // is simply prolonged.
        const float part = (height(i - 1) - at) / (height(i - 1) - height(i));  // beyond 1 under the feet
        const auto between = [&](const auto& of) { return of(i - 1) + (of(i) - of(i - 1)) * part; };

        const Vec3 center = between(middle);
        // Halfway between the direction from the top of the legs and that of the piece here, which
        // softens the turn at a knee.
        const Vec3 legs = Direction(Direction(center - middle(0)) + Direction(middle(i) - middle(i - 1)));
        // 3 units below the top of the legs the loop has turned half of the way, so the cloth
        // doesn't crease at the hip.
        const float turned = std::min(1.0f, (height(0) - at) / kBend);
        const Vec3 down = Direction(body.y * (turned - 1) + legs * turned);
        const Vec3 across = Direction(body.x - down * Dot(body.x, down));
        // Cloth hanging straight down (down.y = -1) gives 0, a slope of -0.75 gives 0.5, and from
        // -0.5 on it lies fully and takes the radius of a leg.
        const float lies = std::clamp(2 + 2 * down.y, 0.0f, 1.0f);  // rather than hangs
        const auto radius = [&](Vec3 hanging) { return hanging.Length() * (1 - lies) + kLeg * lies; };
        // Keeps what the loop was off the body's axis, such as its shift forward.
        loop.center = center + fromHip - body.y * at;
        loop.across = across * radius(loop.across);
        loop.out = Cross(down, across) * radius(loop.out);
        loop.along = down * -1;
        // A hanging loop is modelled wide enough for legs at rest, so that distance is taken off:
        // legs still 5 from the middle give 5 - 5 = 0. A lying loop has only the radius of a leg
        // and needs the whole distance.
        loop.apart = between(half) - across * (apart * (1 - lies));
    }
    // Nobody looks up a skirt.
    Loop rim = loops.front();
    rim.inside = true, rim.down = 1.01f;  // just beyond its pattern
    Loop floor = rim;
    // The rim repeats the hem, and the floor, one unit further in and almost a point, closes it.
    // `apart` is cleared, or the floor would be torn in two.
    floor.center += floor.along;
    floor.across = floor.across * 0.01f, floor.out = floor.out * 0.01f, floor.apart = {};
    loops.insert(loops.begin(), {floor, rim});
}

std::vector<Loop> MakeLoops(const Shape& shape, const Skeleton& skeleton, const std::vector<Frame>& frames,
                            Vec3 sway) {
    const auto indexOf = [&](const std::string& name) {
        const auto joint = std::ranges::find(skeleton, name, &Joint::name);
        if (joint == skeleton.end()) throw std::runtime_error("there is no joint " + name);
        return int(joint - skeleton.begin());
    };
    const int joint = indexOf(shape.joint);
    // The shape's own frame is inside that of its joint, so it moves, turns and grows with it.
    const Frame place = frames[joint] * shape.place;
    std::vector<Loop> loops;
    switch (shape.form) {
        case Form::Ball:
            // Thirteen loops from pole to pole at equal angles; `size` holds radii. Row 6 is the
            // widest, with `down` at 0.5.
            for (int row = 0; row <= 12; ++row) {
                const float angle = kPi * row / 12;
                loops.push_back({place.Place({0, std::cos(angle) * shape.size.y, 0}),
                                 place.x * (std::sin(angle) * shape.size.x),
                                 place.z * (std::sin(angle) * shape.size.z), place.y * -1,
                                 (1 - std::cos(angle)) / 2});
            }
            break;
        case Form::Lathe: {  // height, radius, forward
            // Rings go from the bottom up and need two different heights. From 0 to 20, a ring at
            // 5 is 0.75 down.
            const float bottom = shape.rings.front()[0], top = shape.rings.back()[0];
            const int steps = shape.end.empty() ? 3 : 6;
            for (const Ring& ring : shape.sharp ? shape.rings : Refine(shape.rings, steps)) {
                const float radius = std::max(0.0f, ring[1]), down = (top - ring[0]) / (top - bottom);
                loops.push_back({place.Place({0, ring[0], ring[2]}), place.x * radius,
                                 place.z * (radius * shape.flat), place.y, down});
            }
            // `end` names the left foot; the right one is found through its name.
            if (!shape.end.empty())
                FollowLegs(loops, skeleton, frames, joint, indexOf(shape.end), indexOf(OtherSide(shape.end)));
            // The square holds the top still and lets the hem swing most: halfway down it moves a
            // quarter as far. This comes after FollowLegs, which measures heights from unswayed
            // centers.
            for (Loop& loop : loops) loop.center += sway * (shape.loose * loop.down * loop.down);
            break;
        }
        case Form::Tube: {  // x, y, z, radius
            auto path = Refine(shape.rings, 3);
            for (size_t i = 0; i < path.size(); ++i) {
                const float t = float(i) / (path.size() - 1);
                const Vec3 at = place.Place(PointOf(path[i])) + sway * (shape.loose * t * t);
                path[i] = {at.x, at.y, at.z, path[i][3]};
            }
            // Outwards is away from the joint, so a flat tube lies against what is around it.
            loops = Wrap(path, shape.flat, [&](Vec3 at) { return Direction(at - frames[joint].at); });
            break;
        }
        case Form::Limb: {  // how far along, radius
            // A limb follows its bones alone; neither `place` nor sway moves it.
            const auto line = Bones(skeleton, frames, joint, indexOf(shape.end));
            std::vector<Ring> path;
            for (const Ring& ring : Refine(shape.rings, 3)) {
                // Every bone takes an equal share: with two bones there are 17 points, and 0.5
                // falls on point 8, the joint between them. At 1 the index stops at 15 and the
                // fraction becomes 1, so i + 1 stays within the line.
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

// Flips the frame on both sides, so a turn of 30 degrees about z becomes -30 and it remains a
// turn, not a reflection. Balls and lathes are alike on both sides of their own x; the points of a
// tube aren't, so theirs are flipped as well.
Shape Shape::Mirrored() const {
    Shape shape = *this;
    for (std::string* name : {&shape.joint, &shape.end}) *name = OtherSide(*name);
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
    // One number for all loops, as the grid needs rows of equal length. A radius of 6 at zoom 2
    // gives 20.
    const int around = std::clamp(int(8 + widest * zoom), 10, 30);
    std::vector<Toon::Corner> corners;
    for (int row = 0; row < rows; ++row) {
        const Loop& loop = loops[row];
        // The last column repeats the place of the first, so that a pattern going around can end
        // at 1 where it began at 0.
        for (int column = 0; column <= around; ++column) {
            const float angle = 2 * kPi * column / around - kPi;
            const float x = std::sin(angle), z = std::cos(angle);
            Toon::Corner corner;
            corner.place = loop.center + loop.across * x + loop.out * z;
            // Each half of the loop moves whole to its own leg. The side is chosen by the oval's
            // outward direction, hence the division by the squared radii.
            if (loop.apart != Vec3{}) {
                const Vec3 outwards = loop.across * (x / loop.across.LengthSquared()) +
                                      loop.out * (z / loop.out.LengthSquared());
                corner.place += loop.apart * (Dot(outwards, loop.apart) > 0 ? 1.0f : -1.0f);
            }
            corner.pattern.y = loop.down;
            // Seen flat from the front, a loop half as wide as the widest covers 0.25 to 0.75. The
            // small margin on z keeps the corners at the very sides with the front despite
            // rounding.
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
            // Columns wrap, so the first and the last get the same normal and no seam shows; rows
            // stop at the ends. All places must be set before this reads them.
            const auto at = [&](int r, int c) {
                return corners[size_t(std::clamp(r, 0, rows - 1)) * columns + (c + around) % around].place;
            };
            Toon::Corner& corner = corners[size_t(row) * columns + column];
            Vec3 normal = Direction(
                Cross(at(row, column + 1) - at(row, column - 1), at(row + 1, column) - at(row - 1, column)));
            const Vec3 out = corner.place - loops[row].center;
            // At a point the neighbours in the row coincide and give no normal, so the direction
            // of the loops serves, reversed at the first row.
            const bool tip = out.LengthSquared() < 1e-4f;
            if (loops[row].inside)
                normal = {};
            else if (tip)
                normal = loops[row].along * (row == 0 ? -1 : 1);
            else if (Dot(normal, out) < 0)
                normal = normal * -1;
            corner.normal = normal;
        }
    }
    return {std::move(corners), columns};
}
