#pragma once
// What the files about camps, storages, shelves and the pets of a house share.
#include "client/base/types/PacketText.h"
#include "sample/server/Character.h"

PacketText ThingRecord(const CarriedThing& thing, uint32_t serial = 0);  // as cupboards and shelves have it
