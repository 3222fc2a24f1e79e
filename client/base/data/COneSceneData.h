#pragma once
// What the scene table tells of one scene.
#include <array>

#include "client/base/data/TableText.h"

class TableFormat;

struct COneSceneData {
    uint16_t ID;
    TableText Name;
    uint8_t LandType;  // E_LandType
    uint8_t BusinessType;
    TableText MusicName;
    uint8_t LimitType;  // what may not be done there: 1 challenges, 2 stalls, 4 travelling away, 64 camps
    uint8_t IsOpen;
    uint8_t SpecialType;  // its effect
    std::array<uint16_t, 11> MarkAry, ToSceneAry;
    std::array<uint16_t, 4> LayerId;  // the pictures behind a fight, and their offsets
    uint16_t Layer1OffSet, Layer2OffSet1, Layer2OffSet2;
    uint16_t SceneLightId;
    uint8_t IsDupMis;  // not 0 for the template of a dungeon
    uint8_t IsOrg;     // 1 when only guild members may enter it
    uint8_t SpareByte3, SpareByte4, SpareByte5;
    uint16_t DupMark, DupLimitLv;
    uint16_t DupLimitTime;  // minutes
    uint16_t DupEnterX, DupEnterY;
    int32_t SpareInt1, SpareInt2, SpareInt3, SpareInt4, SpareInt5;

    static const TableFormat& Format();
};
