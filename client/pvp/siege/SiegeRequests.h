#pragma once
// The type of the siege's messages, and the kinds of those that the client sends.
#include <cstdint>

namespace SiegeRequests {

inline constexpr uint8_t kSiege = 187;
enum Request : uint8_t {
    kStateInfo = 1,
    kScores,
    kMakeItem,
    kJoinFight,
    kLeaveTeam,
    kGetReward = 7,
    kMd5Check = 13
};

}  // namespace SiegeRequests
