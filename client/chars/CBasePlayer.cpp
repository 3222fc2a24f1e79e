/*
 * Keeps the state of a character in step with the figure that shows it, which may be missing.
 * SetRole attaches a figure, ShowFigure puts looks and activities on it, and DoUpdate drives
 * followers and companions. Poses and directions are stored when there is no figure, while speed
 * is simply dropped. Changes of looks are written to the fields first and drawn from them by
 * DoRefreshBodyOff, so they aren't lost without a figure. The two copy methods differ in extent:
 * CopyHuman takes identity and looks, CopyFromBase also life, spirit, gold and place.
 */
#include "client/chars/CBasePlayer.h"

#include <algorithm>

#include "client/actions/CFollowNpc.h"
#include "client/actions/CRoleAction.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/LevelRules.h"
#include "client/base/rules/MapRules.h"
#include "client/base/types/E_Face.h"
#include "client/base/types/ItemRecords.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gRoleConst.h"
#include "client/base/types/gTrafficConst.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"
#include "client/chars/PlayerRules.h"
#include "client/chars/TBaseNpc.h"
#include "client/house/CHouseForm.h"
#include "client/items/TEquip.h"
#include "client/map/CMap.h"
#include "client/vehicles/CH_TrafficTool.h"

void CBasePlayer::OnDestroy() {
    g_Func::DestroyAll(aryFollowNpc);
    for (const auto& mount : {FHorse, m_restingHorse}) Destroy(mount);  // may have no place among them
    if (Role()) Destroy(&Role()->Object());
    Destroy(m_NoRoleFightSmoke);
    CPlayerInfo::OnDestroy();
}

void CBasePlayer::SetRole(Ref<CRoleAction> figure) {
    CPlayerInfo::SetRole(figure);
    // Null is allowed and only skips the binding. The smoke is refreshed either way, because a
    // character without a figure can have smoke of its own.
    if (figure) {
        figure->SetDataSource(this);
        figure->SetOnClick(Callback::To(this, &CBasePlayer::OnClickPlayer));
    }
    RefreshFightSmoke();
}

void CBasePlayer::ShowFigure() {
    const auto figure = Role();
    if (!figure) return;
    // The body comes first, since drawing it clears and replaces hair and equipment; marks and
    // poses follow on top.
    DoRefreshBodyOff();
    figure->SetRoleName(Name, Hum_Kind);
    figure->RefreshVIP();
    figure->RefreshVIPLight();
    if (isVender) ShowStall();
    if (m_bisAutoGather) figure->SetPose(E_Pose::Prepare);
    figure->UpdVacuumShow(m_bisAutoGather);
    // A later pose replaces an earlier one, so somebody who is both gathering and fishing ends up
    // sitting.
    if (isDoFishing && TrafficID() != gTrafficConst::C_Submarine) {
        figure->SetPose(E_Pose::Sit);
        TurnToSea();
        figure->SetFishingRodActive(true);  // it lies as he looks
    }
    // Sets the value it already has, so that the setter runs again for this figure.
    if (m_byWaittingFight) SetWaittingFight(m_byWaittingFight);
    ShowCooperateMark();
}

void CBasePlayer::DoUpdate(Ref<Cplayer> MainPPL) {
    if (!MainPPL) MainPPL = QZ::InGamePlayer();
    if (!MainPPL) return;
    UpdateSmokeMarker();
    const bool isLed = Team.LeaderID != 0 && Team.LeaderID != ID();
    // Asks the figure whom it follows, or the stored object when there is no figure, and looks for
    // the leader only while there is nobody. Members without a leader, and the leader himself, are
    // left out.
    if (isLed && !(Role() ? Role()->FollowTarget() : m_FollowThisObj)) RefreshFollowTarget();
    // Smoke and following go on for everyone; the rest is done only for characters in the scene
    // and on the floor of the main player.
    if (!IsInSceneOf(*MainPPL)) return;
    CheckDoBathSpring();
    // An npc that is also m_cGoFightNpc is skipped here and at the horse below, or it would be
    // updated twice in one frame.
    if (const auto form = CHouseForm::Instance();
        form && form->MakeNpc && form->MakeNpc->MyMaster().Get() == this && form->MakeNpc != m_cGoFightNpc)
        form->MakeNpc->DoUpdate();
    if (m_cGoFightNpc) m_cGoFightNpc->DoUpdate();
    if (FHorse && FHorse != m_cGoFightNpc) FHorse->DoUpdate();
}

