// A pet on the map. It has a figure while it is visible and its master has one.
#include <algorithm>

#include "client/actions/CFollowNpc.h"
#include "client/actions/CNpcAction.h"
#include "client/actions/CRoleAction.h"
#include "client/actions/Stranded.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CChangeItemColorData.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/CRidePetSettingDataMgr.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/gRidePetConst.h"
#include "client/base/types/gRoleConst.h"
#include "client/chars/CBasePlayer.h"
#include "client/chars/HomeSeats.h"
#include "client/chars/PlayerRules.h"
#include "client/house/CHouseForm.h"
#include "client/items/CAutoGatherManage.h"
#include "client/items/TEquip.h"
#include "engine/core/World.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

namespace {

// For this long a new figure exists but is fully transparent; DoUpdate counts the time down and
// then calls GoToMaster.
constexpr float C_DelayGoToMasterCD = 0.3f;  // seconds
// A pet steps out to the first of these places that is open. In a narrow place it stays behind its master.
constexpr Vec2 kBesideMaster[] = {{25, 25}, {-25, 25}, {25, -25}, {-25, -25}, {0, 0}};

// Where a pet's name would lie on its master's face, name or the lines above that, it slides out to the side
// on which the pet is.
void YieldName(CBaseRoleAction& pet, CBaseRoleAction& master) {
    constexpr float kFaceBelow = 44, kLinesAbove = 50, kHalfFace = 36, kGap = 6, kBadge = 51, kSlide = 16;
    const auto own = pet.LabelName(), other = master.LabelName();
    if (!own || !other) return;
    const Vec2 place = own->Object().Position().XY();
    // The label's own x is left out, so a slide already made doesn't influence the next result.
    const Vec2 apart =
        pet.GetPosition() + Vec2{0, place.y} - master.GetPosition() - other->Object().Position().XY();
    const float side = apart.x < 0 ? -1 : 1;
    // The wider gap applies on the right side alone, and only while the master has a VIP number.
    const float gap = side > 0 && master.Object().Child("VIPNumber") ? kBadge : kGap;
    // Further below the master's name than that name is high, just his face has to be cleared;
    // otherwise half the name's width and the gap.
    const float beside = apart.y < -other->PrintedSize().y ? kHalfFace : other->PrintedSize().x / 2 + gap;
    // With apart.x 10, a pet's name 60 wide, a master's name 80 wide and no badge, beside is 40 +
    // 6 = 46 and the way is 46 + 30 - 10 = 66.
    const float way = std::max(beside + own->PrintedSize().x / 2 - std::abs(apart.x), 0.0f);
    // Fades the slide in over 16 units at either end of the range, so the name doesn't jump. At
    // apart.y 42 it is (50 - 42) / 16 = 0.5, and a way of 66 becomes 33; at 0 it is the full 66.
    const float inTheWay = Clamp01(std::min(apart.y + kFaceBelow, kLinesAbove - apart.y) / kSlide);
    // In a figure turned about its y axis the local x runs the other way, so the slide changes
    // sign.
    const float turned = pet.Object().Rotation().y != 0 ? -1 : 1;
    const Vec2 wanted{std::round(way * inTheWay) * side * turned, place.y};
    // Whole numbers make this comparison hold from frame to frame, so a label at rest isn't placed
    // again.
    if (wanted == place) return;
    own->Object().SetPosition(wanted);
    pet.ModifyLabelPosOnHead();
}

E_Pose RidersPose(uint16_t figure) {
    using namespace gRidePetConst;
    constexpr uint16_t kSatOn[] = {Pet_Scorpion,    Pet_SeaStar,   Pet_Morai,     Pet_Pillar,
                                   Pet_Pterodactyl, Pet_Stegosaur, Pet_Elephant,  Pet_RriverHorse,
                                   Pet_Mammoth,     Pet_Seladang,  Pet_Crocodile, Pet_SeaTurtle,
                                   Pet_HumLion,     Pet_Skate,     Pet_Trilobite};
    // This list goes before the settings table; without that table the pose is Riding.
    if (std::ranges::count(kSatOn, figure)) return E_Pose::Sit;
    return DataMgrs::RidePetSettingDataMgr ? DataMgrs::RidePetSettingDataMgr->GetPose(figure)
                                           : E_Pose::Riding;
}

}  // namespace

