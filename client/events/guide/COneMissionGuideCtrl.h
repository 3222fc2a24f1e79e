#pragma once
// One entry of the guide: whether it shows now, with which texts, and what a tap on it does.
#include "client/base/data/events/CMissionGuideData.h"

class COneMissionGuideCtrl {
public:
    COneMissionGuideCtrl(uint16_t flowID, COneGuideData data) : m_flowID(flowID), m_cData(std::move(data)) {}

    void Update();  // by what holds of the player now
    bool IsListed() const { return m_title.has_value(); }

    uint16_t FlowID() const { return m_flowID; }
    std::string Title() const;
    std::string Curr_Desc() const;
    const std::vector<RGuideResult>& GetCurrentClickDo() const { return m_clicks; }

private:
    uint16_t m_flowID;
    COneGuideData m_cData;
    std::optional<std::string> m_title;
    std::optional<RGuideResult> FrdDescFrom;
    std::vector<RGuideResult> m_clicks;
};
