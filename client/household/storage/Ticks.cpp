/*
 * Keeps a lock for each ticked cell and counts a lapsed lock as no tick.
 */
#include "client/household/storage/Ticks.h"

#include "client/items/CBaseThing.h"

void Ticks::Flip(Ref<CBaseThing> thing, int cell) {
    const bool was = Has(cell);
    // Erasing first also removes a lapsed lock, which try_emplace would otherwise keep.
    m_held.erase(cell);
    if (!was && thing && thing->ID() && !thing->SelectedKind())
        m_held.try_emplace(cell, m_kind).first->second.Hold(thing, cell);
}

bool Ticks::Has(int cell) const { return m_held.contains(cell) && m_held.at(cell); }

std::vector<int> Ticks::Cells() const {
    std::vector<int> cells;
    for (const auto& [cell, lock] : m_held)
        if (lock) cells.push_back(cell);
    return cells;
}
