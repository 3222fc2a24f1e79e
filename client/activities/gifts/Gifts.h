#pragma once
// What the daily check-in and the online lottery have in common.
#include <cstdint>

class PacketReader;

struct rRewardInfo {
    uint16_t ItemID = 0;  // 0 for none
    uint8_t Quant = 0;

    static rRewardInfo Read(PacketReader& in);
};

// Both begin once the player has reached this mark of the first mission.
inline constexpr uint16_t C_FirstMissionID = 12051;
bool IsArrivalIsland();
