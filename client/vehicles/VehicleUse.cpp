// Taking the own vehicles out of the bag, and putting them away.
#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/CTrafficSettingDataMgr.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/MapRules.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/rules/TrafficRules.h"
#include "client/base/types/gDataConst.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Refusals.h"
#include "client/chars/Cplayer.h"
#include "client/fightui/autoplay/CAutoPlayManager.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "client/items/ItemUse.h"
#include "client/map/BlockGrid.h"
#include "client/map/CMap.h"
#include "client/pvp/arena/CPkManager.h"
#include "client/social/team/CTeamManager.h"
#include "client/vehicles/CTrafficManage.h"

using namespace gGameRuleFunc;

namespace {

enum Text {
    kFollowsLeader = 40310,
    kInUse = 60042,
    kOneLikeItIsOut = 60044,
    kOnMount = 60048,
    kWornOut = 60049,
    kNotHere = 60050,
    kTooFewSeats = 60055,
    kInOtherBody = 60067,
    kInHouse = 80118,
    kKeepsStall = 90071,
    kNoRoomToPark = 90179,
    kNeedsWater = 90185,
    kBathes = 90268,
    kPlaysByItself = 90327,
    kInDungeon = 1200671,
    kInTeam = 2000015,
    kInArenaQueue = 2000025,
    kInCooperativeFight = 2000026,
    kNeedsGuild = 2000032,
};
constexpr uint8_t kVehicles = 15, kPutAway = 10, kTakeOut = 14, kTakeOutForCrew = 17;
// Counted in each direction from the player's block, so the search covers a square of 13 by 13
// blocks.
constexpr int kBlocksToWater = 6;

// Stops at the first block of sea or water. The corners of the square count as near as its sides.
bool IsNearWater(const Cplayer& me) {
    const TPoint here = MapToBlockPos(me.LocalPos());
    for (int x = -kBlocksToWater; x <= kBlocksToWater; ++x)
        for (int y = -kBlocksToWater; y <= kBlocksToWater; ++y)
            if (const E_Block block = CMap::GetBlock(here.x + x, here.y + y);
                block == E_Block::Sea || block == E_Block::Water)
                return true;
    return false;
}

// One block to the right and up.
TPoint ParkPoint(const Cplayer& me) {
    // Map points have y growing downwards, so the sign is turned after the block is added. If a
    // block measured 20, a player at (100, -200) would get (120, 180).
    const Vec2 place = me.LocalPos() + Vec2{gDataConst::C_OneBlockSize, gDataConst::C_OneBlockSize};
    return {static_cast<int>(place.x), static_cast<int>(-place.y)};
}

// Takes a map point as ParkPoint returns it, not a block position as in IsNearWater.
bool HasRoomAt(TPoint place) {
    const E_Block block = CMap::GetMapBlock(place.x, place.y);
    return block == E_Block::None || block == E_Block::Water;
}

// The bag closes only when a vehicle has been asked for. It stays open after a refusal, and also
// when the use just put the current vehicle away.
void UseVehicle(const ItemUse& use) {
    if (use.player.IsChangeStus == 1) return Tell(kInOtherBody);
    if (Manager<CTrafficManage>()->CheckAndUseThingTraffic(use.slot)) use.CloseBag();
}

const ItemUses kUses{
    {UseStep::General, &CItemDataManager::IsTrafficTool, UseVehicle},
    {UseStep::General, &CItemDataManager::IsTrafficOrgTool, UseVehicle},
};

}  // namespace

// Whether the player's own state allows this vehicle, whatever its slot, wear or the terrain.
// Without a player, or for an item that is no vehicle, it returns false with no message; the other
// refusals go through Refuse.
bool CTrafficManage::CheckPlayerCanUseTraffic(uint16_t item) {
    const auto me = QZ::InGamePlayer();
    const bool forCrew = DataMgrs::ItemData->IsTrafficOrgTool(item);
    const E_TrafficKind kind = GetTrafficKind(item);
    if (!me || kind == E_TrafficKind::None || !(forCrew || DataMgrs::ItemData->IsTrafficTool(item)))
        return false;
    const bool leads = me->m_TeamStatus == E_TeamStatus::Leader;
    const auto isMounted = [](const auto& member) { return member->isRiding(); };
    // All conditions are worked out before Refuse is called, even if the first one already
    // applies. Each must therefore be able to run by itself, which is why the player is checked
    // above. For a leader the capacity must be greater than PartnerNum: 3 passes with 2 partners,
    // 2 doesn't. One riding member is enough to refuse him.
    return !Refuse({
        {forCrew && me->OrgSerial == 0, kNeedsGuild},
        {CAutoPlayManager::Works(), kPlaysByItself},
        {me->isRiding(), kOnMount},
        {me->SceneNum() == gDataConst::C_SceneNum_Marry, kNotHere},
        {IsFurSysSceneNum(me->SceneNum()), kInHouse},
        {me->isDoBathinHome, kBathes},
        {me->isDoFishing, Texts::kFishes},
        {me->m_bisAutoGather, Texts::kGathers},
        {forCrew && me->m_TeamStatus != E_TeamStatus::None, kInTeam},
        {me->m_TeamStatus == E_TeamStatus::Member, kFollowsLeader},
        {CMap::IsLedByOthers(*me), Texts::kInCrew},
        {leads && DataMgrs::TrafficSettingDataMgr->GetTrafficCapacity(kind) <= me->Team.PartnerNum,
         kTooFewSeats},
        {leads && std::ranges::any_of(CTeamManager::MembersOf(*me), isMounted), kOnMount},
    });
}

