#include "client/social/PlayerNews.h"

#include "client/base/ui/Tell.h"
#include "engine/text/Label.h"

void TellOfPlayer(std::string_view name, int after) { Tell(EscapeMarks(name) + gString::STR(after)); }

void TellOfPlayer(int before, std::string_view name, int after) {
    Tell(gString::STR(before) + EscapeMarks(name) + gString::STR(after));
}
