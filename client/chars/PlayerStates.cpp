// What a player is busy with, and how it shows on the map: fights, the stall, gathering, waiting.
#include "client/actions/CFollowNpc.h"
#include "client/actions/CRoleAction.h"
#include "client/base/app/QZ.h"
#include "client/base/types/gRoleConst.h"
#include "client/chars/CNoPlayerFightSmokeManage.h"
#include "client/chars/Cplayer.h"

// The condition for showing the pet beside its owner. The setters of its parts have to ask it
// again after a change, as SetTeamStatus, SetDoLoveBath and RefreshFightSmoke do.
bool CBasePlayer::WalksAlone() const {
    return !IsInFight() && m_TeamStatus == E_TeamStatus::None && m_byTraOrgIdx == 0 &&
           isTrafficTool() == E_TrafficUse::None && !m_bDoLoveBath;
}

void CBasePlayer::ShowGoFightNpc(bool shown) {
    if (m_cGoFightNpc) m_cGoFightNpc->SetVisible(shown);
}

void CBasePlayer::SetTeamStatus(E_TeamStatus status) {
    m_TeamStatus = status;
    // This only brings the pet back; joining a team doesn't hide it here, whereas SetDoLoveBath
    // switches it both ways.
    if (WalksAlone()) ShowGoFightNpc(true);
}

void CBasePlayer::SetDoLoveBath(bool bathes) {
    m_bDoLoveBath = bathes;
    ShowGoFightNpc(WalksAlone());
}

// --- Fights

bool CBasePlayer::IsInFight() const {
    using enum E_WarType;
    // War_Guest and War_SerPKFakePlayer look like no fight on the map: no smoke, and the pet isn't
    // hidden for them.
    return m_War_Style != War_None && m_War_Style != War_Guest && m_War_Style != War_SerPKFakePlayer;
}

void CBasePlayer::SetWar_Style(E_WarType style) {
    // Set before the refresh, which reads it through IsInFight.
    m_War_Style = style;
    RefreshFightSmoke();
}

void CBasePlayer::RefreshFightSmoke() {
    if (Role()) Role()->SetShowSmoke(IsInFight());
    UpdateSmokeMarker();
    // A fight always hides the pet. Afterwards it is shown only to an owner who walks alone; for
    // others, such as team members, it is left as it was.
    if (IsInFight() || WalksAlone()) ShowGoFightNpc(!IsInFight());
    // The ride is remembered while the fight lasts and taken up again after it, unless the player
    // is already on a vehicle, travels with others or bathes.
    if (IsInFight())
        RememberRide();
    else if (m_byTraOrgIdx == 0 && isTrafficTool() == E_TrafficUse::None && !isDoBathSpring)
        RideAgain();
}

// Stands in for the smoke of a fighter without a figure, as long as he is in the own player's
// scene. Once he has a figure, stops fighting or leaves the scene, the next call removes the
// marker; one that is already there isn't made again.
void CBasePlayer::UpdateSmokeMarker() {
    const auto me = IsInFight() && !Role() ? QZ::InGamePlayer() : nullptr;
    if (!me || !me->Role() || !IsInSceneOf(*me))
        Destroy(m_NoRoleFightSmoke);
    else if (!m_NoRoleFightSmoke)
        m_NoRoleFightSmoke = CNoPlayerFightSmokeManage::Make(this, me->Role()->Object().Parent());
}

void CBasePlayer::SetWaittingFight(uint8_t waits) {
    m_byWaittingFight = waits;
    if (!Role()) return;
    if (!waits)
        Role()->DelOneTextOnHead(gRoleConst::C_Lab_OrgOccupiedBattleName);
    else if (m_TeamStatus != E_TeamStatus::Member)
        Role()->AddOneTextOnHead(gRoleConst::C_Lab_OrgOccupiedBattleName);
}

void CBasePlayer::ClearCooperateInfo() {
    // Cleared first, because ShowCooperateMark removes the label only when the index is 0.
    m_iCooperateFightIdx = m_byCooperateStatus = 0;
    ShowCooperateMark();
}

void CBasePlayer::ShowCooperateMark() {
    if (!Role()) return;
    if (m_iCooperateFightIdx)
        Role()->AddOneTextOnHead(gRoleConst::C_CooperateFightLabelName);
    else
        Role()->DelOneTextOnHead(gRoleConst::C_CooperateFightLabelName);
}

// --- The stall

void CBasePlayer::SetVender(GivenName name, uint8_t byVenderBmpKind) {
    isVender = true;
    VenderName = std::move(name);
    VenderBmpKind = byVenderBmpKind;
    if (m_cGoFightNpc) m_cGoFightNpc->SetShowStatus(E_ShowState::Hide);
    ShowStall();
}

// Direction and pose are kept on the player even without a figure. On the figure the standing pose
// is forced until UnSetVender sets it to None.
void CBasePlayer::ShowStall() {
    constexpr uint8_t kDownLeft = 3;
    SetDirection(kDownLeft);
    SetPose_Kind(E_Pose::Stand);
    if (!Role()) return;
    Role()->SetNowForcePose(E_Pose::Stand);
    Role()->SetVenderPicActive(true, CRoleAction::NameColor(Hum_Kind) + VenderName.Shown());
}

void CBasePlayer::UnSetVender() {
    isVender = false;
    VenderName = {};
    VenderBmpKind = 0;
    if (m_cGoFightNpc) m_cGoFightNpc->SetShowStatus(E_ShowState::Visible);
    if (!Role()) return;
    Role()->SetNowForcePose(E_Pose::None);
    Role()->SetVenderPicActive(false, "");
}

// --- The rest

void CBasePlayer::SetAutoGather(bool bVal) {
    // A repeated call must not touch the pose: switching off what isn't on would make a player
    // stand up from whatever he does.
    if (bVal == m_bisAutoGather) return;
    m_bisAutoGather = bVal;
    SetPose_Kind(bVal ? E_Pose::Prepare : E_Pose::Stand);
    if (Role()) Role()->UpdVacuumShow(bVal);
}

void CBasePlayer::SetVIPLightLevel(uint8_t byVIPLevel) {
    m_VIPLightLevel = byVIPLevel;
    if (Role()) Role()->RefreshVIPLight();
}

void CBasePlayer::SetUseFurIdx(uint16_t furniture) {
    mUseFurIdx = furniture;
    // The figure holds its own copy, so both have to be written.
    if (Role()) Role()->UseFurIdx = furniture;
}
