#pragma once
// A building of the player's town.
#include <array>

#include "client/base/data/TableText.h"

class TableFormat;

struct COneBuildingData {
    TableText Name;
    uint16_t ID;
    std::array<uint16_t, 3> StageSceNo;  // pictures of the three stages of growth
    uint8_t OpenUsed;
    uint8_t MaxLevel;
    uint16_t Durable;
    double DurableCoe;
    uint16_t MachineId;  // the building that must stand first, and its level
    uint8_t MachineNeedLv;
    std::array<uint16_t, 3> StuffId;  // further ones
    std::array<uint8_t, 3> NeedLv;
    uint16_t cMine, cMetal, cFood, PeopleInc, cTime;  // costs
    double UpgradeCoe, UpgradeExp;
    uint16_t AttackNpc;
    uint8_t Unused;
    TableText Desc;
    uint8_t MaxNum;
    uint8_t Kind;
    uint8_t ExtraPalmy, SoldierVal, ListWeight;
    uint16_t Relate1, Relate2, UseTime, ChangeTime, SpareWord5;
    int32_t SpareInt1, SpareInt2, SpareInt3, SpareInt4, SpareInt5;

    static const TableFormat& Format();
};
