#pragma once
// What keeps the player from the arena, dungeons and cooperative fights alike.

namespace ContestRules {

bool RefuseBusy();  // with the reason, while he waits for a siege fight or keeps a stall

}  // namespace ContestRules
