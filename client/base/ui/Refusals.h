#pragma once
// The checks before a request, written as a list: if (Refuse({{me.isDoFishing, kPutRodAway}, …})) return;
#include "client/base/ui/Tell.h"

namespace Refusal {
inline constexpr int kSilently = -1;  // in place of a text
}

// Tells the first reason that holds; false when none does.
inline bool Refuse(std::initializer_list<std::pair<bool, int>> reasons) {
    const int text = FirstReason(reasons);
    if (text > 0) Tell(text);
    return text != 0;
}
