#pragma once
#include <cstdint>
#include <string>

// A line of the rankings of players who fight each other.
struct T_OnePkRankStr {
    int ID = 0, WinNum = 0;
    uint8_t Sex = 0, HeadStyle = 0;
    int Pall1 = 0, Pall5 = 0;  // colour codes
    uint8_t Lv = 0;
    std::string Name;
    uint8_t Job = 0;

    void reset() { *this = {.Job = Job}; }
};
