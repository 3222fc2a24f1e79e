#pragma once
// Ways between two points of a map, whose y grows downwards, directions and rectangles.
#include <optional>

#include "client/base/types/TPoint.h"

// What one jump remembers between its steps.
struct CMoveAdj {
    int Mode1_Shrink = 0;  // how high it goes; 0 until the first step decides by the distance
};

namespace g_Func {

// The point at a progress from 0 to 1.
TPoint MoveStraight(TPoint from, TPoint to, float progress);
TPoint MoveJumpParabola(TPoint from, TPoint to, float progress, CMoveAdj& jump);

// From 0 to 360 degrees; 0 points along x, 90 along y.
float CountAngle(Vec2 from, Vec2 to);
float AngleToRadians(float degrees);

// The rectangle between two corners, whichever they are, and what two rectangles have in common.
Rect MakeAvailableRect(Vec2 corner, Vec2 opposite);
std::optional<Rect> CalcOverlapRect(const Rect& first, const Rect& second);
// Whether a corner or the centre of `second` lies in `first`, whose far edges don't count; and that either
// way round. Two bars that cross have neither.
bool mRectOverlap(const Rect& first, const Rect& second);
bool RectInRect(const Rect& first, const Rect& second);

}  // namespace g_Func
