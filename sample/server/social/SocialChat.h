#pragma once
// The chat: who hears what is said on each channel.
#include <string_view>
#include <vector>

#include "sample/server/Hooks.h"

void SayInChat(Visitor& to, std::string_view text);  // a line of the system, in traditional characters
void ShowText(Visitor& to, int number);              // one of the client's texts flies over the screen

namespace Hooks {
// Who hears what somebody says on the channel of his guild: add their ids, his own too.
inline constinit Hook<void(Visitor&, std::vector<int32_t>& members)> GatherGuild;
}  // namespace Hooks
