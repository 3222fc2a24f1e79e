#pragma once
// The coefficients of the game's formulas.
#include <cstdint>

class TableFormat;

struct COneFormulaData {
    uint8_t aVer;
    double aW1, aW2, aW3, aW4;      // attack
    double aW5, aW6, aW7, aW8;      // defence
    double aW9, aW10, aW11, aW12;   // magic attack
    double aW13, aW14, aW15, aW16;  // magic defence
    double aW17, aW18, aW19, aW20;  // speed
    double aW21, aW22, aW23, aW24, aW25, aW26, aW27, aW28, aW29, aW30;
    double aW31;                    // experience of a level, with aExtraExp
    double aW32, aW33, aW34, aW35;  // most life, with aBaseHp
    double aW36, aW37, aW38, aW39;  // most spirit, with aBaseSp
    double aW40, aW41, aW42, aW45, aW50, aW51;
    int32_t aExtraExp;
    uint16_t aBaseHp, aBaseSp;
    uint16_t aAttAgiScope;
    uint8_t aRan;
    uint8_t SpareByte1, SpareByte2, SpareByte3, SpareByte4, SpareByte5;
    uint16_t SpareWord1, SpareWord2, SpareWord3, SpareWord4, SpareWord5;
    int32_t SpareInt1, SpareInt2, SpareInt3, SpareInt4, SpareInt5;

    static const TableFormat& Format();
};
