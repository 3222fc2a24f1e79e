#pragma once
// The world boss, as far as BossTeams.cpp needs it.
#include <cstdint>
#include <vector>

class Visitor;

namespace Boss {

inline constexpr uint8_t kType = 189;
inline constexpr uint16_t kScene = 109;
enum News : uint8_t {
    kBagFull = 1,
    kPaid,
    kBought,
    kCreated,
    kNoTeam,
    kJoined,
    kFull,
    kKicked,
    kDisbanded,
    kLeft,
    kFailed
};

void Tell(Visitor& one, News notice);
bool MayFight(Visitor& one);  // the boss is awake, he is there and free, and has a fight left
bool Fight(Visitor& leader, std::vector<int32_t> mates, int attackPercent = 100);

}  // namespace Boss
