#pragma once
#include <cstdint>

#include "client/base/types/TPoint.h"

// An item that is shown on a piece of furniture.
struct TExhibitFurItem {
    int ID = 0, idx = 0, old = 0;
    uint16_t FurIdx = 0;
    uint8_t inApron = 0, ItemInFurIdx = 0, ItemQuant = 0;
    TPoint DnptGapLeftTop;
    int ShowX = 0, ShowY = 0, MapX = 0, MapY = 0;
    uint8_t Kind = 0;

    // Of the furniture for lifting weights.
    int Sport_Bar1 = 0, Sport_Bar2 = 0, Sport_Poise1 = 0, Sport_Poise2 = 0, poise_Off = 0;
    bool UP = false;
    double SportTime = 0;
    int SportPace = 0, SportExp = 0;

    void Clear() {  // takes the item away; its place and the weights stay
        ID = old = ShowX = ShowY = 0;
        FurIdx = 0;
        DnptGapLeftTop = {};
    }
};
