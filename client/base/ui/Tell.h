#pragma once
// Tells the player something in a line or two that rises over the picture.
#include <initializer_list>
#include <utility>

#include "client/base/types/gString.h"

void Tell(const std::string& text);  // defined in client/hud/, which has the box
template <class... Values>
void Tell(int number, const Values&... values) {  // a message text, filled in
    Tell(gString::STR(number, values...));
}

// Of a list of refusals, each a condition and its text, the first one that holds; 0 for none.
inline int FirstReason(std::initializer_list<std::pair<bool, int>> reasons) {
    for (const auto& [holds, text] : reasons)
        if (holds) return text;
    return 0;
}
