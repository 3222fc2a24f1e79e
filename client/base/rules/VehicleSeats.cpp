/*
 * Tells how far a rider's figure stands from the vehicle's, read from constant tables by vehicle
 * kind, body and direction. The two queries differ only in the table they use: RiderSeat searches
 * for the kind's own, while the passenger's is fixed. Both turn y over on the way out, as the
 * tables count it downwards and the results count it upwards.
 */
#include "client/base/rules/VehicleSeats.h"

#include <algorithm>

#include "client/base/types/RiderSeats.h"

namespace {

// RiderSeat takes the first row that matches, so a second row for the same kind would have no
// effect.
struct VehicleSeats {
    E_TrafficKind kind;
    // The table for x comes first, then the one for y; written in full, each has four body rows of
    // eight directions.
    RiderSeats seats;  // y downwards
};

// Takes one row of eight numbers, for vehicles where the body makes no difference.
constexpr auto Alike = RiderSeats::Alike;
// Takes a single number where the direction doesn't matter either.
constexpr auto Always = RiderSeats::Always;
using enum E_TrafficKind;

// clang-format off
constexpr VehicleSeats kRiders[] = {
    {Motor, {
        {{{0, 5, 7, 6, 0, -6, -7, -5},
          {0, 5, 7, 7, 0, -7, -7, -5},
          {0, 7, 5, 4, 0, -4, -5, -7},
          {0, 7, 9, 10, 0, -10, -9, -7}}},
        {{{5, -4, -5, -7, -5, -7, -5, -4},
          {5, -2, -5, -8, -5, -8, -5, -2},
          {5, 3, 0, -1, 0, -1, 0, 3},
          {5, 3, 0, -3, 0, -3, 0, 3}}}}},
    {Blanket, {Always(0), Always(-25)}},
    {Car, {Alike({-15, -15, -10, 10, 15, 15, 10, -10}), Alike({20, 10, 15, 15, 15, 10, 0, 10})}},
    {Raft, {
        {{{0, -10, -17, -10, 0, 10, 17, 10},
          {0, -10, -17, -10, 0, 10, 17, 10},
          {0, -10, -17, -5, 0, 5, 17, 10},
          {0, -10, -17, -10, 0, 10, 17, 10}}},
        {{{-12, -7, -2, 8, 13, 8, -2, -7},
          {-12, -7, -2, 8, 13, 8, -2, -7},
          {-12, -2, -2, 8, 8, 8, -2, -2},
          {-12, -7, -2, 8, 13, 8, -2, -7}}}}},
    {Canoe, {
        {{{0, 0, 0, 0, 0, 3, 5, 3},
          {1, 0, 0, 0, 0, 3, 5, 3},
          {1, 0, 0, 0, 0, 3, 5, 3},
          {1, 0, 0, 0, 0, 3, 5, 3}}},
        {{{3, 5, 3, 5, 3, 5, 3, 2},
          {3, 3, 0, 5, 3, 5, 0, 2},
          {3, 3, 3, 3, 3, 5, 3, 3},
          {3, 1, 3, 5, 3, 5, 3, 1}}}}},
    {Balloon, {Always(0), Always(-48)}},
    {SailBoat, {
        Alike({0, -25, -30, -20, 0, 20, 30, 25}),
        {{{0, -15, 5, 15, 20, 15, 5, -15},
          {0, -15, 0, 15, 20, 15, 0, -15},
          {0, -15, 0, 15, 20, 15, 0, -15},
          {0, -15, 0, 15, 20, 15, 0, -15}}}}},
    {Aircraft, {Alike({0, -10, -20, -15, 0, 15, 20, 10}), Alike({-78, -78, -68, -53, -48, -53, -68, -78})}},
    {AirPlane, {Always(0), Always(-58)}},
    {SteamBoat, {Always(0), Always(0)}},
    {Convertible, {Alike({-15, -15, -10, 0, 12, 30, 10, -5}), Alike({15, 20, 20, 25, 25, 15, 10, 10})}},
    {Yacht, {Always(0), Always(0)}},
    {UFO, {
        {{{0, -2, -3, 0, -2, 0, 3, 2},
          {-2, -2, -3, 0, -2, 0, 3, 2},
          {0, -2, -3, 0, -2, 0, 3, 2},
          {0, -2, -3, 0, -2, 0, 3, 2}}},
        {{{-48, -50, -40, -40, -40, -40, -40, -50},
          {-48, -50, -40, -40, -40, -40, -40, -50},
          {-45, -48, -40, -40, -40, -40, -40, -48},
          {-45, -48, -40, -40, -40, -40, -40, -48}}}}},
    {Robot, {Alike({-2, 0, -5, 0, -2, 0, 5, 0}), Always(-58)}},
    {LifeBoat, {Always(0), Always(0)}},
    {Submarine, {Always(0), Always(0)}},
    {LandingCraft, {Always(0), Always(-90)}},
    {BalloonNY, {Always(0), Always(-48)}},
};

// Kept apart from kRiders, which has one seat for each kind. In the first row and third column the
// passenger has x 29, where the driver of Motor has 7.
constexpr RiderSeats kPassenger{
    {{{0, 25, 29, 26, 0, -26, -29, -25},
      {0, 25, 30, 27, 0, -27, -30, -25},
      {0, 22, 27, 26, 0, -26, -27, -22},
      {0, 25, 30, 27, 0, -27, -30, -25}}},
    {{{5, 1, -5, -17, -8, -17, -5, 1},
      {10, 3, -5, -18, -10, -18, -5, 3},
      {15, 6, 0, -11, 0, -11, 0, 6},
      {15, 7, -5, -12, -3, -12, -5, 7}}}};
// clang-format on

constexpr Vec2 Upwards(Vec2 seat) { return {seat.x, 0 - seat.y}; }

}  // namespace

// An offset of zero is an answer too: Yacht gives {0, 0}, while a kind without a row gives
// nothing. Test the optional, not the vector.
std::optional<Vec2> gTrafficToolConst::RiderSeat(E_TrafficKind kind, int body, int direction) {
    const auto* found = std::find_if(std::begin(kRiders), std::end(kRiders),
                                     [kind](const VehicleSeats& vehicle) { return vehicle.kind == kind; });
    if (found == std::end(kRiders)) return std::nullopt;
    // The -48 of Balloon comes out as 48.
    return Upwards(found->seats.At(body, direction));
}

Vec2 gTrafficToolConst::MotorcyclePassengerSeat(int body, int direction) {
    return Upwards(kPassenger.At(body, direction));
}
