#pragma once
// The checks before a request, written as a list: if (Refuse({{me.isDoFishing, kPutRodAway}, …})) return;
#include <initializer_list>

#include "client/base/ui/Tell.h"

struct Refusal {
    static constexpr int kSilently = 0;
    bool holds;
    int text;
};

// Tells the first reason that holds; false when none does.
inline bool Refuse(std::initializer_list<Refusal> reasons) {
    for (const auto& [holds, text] : reasons) {
        if (!holds) continue;
        if (text != Refusal::kSilently) Tell(text);
        return true;
    }
    return false;
}
