/*
 * Answers questions about the player's bag and sends his requests to move, throw away or destroy
 * what is in it. Slots are read through ThingAt, while questions of room are settled on a grid
 * that BagGrid builds afresh from the bag. An item can be held back in two ways, by a lock code
 * that IsClientLockCheck reads and by the uses that ThingIsIdle looks at; IsFree and CheckFree ask
 * for both. A request that passes its checks leaves through Send or SendTaking.
 */
#include "client/items/CThingManage.h"

#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/net/PendingRequest.h"
#include "client/base/rules/RoleTables.h"
#include "client/base/types/gGameSysConst.h"
#include "client/base/types/gLockConst.h"
#include "client/base/types/gSpecialItem.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/items/CThing.h"
#include "client/items/PublicItems.h"
#include "client/items/SlotLock.h"
#include "engine/core/World.h"

using gGameSysConst::MaxThingGrid;

namespace CThingManage {

namespace {

constexpr int kMostInBottle = 2000000;
// Restrict can hold both at once: 130 is 128 + 2 and forbids trading as well as throwing away.
constexpr int kNoTrade = 2, kNoThrow = 128;  // bits of Restrict

int LockText(int code) {
    using namespace gLockConst;
    constexpr std::pair<int, int> kTexts[] = {
        {SelectedKind_Compound, 90222},   {SelectedKind_Trade, 90223},
        {SelectedKind_ItemStall, 90221},  {SelectedKind_Bank, 90224},
        {SelectedKind_Express, 90226},    {SelectedKind_LockFish, 90225},
        {SelectedKind_AutoPlay, 90228},   {SelectedKind_LockRepair, 1200076},
        {SelectedKind_LockPlier, 1300003}};
    // A code that isn't in the table gets the general text for a busy item.
    const auto found = std::ranges::find(kTexts, code, &std::pair<int, int>::first);
    return found == std::end(kTexts) ? kBusyText : found->second;
}

template <class Test>
uint8_t FirstSlot(int start, Test test) {
    // The walk ends at the first slot for which ThingAt gives null, such as the one after
    // MaxThingGrid, or slot 1 when there is no player. A slot past the end as start thus gives 0.
    for (int slot = std::max(start, 1); const auto thing = ThingAt(slot); ++slot)
        if (test(*thing, slot)) return static_cast<uint8_t>(slot);
    return 0;
}

template <class... Bytes>
void Send(uint8_t kind, Bytes... bytes) {
    Manager<CConnect>()->SedMessage(23, kind, PacketWriter().Write<uint8_t>(bytes...));
}

}  // namespace

Ref<CThing> ThingAt(int slot) {
    const auto player = QZ::InGamePlayer();
    return player && slot >= 1 && slot <= MaxThingGrid ? player->Thing[slot] : nullptr;
}

uint16_t IdAt(int slot) {
    const auto thing = ThingAt(slot);
    return thing ? thing->ID() : 0;
}

// Nothing is added to a stack that is busy, so it looks full.
CTRE_ItemGrid BagGrid() {
    const auto player = QZ::InGamePlayer();
    // A grid without cells has room for nothing, so each question about a place is answered with
    // no.
    if (!player) return CTRE_ItemGrid(0);
    CTRE_ItemGrid grid = CTRE_ItemGrid::Of(player->Thing);
    // AddItemInto places no more than still fits, so the amount asked for may exceed the gap. An
    // empty slot has ID 0 and takes nothing.
    for (int slot = 1; slot <= MaxThingGrid; ++slot)
        if (!ThingIsIdle(slot)) grid.AddItemInto(IdAt(slot), CThing::MaxThingGridQuant, slot);
    return grid;
}

// 0 means that no lock is in the way, or only the caller's own one, given as ownCode. A slot that
// doesn't exist gives 255, so that a plain test for nonzero covers it too.
uint8_t IsClientLockCheck(int slot, bool showMessage, uint8_t ownCode) {
    const auto thing = ThingAt(slot);
    if (!thing) return 255;
    const uint8_t code = thing->SelectedKind();
    if (code == 0 || code == ownCode) return 0;
    if (!showMessage) return code;
    Tell(LockText(code));
    // Any answer to this tells that the line hasn't stalled, and that the server has refused without a word.
    const auto connect = Manager<CConnect>();
    // Silent checks have returned above, so this goes out only when a message is shown for an item
    // whose request is still under way, and only after the server has been quiet for kPatience.
    if (code == gLockConst::SelectedKind_Sent &&
        World::Time() >= connect->LastHeard() + PendingRequest::kPatience)
        connect->SedMessage(0);
    return code;
}

bool ThingIsIdle(int slot) {
    const auto thing = ThingAt(slot);
    return thing && !thing->IsOnSale() && !thing->isUseBone && !thing->isLockKind();
}

bool IsFree(int slot) { return !IsClientLockCheck(slot, false) && ThingIsIdle(slot); }

// A locked item gets the text for its lock and a busy one the general text, never both. A slot
// that doesn't exist is refused without a word.
bool CheckFree(int slot, uint8_t ownCode) {
    if (IsClientLockCheck(slot, true, ownCode)) return false;
    if (!ThingIsIdle(slot)) Tell(kBusyText);
    return ThingIsIdle(slot);
}

uint8_t SearchIDX(int id, int start) {
    return FirstSlot(start, [&](const CThing& thing, int slot) {
        return thing.ID() == id && thing.Quant() > 0 && ThingIsIdle(slot);
    });
}

uint8_t FindIDX(int id, bool checkSpace) {
    uint8_t slot = SearchIDX(id, 1);
    // Full stacks are passed over by searching again from the next slot; after the last slot
    // SearchIDX gives 0, which ends the loop.
    while (slot && checkSpace && ThingAt(slot)->Quant() >= CThing::MaxThingGridQuant)
        slot = SearchIDX(id, slot + 1);
    return slot;
}

// Stricter than SearchIDX, since a lock code also rules a slot out.
uint8_t FindFree(int id) {
    return FirstSlot(1, [&](const CThing& thing, int slot) { return thing.ID() == id && IsFree(slot); });
}

int GetAllQuant(int id, bool onlyIdle, bool showMessage) {
    int sum = 0;
    // The ID is compared first, so with showMessage only locked stacks of this item are told
    // about. Without onlyIdle locks aren't looked at and showMessage has no effect.
    for (int slot = 1; const auto thing = ThingAt(slot); ++slot)
        if (thing->ID() == id && (!onlyIdle || (!IsClientLockCheck(slot, showMessage) && ThingIsIdle(slot))))
            sum += thing->Quant();
    return sum;
}

uint8_t FindGoldenKey() {
    using namespace gSpecialIDConst;
    // Both kinds of key count alike; the lower slot wins.
    return FirstSlot(1, [](const CThing& thing, int slot) {
        return (thing.ID() == GoldenKey || thing.ID() == GoldenKey2) && ThingIsIdle(slot);
    });
}

// The items are put into a temporary grid, so trying it out leaves the bag as it is.
bool HasRoomFor(int id, int quantity) { return BagGrid().AddAll(id, quantity); }

uint8_t FindEmpty(int id) { return BagGrid().FindEmpty(id); }

uint8_t GetEmptyGridCount() { return static_cast<uint8_t>(BagGrid().FreeCells()); }

bool CheckCanTradeThingToFirstUpSet(int slot) {
    const auto thing = ThingAt(slot);
    return thing && !(DataMgrs::ItemData->GetRestrict(thing->ID()) & kNoTrade) && !thing->BeatLv &&
           !thing->Modeling && !thing->MagicSparId && !thing->SaddleBeatLv && !thing->EnhanceLv;
}

bool CheckIsPublicItem(int item) { return IsPublic(gRoleConst::PublicItemToFNpc, item); }
bool CheckPublicItemToFNpc(int item, int npc) { return IsPublicFor(gRoleConst::PublicItemToFNpc, item, npc); }

// Only a whole stack can change places, and only with a different item of the same size, so that
// each fits where the other lay. Source and destination may be any cell of an item, as the heads
// are what is sent. True means that the request has gone out and the caller must not send a move
// as well.
bool CheckAndSwap(int source, int quantity, int destination) {
    const CTRE_ItemGrid grid = BagGrid();
    const rdRe_ItemGridInfo from = grid.At(source), to = grid.At(destination);
    if (!from.Id || !to.Id || from.Id == to.Id || quantity != from.Quant ||
        CTRE_ItemGrid::GetItemSize(from.Id) != CTRE_ItemGrid::GetItemSize(to.Id))
        return false;
    // Another drag would swap them back, and each still shows where the other one may lie by now.
    SendTaking({from.HeadIdx, to.HeadIdx}, 23, 135, PacketWriter().Write<uint8_t>(from.HeadIdx, to.HeadIdx),
               kHoldsAll);
    return true;
}

void SedMoveItem(int source, int quantity, int destination, bool findNearPlace) {
    constexpr int kBottleIsFull = 73109;
    if (!CheckFree(source) || !ThingAt(destination) || quantity < 1) return;
    const CItemDataManager& items = *DataMgrs::ItemData;
    const uint16_t id = IdAt(source);
    // The bottles 3 and 4 store what 1 and 2 hold.
    if (const int filling = items.IsMagicBottle(id);
        filling && items.IsMagicBottle(IdAt(destination)) == filling + 2) {
        if (QZ::InGamePlayer()->EMagicBottleSaveNum.at(filling) >= kMostInBottle) return Tell(kBottleIsFull);
        return Send(10, source, quantity, destination);
    }
    if (CheckAndSwap(source, quantity, destination)) return;
    const int target = BagGrid().FindNearPlace(destination, id, quantity, source);
    // Without findNearPlace only the exact destination will do. A search that ends at the source
    // again means no move, and nothing is sent.
    if (target && target != source && (findNearPlace || target == destination))
        Send(10, source, quantity, target);
}

void SedThrowThing(int slot, int quantity) {
    constexpr int kBathes = 90278, kIsInUse = 60069, kCampStands = 72118, kCannotThrow = 80120,
                  kFishes = 90212;
    const auto player = QZ::InGamePlayer();
    const uint16_t id = IdAt(slot);
    // IdAt gives 0 when there is no player, so this return must stay ahead of the first use of
    // player.
    if (!id || quantity < 1) return;
    const CItemDataManager& items = *DataMgrs::ItemData;
    if (player->isSpringGround && player->isDoBathSpring) return Tell(kBathes);
    // CheckFree tells its own reason, so no text is added here.
    if (!CheckFree(slot)) return;
    if (ThingAt(slot)->isUsed != E_TrafficUse::None) return Tell(kIsInUse);
    if (id == player->CampItemId) return Tell(kCampStands);
    if (items.IsFurSpecDoor(id) || items.GetRestrict(id) & kNoThrow) return Tell(kCannotThrow);
    if (player->isDoFishing && items.IsFishingTool(id)) return Tell(kFishes);
    SendTaking({slot}, 23, 3, PacketWriter().Write<uint8_t>(slot, quantity, 1), quantity);
}

void SedDestroyThing(int slot) {
    // The quantity is read from the slot, so the whole stack goes.
    if (IdAt(slot))
        SendTaking({slot}, 23, 124, PacketWriter().Write<uint8_t>(slot, ThingAt(slot)->Quant(), 2),
                   kHoldsAll);
}

}  // namespace CThingManage