bool CBasePlayer::IsInSceneOf(const CPlayerInfo& other) const {
    return SceneNum() == other.SceneNum() && NowFloorIdx == other.NowFloorIdx;
}

E_Pose CBasePlayer::Pose_Kind() const { return Role() ? Role()->CurrPose() : E_Pose::None; }

void CBasePlayer::SetPose_Kind(E_Pose ePose) {
    using enum E_Pose;
    // Another body lacks some poses. A mascot takes Long for jumps and special moves and stands
    // instead of sitting or running; with any other body only Wave turns into Stand.
    const bool mascot = BodyOffId && DataMgrs::NpcData->GetNpcKind(BodyOffId) == 1;
    if (mascot && (ePose == Jump || ePose == ShortSpec || ePose == LongSpec))
        ePose = Long;
    else if (BodyOffId && (ePose == Wave || (mascot && (ePose == Sit || ePose == Run))))
        ePose = Stand;
    // Comes after the replacements, so a Wave that became Stand during a walk turns into Walk as
    // well.
    if (ePose == Stand && !Arrive()) ePose = Walk;  // or he would glide
    if (Role())
        Role()->SetPose(ePose);
    else
        PoseToShow = ePose;
}

// One byte holds both direction and pose. Unlike in SetPose_Kind the pose is taken as it is,
// without regard to another body or a walk under way.
void CBasePlayer::SetPoseCode(uint8_t byRj) {
    SetDirection(CRoleAction::GetDirection(byRj));
    const E_Pose pose = CRoleAction::GetPose(byRj);
    if (Role())
        Role()->SetPose(pose);
    else
        PoseToShow = pose;
}

void CBasePlayer::SetDirection(uint8_t direction) {
    // The base stores the direction, so it is known even without a figure.
    CPlayerInfo::SetDirection(direction);
    if (Role()) Role()->SetDirection(direction);
}

void CBasePlayer::Direction2(Vec2 target) {
    SetDirection(static_cast<uint8_t>(
        gGameRuleFunc::GetDirection(static_cast<E_Face>(Direction()), LocalPos(), target)));
}

void CBasePlayer::RecShowDirection() {
    // Takes over the direction that the figure shows; without one the stored value stays.
    if (Role()) m_byDirection = Role()->Direction();
}

// Without a figure he counts as arrived, so SetPose_Kind keeps a Stand as it is.
bool CBasePlayer::Arrive() const { return !Role() || !Role()->IsWalking(); }

Vec2 CBasePlayer::LocalPos() const {
    if (Role()) return Role()->Object().Position().XY();
    // The scene counts y in the opposite sense: a DestY of 120 lies at -120.
    return {static_cast<float>(DestX), -static_cast<float>(DestY)};
}

// Without a figure both coordinates give C_NotInUsePos, which callers must tell from a real place.
// LocalPos falls back on the destination instead.
float CBasePlayer::MapX() const { return Role() ? Role()->GetPosition().x : gRoleConst::C_NotInUsePos; }
float CBasePlayer::MapY() const { return Role() ? Role()->GetPosition().y : gRoleConst::C_NotInUsePos; }
float CBasePlayer::Speed() const { return Role() ? Role()->MoveSpeed() : 0; }
void CBasePlayer::SetSpeed(float speed) {
    if (Role()) Role()->SetMoveSpeed(speed);
}

void CBasePlayer::SetMapXY(TPoint tXY, bool bWalk) {
    // The sign of y doesn't matter: 120 and -120 both lead to -120.
    const Vec2 position{static_cast<float>(tXY.x), -static_cast<float>(std::abs(tXY.y))};
    // Moved before the test for a figure, since this smoke belongs to characters that have none.
    if (m_NoRoleFightSmoke) m_NoRoleFightSmoke->SetPosition(position);
    const auto figure = Role();
    if (!figure) return;
    figure->JumpTo(position);
    if (bWalk) figure->WalkTo_MapPt(position.x, position.y);
    // After a jump the old target of the companion is out of date, so it is dropped and the
    // companion walks behind its master anew. A horse is left out.
    if (m_cGoFightNpc && m_cGoFightNpc != FHorse) {
        m_cGoFightNpc->ClearFollowTargetPos();
        m_cGoFightNpc->WalkOutMasterBack();
    }
    // The map is told only when the figure that was moved is the one it holds itself.
    if (const auto map = CMap::Current(); map && map->RoleAction() && map->RoleAction() == Role())
        map->OnPlayerPlaced();
}

