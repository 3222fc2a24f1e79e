#pragma once
// A mission of the game.
#include "client/base/data/TableText.h"

class TableFormat;

struct COneMarkData {
    TableText Name;
    uint8_t Kind;
    uint16_t ID;
    uint16_t BitID;  // its place among the player's mission bits; 0 for none
    uint8_t GainWay;
    TableText Desc;  // the texts of all steps, each behind a marker like #01
    uint8_t Difficult;
    uint8_t Visible;  // not 0 keeps it out of the mission book
    uint8_t SpareByte1, SpareByte2, SpareByte3, SpareByte4, SpareByte5;
    uint16_t SpareWord1, SpareWord2, SpareWord3, SpareWord4, SpareWord5;
    int32_t SpareInt1, SpareInt2, SpareInt3, SpareInt4, SpareInt5;

    // The text of a step, empty when it has none. Step 99 is the one for a finished mission.
    std::string GetStepDesc(uint8_t step) const;

    static const TableFormat& Format();
};
