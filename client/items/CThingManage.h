#pragma once
// The bag: where things lie, which of them are free, and what the player asks the server to do with them.
// Slots count from 1 to 50; where one is the answer, 0 means none. See docs/items.md.
#include <cstdint>

#include "client/items/CTRE_ItemGrid.h"
#include "engine/core/Ref.h"

class CThing;
class PacketReader;

namespace CThingManage {

inline constexpr int kBusyText = 72289;

Ref<CThing> ThingAt(int slot);  // empty outside the bag, and without a player
uint16_t IdAt(int slot);
CTRE_ItemGrid BagGrid();  // a copy, in which one may try things out

// --- Whether a slot may be used
// The code of the form that holds it, unless that is `ownCode`; 255 outside the bag.
uint8_t IsClientLockCheck(int slot, bool showMessage, uint8_t ownCode = 0);
bool ThingIsIdle(int slot);                     // not on sale, and not busy with the server
bool IsFree(int slot);                          // neither held nor busy
bool CheckFree(int slot, uint8_t ownCode = 0);  // the same; the player is told why not

// --- Searches. Only idle slots count.
uint8_t SearchIDX(int id, int start);
uint8_t FindIDX(int id, bool checkSpace = false);  // with checkSpace: a stack that isn't full
uint8_t FindFree(int id);                          // nor does what a form holds
int GetAllQuant(int id, bool onlyIdle, bool showMessage = false);
uint8_t FindGoldenKey();

// --- Room
// Whether they fit, also onto stacks. For several kinds together there is AddAll on the BagGrid.
bool HasRoomFor(int id, int quantity = 1);
uint8_t FindEmpty(int id);    // the first place of its size with nothing in the way
uint8_t GetEmptyGridCount();  // for what nobody knows yet. Without those that a large item covers

// May still be traded, and was never forged or changed: a first change would bind it.
bool CheckCanTradeThingToFirstUpSet(int slot);
// Items that several pets may use.
bool CheckIsPublicItem(int item);
bool CheckPublicItemToFNpc(int item, int npc);

// --- Requests. Nothing changes before the server answers.
void SedMoveItem(int source, int quantity, int destination, bool findNearPlace);
bool CheckAndSwap(int source, int quantity, int destination);
void SedThrowThing(int slot, int quantity);
void SedDestroyThing(int slot);  // all that lies there, for good
// Uses an item on the player, or on the pet with this place in the line.
void SedUseItem(int slot, int quantity = 1, int followerOrder = 0, uint8_t useType = 0, uint8_t kind = 0);
// Gives the player and his pets all the life and spirit that the bottles in the bag can give.
void DoAllRecovery();

// --- What the server tells
void RevPlayerThing(PacketReader& in);  // all that is in the bag
void RevGetItem(PacketReader& in);      // more, wherever there is room
void RevAddItemIdx(PacketReader& in);   // more in one slot
void RevDelItem(PacketReader& in);      // less of an item, wherever it lies
void RevDelItemIdx(PacketReader& in);   // less in one slot
void RevMoveItem(PacketReader& in);
void RevSomeThingDamage(PacketReader& in);  // how worn something is
void RevDamageSomeThing(PacketReader& in);  // a tool is used up
void RevSellItemMsg(PacketReader& in);
void ThrowSpecItemCheck(PacketReader& in);  // what was thrown away would be gone for good
void KeepAll();                             // it has answered: what still lies in the bag stays

}  // namespace CThingManage
