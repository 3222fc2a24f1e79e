#pragma once
// Where one can go on a map: a grid of blocks of 20 by 20 units, whose columns and rows count from 1. Places
// are points of the map; the sign of their y doesn't matter.
#include <cstdint>
#include <vector>

#include "client/base/types/E_Block.h"
#include "client/base/types/E_TrafficKind.h"
#include "client/base/types/TPoint.h"

class BlockGrid {
public:
    static constexpr int kMost = 899;  // columns, and rows

    BlockGrid(int columns = 0, int rows = 0);
    int Columns() const { return m_columns; }
    int Rows() const { return m_rows; }
    bool Has(TPoint block) const {
        return block.x >= 1 && block.x <= m_columns && block.y >= 1 && block.y <= m_rows;
    }

    // Outside the map there is open ground, and nothing can be put there.
    E_Block At(TPoint block) const { return Has(block) ? m_blocks[Index(block)] : E_Block::None; }
    void Set(TPoint block, E_Block kind);
    E_Block AtPlace(Vec2 place) const;

    bool IsBlocked(TPoint block, E_TrafficWay way) const;
    bool IsPlaceBlocked(Vec2 place, E_TrafficWay way) const;
    // Whether one can go straight there. `last` is how far one gets: the middle of the goal's block, or else
    // the last open place on the line.
    bool IsLineOpen(Vec2 from, Vec2 to, E_TrafficWay way, Vec2& last) const;

private:
    size_t Index(TPoint block) const { return size_t(block.x - 1) * m_rows + (block.y - 1); }

    int m_columns, m_rows;
    std::vector<E_Block> m_blocks;
};
