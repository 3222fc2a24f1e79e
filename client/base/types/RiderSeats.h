#pragma once
// Where a rider sits, by the kind of his body (gRoleConst::RoleSex) and his direction.
#include <array>
#include <cstdint>

#include "engine/core/Math.h"

struct RiderSeats {
    using Row = std::array<int8_t, 8>;  // directions 0 to 7
    using Grid = std::array<Row, 4>;    // bodies 1 to 4
    static constexpr Grid Alike(Row row) { return {row, row, row, row}; }
    static constexpr Grid Always(int8_t v) { return Alike({v, v, v, v, v, v, v, v}); }

    Grid x{}, y{};

    // (0, 0) when there is no such body or direction.
    constexpr Vec2 At(int body, int direction) const {
        if (body < 1 || body > 4 || direction < 0 || direction > 7) return {};
        return {float(x[body - 1][direction]), float(y[body - 1][direction])};
    }
};
