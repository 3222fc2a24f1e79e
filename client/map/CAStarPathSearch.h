#pragma once
// Path finding across the whole map with A*, for goals of the mini map and the mission guide. A long search
// takes several frames, and none of them long.
#include <memory>
#include <vector>

#include "client/base/app/CBaseManage.h"
#include "client/map/BlockGrid.h"

class CAStarPathSearch final : public CBaseManage {
public:
    // The blocks at which the way turns, with start and goal; none when there is no way.
    using Found = Action<const std::vector<TPoint>&>;

    // Ends the search that is under way, whose `found` isn't called then.
    void GetPath(std::shared_ptr<const BlockGrid> grid, TPoint start, TPoint goal, E_TrafficWay way,
                 Found found);
    void StopGetPath() { m_search.Stop(); }
    bool IsSearching() const { return !m_search.Done(); }

private:
    void ResetOnLogout() override { StopGetPath(); }

    RoutineHandle m_search;
};
