/*
 * Keeps a hold by writing a lock with a fresh serial into the thing and remembering that serial
 * here. Thing compares the two each time, so a hold whose lock was cleared or replaced reads as
 * empty without being notified.
 */
#include "client/items/SlotLock.h"

#include <utility>

#include "client/base/app/Managers.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/Session.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"

// The other one's choice is emptied, so its destructor finds no thing and leaves the lock to this
// object.
SlotLock::SlotLock(SlotLock&& other) noexcept
    : m_kind(other.m_kind), m_chosen(std::exchange(other.m_chosen, {})), m_serial(other.m_serial) {}

bool SlotLock::Take(int bagSlot) {
    if (*this && Slot() == bagSlot) return true;
    const auto thing = CThingManage::ThingAt(bagSlot);
    if (!thing || !thing->ID() || !CThingManage::CheckFree(bagSlot)) return false;
    Hold(thing, bagSlot);
    return true;
}

void SlotLock::Hold(Ref<CBaseThing> thing, int slot) {
    static unsigned lastSerial = 0;
    // Must come before the new lock is written: if the same thing is held again, a later release
    // would clear it.
    Release();
    m_chosen = ChosenThing(thing, slot);
    m_serial = ++lastSerial;
    if (m_chosen) thing->m_lock = {m_kind, gLockConst::Lock_None, m_serial, Session::Number()};
}

void SlotLock::ServerKnows(gLockConst::LockKind busy) {
    if (const auto thing = Thing()) thing->m_lock.busy = busy;
}

void SlotLock::Release() {
    if (const auto thing = Thing()) thing->m_lock = {};
    m_chosen = {};
}

Ref<CBaseThing> SlotLock::Thing() const {
    const auto thing = m_chosen.Thing();
    return thing && thing->CurrentLock().serial == m_serial ? thing : nullptr;
}

void SendTaking(const std::vector<int>& slots, uint8_t type, uint8_t kind, const PacketText& fields,
                int pieces) {
    Manager<CConnect>()->SedMessage(type, kind, fields);
    // kHoldsAll is a mark, not a count, so one piece is given up and the flag holds the rest.
    const bool holdsAll = pieces == kHoldsAll;
    for (const int slot : slots)
        if (const auto thing = CThingManage::ThingAt(slot)) thing->GiveUp(holdsAll ? 1 : pieces, holdsAll);
}
