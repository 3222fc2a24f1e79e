#pragma once
// The numbers of the player's own town.
#include <cstdint>

namespace gTownConst {

// What a building is doing. Requests name the purpose of a purchase with the same numbers.
enum Status : uint8_t {
    Struct_Normal = 1,
    Struct_Making,
    Struct_Damage,
    Struct_Broken,
    Struct_Repair,
    Struct_Upgrade,
    Struct_GoFight,
    Struct_Shop,
    Struct_WarMove,
    Struct_Search,
    Struct_Mill,
    Struct_GenerateItem
};

// Types of building that have rules of their own.
constexpr int kHall = 100, kGate = 117, kWall = 120, kRoad = 122, kFireStation = 136, kInstitute = 139;
constexpr int kFlowerBed = 140;  // its price is that of sowing a field once more, too
constexpr int kTree = 146, kField = 147;
constexpr int kNoBuilding = 99;     // as a requirement: none
constexpr int kNeedsInstitute = 3;  // the Kind of those that aren't upgraded without one

enum Resource { kMetal, kStone, kFood, kPeople, kResources };  // messages count them from 1

constexpr int C_MaxGrid_X = 14, C_MaxGrid_Y = 15;
constexpr int C_MaxStructPerMng = 100, C_MaxRoadPerMng = 100;
constexpr int MaxTownMaking = 10;  // places of the build queue
constexpr int MaxReFarmTimes = 50;
constexpr int SearchCost = 20, SearchTime = 5;  // metal, minutes
constexpr int CostPoint_PerMin = 10;            // to finish work at once

}  // namespace gTownConst
