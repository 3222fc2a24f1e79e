#pragma once
// Spans of time. Dates of the server are in OleDate.h.
#include <string>

#include "engine/core/World.h"

namespace g_Func {

// Whether so many seconds of game time have gone by, or of real time.
inline bool IsOnTime(double since, double seconds) { return World::Time() >= since + seconds; }
inline bool IsOnStartRealTime(double since, double seconds) { return World::RealTime() >= since + seconds; }
// The same, and counts anew when they have.
inline bool WaitTime(double& since, double seconds) {
    if (!IsOnStartRealTime(since, seconds)) return false;
    since = World::RealTime();
    return true;
}

// The hours, minutes and seconds of a clock that shows so many seconds.
constexpr int TimeSecToShowHour(int seconds) { return seconds < 1 ? 0 : seconds / 3600; }
constexpr int TimeSecToShowMin(int seconds) { return seconds < 1 ? 0 : seconds / 60 % 60; }
constexpr int TimeSecToShowSec(int seconds) { return seconds < 1 ? 0 : seconds % 60; }

// "1 day 2 hours 5 minutes", in the words of the message texts and without the parts that are zero.
std::string GetTrainRemainTimeMsg(int minutes);

}  // namespace g_Func
