#pragma once
// Tells the player something in a line or two that rises over the picture.
#include "client/base/types/gString.h"

void Tell(const std::string& text);  // defined in client/hud/, which has the box
template <class... Values>
void Tell(int number, const Values&... values) {  // a message text, filled in
    Tell(gString::STR(number, values...));
}
