/*
 * Keeps one seat position for each body kind and direction, filled from table lines that carry one
 * coordinate each.
 */
#include "client/base/data/rSeat.h"

#include "client/base/types/Numbers.h"

Vec2 rSeat::At(int body, int direction) const {
    const bool known = body >= 1 && body <= kBodies && direction >= 1 && direction <= kDirections;
    return known ? SitPosition[body][direction] : Vec2{};
}

void rSeat::Set(int body, float Vec2::* coordinate, std::span<const std::string_view> fields) {
    const int given = std::min<int>(fields.size(), kDirections);
    // Fields after the eighth are ignored, and one that isn't a number counts as 0.
    for (int i = 0; i < given; ++i)
        SitPosition.at(body)[i + 1].*coordinate = ParseNumber<float>(fields[i]).value_or(0);
}

void rSeat::SetLine(int line, std::span<const std::string_view> fields) {
    Set(line / 2 + 1, line % 2 ? &Vec2::y : &Vec2::x, fields);
}
