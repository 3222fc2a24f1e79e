#pragma once
// Which page of a list a form shows. An empty list has one page.
#include <algorithm>

#include "client/base/types/gString.h"

struct Pages {
    int perPage;
    int count = 0, current = 1;

    int Last() const { return std::max(count - 1, 0) / perPage + 1; }
    // The place in the list, from 0, of a row of this page, from 1; -1 for a row that stays empty.
    int IndexOf(int row) const {
        const int index = (current - 1) * perPage + row - 1;
        return index < count ? index : -1;
    }
    bool MayTurn(int by) const { return current + by >= 1 && current + by <= Last(); }
    bool Turn(int by) {
        if (!MayTurn(by)) return false;
        current += by;
        return true;
    }
    std::string Text() const {
        constexpr int kPageOf = 1400341;
        return gString::STR(kPageOf, current, Last());
    }
};
