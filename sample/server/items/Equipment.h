#pragma once
// What characters wear, and what it makes of them.
#include "sample/server/Character.h"

class Visitor;
struct Pet;

// With its wear and enhancements; places count from 1. Character::equipment says which item it is.
CarriedThing& WornAt(Character& one, int place);

void SendEquipment(Visitor& visitor);  // all of it, after a change that no message tells
// Attack, defence and so on, after what they come from has changed.
void TellStrength(Visitor& visitor);
void TellPetStrength(Visitor& master, Pet& pet);
