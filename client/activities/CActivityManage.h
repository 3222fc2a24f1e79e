#pragma once
// The sign over the player's head while he takes part in a contest, and the notices of contests and towers
// that carry names.
#include <cstdint>

class PacketReader;

class CActivityManage {
public:
    // Marks of who takes part. The sign follows them, on each new figure and when they change.
    static constexpr uint16_t kSingleChallenge = 50013, kTeamChallenge = 50017;
    static void ShowPKSign();

    static void RevNewVsTop3(PacketReader& in);
    static void RevTowerActiveMsg(PacketReader& in);
    static void RevZeusActiveMsg(PacketReader& in);
};
