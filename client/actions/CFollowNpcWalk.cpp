#include "client/actions/CFollowNpc.h"

// TODO(player): make and move the figure, once NPCs have one.
void CFollowNpc::SetVisible(bool visible) { m_bVisible = visible; }
void CFollowNpc::WalkOutMasterBack() {}
TPoint CFollowNpc::WalkBackToMaster() {
    SetVisible(false);
    return {};
}
void CFollowNpc::SetCurrRidingMaster(Ref<CBasePlayer> rider) { m_cBeRidingBy = rider; }
