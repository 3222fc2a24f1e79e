#pragma once
// A place in a form for one item of the bag. The item stays in the bag and is held there while it lies in the
// place; closing the form lets it go.
//
//   ItemSlot m_spar{*this, gLockConst::SelectedKind_Compound,
//                   [](const CThing& thing) { return IsSpar(thing) ? 0 : kNoSpar; }};
#include <functional>

#include "client/items/SlotLock.h"

class CThing;
class CUI_ItemGridForm;

class ItemSlot : public SlotLock {
public:
    // The text that tells why an item doesn't belong here, kRefuseSilently, or 0 to take it.
    using Accepts = std::function<int(const CThing&)>;
    static constexpr int kRefuseSilently = -1;

    ItemSlot(CUI_ItemGridForm& form, gLockConst::SelectedKind kind, Accepts accepts = {});

    bool Put(int bagSlot);  // in place of what lay there
    // Empties the place but keeps the hold, for PendingRequest::Keep.
    SlotLock Pass() { return std::move(*this); }

private:
    Accepts m_accepts;
};
