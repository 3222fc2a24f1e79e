#pragma once
// Spans of time. Dates of the server are in OleDate.h.
#include <string>

#include "engine/core/World.h"

namespace g_Func {

// Whether so many seconds of game time have gone by.
inline bool IsOnTime(double since, double seconds) { return World::Time() >= since + seconds; }

// "1 day 2 hours 5 minutes", in the words of the message texts and without the parts that are zero.
std::string GetTrainRemainTimeMsg(int minutes);

}  // namespace g_Func