// Using an item works as a switch: a vehicle that is out is put away, another one is taken out,
// after the current one has been put away. True means only that the request to take out was sent;
// refusals and putting away both give false.
bool CTrafficManage::CheckAndUseThingTraffic(uint8_t slot) {
    const auto me = QZ::InGamePlayer();
    const auto thing = CThingManage::ThingAt(slot);
    if (!me || Refuse({{QZ::IsFighting(), Texts::kInFight}, {me->KeepsStall(), kKeepsStall}})) return false;
    // An empty slot must end here, since the list below reads the item in every case.
    if (!thing || !CheckPlayerCanUseTraffic(thing->ID())) return false;

    const uint16_t item = thing->ID(), current = me->TrafficID();
    const bool forCrew = DataMgrs::ItemData->IsTrafficOrgTool(item);
    // Tells the two uses of the item apart. For the vehicle that is already out, the checks for
    // one in use and for one like it are skipped, or it could never be put away.
    const bool isOut = CheckCurrentUsing(me->ID(), item, slot);
    // 0 stands for no twin. It has to be excluded in the comparison below, because current is 0 as
    // well when the player is on no vehicle.
    const uint16_t twin = DataMgrs::ItemData->GetPresentID(item);
    const TPoint place = ParkPoint(*me);
    // Wear counts upwards, so a vehicle is worn out once Durable reaches its full value: 500 of
    // 500 is refused, 499 passes. Room to park matters only if there is a vehicle to leave behind.
    if (Refuse({
            {forCrew && me->DupStatus.Status != 0, kInDungeon},
            {forCrew && Manager<CPkManager>()->IsInPkQueue(), kInArenaQueue},
            {forCrew && me->m_byCooperateStatus != 0, kInCooperativeFight},
            {IsTownSceneNum(me->SceneNum()), kNotHere},  // nobody is to be seen there
            {!FitsLand(item, DataMgrs::SceneData->GetLandType(me->SceneNum())), kNotHere},
            {GetTrafficWayKind(item) == E_TrafficWay::Sea && !IsNearWater(*me), kNeedsWater},
            {thing->Durable >= GetTrafficDurable(item), kWornOut},
            {!isOut && (current == item || thing->isUsed != E_TrafficUse::None || (twin && twin == current)),
             kInUse},
            {!isOut && Find(me->ID(), item), kOneLikeItIsOut},
            {current != 0 && !HasRoomAt(place), kNoRoomToPark},
        }))
        return false;
    // The old vehicle goes first, then the new one is asked for. Riding one and using another thus
    // sends two messages, both with the same place remembered; using the ridden one again sends
    // only the first.
    if (current != 0) SedRecycleTraffic(place);
    if (isOut) return false;
    SendSerThrowAndUseTraffic(slot, item, place);
    return true;
}

// Checks nothing but the stall, so the caller has to have made the other checks and be sure that
// there is a player. Place and slot are kept on this side before sending; the message carries just
// the slot and then the item, and the kind of item selects its number.
void CTrafficManage::SendSerThrowAndUseTraffic(uint8_t slot, uint16_t item, TPoint place) {
    if (QZ::InGamePlayer()->KeepsStall()) return Tell(kKeepsStall);
    m_v3ThrowPos = place;
    m_askedFor = slot;
    Manager<CConnect>()->SedMessage(kVehicles,
                                    DataMgrs::ItemData->IsTrafficOrgTool(item) ? kTakeOutForCrew : kTakeOut,
                                    PacketWriter().Write<uint8_t>(slot).Write<uint16_t>(item));
}

// Slot and item come from the vehicle found for the player, not from what was clicked in the bag,
// so this also fits a change from one vehicle to another. With no such vehicle nothing is sent and
// the remembered place stays as it was.
void CTrafficManage::SedRecycleTraffic(TPoint place) {
    const auto vehicle = Find(QZ::InGamePlayer()->ID());
    if (!vehicle) return;
    m_stepsTo = place;
    Manager<CConnect>()->SedMessage(
        kVehicles, kPutAway,
        PacketWriter().Write<uint8_t>(vehicle->m_byItemIdx).Write<uint16_t>(vehicle->m_wItemID));
}
