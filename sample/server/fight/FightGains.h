#pragma once
// What a character takes from a fight: wounds, experience, gold, things, and perhaps a new pet.
#include <span>

#include "sample/server/fight/Fighter.h"

class Dice;

using Fighters = std::span<const Fighter* const>;

void Practise(Visitor& one, const Fighter& own, uint16_t skill);  // that it has just used
void ShowWounds(Visitor& one, const Fighter& own);  // while the fight lasts: the bag can be opened in it
// Once for each who leaves the fight. Who has fallen gets up with a tenth of its life. After a fight that
// does no harm nobody is worse off than before, and what was eaten there still helps.
void SettleWounds(Visitor& one, Fighters own, bool harms);
void Reward(Visitor& one, Fighters own, Fighters beaten, Dice& dice);
void KeepAsPet(Visitor& one, const Fighter& beast);
