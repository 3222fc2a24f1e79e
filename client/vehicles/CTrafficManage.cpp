/*
 * Keeps the list of vehicles around the player and turns packets from the server into changes of
 * it. Packets for parking and riding go through UseOneTraffic, which fills one record for a
 * player, and StartRiding then begins the ride. PutAway removes a vehicle on the server's word,
 * and OnFrame drops those whose owner has left the scene. OnFrame also watches which vehicle the
 * own player is in, so a change is noticed there whatever caused it, and KeepOnFitGround then
 * moves him if the ground doesn't suit.
 */
#include "client/vehicles/CTrafficManage.h"

#include <algorithm>

#include "client/actions/CRoleAction.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketReader.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/rules/TrafficRules.h"
#include "client/base/types/gDataConst.h"
#include "client/base/types/gTrafficToolConst.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/fightui/autoplay/CAutoPlayManager.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "client/items/ItemUse.h"
#include "client/map/CMap.h"
#include "client/map/Shore.h"
#include "client/vehicles/CTrafficOrgManager.h"

static const TypeName<CTrafficManage> kName;

namespace {

constexpr int kBroken = 60049, kPutAway = 60064;
constexpr int kLastPlayer = 9'000'000;
constexpr uint8_t kVehicles = 15, kRide = 7, kHeardOfBreak = 13, kRideWithCrew = 18;

// The braces fix the order of the two reads: color first, then pattern.
VehicleSkin ReadSkin(PacketReader& in) { return {in.Read<uint8_t>(), in.Read<uint8_t>()}; }

TPoint PlaceOf(const CBasePlayer& player) {
    const Vec2 place = player.LocalPos();
    // The scene's y grows upwards and that of a place downwards, so (100, -250) becomes (100,
    // 250).
    return {static_cast<int>(place.x), static_cast<int>(-place.y)};
}

// A rod lies elsewhere in each boat.
void RefreshRod(const CBasePlayer& player) {
    if (player.Role()) player.Role()->SetFishingRodActive(player.FishKind != 0);
}

}  // namespace

// --- The list

Ref<CH_TrafficTool> CTrafficManage::Find(int player) const {
    // A destroyed vehicle leaves an empty entry behind until OnFrame clears it out, hence the
    // check for null.
    const auto found = std::ranges::find_if(m_tTrafficList,
                                            [&](const auto& one) { return one && one->m_iUserID == player; });
    return found == m_tTrafficList.end() ? nullptr : *found;
}

Ref<CH_TrafficTool> CTrafficManage::Find(int player, uint16_t item) const {
    const auto vehicle = Find(player);
    return vehicle && vehicle->m_wItemID == item ? vehicle : nullptr;
}

bool CTrafficManage::CheckCurrentUsing(int player, uint16_t item, uint8_t slot) const {
    const auto vehicle = Find(player, item);
    // The slot tells two equal items in the bag apart.
    return vehicle && vehicle->m_byItemIdx == slot;
}

bool CTrafficManage::DelTraffic(int player) {
    const auto vehicle = Find(player);
    if (!vehicle) return false;
    Destroy(vehicle);
    return true;
}

void CTrafficManage::ClearAllTraffics() {
    // The list is empty before the first record is destroyed, so nothing that runs meanwhile can
    // find one in it.
    for (const auto& vehicle : std::exchange(m_tTrafficList, {})) Destroy(vehicle);
    m_v3ThrowPos = m_stepsTo = {};
    m_ownVehicle = 0;
}

Ref<CH_TrafficTool> CTrafficManage::UseOneTraffic(Ref<CBasePlayer> player, uint16_t item, uint8_t slot,
                                                  E_TrafficUse status, TPoint place, VehicleSkin skin) {
    // Others get in also while the player fights or watches a replay, and would be on foot afterwards.
    const bool isBusy = IsMe(player) && (CAutoPlayManager::Works() || QZ::IsFighting());
    // Who rides already is refused as well, so null doesn't mean that he has no vehicle.
    if (!player || isBusy || player->isRiding() || player->SceneNum() == gDataConst::C_SceneNum_Marry ||
        gGameRuleFunc::IsFurSysSceneNum(player->SceneNum()) ||
        gGameRuleFunc::GetTrafficKind(item) == E_TrafficKind::None)
        return nullptr;
    // A player has one record, and another vehicle of his is written over the first.
    auto vehicle = Find(player->ID());
    if (!vehicle) vehicle = m_tTrafficList.emplace_back(Record::Make<CH_TrafficTool>());
    vehicle->SetTraffic(player, slot, item, status, place, skin);
    return vehicle;
}