void CBasePlayer::SetFollowNameObj(Ref<SceneObject> leader) {
    m_FollowThisObj = leader;
    // The recorded positions belong to the former leader and must not be walked for the new one.
    FollowNamePos.Clear();
}

void CBasePlayer::C_GSSendChangePose(uint8_t byRj) {
    // Only the player's own pose is sent; for anyone else the call does nothing.
    if (this == QZ::InGamePlayer().Get())
        Manager<CConnect>()->SedMessage(32, 2, PacketWriter().Write<uint8_t>(byRj));
}

// --- Looks

void CBasePlayer::ChangeBody(uint16_t npc) {
    // With no other body worn there is nothing to restore, and the Old fields may never have been
    // filled.
    if (npc == 0 && BodyOffId == 0) return;
    if (npc == 0) {
        Sex = OldSex;
        BodyStyle = OldBodyStyle;
        PlayerPallet = OldPallet;
    } else {
        // The own looks are saved only on the first change. Going from body 5 to 7 and then to 0
        // brings back those from before 5; saving again at 7 would have kept the looks of 5.
        if (BodyOffId == 0) {
            OldSex = Sex;
            OldBodyStyle = BodyStyle;
            OldPallet = PlayerPallet;
        }
        // This npc is made only to read its looks and is destroyed once they are copied.
        const auto look = Record::Make<TBaseNpc>();
        look->LoadFromNpcID(npc);
        Sex = 0;
        BodyStyle = static_cast<uint8_t>(look->BodyStyle);
        Pallet = look->Pallet;
        Destroy(look);
        SetPose_Kind(E_Pose::Stand);
    }
    // Must be set before drawing, because DoRefreshBodyOff chooses between the two bodies by it.
    BodyOffId = npc;
    DoRefreshBodyOff();
}

void CBasePlayer::DoRefreshBodyOff() {
    const auto figure = Role();
    if (!figure) return;
    if (figure->isShowHideBody() && !gGameRuleFunc::CanShowThisPlayer(this)) return;  // it stays a shade
    // Another body stands for the whole figure, so equipment and hair are taken off and the own
    // looks below aren't applied.
    if (BodyOffId) {
        figure->SetBodyOff(BodyOffId);
        figure->ClearEquip();
        figure->ClearHair();
        return;
    }
    figure->ClearBodyOff();
    figure->SetSex(Sex);
    figure->SetHair(Sex, HeadStyle);
    // Cleared before the places are gone through, so that nothing remains of what was worn before.
    figure->ClearEquip();
    for (const auto& item : Equip) figure->SetEquip(Sex, item->ShowID());
    figure->SetMaterialChangeColor(PlayerPallet);
}

void CBasePlayer::FitEquip(int wItemID, const ThingState& state, bool bShowAtt) {
    const auto& item = DataMgrs::ItemData->GetOneItem(wItemID);
    // A FitType outside the places makes at() throw, whereas SetEquip ignores a wrong index.
    TEquip& worn = *Equip.at(item.FitType);
    worn.SetID(item.ID);
    // The assignment through the base copies the state alone; the number set just before stays.
    static_cast<ThingState&>(worn) = state;
    if (bShowAtt) ShowFitEquipInfo(wItemID, E_EquipState::Equip);
}

void CBasePlayer::SetEquip(int iIdx, const rEquipBuf& rEquip, bool bShowAtt) {
    // Place 0 isn't accepted, nor is one past the end; both leave the equipment unchanged.
    if (iIdx < 1 || iIdx >= static_cast<int>(Equip.size())) return;
    TEquip& worn = *Equip[iIdx];
    worn.SetID(rEquip.ID);
    worn.Damage = rEquip.Damage;
    worn.Element = rEquip.Element;
    worn.ElementValue = rEquip.ElementValue;
    worn.MagicSparId = rEquip.MagicSparId;
    worn.AvailTime = rEquip.AvailTime;
    worn.BeatLv = rEquip.BeatLv;
    worn.Differ = rEquip.Differ;
    worn.Modeling = rEquip.Modeling;
    if (bShowAtt) ShowFitEquipInfo(rEquip.ID, E_EquipState::Equip);
}

void CBasePlayer::ShowFitEquipInfo(int item, E_EquipState state) const {
    ShowEquipChange(item, state, Manager<CHumManage>()->TempAttr, *this);
}

bool CBasePlayer::IsEquipedShowBodyCape() const {
    const auto& items = DataMgrs::ItemData;
    // Starts after place 0 and asks by OrgID, not by the ShowID with which the figure is drawn.
    // Without item data the answer is no.
    return items && std::any_of(Equip.begin() + 1, Equip.end(),
                                [&](const auto& item) { return items->isShowBodyCape(item->OrgID()); });
}

