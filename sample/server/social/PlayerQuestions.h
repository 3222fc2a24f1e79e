#pragma once
// What players ask each other: to join a team or a guild, to be friends.
#include "sample/server/Visitor.h"

// Sends the question, with who asks. Whoever asks again before the other could answer is still waiting.
void AskPlayer(Visitor& asker, Visitor& other, uint8_t group, uint8_t kind);
bool WasAsked(Visitor& one, uint8_t group, uint8_t kind, int32_t by);  // true once
