#pragma once
// Things that lie on the ground, for whoever picks them up first.
// Those of the events come back by themselves.
#include "sample/server/items/Things.h"

enum class Dropping { Lies, Falls };  // or sways down from the top of the screen

// In the scene where somebody is. False when its ground is full.
bool DropThing(Visitor& near, const CarriedThing& thing, uint16_t x, uint16_t y,
               Dropping how = Dropping::Lies);
bool DropAtFeet(Visitor& one, const CarriedThing& thing);
// For what somebody has earned and can't ask for again: at the feet of who has no room for it.
void GiveOrDrop(Visitor& to, const CarriedThing& thing, Giving how = Giving::Announced);
