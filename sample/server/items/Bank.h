#pragma once
// What a character keeps at the bank.
#include <map>

#include "sample/server/Character.h"

// character.State<Bank>()
struct Bank {
    std::map<uint8_t, CarriedThing> things;  // by their first cell, from 1 to 50
    int unlocks = 0;                         // rows beyond the first
    int32_t gold = 0;
};
