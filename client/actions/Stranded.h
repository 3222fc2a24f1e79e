#pragma once
#include "client/actions/CBaseRoleAction.h"
#include "client/map/CMap.h"

inline bool IsOffGround(Vec2 place) { return CMap::CheckMapBlocked(place.x, place.y); }

// Once a leader has left his boat, his aircraft or a roof, his followers can't stay there. Those who sit or
// train aren't stranded: they may be on furniture.
inline bool IsStranded(const CBaseRoleAction& follower, Ref<CBaseRoleAction> leader) {
    return leader && follower.CurrPose() == E_Pose::Stand && !leader->IsWalking() &&
           IsOffGround(follower.GetPosition()) && !IsOffGround(leader->GetPosition());
}