void CFollowNpc::SetVisible(bool visible) {
    // The wish is remembered even if no figure can be made now: DoUpdate tries again each frame
    // while it is set.
    m_bVisible = visible;
    visible ? CheckAndCreateShowObj() : DropFigure();
}

void CFollowNpc::DropFigure() {
    // Comes first so that the rider gets back his pose, offset and shadow, and his light is reset,
    // while the pet's figure still exists.
    BeforeDisRidingBy();
    KillShowObj();
}

void CFollowNpc::CheckAndCreateShowObj() {
    const auto leader = m_cMaster ? m_cMaster->Role() : nullptr;
    // May be called as often as one likes: with a figure already there, or no master's figure to
    // stand beside, nothing happens.
    if (m_cNpcShow || !leader || !Used || QZ::GameClosed()) return;
    if (!gGameRuleFunc::CanShowThisPlayer(m_cMaster)) return;  // of a shade nothing else is seen
    m_cNpcShow = CNpcAction::GetShowNpc(this, m_byIndex, ID, m_wModelingID, leader->Object().Parent(), true,
                                        Format("{0:D}_FNpc_{1:D}_{2:D}", MasterID(), m_byIndex, ID), Name);
    if (!m_cNpcShow) return;
    if (m_cMaster->isVender && !m_cBeRidingBy) SetShowStatus(E_ShowState::Hide);
    // Beside a riding master the figure shows at once; otherwise it starts transparent and waits.
    if (m_cMaster->isRiding()) return GoToMaster();
    DoChangeVisible(false);
    m_fWaitGoToMaster = C_DelayGoToMasterCD;
}

void CFollowNpc::GoToMaster() {
    // Must be 0 before WalkOutMasterBack below, which refuses to start while the wait is running.
    m_fWaitGoToMaster = 0;
    if (!m_cNpcShow) return;
    DoChangeVisible(true);
    m_cNpcShow->FollowNpcCheckShow();
    FitEquip_FNpc(Equips[gRoleConst::Equip_Hand]);  // draws the weapon
    // Walk may be left over from an earlier figure, and the new one isn't moving yet.
    SetPose_Kind(m_Pose == E_Pose::Walk ? E_Pose::Stand : m_Pose);
    m_cBeRidingBy ? OnSetRidingBy() : WalkOutMasterBack();
}

// What its master does with it may have begun before it had a figure, or before that had pictures.
void CFollowNpc::JoinMaster() {
    const auto body = m_cNpcShow->RoleSprite();
    // Acts once for a figure and again when its pictures arrive. For a pet that isn't out to
    // fight, the watch isn't even asked, so its figure still counts as new when it is sent out
    // later.
    if (m_cMaster->m_cGoFightNpc.Get() != this || !m_joined.Changed(m_cNpcShow, body && body->GetAtlas()))
        return;
    HomeSeats::TakePetAlong(*m_cMaster);
    CAutoGatherManage::ShowPetAgain(*m_cMaster);
}

void CFollowNpc::ShowWeapon() {
    if (!m_cNpcShow) return;
    const auto& items = *DataMgrs::ItemData;
    const TEquip& weapon = *Equips[gRoleConst::Equip_Hand];
    const uint16_t shown = weapon.ShowID(), npc = static_cast<uint16_t>(ID);
    // The picture depends on the pet's kind and look as well as on the item; without a weapon it
    // is 0.
    const uint16_t picture = shown ? items.GetFNpcEquipPic(npc, ModelingID(), shown) : 0;
    // One whose hues are shifted is drawn in neutral colours.
    const bool colored = shown && items.GetOneItem(shown).SpareInt1 == 0;
    m_cNpcShow->UpdateFNPCInfo(ID, m_wModelingID, picture,
                               colored ? items.GetFNpcEquipColor(shown, npc, ModelingID()) : "");
    if (DataMgrs::ChangeItemColorData)
        m_cNpcShow->SetDefaultWeaponColor(DataMgrs::ChangeItemColorData->Find(weapon.ID(), picture));
}

Vec2 CFollowNpc::GetFNpcPos() const { return m_cNpcShow ? m_cNpcShow->GetPosition() : Vec2{}; }

void CFollowNpc::DoChangeVisible(bool bVisible) {
    if (m_cNpcShow && m_cNpcShow->MyPanel()) m_cNpcShow->MyPanel()->SetAlpha(bVisible ? 1 : 0);
}

