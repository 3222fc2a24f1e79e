/*
 * Holds the fixed table of vehicles, in which the index of a row is the number of its kind. Rows
 * are filled by position, in the order of the fields of Vehicle, so a new or moved field there
 * means a change to each filled row here. Item lists shorter than three end in zeros, so a search
 * by item has to leave out 0, which the empty rows would match, too. For example, C_BikeID and its
 * boxed form both stand in row 1: on land, two places, 0.03 more speed, 4 for a repair.
 */
#include "client/base/types/gTrafficToolConst.h"

#include "client/base/types/gTrafficConst.h"

namespace {

using namespace gTrafficConst;
using enum E_TrafficWay;
// Names for the two neighbouring bool columns, CoverPic and ShowHum. Swapped by mistake they would
// still compile, so the names show which is which.
constexpr bool kCover = true, kRider = true;

}  // namespace

// clang-format off
const std::array<gTrafficToolConst::Vehicle, 23> gTrafficToolConst::Vehicles{{
    {},
    {{C_BikeID, C_Capsule_BikeID},                Land,  kCover,  kRider, 2, 0.03f, 68, 0, 4},   // Motor
    {{C_Blanket, C_Capsule_Blanket},              Land, !kCover,  kRider, 1, 0.02f, 68, 0, 0},
    {{C_Beetle, C_Capsule_Beetle},                Land,  kCover,  kRider, 2, 0.04f, 68, 1, 5},   // Car
    {{C_Raft, C_RubinRaft, C_Capsule_Raft},       Sea,  !kCover,  kRider, 2, 0.03f, 68, 0, 0},
    {{C_Canoe, C_Capsule_Canoe},                  Sea,  !kCover,  kRider, 1, 0.02f, 68, 0, 0},
    {{C_Balloon, C_Capsule_Balloon},              Sky,   kCover,  kRider, 1, 0.02f,  0, 1, 4},
    {{C_SailBoat, C_Capsule_SailBoat},            Sea,   kCover,  kRider, 2, 0.03f, 68, 0, 2},
    {{C_Aircraft, C_Capsule_Aircraft},            Sky,   kCover,  kRider, 2, 0.03f,  0, 1, 5},
    {{C_AirPlane, C_Capsule_AirPlane},            Sky,   kCover,  kRider, 2, 0.04f,  0, 0, 8},
    {{C_SteamBoat, C_Capsule_SteamBoat},          Sea,  !kCover, !kRider, 4, 0.04f, 68, 0, 4},
    {{C_Convertible, C_Capsule_Convertible},      Land,  kCover,  kRider, 4, 0.04f, 68, 1, 6},
    {{C_Yacht, C_Capsule_Yacht},                  Sea,  !kCover, !kRider, 4, 0.04f, 68, 0, 5},
    {{C_UFO, C_Capsule_UFO},                      Sky,   kCover,  kRider, 1, 0.06f,  0, 1, 25},
    {{C_Robot, C_Capsule_Robot},                  Land,  kCover,  kRider, 1, 0.03f,  0, 1, 5},
    {{C_LifeBoat},                                Sea,   kCover,  kRider, 1, 0,     68, 0, 0},
    {{C_Submarine, C_Capsule_Submarine},          Sea,  !kCover, !kRider, 4, 0.02f,  0, 0, 7},
    {{C_LandingCraft, C_Capsule_LandingCraft},    Sky,  !kCover, !kRider, 4, 0.04f,  0, 1, 6},
    {{},                                          None, !kCover,  kRider, 1, 0.02f,  0, 1, 0},
    {{},                                          None, !kCover,  kRider, 2, 0.03f,  0, 1, 0},
    {{},                                          None, !kCover,  kRider, 2, 0.03f,  0, 1, 0},
    {{},                                          None, !kCover,  kRider, 2, 0.03f,  0, 1, 0},
    {{C_BalloonNY},                               Sky,   kCover,  kRider, 1, 0.02f,  0, 1, 4},
}};
// clang-format on
