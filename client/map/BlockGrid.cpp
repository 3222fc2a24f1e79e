/*
 * Answers whether a way of travel can pass, by turning a place into a block, the block into its
 * kind and asking CheckBlockPass about that kind. A line is tested by points along it.
 */
#include "client/map/BlockGrid.h"

#include "client/base/rules/MapRules.h"
#include "client/base/types/gDataConst.h"

using namespace gGameRuleFunc;

BlockGrid::BlockGrid(int columns, int rows)
    : m_columns(columns), m_rows(rows), m_blocks(size_t(columns) * rows, E_Block::None) {}

void BlockGrid::Set(TPoint block, E_Block kind) {
    if (Has(block)) m_blocks[Index(block)] = kind;
}

E_Block BlockGrid::AtPlace(Vec2 place) const { return At(MapToBlockPos(place)); }

bool BlockGrid::IsBlocked(TPoint block, E_TrafficWay way) const {
    // The bound is kMost, not the size of the map: on a map of 100 columns, column 101 reads as
    // None and column 900 is blocked.
    return block.x < 1 || block.x > kMost || block.y < 1 || block.y > kMost ||
           !CheckBlockPass(way, At(block));
}

bool BlockGrid::IsPlaceBlocked(Vec2 place, E_TrafficWay way) const {
    return !CheckBlockPass(way, AtPlace(TPoint::Round(place).ToV2()));
}

bool BlockGrid::IsLineOpen(Vec2 from, Vec2 to, E_TrafficWay way, Vec2& last) const {
    last = from;
    // A line shorter than C_HalfBlockRng, or within one block, counts as open unexamined and
    // leaves last at from. Otherwise i runs to steps inclusive, so both ends are tested.
    const int steps = static_cast<int>((to - from).Length() / gDataConst::C_HalfBlockRng);
    if (steps < 1 || MapToBlockPos(from) == MapToBlockPos(to)) return true;
    const Vec2 step = (to - from) / static_cast<float>(steps);
    for (int i = 0; i <= steps; ++i) {
        const Vec2 place = from + step * static_cast<float>(i);
        if (IsPlaceBlocked(place, way)) return false;
        last = place;
    }
    last = MapToBlockMap(to);
    return true;
}
