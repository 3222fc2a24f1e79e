/*
 * Holds a pair of whole numbers that converts to and from the engine's Vec2, compares with either
 * kind, and can be a key in unordered containers.
 */
#pragma once
// A place on a map, or a size, in whole units.
#include <functional>
#include <string>

#include "client/base/types/Format.h"
#include "engine/core/Math.h"

struct TPoint {
    int x = 0, y = 0;
    static const TPoint zero, One, _1X2, _2X1, _2X2;  // the latter: wide X high

    static TPoint Round(Vec2 place) { return {RoundEven(place.x), RoundEven(place.y)}; }
    constexpr Vec2 ToV2() const { return {static_cast<float>(x), static_cast<float>(y)}; }
    float GetDistance(TPoint other) const { return (ToV2() - other.ToV2()).Length(); }
    std::string ToString() const { return Format("x:{0},y:{1}", x, y); }

    constexpr bool operator==(const TPoint&) const = default;
    // Compares exactly as floats, so a place with a fraction equals no point.
    constexpr bool operator==(Vec2 place) const { return ToV2() == place; }
};

// The class is incomplete inside its own body, so its constants can only be defined after it.
inline constexpr TPoint TPoint::zero{}, TPoint::One{1, 1};
inline constexpr TPoint TPoint::_1X2{1, 2}, TPoint::_2X1{2, 1}, TPoint::_2X2{2, 2};

template <>
struct std::hash<TPoint> {
    size_t operator()(TPoint p) const noexcept {
        // The cast to 32 bits keeps a negative y out of the upper half: without it, y = -1 would
        // fill all 64 bits and every x would hash alike.
        return std::hash<uint64_t>()(uint64_t{static_cast<uint32_t>(p.x)} << 32 | static_cast<uint32_t>(p.y));
    }
};
