#pragma once
// Who may form or join a team for a cooperative fight, and what an event fight costs.
#include <string>

#include "client/pvp/cooperate/CCooperateFightManager.h"

namespace CooperateRules {

// How the player's next fight of an event is paid for.
enum class Standing { Free, Item, Points, UsedUp };
Standing StandingOf(const rOneCooperateEventFightData& event);
int UsedCount(const rOneCooperateEventFightData& event);

enum class Way { Create, Join };
std::string WarningBefore(CooperateAction action, Way way);  // what he has to agree to; empty for nothing

// Both tell the first reason that holds.
bool RefuseCost(CooperateAction action, Way way);
bool RefuseTeam(CooperateAction action, Way way);  // with the cost as the last reason

}  // namespace CooperateRules
