#pragma once
// Opens a page in the player's browser. Else the player is told that there is none, or, when nobody has set
// the address, the given text.
#include <string>

#include "client/base/ui/Tell.h"
#include "engine/web/WebRequest.h"

inline bool ShowWebPage(const std::string& address, int ifUnset) {
    constexpr int kNoBrowser = 2490001;
    const bool opened = !address.empty() && Web::OpenInBrowser(address);
    if (!opened) Tell(address.empty() ? ifUnset : kNoBrowser);
    return opened;
}