void CTrafficManage::OnFrame() {
    const auto me = QZ::InGamePlayer();
    if (!me) return;
    for (const auto& vehicle : m_tTrafficList) {
        if (!vehicle) continue;
        // Of those who are met again the server tells anew.
        if (const auto owner = vehicle->Owner(); owner && owner->IsInSceneOf(*me))
            vehicle->DoUpdate();
        else
            Destroy(vehicle);
    }
    // Done after the loop, since erasing within it would spoil its iterators.
    std::erase_if(m_tTrafficList, [](const auto& vehicle) { return !vehicle; });
    // Who was carried along over a roof is only put down when nobody leads him any more.
    const uint16_t vehicle = me->TrafficID();
    const bool waits = !vehicle && CMap::IsLedByOthers(*me) && CMap::CheckMapBlocked(me->MapX(), me->MapY());
    // While he waits, m_ownVehicle keeps its old value, so the change is still noticed once he may
    // be put down. The wanted place is used up by the first change that is handled.
    if (!waits && std::exchange(m_ownVehicle, vehicle) != vehicle)
        KeepOnFitGround(std::exchange(m_stepsTo, {}));
}

// A boat is pushed into the water, and who loses his vehicle on the lake or over a roof comes down beside it.
void CTrafficManage::KeepOnFitGround(TPoint wanted) {
    const auto me = QZ::InGamePlayer();
    const auto map = CMap::Current();
    if (!QZ::IsInGame() || !map || !me->Role() || CMap::IsLedByOthers(*me)) return;
    const E_TrafficWay way = me->TrafficWayKind();
    if (!CMap::CheckMapBlocked(me->MapX(), me->MapY(), way)) return;
    // When the server didn't let him get out where he wanted to, he has gone on since.
    constexpr float kAtHand = 200;
    const Vec2 here = me->LocalPos(), there{wanted.ToV2().x, -wanted.ToV2().y};
    // The zero point stands for no wanted place. One 150 away is where the search starts; from 200
    // on it starts where he is now.
    const bool isAtHand = wanted != TPoint{} && (there - here).Length() < kAtHand;
    const auto place = Shore::NearestOpen(*map, isAtHand ? there : here, way);
    if (!place) return;
    map->OnPlayerPlaced();
    const Vec2 goal = place->ToV2();
    me->SetDirection(CRoleAction::GetFace(here, {goal.x, -goal.y}));  // as others see him go
    me->SetMapXY(*place, true);
}

// --- Getting in

void CTrafficManage::RevThrowTraffic(PacketReader& in) {
    const bool forCrew = in.Kind() == kCrewParkedToRide;
    const auto slot = in.Read<uint8_t>();
    const auto player = ReadPlayer(in);
    const auto item = in.Read<uint16_t>();
    // Two 32-bit values are passed over; the place comes from m_v3ThrowPos or from the player's
    // position instead.
    in.Skip(2 * sizeof(int32_t));
    // The packet for a crew's vehicle has no skin to read, so it gets the plain look.
    const VehicleSkin skin = forCrew ? VehicleSkin{} : ReadSkin(in);

    const auto me = QZ::InGamePlayer();
    const auto& items = *DataMgrs::ItemData;
    if (!player || player->ID() < 1 || player->ID() > kLastPlayer || slot < 1 ||
        slot > gTrafficToolConst::GTrafficCount ||
        !(forCrew ? items.IsTrafficOrgTool(item) : items.IsTrafficTool(item)) ||
        me->isTrafficTool() != E_TrafficUse::None)
        return;
    // The own place is taken once and cleared, so it can't serve a later packet.
    const TPoint place = IsMe(player) ? std::exchange(m_v3ThrowPos, {}) : PlaceOf(*player);
    if (!UseOneTraffic(player, item, slot, E_TrafficUse::Throw, place, skin) || !IsMe(player)) return;
    // Kept for KeepOnFitGround, which OnFrame calls when his vehicle changes.
    m_stepsTo = place;
    ItemUse::CloseBag();
    // After kParked the vehicle just stands there; the other kinds go straight on to ask for the
    // ride.
    if (in.Kind() != kParked)
        Manager<CConnect>()->SedMessage(kVehicles, forCrew ? kRideWithCrew : kRide,
                                        PacketWriter().Write<uint8_t>(slot).Write<uint16_t>(item));
}

