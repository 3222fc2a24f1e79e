#pragma once
// What the player reads about an item.
#include <cstdint>
#include <string>

struct ThingState;

namespace ItemInfoText {

// About this very piece. What the player wears may work as a set. Nothing for an item that the table lacks.
std::string PopItemInfo(uint16_t item, const ThingState& state, bool worn = false);
// About such an item, of which there is no piece yet.
std::string PopOfferInfo(uint16_t item);
// Only what it raises or lowers, in one line.
std::string Bonuses(uint16_t item);
// The text that names an attribute; 0 for one without a name.
int AttributeName(int attribute);
// The same for those that forging and enhancing raise; 0 for the others.
int ImprovableName(int attribute);
// About what can be made.
std::string PopMakeThingInfo(uint16_t item);

}  // namespace ItemInfoText
