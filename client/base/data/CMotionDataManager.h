#pragma once
// The motions of fights, by the number of their skill.
#include <map>

#include "client/base/data/CDataBehaviour.h"
#include "client/base/data/CH_TMotionInfo_RunTime.h"

class CMotionDataManager final : public CDataBehaviour {
public:
    using Motions = std::map<uint16_t, CH_TMotionInfo_RunTime>;

    std::string DataFileName() const override { return "SkillData.MBTM"; }
    size_t Count() const override { return m_motions.size(); }

    bool Exists(uint16_t wSkillID) const { return m_motions.contains(wSkillID); }
    // One without steps for a number that the table lacks, and while there is no table.
    static const CH_TMotionInfo_RunTime& FindOneData(uint16_t wSkillID);

    static Bytes Write(const Motions& motions);  // the file; throws for what it has no room for

private:
    bool LoadDataFromBytes(Bytes file) override;

    Motions m_motions;
};
