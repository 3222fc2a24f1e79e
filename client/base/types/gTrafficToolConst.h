#pragma once
// What the program itself knows of vehicles. Later kinds are told by the vehicle table.
#include <array>
#include <cstdint>

#include "client/base/types/E_TrafficKind.h"

namespace gTrafficToolConst {

struct Vehicle {
    std::array<uint16_t, 3> Items{};  // that are such a vehicle
    E_TrafficWay Way = E_TrafficWay::None;
    bool CoverPic = false;        // a part of its picture is drawn over the riders
    bool ShowHum = true;          // the rider is drawn
    uint8_t TrafficCapacity = 0;  // with the driver
    float TrafficSpeedAdd = 0;
    uint8_t TrafficAdjust = 0;  // not 0 for a body that stands at C_OrgPos
    uint8_t TrafficShadow = 0;  // 1 for a big one
    uint8_t FixTafficCost = 0;  // of a repair; 0 for what can't be repaired
};

// By E_TrafficKind. 18 to 21 have no items here: only their numbers are known.
extern const std::array<Vehicle, 23> Vehicles;

enum BrokenState { Traffic_NotBroken, Traffic_Broken };
inline constexpr int GTrafficCount = 50;  // slots of the bag that may hold one

// A vehicle lasts for its level to the power of DurableVar, times MaxDurable.
inline constexpr int MaxDurable = 1800;
inline constexpr float DurableVar = 1.3f;

}  // namespace gTrafficToolConst
