#include "client/chars/CBasePlayer.h"

#include "client/actions/CFollowNpc.h"
#include "client/actions/CRoleAction.h"
#include "client/items/TEquip.h"
#include "client/traffic/CH_TrafficTool.h"
#include "client/types/SceneHelpers.h"

void CBasePlayer::OnDestroy() {
    g_Func::DestroyAll(aryFollowNpc);
    CPlayerInfo::OnDestroy();
}

void CBasePlayer::SetRole(Ref<CRoleAction> figure) {
    CPlayerInfo::SetRole(figure);
    if (figure) figure->SetDataSource(this);
}

void CBasePlayer::SetDirection(uint8_t direction) {
    CPlayerInfo::SetDirection(direction);
    if (Role()) Role()->SetDirection(direction);
}

void CBasePlayer::RecShowDirection() {
    if (Role()) m_byDirection = Role()->Direction();
}

uint8_t CBasePlayer::FindOrderFNpc(int order) const {
    for (uint8_t i = 1; i < aryFollowNpc.size(); ++i)
        if (const auto& pet = aryFollowNpc[i]; pet && pet->Used && pet->PosOrder == order) return i;
    return 0;
}

E_TrafficUse CBasePlayer::isTrafficTool() const {
    return m_cTraffic ? m_cTraffic->m_eStatus : E_TrafficUse::None;
}
uint16_t CBasePlayer::TrafficID() const { return m_cTraffic ? m_cTraffic->m_wItemID : 0; }
E_TrafficWay CBasePlayer::TrafficWayKind() const {
    return m_cTraffic ? m_cTraffic->m_eWayKind : E_TrafficWay::None;
}

void CBasePlayer::CopyFromBase(Ref<CPlayerInfo> cFrom) {
    if (!cFrom) return;
    const CPlayerInfo& from = *cFrom;
    m_iID = from.ID();
    Name = from.Name;
    SetLv(from.Lv());
    Degree = from.Degree;
    Job = from.Job;
    Element = from.Element;
    m_iMaxHp = from.MaxHp();
    Hp = from.Hp;
    m_iMaxSp = from.MaxSp();
    Sp = from.Sp;
    Exp = from.Exp;
    m_iGold = from.Gold();
    Sex = from.Sex;
    Face = from.Face;
    HeadStyle = from.HeadStyle;
    BodyStyle = from.BodyStyle;
    Patt1 = from.Patt1;
    Patt2 = from.Patt2;
    PlayerPallet = from.PlayerPallet;
    for (size_t i = 0; i < Equip.size(); ++i)
        if (from.Equip[i]) Equip[i]->CopyFrom(from.Equip[i]);
    m_byDirection = from.Direction();
    m_wSceneNum = from.SceneNum();
    DestX = from.DestX;
    DestY = from.DestY;
    m_cRoleMono = from.Role();
}
