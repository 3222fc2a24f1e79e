#pragma once
// Following on foot: one goes to where the leader was, each time that he is a step further.
#include <optional>
#include <utility>

#include "engine/core/Math.h"

class FollowTrail {
public:
    // Where to go now, if anywhere.
    std::optional<Vec2> Next(Vec2 leader) {
        if (!m_last) m_last = leader;
        if ((leader - *m_last).Length() <= kStep) return std::nullopt;
        return std::exchange(m_last, leader);
    }
    // Who is so far behind jumps to the leader.
    static bool IsLost(Vec2 follower, Vec2 leader) { return (leader - follower).Length() > kFar; }
    void Clear() { m_last.reset(); }

private:
    static constexpr float kStep = 40, kFar = 200;
    std::optional<Vec2> m_last;
};
