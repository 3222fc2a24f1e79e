#pragma once
// What a player carries. Items and gold change hands only through these functions, which tell the client.
// Each does all that it is asked for, or nothing and answers false.
#include "sample/server/Character.h"
#include "sample/server/Hooks.h"

constexpr int kBagPlaces = 50, kMostInStack = 50, kMostGold = 9'999'999;

enum class Giving { Announced, Silent };  // whether the client says what the player got

bool Give(Visitor& to, uint16_t item, int quantity = 1, Giving how = Giving::Announced);
bool Give(Visitor& to, const CarriedThing& thing,
          Giving how = Giving::Announced);                           // with its wear and enhancements
bool GiveAt(Visitor& to, const CarriedThing& thing, uint8_t place);  // silently; a free place or such a stack
bool HasRoomFor(Visitor& one, uint16_t item, int quantity = 1);
bool HasRoomFor(Visitor& one, const std::vector<std::pair<uint16_t, int>>& things);  // together
uint8_t PlaceOfNext(Visitor& one, uint16_t item);  // where Give would put one; 0 without room
void SayNoRoom(Visitor& one);                      // where no answer of the feature tells it
// Whether nothing is in the way of an item at a place, and the first place where that is so, or 0. What lies
// at `leaving` doesn't count.
bool FitsAt(Visitor& one, uint16_t item, int place, int leaving = 0);
uint8_t FindRoom(Visitor& one, uint16_t item, int leaving = 0);

bool Take(Visitor& from, uint16_t item, int quantity = 1);  // wherever it lies
// What was taken from that place of the bag.
std::optional<CarriedThing> TakeAt(Visitor& from, uint8_t place, int quantity = 1);
void UseOnce(Visitor& one, uint8_t place);  // of something that is good for some uses; the last one ends it
int CountOf(const Visitor& one, uint16_t item);

bool GiveGold(Visitor& to, int64_t amount, Giving how = Giving::Announced);
bool TakeGold(Visitor& from, int64_t amount, Giving how = Giving::Announced);

void SendBag(Visitor& visitor);                    // all of it, after a change that no message tells
PacketText WornRecord(const CarriedThing& piece);  // as lists of equipment have it

namespace Hooks {
// True from the feature that holds what lies at a place of the bag, such as goods for sale. Nothing is added
// to it, and it goes last when some of its kind are taken. The client does the same.
inline constinit Hook<bool(Visitor&, uint8_t place)> HoldsPlace;
// Some or all of what lay at a place of the bag is gone, which may have been for sale.
inline constinit Hook<void(Visitor&, uint8_t place)> TakenFrom;
// Somebody uses what lies at a place of the bag, for a pet or, with 0, for himself. True from the feature
// whose item it is.
inline constinit Hook<bool(Visitor&, uint8_t place, uint8_t pet)> UseItem;
}  // namespace Hooks
