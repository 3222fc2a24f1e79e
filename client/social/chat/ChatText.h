#pragma once
// How a chat line reads: its channel's tag and colour, the speaker's name as a link, and the text. Marks that
// players have typed are shown, never obeyed.
#include <string>

#include "client/base/types/GivenName.h"

struct ChatLine;

// Empty for a channel that isn't shown. The first notice of a window gets a heading.
std::string FormatChatLine(const ChatLine& line, bool isFirstNotice);
std::string AddNameLink(const GivenName& speaker);
