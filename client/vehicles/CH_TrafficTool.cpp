/*
 * Keeps the record of one vehicle: its owner and item, whether it is parked or ridden, and who is
 * aboard. SetTraffic fills it and runs DoUpdate, which looks for the item in the own bag, makes or
 * replaces the figure, and compares the people aboard with those of the last pass. Owner and
 * passengers point back to the record through m_cTraffic, and OnDestroy has to cut these links
 * again.
 */
#include "client/vehicles/CH_TrafficTool.h"

#include <algorithm>

#include "client/actions/CFollowNpc.h"
#include "client/actions/CRoleAction.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/CTrafficSettingDataMgr.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/rules/TrafficRules.h"
#include "client/base/types/gTrafficConst.h"
#include "client/chars/Cplayer.h"
#include "client/chars/PlayerRules.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "client/map/CMap.h"
#include "client/social/team/CTeamManager.h"
#include "client/vehicles/CTrafficAction.h"
#include "client/vehicles/CTrafficOrgManager.h"

using namespace gGameRuleFunc;

namespace {

void HidePet(const CBasePlayer& player) {
    if (player.m_cGoFightNpc) player.m_cGoFightNpc->SetVisible(false);
}

// A leader's team finds places around him; all others would stand in their driver.
void StepOut(const CBasePlayer& passenger, int64_t seat) {
    constexpr Vec2 kSides[] = {{-42, -8}, {42, -8}, {-84, -16}};
    const auto me = QZ::InGamePlayer();
    const auto map = CMap::Current();
    if (&passenger != me.Get() || !me->Role() || !map || CMap::IsLedByOthers(*me)) return;
    // The seat picks the side: 0 steps 42 to the left, 1 steps 42 to the right, 2 steps 84 to the
    // left, and 3 begins again with the first.
    const Vec2 place = me->LocalPos(), beside = place + kSides[seat % std::ssize(kSides)];
    if (map->CheckLinePtsNoBlock(place, beside)) me->Role()->WalkTo_MapPt(beside.x, beside.y);
}

}  // namespace

bool CH_TrafficTool::SetTraffic(Ref<CBasePlayer> owner, uint8_t slot, uint16_t item, E_TrafficUse status,
                                TPoint place, VehicleSkin skin) {
    const E_TrafficKind kind = GetTrafficKind(item);
    if (!owner || kind == E_TrafficKind::None) return false;
    // A figure is built for one item and one skin, so a change of either ends it.
    if (item != m_wItemID || skin != m_skin) KillShowObj();
    // Comes before the fields change, so it still clears the mark of the old slot.
    if (slot != m_byItemIdx) SetUseStatus(E_TrafficUse::None);
    FMainPlayer = owner;
    m_iUserID = owner->ID();
    m_wItemID = item;
    m_byItemIdx = slot;
    m_eKind = kind;
    m_eWayKind = GetTrafficWayKind(kind);
    m_byCapacity = DataMgrs::TrafficSettingDataMgr->GetTrafficCapacity(kind);
    m_skin = skin;
    m_tConstXY = place;
    SetUseStatus(status);
    owner->m_cTraffic = this;
    HidePet(*owner);
    DoUpdate();
    return true;
}

// The own bag shows which of its vehicles is out, and only one as ridden.
void CH_TrafficTool::SetUseStatus(E_TrafficUse status) {
    m_eStatus = status;
    const auto me = QZ::InGamePlayer();
    // For other players only the status is kept, as the marks belong to the own bag.
    if (!me || FMainPlayer != me) return;
    for (const auto& thing : me->Thing)
        if (thing) thing->isUsed = E_TrafficUse::None;
    if (const auto thing = CThingManage::ThingAt(m_byItemIdx); thing && thing->ID() == m_wItemID)
        thing->isUsed = status;
}

void CH_TrafficTool::StartRiding() {
    SetUseStatus(E_TrafficUse::Use);
    if (!FMainPlayer) return;
    // Who is on his way somewhere goes on, now also over what was closed to him on foot.
    const auto map = FMainPlayer == QZ::InGamePlayer() ? CMap::Current() : nullptr;
    // For other players map is null, so they go to the parking place whenever Arrive() holds; the
    // own player does so only if no interrupted path goes on.
    if (!(map && map->DoSearchPath_AfterInterrupt()) && FMainPlayer->Arrive())
        FMainPlayer->SetMapXY(m_tConstXY, true);
    FMainPlayer->RecShowDirection();
}

