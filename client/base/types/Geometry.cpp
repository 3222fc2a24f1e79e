/*
 * Works out positions on the way of a walk or a jump, angles, and how rectangles meet. A jump is
 * the straight way plus a height, and RectInRect is mRectOverlap asked both ways.
 */
#include "client/base/types/Geometry.h"

#include <algorithm>
#include <cmath>
#include <numbers>

TPoint g_Func::MoveStraight(TPoint from, TPoint to, float progress) {
    const float done = Clamp01(progress);
    const auto between = [done](int a, int b) {
        // Rounds down below zero too: 7.5 becomes 7, and -7.5 becomes -8.
        return static_cast<int>(std::floor(static_cast<float>(a) + done * static_cast<float>(b - a)));
    };
    return {between(from.x, to.x), between(from.y, to.y)};
}

TPoint g_Func::MoveJumpParabola(TPoint from, TPoint to, float progress, CMoveAdj& jump) {
    if (from == to) return to;
    // Half the distance, but at least 100. Later steps keep it, so each new jump has to start from
    // 0.
    if (jump.Mode1_Shrink == 0) jump.Mode1_Shrink = std::max(static_cast<int>(from.GetDistance(to)) / 2, 100);

    // In percent of a half turn, for every tenth of the way.
    constexpr double kTurn[] = {0, 12, 23, 33, 42, 50, 58, 67, 77, 88, 100, 100};
    const float done = Clamp01(progress);
    const int tenth = static_cast<int>(done * 100) / 10;
    // At a quarter of the way, tenth is 2 and turn lies midway between 23 and 33, at 28; a jump of
    // 100 is then 77 high.
    const double turn = std::lerp(kTurn[tenth], kTurn[tenth + 1], done * 10 - tenth);
    const double height = std::floor(std::sin(turn / 100 * std::numbers::pi) * jump.Mode1_Shrink);

    const TPoint ground = MoveStraight(from, to, progress);
    return {ground.x, ground.y - static_cast<int>(height)};
}

float g_Func::CountAngle(Vec2 from, Vec2 to) {
    const Vec2 way = to - from;
    const float degrees = std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>;
    // atan2 gives -180 to 180, so straight against y is -90 and becomes 270.
    return degrees < 0 ? degrees + 360 : degrees;
}

float g_Func::AngleToRadians(float degrees) { return degrees * std::numbers::pi_v<float> / 180; }

Rect g_Func::MakeAvailableRect(Vec2 corner, Vec2 opposite) {
    return {std::min(corner.x, opposite.x), std::min(corner.y, opposite.y), std::max(corner.x, opposite.x),
            std::max(corner.y, opposite.y)};
}

std::optional<Rect> g_Func::CalcOverlapRect(const Rect& first, const Rect& second) {
    // Without this, rectangles that lie apart would give one with its edges swapped.
    if (!first.Overlaps(second)) return std::nullopt;
    return Rect{std::max(first.left, second.left), std::max(first.bottom, second.bottom),
                std::min(first.right, second.right), std::min(first.top, second.top)};
}

bool g_Func::mRectOverlap(const Rect& first, const Rect& second) {
    const auto [left, bottom, right, top] = second;
    const Vec2 points[] = {{left, bottom}, {right, bottom}, {left, top}, {right, top}, second.Center()};
    return std::ranges::any_of(
        points, [&](Vec2 p) { return first.Contains(p) && p.x < first.right && p.y < first.top; });
}

bool g_Func::RectInRect(const Rect& first, const Rect& second) {
    // Both ways, since a small rectangle within a large one may hold none of the large one's
    // points.
    return mRectOverlap(first, second) || mRectOverlap(second, first);
}
