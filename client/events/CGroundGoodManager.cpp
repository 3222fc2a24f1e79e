/*
 * Keeps the items of the map in slots 1 to 255: m_GdThing has those that are shown, m_GdInfo those
 * that wait for their map. Messages fill one or the other, OnFrame moves the waiting ones over,
 * and DelItem empties a slot in both. What grows in a house is remembered apart, in m_own and
 * m_owners, and only borrows a slot while it is shown. That slot must be given up or set to 0 when
 * the map changes, or it would name another item.
 */
#include "client/events/CGroundGoodManager.h"

#include "client/base/app/GameRoot.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/events/OneGoodItem.h"
#include "client/house/CUtensilManage.h"
#include "client/items/CThingManage.h"
#include "client/map/CMap.h"
#include "engine/core/World.h"
#include "engine/input/Collider.h"
#include "engine/input/Input.h"

namespace {

constexpr uint16_t kLastSlot = 255;
constexpr int kTooFar = 40007, kBagIsFull = 1400029, kNotYours = 1400023;

bool MapIsThere() {
    return CMap::Current() && QZ::IsInGame() && !Manager<GameRoot>()->IsChangingPlayerScene();
}

bool OnGrowingFloor() {
    const auto me = QZ::InGamePlayer();
    return me && (me->NowFloorIdx == 2 || me->NowFloorIdx == 3);
}

bool OwnsTheHouse() { return Manager<CUtensilManage>()->isOwner(); }

// The braces matter: they make the two reads run from left to right, which function arguments
// wouldn't promise.
TPoint ReadPlace(PacketReader& in) { return {in.Read<uint16_t>(), in.Read<uint16_t>()}; }

}  // namespace

void CGroundGoodManager::RevInitSceneThing(PacketReader& in) {
    constexpr size_t kRecord = 15, kWithShortItem = 13;  // as (23, 3) has it
    // Worked out before anything is read, as Left shrinks. 26 bytes are no multiple of 15 but
    // twice 13, so they are two short records; 195 would fit both and is read as thirteen long
    // ones.
    const bool isShort = in.Left() % kRecord != 0 && in.Left() % kWithShortItem == 0;
    m_GdInfo.clear();
    m_fCheckTime = 0;
    while (in.Left() >= (isShort ? kWithShortItem : kRecord)) {
        const auto kind = in.Read<uint8_t>();
        const auto slot = in.Read<uint16_t>();
        const int number = isShort ? in.Read<uint16_t>() : in.Read<int32_t>();
        const TOneGoodItemInfo item{number, ReadPlace(in), in.Read<int32_t>()};
        // Records with a bad slot or another kind are still read to their end, so that the next
        // one starts in the right place.
        if (slot == 0 || slot > kLastSlot)
            Log::Warning("CGroundGoodManager", "there is no slot {} for item {}", slot, item.ItemID);
        else if (kind == 3 || kind == 4)
            m_GdInfo[slot] = item;
    }
}

void CGroundGoodManager::RevThrowThingToScene(PacketReader& in) {
    constexpr uint8_t kFromAbove = 3;
    AddItem({in.Read<uint16_t>(), ReadPlace(in), in.Read<int32_t>(), in.Read<uint8_t>() == kFromAbove});
}

void CGroundGoodManager::RevDelGdThing(PacketReader& in) { DelItem(in.Read<uint16_t>()); }

void CGroundGoodManager::OnFrame() {
    constexpr float C_CheckCDTime = 1;
    if (m_GdInfo.empty()) return;
    m_fCheckTime += World::FrameTime();
    if (m_fCheckTime < C_CheckCDTime || !MapIsThere()) return;
    // The list is emptied first because SetOneGoodObj calls DelItem, which erases from m_GdInfo
    // and would break a loop over it.
    for (const auto& [slot, item] : std::exchange(m_GdInfo, {})) SetOneGoodObj(slot, item);
}

// The server counts in the same way, so those that wait hold their slots, and those of the last map don't.
uint16_t CGroundGoodManager::AddItem(const TOneGoodItemInfo& item) {
    const bool there = MapIsThere();
    for (uint16_t slot = 1; slot <= kLastSlot; ++slot) {
        // The lookup may leave an empty entry in m_GdThing, which counts as free. With slots 1 and
        // 2 shown and nothing waiting, the next item gets 3; while the map isn't there it gets 1.
        if (m_GdInfo.contains(slot) || (there && m_GdThing[slot])) continue;
        if (there)
            SetOneGoodObj(slot, item);
        else
            m_GdInfo[slot] = item;
        return slot;
    }
    return 0;
}

