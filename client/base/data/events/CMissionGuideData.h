#pragma once
// The tables of the mission guide: under which conditions an entry shows, what it says, and where it leads.
// docs/events.md has their text.
#include "client/base/data/CDataBehaviour_Text.h"
#include "client/base/data/gDataFunc.h"
#include "client/base/types/TPoint.h"
#include "engine/core/OrderedMap.h"

struct RIntValueJudge {
    E_ValueCompareType m_eCompType = E_ValueCompareType::None;  // lets every value pass
    int m_iMin = 0, m_iMax = 0;                                 // only a range has the second

    bool DoValueCheck(int64_t value) const;
};

struct RGuideCondition {
    E_GuideConditionType CondType{};
    int TargetID = 0;
    RIntValueJudge Test;  // of the level, the gold, the points, a mission's step or an item's quantity
    bool MissionFinished = false;
};

struct RGuideResult {
    E_GuideResultType ResuType{};
    int TargetID = 0;  // the mission, the scene or the pet
    TPoint TargetPos;
    std::string Text;  // the title, the description or the question
};

struct COneGuideData {
    // A line of the table: its results apply while all its conditions hold.
    struct Group {
        std::vector<RGuideCondition> conditions;
        std::vector<RGuideResult> results;
    };
    std::vector<Group> groups;
};

class CMissionGuideData : public CDataBehaviour_Text {
public:
    CMissionGuideData() : CDataBehaviour_Text(BadLines::GoOn, Comments::AtSlashes) {}
    std::string DataFileName() const override { return "MissionList"; }
    size_t Count() const override { return m_dictCurrData.size(); }

    // By their serial numbers, in the order of the file.
    const OrderedMap<uint16_t, COneGuideData>& Records() const { return m_dictCurrData; }

private:
    void Clear() override { m_cTempReadOne = nullptr; }
    void ReadLine(std::string_view line) override;

    OrderedMap<uint16_t, COneGuideData> m_dictCurrData;
    COneGuideData* m_cTempReadOne = nullptr;  // to which the lines belong
};

class CMissionGuideBeginnerData final : public CMissionGuideData {
public:
    std::string DataFileName() const override { return "MissionList_Beginner"; }
};
