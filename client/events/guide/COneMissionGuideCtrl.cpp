#include "client/events/guide/COneMissionGuideCtrl.h"

#include "client/base/types/GBig5Fun.h"
#include "client/events/guide/gGuideMethods.h"

void COneMissionGuideCtrl::Update() {
    using enum E_GuideResultType;
    using Group = COneGuideData::Group;
    std::vector<const Group*> holding;
    const Group* shown = nullptr;
    m_title.reset();
    for (const Group& group : m_cData.groups) {
        if (group.results.empty() || !gGuideMethods::HandleCheckConditionGroup(group)) continue;
        holding.push_back(&group);
        const auto title = std::ranges::find(group.results, ShowOnUI, &RGuideResult::ResuType);
        if (title != group.results.end()) shown = &group, m_title = title->Text;
    }
    if (!shown) return;

    // The last description wins, but that of a mission's step never replaces one in words. When that of the
    // title's own line is replaced, the entry stays listed and keeps the taps that it had.
    bool takesTaps = true;
    const Group* described = nullptr;
    std::vector<RGuideResult> clicks;
    FrdDescFrom.reset();
    for (const Group* group : holding)
        for (const RGuideResult& result : group->results) {
            if (result.ResuType == GuidePoint || result.ResuType == AskChangePet) clicks.push_back(result);
            const bool isWorded = FrdDescFrom && FrdDescFrom->ResuType == ChangeUIDesc;
            if (result.ResuType != ChangeUIDesc && (result.ResuType != MarkDesc || isWorded)) continue;
            if (std::exchange(described, group) == shown) takesTaps = false;
            FrdDescFrom = result;
        }
    if (takesTaps) m_clicks = std::move(clicks);
}

std::string COneMissionGuideCtrl::Title() const { return GBig5Fun::ToStringSimplified(m_title.value_or("")); }

std::string COneMissionGuideCtrl::Curr_Desc() const {
    return gGuideMethods::GetGuideDescription(FrdDescFrom ? &*FrdDescFrom : nullptr);
}