void CGroundGoodManager::SetOneGoodObj(uint16_t wIdx, const TOneGoodItemInfo& item) {
    // The same item stays as it is, so a repeated list doesn't make its object anew.
    if (const auto lying = m_GdThing[wIdx]; lying && lying->DBID() == item.ItemID) return;
    DelItem(wIdx);
    m_GdThing[wIdx] = OneGoodItem::Make(wIdx, item.ItemID, item.At, item.BaseOffSetY, item.falls);
}

// Slot 0 is never filled, so Show and Clear may pass it for something that isn't shown.
void CGroundGoodManager::DelItem(uint16_t wIdx) {
    m_GdInfo.erase(wIdx);
    if (const auto found = m_GdThing.extract(wIdx); found && found.mapped())
        Destroy(&found.mapped()->Object());
}

void CGroundGoodManager::ClearGdThing() {
    for (const auto& [slot, item] : std::exchange(m_GdThing, {}))
        if (item) Destroy(&item->Object());
    // Only the slots are forgotten; the items stay, so that CheckSpecDoorItem can show them again.
    m_own.slot = m_owners.slot = 0;
}

void CGroundGoodManager::ResetOnLogout() {
    ClearGdThing();
    m_GdInfo.clear();
    m_own = m_owners = {};
}

void CGroundGoodManager::PickUp(const OneGoodItem& item) {
    constexpr float kReach = 170;
    const auto me = QZ::InGamePlayer();
    if (!me) return;
    if ((item.Object().Position().XY() - me->LocalPos()).Length() > kReach) return Tell(kTooFar);
    if (!CThingManage::HasRoomFor(item.DBID())) return Tell(kBagIsFull);
    // Slots of grown items mean something only on these floors, hence the floor is tested each
    // time. The player's own is asked for by a message without a slot.
    if (OnGrowingFloor() && item.EveAryIdx() == m_owners.slot && !OwnsTheHouse()) return Tell(kNotYours);
    if (OnGrowingFloor() && item.EveAryIdx() == m_own.slot)
        Manager<CConnect>()->SedMessage(81, 1);
    else
        Manager<CConnect>()->SedMessage(23, 2, PacketWriter().Write<int32_t>(item.EveAryIdx()));
}

void CGroundGoodManager::PickUpUnderPointer() {
    for (const auto& [slot, item] : m_GdThing)
        if (item && item->Get<Collider>()->Contains(Input::PointerWorld())) return PickUp(*item);
}

// --- What grows in a house

void CGroundGoodManager::RevGrowInSpecFloor(PacketReader& in) {
    static constexpr TPoint kSpots[2][3] = {{{622, 575}, {702, 605}, {542, 615}},
                                            {{422, 635}, {502, 635}, {422, 635}}};
    const int row = in.Read<uint8_t>(), item = in.Read<uint16_t>(), spot = in.Read<uint8_t>();
    const auto grower = ReadPlayer(in);
    if (!grower || row < 1 || row > 2 || spot < 1 || spot > 3) return;
    const bool own = QZ::InGamePlayer()->IsMe(grower->ID());
    // Row 1 belongs to floor 2 and row 2 to floor 3. What others grow counts only on the player's
    // floor, but his own is remembered wherever he is.
    if (!own && grower->NowFloorIdx != row + 1) return;
    Grown& grown = own ? m_own : m_owners;
    // Row 1 with spot 2 gives (702, 605). The old slot is kept, because Show needs it to remove
    // what stood there.
    grown.item = {item, kSpots[row - 1][spot - 1]};
    if (OnGrowingFloor()) Show(grown);
}

void CGroundGoodManager::RevClearSpecDoorItem(PacketReader& in) {
    Clear(QZ::InGamePlayer()->IsMe(in.Read<int32_t>()) ? m_own : m_owners);
}

void CGroundGoodManager::CheckSpecDoorItem() {
    if (OnGrowingFloor()) Show(OwnsTheHouse() ? m_own : m_owners);
}

void CGroundGoodManager::Show(Grown& grown) {
    DelItem(grown.slot);
    grown.slot = grown.item.ItemID ? AddItem(grown.item) : 0;
}

void CGroundGoodManager::Clear(Grown& grown) {
    // Elsewhere the slot may belong to an ordinary item, which must stay.
    if (OnGrowingFloor()) DelItem(grown.slot);
    grown = {};
}
