#pragma once
// The checks before a request, written as a list: if (Refuse({{me.isDoFishing, kPutRodAway}, …})) return;
#include <span>

#include "client/base/ui/Tell.h"

namespace Refusal {
inline constexpr int kSilently = -1;  // in place of a text
}

// Tells the text of a refusal; false for 0, which is none.
inline bool Refuse(int text) {
    if (text > 0) Tell(text);
    return text != 0;
}

// The same for the first reason that holds.
inline bool Refuse(std::initializer_list<std::pair<bool, int>> reasons) {
    return Refuse(FirstReason(reasons));
}

// Tells the text for a reason that the server has named, counted from 1; nothing for one that the list lacks.
inline void TellReason(size_t reason, std::span<const int> texts) {
    if (reason >= 1 && reason <= texts.size()) Tell(texts[reason - 1]);
}
