#pragma once
// Path finding near the player, within the call: a wave spreads from the goal for at most 38 blocks.
#include <vector>

#include "client/map/BlockGrid.h"

namespace WaveSearch {

// The blocks at which the way turns, from the first step to the goal's neighbour. Empty when there is no way
// within reach, or nothing between the two.
std::vector<TPoint> FindPath(const BlockGrid& grid, TPoint start, TPoint goal, E_TrafficWay way);

// Leaves out the blocks that a straight line can skip.
void DoShrinkSameLinePts(const BlockGrid& grid, std::vector<TPoint>& path, E_TrafficWay way);

}  // namespace WaveSearch
