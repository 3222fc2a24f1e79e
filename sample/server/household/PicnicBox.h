#pragma once
// What lies in a character's picnic box, from which one eats in fights.
#include <cstdint>
#include <map>

#include "sample/server/Character.h"

class Visitor;

// character.State<PicnicBox>()
struct PicnicBox {
    std::map<uint8_t, CarriedThing> food;  // by place, from 1 to 15
};

void EatFromPicnicBox(Visitor& one, uint8_t place);  // takes one piece, and tells the client
