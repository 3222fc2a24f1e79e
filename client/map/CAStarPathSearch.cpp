/*
 * Runs A* over a block grid in a routine that is spread over frames, then reduces the
 * block-by-block path to straight legs. GetPath stops the search under way, checks that both ends
 * lie on the grid and starts Find, which owns its Search and through it a share of the grid. Find
 * calls Expand until the goal is taken or no open block is left, and passes the result to `found`;
 * an end outside the grid is answered with an empty path straight from GetPath.
 */
#include "client/map/CAStarPathSearch.h"

#include <bitset>
#include <queue>

#include "client/base/rules/MapRules.h"

namespace {

constexpr int C_SearchCountPerOnce = 1000;  // a frame ends behind so many blocks
constexpr size_t kSmoothedPerFrame = 5000;
constexpr size_t C_GridCount = 20;  // the most steps that one straight leg stands for
constexpr int C_straightline = 10, C_Slashline = 14;
// Every second one is diagonal.
constexpr TPoint kSteps[] = {{0, -1}, {-1, -1}, {-1, 0}, {-1, 1}, {0, 1}, {1, 1}, {1, 0}, {1, -1}};

class Search {
public:
    Search(std::shared_ptr<const BlockGrid> grid, TPoint start, TPoint goal, E_TrafficWay way)
        : m_grid(std::move(grid)),
          m_start(start),
          m_goal(goal),
          m_nodes(size_t(m_grid->Columns()) * m_grid->Rows()) {
        for (const E_Block kind : gGameRuleFunc::GetBlockPassList(way))
            m_passable.set(static_cast<size_t>(kind));
        // The start keeps cost 0, which otherwise means unreached. That does no harm, because the
        // first Expand closes it before any neighbour is looked at.
        Open(start, 0, 0);
    }

    enum class State { Running, Found, NoWay };
    // Takes the most promising block and looks at its neighbours.
    State Expand() {
        while (!m_open.empty() && NodeOf(m_open.top().block).closed) m_open.pop();  // reached more cheaply
        if (m_open.empty()) return State::NoWay;
        const TPoint at = m_open.top().block;
        NodeOf(at).closed = true;
        if (at == m_goal) return State::Found;
        m_open.pop();
        for (int step = 0; step < 8; ++step) {
            const TPoint next{at.x + kSteps[step].x, at.y + kSteps[step].y};
            if (!CheckBlock(next)) continue;
            const int cost = NodeOf(at).cost + (step % 2 ? C_Slashline : C_straightline);
            const Node& known = NodeOf(next);
            if (!known.closed && (known.cost == 0 || cost < int(known.cost))) Open(next, cost, step);
        }
        return State::Running;
    }

    std::vector<TPoint> GetFinallyPath() {
        std::vector<TPoint> path{m_goal};
        while (path.back() != m_start) {
            const TPoint at = path.back(), step = kSteps[NodeOf(at).step];
            path.push_back({at.x - step.x, at.y - step.y});
        }
        std::ranges::reverse(path);
        return path;
    }

    // Samples one block for each step along the longer axis, leaving out both ends. From (2,2) to
    // (6,4) there are 4 steps, and the blocks asked are (3,2), (4,3) and (5,3), as the fractions
    // are cut off.
    bool IsInSight(TPoint from, TPoint to) const {
        const Vec2 way = to.ToV2() - from.ToV2();
        const float steps = std::max(std::abs(way.x), std::abs(way.y));
        for (float i = 1; i < steps; ++i) {
            const Vec2 at = from.ToV2() + way * i / steps;
            if (!CheckBlock({static_cast<int>(at.x), static_cast<int>(at.y)})) return false;
        }
        return true;
    }

private:
    struct Node {
        uint32_t cost : 28;  // from the start; 0 while it hasn't been reached
        uint32_t step : 3;   // that led here
        uint32_t closed : 1;
    };
    struct Candidate {
        int estimate, order;
        TPoint block;
        // Of equal ones the newest goes first.
        bool operator<(const Candidate& other) const {
            // The priority queue hands out its greatest element, so the comparison is turned round
            // to bring the lowest estimate to the top.
            return estimate != other.estimate ? estimate > other.estimate : order < other.order;
        }
    };

    Node& NodeOf(TPoint block) { return m_nodes[size_t(block.x - 1) * m_grid->Rows() + (block.y - 1)]; }
    bool CheckBlock(TPoint block) const {
        return m_grid->Has(block) && m_passable[static_cast<size_t>(m_grid->At(block))];
    }
    // The cost of the way if nothing blocked it: diagonals first, then straight on. For 7 across
    // and 3 down that is 14 * 3 + 10 * 4 = 82. It never exceeds the real cost, so a closed block
    // needn't be opened again.
    int CalcHValue(TPoint block) const {
        const int x = std::abs(m_goal.x - block.x), y = std::abs(m_goal.y - block.y);
        return C_Slashline * std::min(x, y) + C_straightline * std::abs(x - y);
    }
    // A block that is reached more cheaply is pushed a second time. Its older candidate stays in
    // the queue until Expand finds the node closed and drops it.
    void Open(TPoint block, int cost, int step) {
        NodeOf(block) = {static_cast<uint32_t>(cost), static_cast<uint32_t>(step), false};
        m_open.push({cost + CalcHValue(block), ++m_opened, block});
    }

    std::shared_ptr<const BlockGrid> m_grid;
    std::bitset<256> m_passable;
    TPoint m_start, m_goal;
    std::vector<Node> m_nodes;
    std::priority_queue<Candidate> m_open;
    int m_opened = 0;
};

Routine Find(Search search, CAStarPathSearch::Found found) {
    for (int count = 1;; ++count) {
        const auto state = search.Expand();
        if (state == Search::State::NoWay) {
            found({});
            co_return;
        }
        if (state == Search::State::Found) break;
        if (count % (C_SearchCountPerOnce + 1) == 0) co_await NextFrame();
    }
    // Steps become straight legs, each as far as one can see.
    const std::vector<TPoint> steps = search.GetFinallyPath();
    std::vector<TPoint> legs{steps.front()};
    // The anchor is where the current leg begins. When steps[i] is out of its sight or more than
    // 20 steps on, the leg ends at the block before, which becomes the next anchor: from anchor 0
    // with a clear view, i = 21 is the first too far, so the turn is at step 20.
    for (size_t anchor = 0, i = 2; i + 1 < steps.size(); ++i) {
        if (i - anchor > C_GridCount || !search.IsInSight(steps[anchor], steps[i]))
            legs.push_back(steps[anchor = i - 1]);
        if (i % kSmoothedPerFrame == 0) co_await NextFrame();
    }
    legs.push_back(steps.back());
    found(legs);
}

}  // namespace

void CAStarPathSearch::GetPath(std::shared_ptr<const BlockGrid> grid, TPoint start, TPoint goal,
                               E_TrafficWay way, Found found) {
    StopGetPath();
    if (grid->Has(start) && grid->Has(goal))
        m_search = Run(Find(Search(std::move(grid), start, goal, way), std::move(found)));
    else
        found({});
}
