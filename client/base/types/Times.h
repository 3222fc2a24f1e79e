#pragma once
// Spans of time. Dates of the server are in OleDate.h.
#include <initializer_list>
#include <string>
#include <utility>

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

// "1 day 2 hours 5 minutes": counts with the texts of their units, but for those that are zero. Servers may
// word a unit differently from place to place, so each place names its texts.
std::string SpanText(std::initializer_list<std::pair<int, int>> parts);
std::string GetTrainRemainTimeMsg(int minutes);
// "2 hours 0 minutes", or "5 minutes".
std::string HoursAndMinutes(int minutes, int hoursText, int minutesText);

}  // namespace g_Func
