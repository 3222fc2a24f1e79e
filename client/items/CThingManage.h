#pragma once
// The things in the bag, and what the player does with them.
#include <cstdint>

class PacketReader;

namespace CThingManage {

// --- The bag, as the server tells it
void RevPlayerThing(PacketReader& in);  // all that is in it
void RevAddItemIdx(PacketReader& in);   // more in one place
void RevDelItemIdx(PacketReader& in);   // and less
void RevDelItem(PacketReader& in);      // less of an item, wherever it lies
void RevMoveItem(PacketReader& in);     // from one place to another

// Asks the server to use one up, for the player or for the pet in this place.
void SedUseItem(uint8_t slot, uint8_t pet = 0);

// Gives the player and his pets all the life and spirit that the bottles in the bag can give.
void DoAllRecovery();

}  // namespace CThingManage
