/*
 * Finds a way over the block grid by a breadth-first search that starts at the goal. Spread
 * numbers the blocks by their steps to the goal until it meets the start; FindPath then follows
 * falling numbers and keeps the corners. DoShrinkSameLinePts can shorten such a path further where
 * straight lines are open.
 */
#include "client/map/WaveSearch.h"

#include "client/base/rules/MapRules.h"

namespace {

constexpr int kRings = 38;
constexpr TPoint kSides[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};  // of equal ways the first one is taken

TPoint Beside(TPoint block, TPoint side) { return {block.x + side.x, block.y + side.y}; }

// For the blocks around the goal: in how many steps it is reached from there, 0 when it isn't.
class Waves {
public:
    explicit Waves(TPoint goal) : m_goal(goal) {}
    uint8_t& operator[](TPoint block) {
        return m_steps.at(block.x - m_goal.x + kReach).at(block.y - m_goal.y + kReach);
    }

private:
    // One more than the rings, because FindPath also looks at the neighbours of a block 38 steps
    // away. Offsets run from -39 to 39, which makes the table 79 wide.
    static constexpr int kReach = kRings + 1;
    TPoint m_goal;
    std::array<std::array<uint8_t, 2 * kReach + 1>, 2 * kReach + 1> m_steps{};
};

// False when it ebbs before it has reached the start, which counts as open.
bool Spread(Waves& waves, const BlockGrid& grid, TPoint start, TPoint goal, E_TrafficWay way) {
    std::vector<TPoint> front{goal};
    for (uint8_t ring = 1; ring <= kRings; ++ring)
        for (const TPoint from : std::exchange(front, {}))
            for (const TPoint side : kSides) {
                const TPoint block = Beside(from, side);
                // The goal keeps 0 like a block not reached, so it needs a test of its own. A
                // start equal to the goal is therefore never met, and the answer is false.
                if (!grid.Has(block) || block == goal || waves[block]) continue;
                if (block != start && grid.IsBlocked(block, way)) continue;
                waves[block] = ring;
                if (block == start) return true;
                front.push_back(block);
            }
    return false;
}

bool IsLineOpen(const BlockGrid& grid, TPoint from, TPoint to, E_TrafficWay way) {
    Vec2 last;
    return grid.IsLineOpen(gGameRuleFunc::BlockToMapPos(from, true), gGameRuleFunc::BlockToMapPos(to, true),
                           way, last);
}

}  // namespace

std::vector<TPoint> WaveSearch::FindPath(const BlockGrid& grid, TPoint start, TPoint goal, E_TrafficWay way) {
    Waves waves(goal);
    std::vector<TPoint> path;
    if (!Spread(waves, grid, start, goal, way)) return path;
    // The walk ends on the block beside the goal. Neither start nor goal enters the path, so it is
    // also empty when they are neighbours.
    for (TPoint at = start; waves[at] > 1;) {
        const auto downhill = [&](TPoint side) { return waves[Beside(at, side)] == waves[at] - 1; };
        at = Beside(at, *std::ranges::find_if(kSides, downhill));
        const size_t count = path.size();
        // A point between two others in line is dropped: after (1, 1) and (2, 1), the step to (3,
        // 1) removes (2, 1).
        if (count >= 2 && (path[count - 2].x == at.x || path[count - 2].y == at.y)) path.pop_back();
        path.push_back(at);
    }
    if (path.size() == 3 && IsLineOpen(grid, path[0], path[2], way)) path.erase(path.begin() + 1);
    return path;
}

void WaveSearch::DoShrinkSameLinePts(const BlockGrid& grid, std::vector<TPoint>& path, E_TrafficWay way) {
    if (path.size() < 4) return;
    for (auto anchor = path.begin(); anchor + 1 != path.end();) {
        // Looks back from the end for a point in open line. If the first of six points sees the
        // fourth, the second and third go and the fourth is the next anchor; if it sees none, the
        // rest stays as it is.
        auto farthest = path.end() - 1;
        while (farthest != anchor && !IsLineOpen(grid, *anchor, *farthest, way)) --farthest;
        if (farthest == anchor) return;
        anchor = path.erase(anchor + 1, farthest);
    }
}
