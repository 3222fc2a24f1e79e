#pragma once
// The items that are vehicles; the boxed form of each is one, too.
#include <cstdint>

#include "engine/core/Math.h"

namespace gTrafficConst {

// clang-format off
enum VehicleItem : uint16_t {
    C_Balloon = 48001, C_Aircraft, C_Canoe, C_AirPlane, C_SailBoat, C_SteamBoat, C_BikeID, C_Blanket, C_Beetle,
    C_Raft, C_Convertible, C_Yacht, C_UFO, C_Robot, C_LifeBoat, C_RubinRaft, C_Submarine, C_LandingCraft,
    C_Capsule_Balloon, C_Capsule_Aircraft, C_Capsule_Canoe, C_Capsule_AirPlane, C_Capsule_SailBoat,
    C_Capsule_SteamBoat, C_Capsule_BikeID, C_Capsule_Blanket, C_Capsule_Beetle, C_Capsule_Raft,
    C_Capsule_Convertible, C_Capsule_Yacht, C_Capsule_UFO, C_Capsule_Robot, C_Capsule_Submarine,
    C_Capsule_LandingCraft,
    C_BalloonNY = 48043,
};
// clang-format on

inline constexpr int C_SubmarineID = 6025, C_SubmarineIDInWater = 6027;  // its pictures
// Where a vehicle's body is shown, by whether it has a TrafficAdjust.
inline constexpr Vec3 C_OrgPos{0, -100, 0}, C_HeightPos{0, -32, 0};

}  // namespace gTrafficConst

namespace gTrafficOrgConst {

inline constexpr int MaxTrafficOrgNum = 20, MaxTrafficOrgMember = 20;  // crews, and members of one

}  // namespace gTrafficOrgConst
