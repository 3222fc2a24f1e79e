#pragma once
// How an item is made.
#include <array>
#include <cstdint>

class RecordLayout;
class TableFormat;

struct rMixStuffRd {
    uint16_t StuffId;
    uint8_t Num;

    static const RecordLayout& Layout();
};

struct COneCompoundItemRdData {
    uint16_t ItemId;     // what is made
    uint16_t BluePrint;  // what one must know; 0 for nothing
    uint8_t Skill;
    uint16_t MachineId;  // the furniture on which it is made
    uint8_t MakeNum;
    std::array<rMixStuffRd, 6> StuffAry;  // from 1 to StuffNum
    uint8_t StuffNum;
    uint16_t Timez;  // minutes
    uint8_t SkillLv;
    uint8_t SuggestNumber;
    uint8_t SpareByte2, SpareByte3, SpareByte4, SpareByte5;
    uint16_t SpareWord1, SpareWord2, SpareWord3, SpareWord4, SpareWord5;
    int32_t SpareInt1, SpareInt2, SpareInt3, SpareInt4, SpareInt5;

    static const TableFormat& Format();
};
