#pragma once
// One recorded fight: its messages as they came, and the time between them.
#include <vector>

#include "client/base/types/PacketText.h"

struct rPacketInfo {
    float fSecs = 0;       // since the message before it
    PacketText strPacket;  // whole, with type and kind
    bool operator==(const rPacketInfo&) const = default;
};

struct CFightReviewData {
    bool SaveStatus = false;  // the player wants to keep it
    double Time = 0;          // of its first message, as a day count of local time
    std::vector<rPacketInfo> strPackets;
    bool operator==(const CFightReviewData&) const = default;
};
