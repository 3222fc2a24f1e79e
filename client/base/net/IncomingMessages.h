#pragma once
// Hands a message of the game server to those who handle it. Defined in client/game/, which knows them all.
#include "client/base/types/PacketText.h"

void RevMessage(PacketText message);
