#pragma once
// Where riders sit, in the pictures of vehicles and of pets that can be ridden.
#include <array>
#include <span>
#include <string_view>

#include "engine/core/Math.h"

struct rSeat {
    static constexpr int kSeats = 4, kBodies = 4, kDirections = 8;

    // By body kind and direction, both from 1.
    std::array<std::array<Vec2, kDirections + 1>, kBodies + 1> SitPosition{};

    // (0, 0) when there is no such body or direction.
    Vec2 At(int body, int direction) const;
    // Takes one coordinate for a body from the fields of a line, one for each direction. Missing ones stay.
    void Set(int body, float Vec2::* coordinate, std::span<const std::string_view> fields);
    // A table gives a seat in eight lines: x and y for each body.
    void SetLine(int line, std::span<const std::string_view> fields);
};
