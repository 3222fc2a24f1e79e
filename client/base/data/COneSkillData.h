#pragma once
// A skill of players, pets or monsters.
#include "client/base/data/TableText.h"

class TableFormat;

struct COneSkillData {
    TableText Name;
    uint8_t Kind;
    uint16_t ID;
    uint16_t ReduceSP;  // what it costs
    uint8_t Element;
    uint16_t AtkKind;
    uint8_t FightWay;
    uint8_t Grade, FightArea;
    double VariableA, VariableB;
    uint8_t VariableC;
    uint16_t VariableD;
    uint8_t Round;
    uint8_t HitStatus;
    uint8_t InitSkillPot;
    uint16_t PreSkillId;  // the one before it in the tree
    uint16_t Spare1, Spare2, Spare3, Spare4, Spare5;
    TableText Desc;
    uint16_t Key;        // its place in a player's list of skills
    uint8_t TargetKind;  // E_TargetType
    uint16_t GId;        // the icon
    uint16_t StatusId;
    uint8_t Duration;
    uint8_t LvLimit;
    uint8_t Discolor;
    uint16_t HitBackId;
    uint8_t RangeKind1, RangeKind2, RangeKind3,
        RangeKind4;  // by quarter of the levels, one above what is meant
    uint8_t SpareByte1, SpareByte2, SpareByte3, SpareByte4, SpareByte5;
    uint16_t SoundKey, SpareWord2, SpareWord3, SpareWord4, SpareWord5;
    int32_t SpareInt1, SpareInt2, SpareInt3, SpareInt4, SpareInt5;

    static const TableFormat& Format();
};
