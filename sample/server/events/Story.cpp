// The first quest is all events, cut-scenes and guide entries. The prepared characters are past its opening.
#include "sample/server/GameServer.h"
#include "sample/server/events/Missions.h"

namespace {

constexpr uint16_t kHasSeenTheOpening = 7103;

void SkipOpening(Visitor& one) { FinishMission(one, kHasSeenTheOpening); }
const On kDemo{Hooks::PrepareDemo, SkipOpening};
const On kRich{Hooks::PrepareRich, SkipOpening};

}  // namespace