// Figures end with their scene, and those of other players when these are no longer shown.
void CFollowNpc::DoUpdate() {
    // m_bVisible stays as it was, so the figure returns once the master has one again.
    if (!m_cMaster || !m_cMaster->Role()) return DropFigure();
    if (m_bVisible) CheckAndCreateShowObj();
    if (!m_cNpcShow) return;
    YieldName(*m_cNpcShow, *m_cMaster->Role());
    // One case applies in a frame, in this order: waiting to appear, carrying a rider, sitting at
    // work in the house, following the trail, and last being fetched back when stranded.
    if (m_fWaitGoToMaster > 0) {
        if ((m_fWaitGoToMaster -= World::FrameTime()) <= 0) GoToMaster();
    } else if (m_carried) {
        FollowRider();
    } else if (const auto form = CHouseForm::Instance(); form && form->MakeNpc.Get() == this) {
        if (!m_cNpcShow->IsWalking() && m_cNpcShow->CurrPose() != E_Pose::Sit) SetPose_Kind(E_Pose::Sit);
    } else if (const auto goal = m_FollowTargetPos.Next(m_cMaster->LocalPos())) {
        SetPose_Kind(E_Pose::Walk);
        m_cNpcShow->FollowTargetWalkTo_MapPt(std::trunc(goal->x), std::trunc(goal->y));
    } else if (IsStranded(*m_cNpcShow, m_cMaster->Role())) {
        WalkOutMasterBack();
    }
    // Also reached in the very frame in which the wait ends, since GoToMaster sets it to 0.
    if (m_fWaitGoToMaster <= 0) JoinMaster();
}

// --- Out and back

void CFollowNpc::WalkOutMasterBack() {
    if (!m_cNpcShow || m_cBeRidingBy || m_fWaitGoToMaster > 0 || !m_cMaster || !m_cMaster->Role()) return;
    const Vec2 master = m_cMaster->LocalPos();
    // For a master at (100, 200) the first try is (125, 225). The last entry is his own spot, so
    // the search fails only if that is closed as well.
    auto side = std::ranges::find_if(kBesideMaster, [&](Vec2 way) { return !IsOffGround(master + way); });
    if (side == std::end(kBesideMaster)) side = kBesideMaster;  // he sits amid furniture
    const Vec2 beside = master + *side;
    // Points left from an earlier walk would otherwise draw the pet away from its new place.
    ClearFollowTargetPos();
    m_cNpcShow->UseFurDepth = 0;
    // Replaces what WalkBackToMaster may have left here; otherwise a pet called out again on its
    // way back would vanish on arriving at his side.
    m_cNpcShow->SetOnWalkFinished(Callback::To(m_cNpcShow, &CNpcAction::FinishDo2));
    // Map points count y downwards and the figure's position upwards, hence the minus;
    // WalkTo_MapPt takes map points as they are.
    m_cNpcShow->SetPosition(master.x, -master.y);
    m_cNpcShow->WalkTo_MapPt(beside.x, beside.y);
}

TPoint CFollowNpc::WalkBackToMaster() {
    // With no figure, or one still waiting to appear, there is no walk to show: the pet is hidden
    // at once and the answer is an empty point.
    if (!m_cMaster || !m_cNpcShow || m_fWaitGoToMaster > 0) {
        SetVisible(false);
        return {};
    }
    const Vec2 from = GetFNpcPos(), master = m_cMaster->LocalPos();
    // The figure is dropped on arrival, not now; until then the pet still counts as visible.
    m_cNpcShow->SetOnWalkFinished(Callback::To(this, &CFollowNpc::SetVisible, false));
    m_cNpcShow->WalkTo_MapPt(master.x, master.y);
    return TPoint::Round(from);
}

// --- Carrying

// Whatever its figure was doing ends: the next one is made below the rider's.
void CFollowNpc::SetCurrRidingMaster(Ref<CBasePlayer> rider) {
    if (rider == m_cBeRidingBy) return;
    DropFigure();
    // Only remembered here. If the pet is visible, the next DoUpdate makes a figure, and
    // GoToMaster then seats the rider by way of OnSetRidingBy.
    m_cBeRidingBy = rider;
}

