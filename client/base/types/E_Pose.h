#pragma once
#include <initializer_list>

// The poses of figures; each is the number of its first picture.
enum class E_Pose {
    Walk = 0,
    NPC_Run = 2,
    Stand = 8,
    Prepare = 16,
    Riding = 18,
    Lie = 26,
    Defend = 28,
    Hit = 30,
    Long = 32,
    Short = 34,
    Jump = 36,
    ShortSpec = 38,
    LongSpec = 40,
    Magic = 42,
    Archery = 44,
    Sit = 46,
    Wave = 54,
    shoot = 62,
    Run = 64,
    Bath = 66,
    None = 99,
};

namespace CClientPubFunc {

// How many pictures a pose has: one for each direction, or for two; 0 for those that are drawn otherwise.
constexpr int GetMotionRjCount(E_Pose pose) {
    using enum E_Pose;
    for (const E_Pose eightWays : {Walk, Stand, Riding, Sit, Wave})
        if (pose == eightWays) return 8;
    for (const E_Pose twoWays :
         {Prepare, Lie, Defend, Hit, Long, Short, Jump, ShortSpec, LongSpec, Magic, Archery, shoot, Run})
        if (pose == twoWays) return 2;
    return 0;
}

}  // namespace CClientPubFunc
