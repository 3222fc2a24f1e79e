#pragma once
// Which cells of a bag or a storage are taken, and where an item fits. Cells count from 1, five to a row; a
// large item lies in its head, the first of the cells that it covers. Some messages name no cell, so the
// server searches in just the same way.
#include <cstdint>
#include <vector>

#include "client/base/types/TPoint.h"

struct rdRe_ItemGridInfo {
    uint8_t HeadIdx = 0;  // 0 for a free cell
    uint16_t Id = 0;
    uint8_t Quant = 0;  // the same in all cells of an item
};

class CTRE_ItemGrid {
public:
    static constexpr int kColumns = 5;

    explicit CTRE_ItemGrid(int cells = 50, int oneGridMaxQuant = 50)
        : ItemInfoAry(cells + 1), OneGridMaxQuant(oneGridMaxQuant) {}
    // Of a list of places such as the bag, whose element 0 stays empty.
    template <class Places>
    static CTRE_ItemGrid Of(const Places& places) {
        CTRE_ItemGrid grid(static_cast<int>(places.size()) - 1);
        for (int cell = 1; cell <= grid.Size(); ++cell)
            if (places[cell]) grid.AddItemInto(places[cell]->ID(), places[cell]->Quant(), cell);
        return grid;
    }

    static TPoint GetItemSize(int item);  // x along a row, y in rows; 1 by 1 for an unknown item
    int Size() const { return static_cast<int>(ItemInfoAry.size()) - 1; }
    const rdRe_ItemGridInfo& At(int cell) const {
        return ItemInfoAry[cell >= 1 && cell <= Size() ? cell : 0];
    }
    uint8_t GetHeadIdx(int cell) const { return At(cell).HeadIdx; }
    int FreeCells() const;
    // Whether nothing is in the way of an item at this head, but for those that leave these two.
    bool HasRoomAt(int head, int item, int leaving = 0, int leavingToo = 0) const;

    // How many of an item go to this head. `source` is where it lies now, 0 if it comes from elsewhere.
    int CanMoveItemTo(int head, int item, int quantity, int source) const;
    uint8_t FindEmpty(int item) const;  // the first head with nothing in the way; 0 for none
    // The head itself or else the first of its neighbours that takes them all; 0 for none.
    uint8_t FindNearPlace(int head, int item, int quantity, int source) const;

    int AddItemInto(int item, int quantity, int head);  // how many were placed
    bool RemoveItem(int head, int quantity);
    // Puts them where the server would: on stacks of their kind, then in free places. How many found room.
    int Add(int item, int quantity);
    bool AddAll(int item, int quantity);  // whether all did. At least one is meant

private:
    bool Inside(int head, TPoint size) const;
    template <class Test>
    bool AllCells(int head, TPoint size, Test test) const;
    void SetItemGridAry(int head, TPoint size, rdRe_ItemGridInfo info);

    std::vector<rdRe_ItemGridInfo> ItemInfoAry;
    int OneGridMaxQuant;
};