int CH_TrafficTool::PicID() const {
    using namespace gTrafficConst;
    const int picture = DataMgrs::ItemData->GetBoyGID(m_wItemID);
    const bool dives = picture == C_SubmarineID && m_eKind == E_TrafficKind::Submarine && FMainPlayer &&
                       DataMgrs::SceneData->GetLandType(FMainPlayer->SceneNum()) == E_LandType::InWater;
    // The picture for under water needs a submarine in such a scene; without an owner the scene is
    // unknown and the usual picture stays.
    return dives ? C_SubmarineIDInWater : picture;
}

// Who was riding before he entered the game is told of it without the place of the vehicle in his bag, and
// perhaps before the bag.
void CH_TrafficTool::FindInBag() {
    if (FMainPlayer != QZ::InGamePlayer()) return;
    const bool isThere = CThingManage::IdAt(m_byItemIdx) == m_wItemID;
    // Slot and mark are right already, so the bag isn't searched again in each frame.
    if (isThere && CThingManage::ThingAt(m_byItemIdx)->isUsed == m_eStatus) return;
    const uint8_t slot = isThere ? m_byItemIdx : CThingManage::FindIDX(m_wItemID);
    // Zero means that no slot was found; the next DoUpdate looks again.
    if (!slot) return;
    m_byItemIdx = slot;
    SetUseStatus(m_eStatus);
}

void CH_TrafficTool::DoUpdate() {
    if (!FMainPlayer) return;
    FindInBag();
    // The owner may have got a new figure meanwhile, and the vehicle has to hang on that one.
    if (m_cTrafAct && m_cTrafAct->FMaster() != FMainPlayer->Role()) KillShowObj();
    if (!m_cTrafAct && FMainPlayer->Role() && PicID() > 0 && CanShowThisPlayer(FMainPlayer))
        m_cTrafAct = CTrafficAction::Make(*this);
    SeatPassengers();
}

void CH_TrafficTool::KillShowObj() {
    if (m_cTrafAct) Destroy(&m_cTrafAct->Object());
}

void CH_TrafficTool::OnDestroy() {
    KillShowObj();
    // Comes before the list is cleared, because StepOut gets the seat number from it.
    for (const auto& passenger : m_passengers)
        if (passenger) OffBackUser(*passenger);
    m_passengers.clear();
    SetUseStatus(E_TrafficUse::None);
    if (FMainPlayer) Release(*FMainPlayer);
}

// --- Passengers

void CH_TrafficTool::SeatPassengers() {
    const CBasePlayer& driver = *FMainPlayer;
    const bool leads = driver.m_TeamStatus == E_TeamStatus::Leader;
    // Without a team or crew there is nobody to seat, but whoever is still aboard has to get out
    // first.
    if (!leads && !driver.m_byTraOrgIdx && m_passengers.empty()) return;

    auto aboard = Manager<CTrafficOrgManager>()->PassengersOf(driver);
    if (leads) std::ranges::copy(CTeamManager::MembersOf(driver), std::back_inserter(aboard));
    std::erase_if(aboard, [&](const auto& one) { return !one->IsInSceneOf(driver); });
    // Those who left are compared with the old list, which still holds their seats. The order of
    // the new list gives the seat numbers from then on.
    for (const auto& one : m_passengers)
        if (one && std::ranges::count(aboard, one) == 0) OffBackUser(*one);
    for (const auto& one : aboard)
        if (std::ranges::count(m_passengers, one) == 0) SetBackUser(*one);
    m_passengers = std::move(aboard);
}

void CH_TrafficTool::SetBackUser(CBasePlayer& passenger) {
    // Who already points to a vehicle keeps that link, and Release later leaves it alone unless it
    // is to this one.
    if (!passenger.m_cTraffic) passenger.m_cTraffic = this;
    HidePet(passenger);
}

void CH_TrafficTool::OffBackUser(CBasePlayer& passenger) {
    CTrafficAction::OffLeaderTrafficDo(passenger);
    Release(passenger);
    StepOut(passenger, std::ranges::find(m_passengers, &passenger) - m_passengers.begin());
}

void CH_TrafficTool::Release(CBasePlayer& player) {
    if (player.m_cTraffic.Get() == this) player.m_cTraffic = nullptr;
    player.RefreshFightSmoke();  // who walks alone has his pet again
}
