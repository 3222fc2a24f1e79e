#pragma once
// What trades, stalls and deliveries between players have in common.
#include "sample/server/Character.h"

class Visitor;

bool MayChangeHands(Visitor& owner, const CarriedThing& thing);  // neither bound nor improved
Visitor* FindNear(Visitor& one, int32_t id);                     // another one in the same scene, or null
bool KeepsStall(Visitor& one);
