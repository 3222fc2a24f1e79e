/*
 * Puts a player's shown name before or between numbered message texts, adding no spaces, and
 * passes it to Tell.
 */
#include "client/social/PlayerNews.h"

#include "client/base/types/GivenName.h"
#include "client/base/ui/Tell.h"

void TellOfPlayer(const GivenName& name, int after) { Tell(name.Shown() + gString::STR(after)); }

void TellOfPlayer(int before, const GivenName& name, int after) {
    Tell(gString::STR(before) + name.Shown() + gString::STR(after));
}
