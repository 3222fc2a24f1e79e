#pragma once
// What helps a player for a while. Its time runs while the character is in the game.
#include <cstdint>

class Visitor;

bool BeginBoost(Visitor& visitor, uint16_t item);  // without taking the item; false for one that gives none
int32_t Boosted(const Visitor& visitor, int32_t experience);  // that a fight brings, with what is in force
int AttackBonus(const Visitor& visitor);
int DropChance(const Visitor& visitor, int percent);  // of what beaten beasts carry
