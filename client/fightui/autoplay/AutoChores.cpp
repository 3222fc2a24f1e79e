// What automatic play does between fights.
#include <algorithm>

#include "client/actions/CFollowNpc.h"
#include "client/base/app/GameRoot.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/net/PendingRequest.h"
#include "client/base/types/E_AttrKind.h"
#include "client/base/types/gConst.h"
#include "client/base/types/gString.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/events/CEventManage.h"
#include "client/fightui/autoplay/CAutoPlayManager.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "client/items/ItemSale.h"
#include "client/items/trade/TradeTerms.h"
#include "client/map/CMap.h"
#include "engine/core/World.h"

using enum E_AutoFlags;
using namespace CThingManage;

namespace {

constexpr int kThrownInstead = 1400422, kThrownAway = 90413, kFellTooOften = 1709332, kNoFoodLeft = 1709333;
constexpr double kEatPatience = 5, kDigestion = 2, kBlockedPause = 0.2;  // seconds

bool InEvent() { return Manager<CEventManage>()->DoingEvent(); }

// A list names kinds. It doesn't mean the piece that the player has worked on, that holds something, or that
// has broken in his hands and was taken off.
bool IsPersonal(const CThing& thing) {
    const bool isPainted = TradeTerms::IsVehicle(thing.ID()) && (thing.Element || thing.ElementValue);
    return TradeTerms::IsImproved(thing) || isPainted || thing.GetItemID || thing.Damage >= CThing::kBroken;
}

// The slots that hold a listed item now, and that nothing else has a hold on.
std::vector<int> SlotsOf(const AutoPlaySettings::ItemList& list) {
    std::vector<int> slots;
    for (const uint16_t item : list)
        for (int slot = 1; item && slot <= AutoPlaySettings::kLastSlot; ++slot)
            if (IdAt(slot) == item && IsFree(slot) && !IsPersonal(*ThingAt(slot)) &&
                !std::ranges::count(slots, slot))
                slots.push_back(slot);
    return slots;
}

}  // namespace

void CAutoPlayManager::OnFrame() {
    if (!m_bIsWorking || !QZ::InGamePlayer() || QZ::FightShows()) return;
    // What the last bite has done is told once the next map is there.
    if (Manager<GameRoot>()->IsChangingPlayerScene()) return;
    if (settings.IsOn(EndFightEat)) UpdateAutoEat();
    UpdateAutoReturn_DieCnt();
    if (settings.IsOn(Walk)) UpdateBee();
    if (std::exchange(m_work.hasSortedBag, true)) return;
    if (settings.IsOn(AutoThrow)) UpdateThrow();
    if (settings.IsOn(AutoDispose)) UpdateDispose();
}

// --- Eating

void CAutoPlayManager::UpdateAutoEat() {
    // A line that has said nothing since the last bite may have stalled, and what comes first when it goes on
    // may be about something else.
    const double time = World::Time();
    if (Manager<CConnect>()->LastHeard() <= m_work.bitAt && time < m_work.bitAt + PendingRequest::kPatience)
        m_work.digestsUntil = time + kDigestion;
    if (time < m_work.eatAnswerUntil) return;
    const Cplayer& player = *QZ::InGamePlayer();
    const auto pet = player.m_cGoFightNpc;
    using Kind = E_StateCheckKind;
    const struct {
        Kind kind;
        int64_t now, most;
        int order;
    } needs[] = {{Kind::PlayerHP, player.Hp, player.MaxHp(), 0},
                 {Kind::PlayerSP, player.Sp, player.MaxSp(), 0},
                 {Kind::FNpcHP, pet ? pet->HP : 0, pet ? pet->m_iMaxHP : 0, pet ? pet->PosOrder : 0},
                 {Kind::FNpcSP, pet ? pet->SP : 0, pet ? pet->m_iMaxSP : 0, pet ? pet->PosOrder : 0}};
    bool goesHungry = false;
    for (const auto& [kind, now, most, order] : needs) {
        if (now >= most * settings.m_byCheckPercentAry[static_cast<size_t>(kind)] / 100) continue;
        const bool forLife = kind == Kind::PlayerHP || kind == Kind::FNpcHP;
        Slots& useless = kind >= Kind::FNpcHP ? m_work.uselessToPet : m_work.uselessToPlayer;
        const Work::Bite bite{FindFoodIdx(forLife, useless, IsFree), static_cast<int>(now), kind};
        if (!bite.slot) {  // a pet that likes nothing of it is no reason to leave, nor is food on its way
            goesHungry |= !FindFoodIdx(forLife, m_work.uselessToPlayer, ThingIsIdle);
        } else if (std::exchange(m_work.lastBite, bite) == bite) {
            // The last bite has changed nothing: the bottle is empty, or the server refuses it.
            if (time >= m_work.digestsUntil) useless.set(bite.slot);
            return;
        } else {
            m_work.bitAt = time;
            m_work.digestsUntil = time + kDigestion;
            m_work.eatAnswerUntil = time + kEatPatience;
            SedUseItem(bite.slot, 1, order);
            return ThingAt(bite.slot)->KeepAll();  // it waits for the answer by itself
        }
    }
    if (goesHungry && settings.IsOn(NoneFoodLeave) && !InEvent()) DoSedReturn(kNoFoodLeft);
}

