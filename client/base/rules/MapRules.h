#pragma once
// Places on a map, whose y is 0 at the top edge and negative below it, and the blocks of its grid, which
// count from 1.
#include <cstdint>
#include <span>

#include "client/base/types/TPoint.h"

enum class E_Block : uint8_t;
enum class E_Face;
enum class E_TrafficWay : uint8_t;

namespace gGameRuleFunc {

// The middle of a block, or its lower right corner. A part of a block counts as the whole one.
Vec2 BlockToMapPos(Vec2 block, bool bUseCenter);
inline Vec2 BlockToMapPos(TPoint block, bool bUseCenter) { return BlockToMapPos(block.ToV2(), bUseCenter); }
// What lies on an edge belongs to the block on its left, or above it. The sign of y doesn't matter.
TPoint MapToBlockPos(Vec2 place);
inline Vec2 MapToBlockMap(Vec2 place) { return BlockToMapPos(MapToBlockPos(place), true); }

// Where one can go on foot or in a vehicle.
std::span<const E_Block> GetBlockPassList(E_TrafficWay way);
bool CheckBlockPass(E_TrafficWay way, E_Block block);

// Where a figure looks that moves from one place to another; as before when they are the same.
E_Face GetDirection(E_Face before, Vec2 from, Vec2 to);

// Whether a door is too far away to be opened from here; then the player is told.
bool CheckPosIsFar(Vec2 door, Vec2 here);

// Bits 3 to 7 of a speed level tell how many times the base speed it is.
constexpr double SpeedLevelToReal(uint8_t aSpeedLevel, double aBaseSpeed) {
    return (aSpeedLevel >> 3) * aBaseSpeed;
}

}  // namespace gGameRuleFunc
