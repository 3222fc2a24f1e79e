#pragma once
// Friend lists. A friendship is always mutual.
#include <cstdint>

#include "client/base/types/PacketText.h"
#include "sample/server/Hooks.h"

bool AreFriends(Visitor& one, int32_t other);
bool MakeFriends(Visitor& one,
                 Visitor& other);  // without asking either; false when they are, or a list is full
void TellFriends(Visitor& one);    // of its new name, level, look or guild
void SendFriends(Visitor& one);    // its whole list again

namespace Hooks {
inline constinit Hook<void(Visitor&, PacketText& name)> NameGuild;  // that it belongs to
}  // namespace Hooks