void CFollowNpc::OnSetRidingBy() {
    m_carried = m_cBeRidingBy->Role();
    if (!m_carried) return;
    // The rider hasn't been moved yet; BeforeDisRidingBy takes back exactly what m_seat says.
    m_seat = {};
    // Called at the start and the end of his walk, so the pet changes its pose with him without
    // waiting for DoUpdate.
    m_carried->OnStartWalkDo = Callback::To(this, &CFollowNpc::FollowRider);
    m_carried->OnEndWalkDo = m_carried->OnStartWalkDo;
    m_carried->SetNowForcePose(RidersPose(DataMgrs::NpcData->GetBodyPicNum(ModelingID())));
    m_carried->SetShadowActive(false);

    SceneObject& figure = m_cNpcShow->Object();
    // As a child of the rider's figure the pet moves along with him, so its own position goes to
    // zero and its scale to 1.
    figure.SetParent(&m_carried->Object());
    figure.SetPosition({});
    figure.SetScale({1, 1, 1});
    m_cNpcShow->bUpdateDepth = false;
    m_cNpcShow->SetNameShow(false);
    if (m_cBeRidingBy->m_bUseHangingNet) m_cNpcShow->SetNowForcePose(E_Pose::Stand);
    m_carried->VIPLightOnRiding(&figure);
    // Forgets what the previous figure was set for, so that FollowRider gives this one its
    // direction and pose even if the rider's are unchanged.
    m_seatedFor = {};
    FollowRider();
}

void CFollowNpc::BeforeDisRidingBy() {
    // Cleared at once, so a second call, or one for a pet that carries nobody, does nothing.
    const auto rider = std::exchange(m_carried, nullptr);
    if (!rider) return;
    rider->ModifyHumShowOffset(-m_seat.x, -m_seat.y);
    rider->OnStartWalkDo = rider->OnEndWalkDo = {};
    rider->SetNowForcePose(E_Pose::None);
    rider->VIPLightRideReset();
    rider->SetShadowActive(true);
}

void CFollowNpc::FollowRider() {
    if (!m_carried || !m_cNpcShow) return;
    const E_Pose pose = m_carried->IsWalking() ? E_Pose::Walk : E_Pose::Stand;
    // The seat is measured by a picture, which a figure takes only when the frame is drawn.
    if (std::exchange(m_measuresSeat, false)) AdjRidingMasterHeight(pose);
    const auto body = m_cNpcShow->RoleSprite();
    // Goes on only when the rider turns, starts or stops, or when the pet's pictures arrive.
    if (!m_seatedFor.Changed(m_carried->Direction(), pose, body && body->GetAtlas())) return;
    m_cNpcShow->SetDirection(m_carried->Direction());
    SetPose_Kind(pose);
    // Leaves the measuring to the next call.
    m_measuresSeat = true;
}

// From the top of the pet's picture, and by its tables to the right and downwards.
void CFollowNpc::AdjRidingMasterHeight(E_Pose pose) {
    const COneNpcData& look = DataMgrs::NpcData->FindOne(ModelingID());
    const auto body = m_cNpcShow->RoleSprite();
    // No measure is lost here: when the pictures arrive, FollowRider sees a change and asks for it
    // again.
    if (!body || !body->GetAtlas()) return;
    const int sex = m_cBeRidingBy->Sex, direction = m_carried->Direction();
    Vec2 offset = gRidePetConst::RiderOffset(look.GRole, sex, direction);
    // The table's correction is added to the fixed offset. It takes the direction plus 1, while
    // RiderOffset takes it as it is.
    if (const auto& table = DataMgrs::RidePetSettingDataMgr)
        offset += table->GetModifyPos(1, look.GRole, sex, direction + 1, pose);
    // For VisibleKind 1 the height counts twice: with the body at 10 and a height of 60, the top
    // is at 130, not 70.
    const float top =
        body->Object().Position().y + m_cNpcShow->FeeLocalHeight() * (look.VisibleKind == 1 ? 2 : 1);
    const Vec2 seat{offset.x, top + gRidePetConst::RidePetBiaseY - offset.y};
    // The rider's offset is changed by differences, so only the step from the last seat is added:
    // from (0, 70) to (3, 75) he moves by (3, 5).
    m_carried->ModifyHumShowOffset(seat.x - m_seat.x, seat.y - m_seat.y);
    m_seat = seat;
}
