#pragma once
#include "client/actions/CBaseRoleAction.h"
#include "client/map/CMap.h"

inline bool IsOffGround(Vec2 place) { return CMap::CheckMapBlocked(place.x, place.y); }

// Whose leader has left a boat, an aircraft or a roof can't stay
// where it was. Who sits or trains may be on furniture.
inline bool IsStranded(const CBaseRoleAction& follower, Ref<CBaseRoleAction> leader) {
    return leader && follower.CurrPose() == E_Pose::Stand && !leader->IsWalking() &&
           IsOffGround(follower.GetPosition()) && !IsOffGround(leader->GetPosition());
}
