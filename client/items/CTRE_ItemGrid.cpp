/*
 * Keeps a bag as cells in which each cell of an item repeats the same record, so any of them leads
 * to the head. Questions about room go through AllCells, which refuses a rectangle that leaves the
 * grid before it looks at a cell. AddItemInto places only what CanMoveItemTo allows, and Add
 * builds on it. Element 0 stays free, and At answers with it for a cell out of range.
 */
#include "client/items/CTRE_ItemGrid.h"

#include <algorithm>

#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/rules/RoleRules.h"

TPoint CTRE_ItemGrid::GetItemSize(int item) {
    const auto [down, across] = DataMgrs::ItemData->GetItemSize(item);
    return down && across ? TPoint{across, down} : TPoint::One;
}

// The first test keeps an item within its row, the second keeps its last cell within the grid. In
// 50 cells a 2 by 2 item fits at 44, whose last cell is 50, but not at 45, which is the end of a
// row.
bool CTRE_ItemGrid::Inside(int head, TPoint size) const {
    return head >= 1 && (head - 1) % kColumns + size.x <= kColumns &&
           head + size.x - 1 + (size.y - 1) * kColumns <= Size();
}

template <class Test>
bool CTRE_ItemGrid::AllCells(int head, TPoint size, Test test) const {
    if (!Inside(head, size)) return false;
    for (int y = 0; y < size.y; ++y)
        for (int x = 0; x < size.x; ++x)
            if (!test(ItemInfoAry[head + x + y * kColumns])) return false;
    return true;
}

// Checks no bounds: the rectangle must have passed Inside, or belong to an item that already lies
// there.
void CTRE_ItemGrid::SetItemGridAry(int head, TPoint size, rdRe_ItemGridInfo info) {
    for (int y = 0; y < size.y; ++y) std::fill_n(ItemInfoAry.begin() + head + y * kColumns, size.x, info);
}

int CTRE_ItemGrid::FreeCells() const {
    return static_cast<int>(
        std::count_if(ItemInfoAry.begin() + 1, ItemInfoAry.end(), [](const auto& cell) { return !cell.Id; }));
}

bool CTRE_ItemGrid::HasRoomAt(int head, int item, int leaving, int leavingToo) const {
    return AllCells(head, GetItemSize(item), [&](const rdRe_ItemGridInfo& cell) {
        return !cell.HeadIdx || cell.HeadIdx == leaving || cell.HeadIdx == leavingToo;
    });
}

int CTRE_ItemGrid::CanMoveItemTo(int head, int item, int quantity, int source) const {
    if (item == 0) return 0;
    const bool stacks = DataMgrs::ItemData->GetCanOverlap(item);
    const bool fits = AllCells(head, GetItemSize(item), [&](const rdRe_ItemGridInfo& cell) {
        // The item's own cells at its source don't block it. Others do, unless it stacks and they
        // are a stack of its kind with this very head.
        const bool foreign = cell.HeadIdx && cell.HeadIdx != source,
                   joins = cell.HeadIdx == head && cell.Id == item;
        return stacks ? (!foreign || joins) && cell.Quant < OneGridMaxQuant : !foreign;
    });
    if (!fits) return 0;
    // With room for 50 and 30 lying there, 40 more give 20. An item that doesn't stack gives 1
    // whatever the quantity.
    return stacks ? std::min(quantity, OneGridMaxQuant - At(head).Quant) : 1;
}

uint8_t CTRE_ItemGrid::FindEmpty(int item) const {
    const TPoint size = GetItemSize(item);
    for (int head = 1; head <= Size(); ++head)
        if (AllCells(head, size, [](const rdRe_ItemGridInfo& cell) { return !cell.HeadIdx; }))
            return static_cast<uint8_t>(head);
    return 0;
}

uint8_t CTRE_ItemGrid::FindNearPlace(int head, int item, int quantity, int source) const {
    if (head < 1 || head > Size()) return 0;
    for (const int direction : {5, 1, 2, 3, 4, 6, 7, 8, 9}) {
        const int cell =
            gGameRuleFunc::GetNearIdx(head, (Size() + kColumns - 1) / kColumns, kColumns, direction);
        // Only a place for the whole quantity counts, so an item that doesn't stack finds one for
        // a quantity of 1 alone.
        if (CanMoveItemTo(cell, item, quantity, source) == quantity) return static_cast<uint8_t>(cell);
    }
    return 0;
}

int CTRE_ItemGrid::AddItemInto(int item, int quantity, int head) {
    const int placed = quantity < 1 ? 0 : CanMoveItemTo(head, item, quantity, 0);
    if (placed)
        SetItemGridAry(head, GetItemSize(item),
                       {static_cast<uint8_t>(head), static_cast<uint16_t>(item),
                        static_cast<uint8_t>(At(head).Quant + placed)});
    return placed;
}

bool CTRE_ItemGrid::RemoveItem(int head, int quantity) {
    rdRe_ItemGridInfo info = At(head);
    if (!info.Id || info.HeadIdx != head) return false;
    const TPoint size = GetItemSize(info.Id);
    info.Quant -= std::clamp(quantity, 0, int{info.Quant});
    // An emptied item clears all its cells, which is why its size was read first.
    SetItemGridAry(head, size, info.Quant ? info : rdRe_ItemGridInfo());
    return true;
}

int CTRE_ItemGrid::Add(int item, int quantity) {
    int left = quantity;
    // Stacks are filled before free cells are used: 10 added to a stack of 45 put 5 on it and 5 in
    // the first free place.
    for (const bool joins : {true, false})
        for (int head = 1; left > 0 && head <= Size(); ++head)
            if (At(head).Id == (joins ? item : 0)) left -= AddItemInto(item, left, head);
    return quantity - left;
}

// When this returns false, whatever found room stays in the grid.
bool CTRE_ItemGrid::AddAll(int item, int quantity) {
    quantity = std::max(quantity, 1);
    return Add(item, quantity) == quantity;
}
