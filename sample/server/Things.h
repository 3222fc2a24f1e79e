#pragma once
// What a player carries and has at hand, as the client is told it.
#include "client/base/types/PacketText.h"

struct Character;

PacketText BagOf(const Character& one);
PacketText HotKeysOf(const Character& one);
