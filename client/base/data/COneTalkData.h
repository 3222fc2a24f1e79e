#pragma once
// One thing that somebody says in an event.
#include "client/base/data/TableText.h"

class TableFormat;

struct COneTalkData {
    uint16_t ID;
    TableText TalkMemo;
    uint8_t SpareByte1, SpareByte2, SpareByte3, SpareByte4, SpareByte5;
    uint16_t SpareWord1, SpareWord2, SpareWord3, SpareWord4, SpareWord5;
    int32_t SpareInt1, SpareInt2, SpareInt3, SpareInt4, SpareInt5;

    static const TableFormat& Format();
};
