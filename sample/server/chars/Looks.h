#pragma once
// What a player is known by: name, look, colours and title.
#include <cstdint>

class Visitor;

void GiveTitle(Visitor& visitor,
               uint8_t title);  // of PlayerTitleData.txt; the player chooses which one shows
