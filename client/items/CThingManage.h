#pragma once
// What the player does with the things in the bag.
#include <cstdint>

namespace CThingManage {

// Asks the server to use one up, for the player or for the pet in this place.
void SedUseItem(uint8_t slot, uint8_t pet = 0);

// Gives the player and his pets all the life and spirit that the bottles in the bag can give.
void DoAllRecovery();

}  // namespace CThingManage
