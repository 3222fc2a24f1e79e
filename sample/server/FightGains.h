#pragma once
// What a character takes from a fight: wounds, experience, gold, things, and perhaps a new pet.
#include <span>

#include "sample/server/Fighter.h"

class Dice;

using Fighters = std::span<const Fighter* const>;

void ShowWounds(Visitor& one, const Fighter& own);  // while the fight lasts: the bag can be opened in it
void ForgetWounds(Visitor& one, Fighters own);
void KeepWounds(Visitor& one, Fighters own);  // who has fallen gets up with a tenth of its life
void Reward(Visitor& one, Fighters own, Fighters beaten, Dice& dice);
bool MayKeepAsPet(Visitor& one, const Fighter& beast);
void KeepAsPet(Visitor& one, const Fighter& beast);
