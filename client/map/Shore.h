#pragma once
// A tap that leads over the shore: who sails steps out and puts the boat away, and who walks launches one
// from the bag. Both answer true when they have taken the tap.
#include "engine/core/Math.h"

class BlockGrid;

namespace Shore {

bool MoveDoRecycleSeaTraffic(const BlockGrid& blocks, Vec2 from, Vec2 goal);
bool MoveDoSeaTrafficThrow(const BlockGrid& blocks, Vec2 from, Vec2 goal);

}  // namespace Shore