void CTrafficManage::RevUseTraffic(PacketReader& in) {
    const auto slot = in.Read<uint8_t>();
    const auto player = ReadPlayer(in);
    const auto item = in.Read<uint16_t>();
    if (!player || slot == 0) return;
    UseOneTraffic(player, item, slot, E_TrafficUse::Use, PlaceOf(*player), ReadSkin(in));
    // Looked up anew instead of using the result above, which is null for one who rides already. A
    // record with another item isn't started.
    if (const auto vehicle = Find(player->ID(), item)) vehicle->StartRiding();
    RefreshRod(*player);
}

void CTrafficManage::RevUseTrafficToMe(PacketReader& in) {
    constexpr size_t kRecordSize = 8;
    // A rest shorter than one record ends the loop and isn't read.
    while (in.Left() >= kRecordSize) {
        const auto player = ReadPlayer(in);
        const auto item = in.Read<uint16_t>();
        const VehicleSkin skin = ReadSkin(in);
        // Skipped only after item and skin have been read, so that the next record begins at the
        // right byte.
        if (!player) continue;
        const auto known = Find(player->ID(), item);
        if (known && known->m_eStatus == E_TrafficUse::Use) continue;
        const uint8_t slot = known ? known->m_byItemIdx : m_askedFor;  // others' bags aren't known
        if (const auto vehicle = UseOneTraffic(player, item, slot, E_TrafficUse::Use, PlaceOf(*player), skin))
            vehicle->StartRiding();
        RefreshRod(*player);
    }
}

// --- Under way

void CTrafficManage::RevTrafficDurable(PacketReader& in) {
    const auto slot = in.Read<uint8_t>();
    const auto vehicle = IsMe(ReadPlayer(in)) ? Find(MyId()) : nullptr;
    // The bag must hold the ridden item in that slot, which also makes sure that there is a thing
    // to write to below.
    if (!vehicle || vehicle->m_eStatus != E_TrafficUse::Use || CThingManage::IdAt(slot) != vehicle->m_wItemID)
        return;
    vehicle->m_byItemIdx = slot;  // which of two equal ones it is may have been a guess
    const auto thing = CThingManage::ThingAt(slot);
    // Capped at the most this item can have: 1200 with a limit of 1000 becomes 1000.
    thing->Durable = std::min(in.Read<int32_t>(), gGameRuleFunc::GetTrafficDurable(thing->ID()));
    thing->Firing = in.Read<uint16_t>();
}

void CTrafficManage::RevTrafficBroken(PacketReader& in) {
    const auto me = QZ::InGamePlayer();
    if (IsMe(ReadPlayer(in))) {
        if (const auto map = CMap::Current()) map->DoSearchPath_AfterInterrupt();
        Tell(kBroken);
    }
    // Sent also when another player's vehicle broke, but with the own ID in either case.
    Manager<CConnect>()->SedMessage(kVehicles, kHeardOfBreak, PacketWriter().Write<int32_t>(me->ID()));
}

// --- Getting out

void CTrafficManage::PutAway(Ref<CBasePlayer> player) {
    if (!player) return;
    Manager<CTrafficOrgManager>()->KickllAllCrew(player->m_byTraOrgIdx, player->ID());
    // Read before DelTraffic, as he has no vehicle to tell the way from afterwards.
    const E_TrafficWay way = player->TrafficWayKind();
    // Without a vehicle there is nothing to tell, so a repeated packet shows no second message.
    if (!DelTraffic(player->ID())) return;
    RefreshRod(*player);
    if (!IsMe(player)) return;
    // On foot another way may lead there, or none.
    if (const auto map = CMap::Current();
        map && map->IsWalking() && !map->DoSearchPath_AfterInterrupt() && way != E_TrafficWay::Land)
        map->RoleStopMove();
    Tell(kPutAway);
}

void CTrafficManage::RevUnuseTraffic(PacketReader& in) {
    in.Skip(1);  // the slot
    PutAway(ReadPlayer(in));
}

// Takes no packet and so means the own player; PutAway copes with there being none.
void CTrafficManage::RevRecycleTraffic() { PutAway(QZ::InGamePlayer()); }
