#pragma once
// A tap that leads over the shore: who sails steps out and puts the boat away, and who walks launches one
// from the bag. Both answer true when they have taken the tap.
#include <optional>

#include "client/base/types/E_TrafficKind.h"
#include "client/base/types/TPoint.h"

class BlockGrid;
class CMap;

namespace Shore {

bool StepsAshore(const BlockGrid& blocks, Vec2 from, Vec2 goal);  // where the shore is at hand
bool MoveDoRecycleSeaTraffic(const BlockGrid& blocks, Vec2 from, Vec2 goal);
bool MoveDoSeaTrafficThrow(const BlockGrid& blocks, Vec2 from, Vec2 goal);

// The nearest place where one can be who travels that way, at most so many blocks to each side; its y counts
// downwards.
std::optional<TPoint> NearestOpen(const CMap& map, Vec2 place, E_TrafficWay way, int reach = 60);

}  // namespace Shore
