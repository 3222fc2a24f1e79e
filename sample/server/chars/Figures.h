#pragma once
// What players see of each other: everybody is known to everybody, and those in one scene see each other's
// figures, poses and emotions.
#include "sample/server/Character.h"
#include "sample/server/Hooks.h"

// Where a character is, what it looks like and what it wears, as its own client and the others read it.
PacketText PlaceAndLook(const Character& one, uint16_t scene);

// Tells a client of somebody's look again, and of all that the hook adds.
void Introduce(Visitor& viewer, Visitor& one);

namespace Hooks {
// The viewer has just been shown the other's figure: time to tell of its pets, its title, its stall.
inline constinit Hook<void(Visitor& viewer, Visitor& one)> Introduce;
}  // namespace Hooks