void CBasePlayer::SetAttr(E_AttrKind Attr_Kind, int Num, int) {
    // These conversions drop the higher bits, so 300 as a byte is 44. Hp is limited instead: 70000
    // becomes 65535 and -5 becomes 0.
    const auto word = static_cast<uint16_t>(Num);
    const auto byte = static_cast<uint8_t>(Num);
    switch (Attr_Kind) {
        case E_AttrKind::Hp:
            Hp = std::clamp(Num, 0, 65535);
            break;
        case E_AttrKind::Sp:
            Sp = Num;
            break;
        case E_AttrKind::Con:
            Con = word;
            break;
        case E_AttrKind::Wis:
            Wis = word;
            break;
        case E_AttrKind::Job:
            Job = static_cast<E_CareerType>(byte);
            break;
        case E_AttrKind::Lv:
            SetLv(byte);
            break;
        case E_AttrKind::Degree:
            Degree = byte;
            break;
        case E_AttrKind::SpringHp:
            SpringHp = word;
            break;
        case E_AttrKind::SpringSp:
            SpringSp = word;
            // Within this method both maxima are worked out only here. Level, Con, Wis, SpringHp
            // and the two EM values must therefore be set before SpringSp, or the maxima rest on
            // old ones.
            SetMaxHp(gGameRuleFunc::CalcMaxHp(Lv(), Con, EMHpEx, SpringHp, 0));
            SetMaxSp(gGameRuleFunc::CalcMaxSp(Lv(), Wis, EMSpEx, SpringSp, 0));
            break;
        case E_AttrKind::EMHp:
            EMHpEx = Num;
            break;
        case E_AttrKind::EMSp:
            EMSpEx = Num;
            break;
        default:
            break;
    }
}

// Having no vehicle is an ordinary state, for which this and the next two methods answer None or
// 0.
E_TrafficUse CBasePlayer::isTrafficTool() const {
    return m_cTraffic ? m_cTraffic->m_eStatus : E_TrafficUse::None;
}
uint16_t CBasePlayer::TrafficID() const { return m_cTraffic ? m_cTraffic->m_wItemID : 0; }
E_TrafficWay CBasePlayer::TrafficWayKind() const {
    return m_cTraffic ? m_cTraffic->m_eWayKind : E_TrafficWay::None;
}

// Life, spirit, gold and place aren't taken over, and neither is the figure. A null source changes
// nothing.
void CBasePlayer::CopyHuman(Ref<CBasePlayer> Hum) {
    if (!Hum) return;
    const CBasePlayer& from = *Hum;
    Used = from.Used;
    SetID(from.ID());
    Name = from.Name;
    Hum_Kind = from.Hum_Kind;
    DBKind = from.DBKind;
    MasterID = from.MasterID;
    PotentialEnergy = from.PotentialEnergy;
    SetLv(from.Lv());
    Degree = from.Degree;
    Job = from.Job;
    Element = from.Element;
    Sex = from.Sex;
    Face = from.Face;
    HeadStyle = from.HeadStyle;
    BodyStyle = from.BodyStyle;
    PlayerPallet = from.PlayerPallet;
    Pallet = from.Pallet;
    BodyOffId = from.BodyOffId;
    OldSex = from.OldSex;
    OldBodyStyle = from.OldBodyStyle;
    OldPallet = from.OldPallet;
    for (size_t i = 1; i < Equip.size(); ++i) {
        // A place that has no kind yet is first set up with that of the source, before it gets a
        // number.
        if (Equip[i]->Equip_Kind == 0) Equip[i]->DoEquipInit(from.Equip[i]->Equip_Kind);
        Equip[i]->SetID(from.Equip[i]->ID());
        Equip[i]->Modeling = from.Equip[i]->Modeling;
    }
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
    // Places that are empty in the source keep what they have here.
    for (size_t i = 0; i < Equip.size(); ++i)
        if (from.Equip[i]) Equip[i]->CopyFrom(from.Equip[i]);
    // Written straight into the field, because SetDirection would also turn the figure that is
    // still attached.
    m_byDirection = from.Direction();
    m_wSceneNum = from.SceneNum();
    DestX = from.DestX;
    DestY = from.DestY;
    // From here on both records refer to the same figure. SetRole isn't used, so the figure's data
    // source and click action stay as they were.
    m_cRoleMono = from.Role();
}
