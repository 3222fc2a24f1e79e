#pragma once
// A leader and up to three members who walk together. Everyone in it has a copy.
#include <array>
#include <cstdint>

struct TCY_Partner {
    int32_t ID = 0, Index = 0;
};
struct TCY_Team {
    int32_t LeaderID = 0;  // 0 is no team
    int32_t consoleID = 0;
    std::array<TCY_Partner, 4> Partner{};  // from 1, in the order of joining
    uint8_t PartnerNum = 0;                // without the leader
};
