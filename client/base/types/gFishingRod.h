#pragma once
// Where a figure holds its fishing rod.
#include <cstdint>
#include <optional>

#include "engine/core/Math.h"

namespace gFishingRod {

struct RodPlace {
    std::optional<Vec2> Position;  // nothing on a vehicle that isn't known: the rod stays where it is
    int Depth = 0;
    bool Mirrored = false;
    int Picture = 0;  // "{0:D}_{1:D2}-1" with the kind of fishing and this number
};
RodPlace PlaceOfRod(int direction, uint16_t vehicleItem);

}  // namespace gFishingRod
