#pragma once
#include <cstdint>

#include "client/base/types/GivenName.h"

// A line of the rankings of players who fight each other.
struct T_OnePkRankStr {
    int ID = 0, WinNum = 0;
    uint8_t Sex = 0, HeadStyle = 0;
    int Pall1 = 0, Pall5 = 0;  // colour codes
    uint8_t Lv = 0;
    GivenName Name;
    uint8_t Job = 0;

    void reset() { *this = {.Job = Job}; }
};
