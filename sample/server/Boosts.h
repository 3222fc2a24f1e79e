#pragma once
// What helps a player for a while. Its time runs while the character is in the game.
#include <cstdint>

class Visitor;

int32_t Boosted(const Visitor& visitor, int32_t experience);  // that a fight brings, with what is in force
int AttackBonus(const Visitor& visitor);
