#pragma once
// Teams: a leader and up to three members, who go wherever he does and fight at his side.
#include <vector>

#include "sample/server/Hooks.h"

// The leader first, then the members in the order of joining. Who has no team is alone in it.
std::vector<Visitor*> TeamOf(Visitor& one);
Visitor& LeaderOf(Visitor& one);  // himself, unless he follows somebody
bool IsInTeam(Visitor& one);

bool MayTeamUp(Visitor& leader, Visitor& member);
bool JoinTeam(Visitor& leader, Visitor& member);  // without asking either; false when it can't be
void LeaveTeam(Visitor& one);                     // a leader's team ends with it

namespace Hooks {
// True keeps two from teaming up, as in a contest or on a full vehicle.
inline constinit Hook<bool(Visitor& leader, Visitor& member)> ForbidTeam;
// Somebody has joined, left or taken the lead, and the clients know. For each who is or was in that team.
inline constinit Hook<void(Visitor&)> TeamChanged;
}  // namespace Hooks
