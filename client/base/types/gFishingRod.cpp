#include "client/base/types/gFishingRod.h"

#include <array>

#include "client/base/types/gRoleConst.h"
#include "client/base/types/gTrafficConst.h"

namespace {

// For the five ways that have a picture; the others are mirrored.
struct Way {
    uint16_t vehicle;
    std::array<Vec2, 5> positions;
};
// clang-format off
constexpr Way kWays[] = {
    {0,                         {{{28, 45}, {16, 35}, {2, 21}, {9, 13}, {29, 10}}}},
    {gTrafficConst::C_Canoe,     {{{-28, 45}, {-11, 44}, {-25, 26}, {-12, 8}, {27, 4}}}},
    {gTrafficConst::C_SailBoat,  {{{-28, 45}, {-21, 49}, {-41, 19}, {-26, -1}, {28, -6}}}},
    {gTrafficConst::C_SteamBoat, {{{-22, 78}, {-35, 62}, {-61, 35}, {-36, 5}, {25, -8}}}},
    {gTrafficConst::C_Raft,      {{{-30, 45}, {-4, 42}, {-23, 24}, {-4, 4}, {27, 3}}}},
    {gTrafficConst::C_Yacht,     {{{-28, 62}, {-35, 52}, {-61, 25}, {-44, -8}, {24, -27}}}},
};
// clang-format on
constexpr int kDepths[] = {0, 1, 1, 1, 12};  // facing down, the rod is in front of all else
constexpr int kFirstPicture = 46;

}  // namespace

gFishingRod::RodPlace gFishingRod::PlaceOfRod(int direction, uint16_t vehicleItem) {
    const int drawn = gRoleConst::C_8Way.at(direction);
    RodPlace place{.Depth = kDepths[drawn], .Mirrored = direction > 4, .Picture = kFirstPicture + drawn};
    for (const Way& way : kWays)
        if (way.vehicle == vehicleItem) {
            const Vec2 at = way.positions[drawn];
            place.Position = place.Mirrored ? Vec2{-at.x, at.y} : at;
        }
    return place;
}
