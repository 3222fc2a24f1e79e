#pragma once
// A form's hold on an item, which no other form may take meanwhile. It ends with this object, when the item
// leaves its place, with the line and at logout. To last until an answer it goes to PendingRequest::Keep.
#include <vector>

#include "client/base/types/PacketText.h"
#include "client/base/types/gLockConst.h"
#include "client/items/ChosenThing.h"

class SlotLock {
public:
    explicit SlotLock(gLockConst::SelectedKind kind) : m_kind(kind) {}
    SlotLock(SlotLock&& other) noexcept;  // the other one is free for the next item
    SlotLock& operator=(SlotLock&&) = delete;
    ~SlotLock() { Release(); }

    // Holds the item of this bag slot in place of the last one. A slot that is empty, held or busy is
    // refused; of the latter two the player is told.
    bool Take(int bagSlot);
    void Hold(Ref<CBaseThing> thing, int slot);  // any place, and no questions asked
    // From the request on, the server passes over the item too: it doesn't count as idle any more.
    void ServerKnows(gLockConst::LockKind busy);
    void Release();

    // Empty and 0 when the hold is over.
    Ref<CBaseThing> Thing() const;
    uint8_t Slot() const { return Thing() ? m_chosen.Slot() : 0; }
    uint16_t ID() const { return Thing() ? m_chosen.ID() : 0; }
    explicit operator bool() const { return static_cast<bool>(Thing()); }

private:
    gLockConst::SelectedKind m_kind;
    ChosenThing m_chosen;
    unsigned m_serial = 0;
};

// Sends a request that takes so many pieces out of each of these bag slots. One that it empties is held until
// that has happened: on a slow line something else may lie there by now, for which another tap isn't meant.
// With kHoldsAll the stack is held in any case: where all of it may go, or a second piece would be wasted.
inline constexpr int kHoldsAll = UINT8_MAX;
void SendTaking(const std::vector<int>& slots, uint8_t type, uint8_t kind, const PacketText& fields,
                int pieces = 1);
