#pragma once
// How far a character has come in its missions. Changes are told to its client.
#include <cstdint>

#include "sample/server/Hooks.h"

int MissionStep(const Visitor& one, uint16_t mark);  // 0 unless it is under way
void SetMissionStep(Visitor& one, uint16_t mark, int step);
bool IsMissionDone(const Visitor& one, uint16_t mark);
void FinishMission(Visitor& one, uint16_t mark);  // ends it, and sets its bit

namespace Hooks {
inline constinit Hook<void(Visitor&, uint16_t mark)> MissionChanged;
}  // namespace Hooks
