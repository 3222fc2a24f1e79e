#pragma once
#include "client/base/types/PacketText.h"

// Hands a message of the game server to those who handle it. The table in the .cpp tells who that is.
void RevMessage(PacketText message);
