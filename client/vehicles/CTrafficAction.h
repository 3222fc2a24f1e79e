#pragma once
// The figure of a vehicle. It hangs on that of its driver, with a body behind him and a cover in front, and
// follows him by itself: it turns and moves as he does, and keeps him and the passengers in their seats.
#include "client/actions/CBaseRoleAction.h"
#include "client/actions/E_FollowType.h"
#include "client/base/ui/Watch.h"

class CBasePlayer;
class CH_TrafficTool;
class CRoleAction;

class CTrafficAction final : public CBaseRoleAction {
public:
    static Ref<CTrafficAction> Make(CH_TrafficTool& vehicle);  // whose owner has a figure
    Ref<CRoleAction> FMaster() const { return m_master; }
    static void OffLeaderTrafficDo(CBasePlayer& passenger);  // stands on his own feet again

private:
    void DoInitSet(CH_TrafficTool& vehicle);
    Ref<Sprite> AddSprite(const char* name, int picture, int depth);
    void OnLateFrame() override;
    void OnDestroy() override;
    void Show() override;
    void AdjRoleNamePos() override {}
    void HoldDriver();
    void SeatDriver();
    void ChangeShadowSize();
    void UpLeaderTrafficDo(CRoleAction& passenger, uint8_t body);
    void DoCheckCoverHide();

    Ref<CH_TrafficTool> m_vehicle;
    Ref<CRoleAction> m_master;
    Ref<Sprite> m_body, FCoverSprite;
    E_Pose m_driverPose = E_Pose::Sit;
    E_FollowType m_followType{};
    float m_speed = kWalkSpeed;
    Watch<uint8_t, uint8_t> m_seat;  // direction and body
};
