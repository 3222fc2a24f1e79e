#pragma once
// The cells of a grid that the player has selected for a button. Their items are held, which shows as a veil;
// an item that leaves its cell is no longer ticked.
#include <map>
#include <vector>

#include "client/items/SlotLock.h"

class Ticks {
public:
    explicit Ticks(gLockConst::SelectedKind kind) : m_kind(kind) {}

    void Flip(Ref<CBaseThing> thing, int cell);
    bool Has(int cell) const;
    std::vector<int> Cells() const;  // in rising order
    void Clear() { m_held.clear(); }

private:
    gLockConst::SelectedKind m_kind;
    std::map<int, SlotLock> m_held;
};
