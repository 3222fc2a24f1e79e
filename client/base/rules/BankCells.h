#pragma once
// Where the bank puts an item. Some messages name no cell, so client and server search in just this way.
#include <cstdint>

#include "client/base/types/TPoint.h"

namespace BankCells {

inline constexpr int kCount = 50, kInRow = 5;

// The first cell from which `isFree` holds for all that the item covers; 0 for none. Locked rows count, too.
// A cell of the last column is reckoned to the next row, so a high item never reaches the bottom from there.
uint8_t FindEmpty(TPoint size, auto isFree) {
    for (int head = 1; head <= kCount; ++head) {
        const int column = head % kInRow, row = head / kInRow;
        bool fits = column + size.x <= kInRow + 1 && (column != 0 || size.x == 1) &&
                    (row + size.y <= kCount / kInRow || (head == kCount && size.y == 1));
        for (int y = 0; fits && y < size.y; ++y)
            for (int x = 0; fits && x < size.x; ++x) fits = isFree(head + x + kInRow * y);
        if (fits) return static_cast<uint8_t>(head);
    }
    return 0;
}

// A new bank has one row; each further one costs twice the shop points of the last.
inline constexpr int kMostUnlocks = 9;
constexpr int LastUsable(int unlocks) { return kInRow * (1 + unlocks); }
constexpr int CostOfNextRow(int unlocks) { return 5 << unlocks; }

}  // namespace BankCells