int CAutoPlayManager::FindFoodIdx(bool forLife, const Slots& useless, bool (*counts)(int slot)) const {
    const CItemDataManager& items = *DataMgrs::ItemData;
    const int bottle = forLife ? 1 : 2, storingBottle = bottle + 2;
    const bool hasStored = QZ::InGamePlayer()->EMagicBottleSaveNum[bottle] > 0;
    const auto [first, last] = std::minmax(settings.m_iEatGridStart, settings.m_iEatGridEnd);
    for (int slot = first; slot <= last; ++slot) {
        const uint16_t id = IdAt(slot);
        if (!id || useless[slot] || items.IsBattleItem(id) || !counts(slot)) continue;
        if (items.IsMagicBottle(id) == bottle || (items.IsMagicBottle(id) == storingBottle && hasStored) ||
            items.IsAttrAddItem(id, static_cast<int>(forLife ? E_AttrKind::Hp : E_AttrKind::Sp)))
            return slot;
    }
    return 0;
}

// --- Going home

void CAutoPlayManager::UpdateAutoReturn_DieCnt() {
    const auto reached = [&](E_AutoFlags flag, int limit, int& deaths) {
        if (!settings.IsOn(flag) || limit < 1 || deaths < limit || InEvent()) return false;
        deaths = 0;
        return true;
    };
    if (reached(PlayerDieLimit, settings.m_iPlayerDieLimit, m_work.m_iDiedCount_Player) ||
        reached(FNpcDieLimit, settings.m_iFNpcDieLimit, m_work.m_iDiedCount_Npc))
        DoSedReturn(kFellTooOften);
}

// The reason stays in the chat, since the player may look only hours later why he stands there.
void CAutoPlayManager::DoSedReturn(int why) {
    if (std::exchange(m_work.m_bFisSendAutoGoBack, true)) return;
    UIHandle::ChatMsgFormAdd(0, gString::STR(why), 0);
    const auto connect = Manager<CConnect>();
    if (const Cplayer& player = *QZ::InGamePlayer(); player.m_TeamStatus != E_TeamStatus::None)
        connect->SedMessage(13, 4, PacketWriter().Write<int32_t>(player.Team.LeaderID));
    connect->SedMessage(5, 8);
    settings.Flag(Walk) = false;
}

// --- Walking

void CAutoPlayManager::UpdateBee() {
    const Cplayer& player = *QZ::InGamePlayer();
    const auto map = CMap::Current();
    if (!map || !player.Role() || !player.Arrive() || player.m_TeamStatus == E_TeamStatus::Member ||
        World::Time() < m_work.nextWalk || InEvent())
        return;
    BeeWalkIndex = BeeWalkIndex % (gConst::BeePath.size() - 1) + 1;
    if (!map->FindPathAndWalk(mBeeMapPos + gConst::BeePath[BeeWalkIndex].XY(), /*bCheckBlock=*/true))
        m_work.nextWalk = World::Time() + kBlockedPause;
}

// --- The bag

// Only what can never be sold is destroyed instead; a full purse leaves it in the bag.
void CAutoPlayManager::UpdateThrow() const {
    for (const int slot : SlotsOf(settings.m_ThrowIDList)) {
        if (ItemSale::CheckCanSell(slot)) {
            if (!ItemSale::SellWithinAllowance(slot)) return;
        } else if (DataMgrs::ItemData->GetRestrict(IdAt(slot)) & ItemSale::kNoSale) {
            Tell(kThrownInstead);
            SedDestroyThing(slot);
        }
    }
}

void CAutoPlayManager::UpdateDispose() const {
    for (const int slot : SlotsOf(settings.m_DisposeIDList)) {
        if (settings.IsOn(AutoThrow) && std::ranges::count(settings.m_ThrowIDList, IdAt(slot))) continue;
        SedDestroyThing(slot);
        Tell(gString::STR(kThrownAway) + ThingAt(slot)->Name());
    }
}
