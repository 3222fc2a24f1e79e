/*
 * Looks the figure up in a small built-in table and turns to the pet table only when no entry
 * matches, so an entry here hides whatever the pet table holds for the same figure. Nothing is
 * kept between calls, but the fallback depends on whether the pet table exists by then.
 */
#include "client/base/types/gRidePetConst.h"

#include <algorithm>

#include "client/base/data/CRidePetSettingDataMgr.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/RiderSeats.h"

namespace {

using namespace gRidePetConst;

struct PetSeats {
    uint16_t figure;
    RiderSeats seats;
};

constexpr auto Alike = RiderSeats::Alike;
constexpr auto Always = RiderSeats::Always;
// The small bodies, 1 and 2, sit alike, and so do the big ones.
constexpr RiderSeats::Grid SmallAndBig(RiderSeats::Row small, RiderSeats::Row big) {
    // Each row serves two neighbouring bodies: the second number in the first grid of Pet_Snake is
    // -7 for bodies 1 and 2 and -5 for the big ones.
    return {small, small, big, big};
}

// clang-format off
constexpr PetSeats kPets[] = {
    {Pet_MayaOld, {Alike({1}), Always(10)}},
    {Pet_Snake, {SmallAndBig({0, -7, -9, -2, 0, 2, 9, 7}, {0, -5, -7, 0, 0, 0, 7, 5}),
                 SmallAndBig({0, 0, -2, -7, -5, -7, -2, 0}, {})}},
    {Pet_Dog1, {Alike({0, 0, 0, 5, 0, -5, 0, 0}), Alike({15, 17, 12, 7, -3, 7, 12, 17})}},
    {Pet_Frog, {Always(0), SmallAndBig({0, 5, 3, -1, -5, -1, 3, 5}, {})}},
    {Pet_HumFish, {Always(0), Always(0)}},
    {Pet_Dragon, {Alike({0, -10, -20, -5, 0, 5, 20, 10}), Alike({50, 50, 65, 75, 40, 75, 65, 50})}},
    {Pet_Unicorn, {{{{1, 5, 5, 4, 0, -4, -5, -5}, {0, 2, 6, 7, 0, -7, -6, -2}}},
                   SmallAndBig({71, 67, 44, 15, 0, 15, 44, 67}, {75, 73, 45, 23, -1, 23, 45, 73})}},
    {Pet_Shedu, {SmallAndBig({0, 5, 2, 9, 1, -9, -2, -5}, {0, 4, 1, 8, 0, -8, -1, -4}),
                 SmallAndBig({47, 46, 35, 23, 0, 23, 35, 46}, {60, 52, 44, 36, 0, 36, 44, 52})}},
    {Pet_mechanicalREX, {{{{0, -12, -10, -10, 1, 10, 10, 12}, {0, -20, -5, -5, 1, 5, 5, 20},
                           {1, -10, 0, 0, 1, 0, 0, 10}, {0, -15, -10, 0, 0, 0, 10, 15}}}, {}}},
};
// clang-format on

}  // namespace

Vec2 gRidePetConst::RiderOffset(uint16_t figure, int body, int direction) {
    const auto* found = std::find_if(std::begin(kPets), std::end(kPets),
                                     [figure](const PetSeats& pet) { return pet.figure == figure; });
    // Being listed is what counts, not the numbers: Pet_HumFish, listed with zeros, ends here too.
    if (found != std::end(kPets)) return found->seats.At(body, direction);
    const auto& table = DataMgrs::RidePetSettingDataMgr;
    // Directions are passed on one higher, 0 as 1 and 7 as 8. Without the table the rider gets a
    // default Vec2.
    return table ? table->GetRidePos(figure, 1, body, direction + 1) : Vec2{};
}
