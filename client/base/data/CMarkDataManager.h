#pragma once
// The missions, by mark number and by their place among the player's mission bits.
#include "client/base/data/CDataBehaviour_Bytes.h"
#include "client/base/data/COneMarkData.h"

class CMarkDataManager final : public CDataBehaviour_Bytes<COneMarkData> {
public:
    const COneMarkData& FindOne(uint16_t mark) const { return DataMap[mark]; }
    const COneMarkData& FindOne2(int bit) const { return FBitToData[bit]; }
    uint16_t GetBitID(uint16_t mark) const { return FindOne(mark).BitID; }
    std::string GetMarkName(uint16_t mark) const { return FindOne(mark).Name; }
    std::string GetMarkStepDesc(uint16_t mark, uint8_t step) const { return FindOne(mark).GetStepDesc(step); }
    uint16_t wMaxBitNum() const { return m_maxBit; }

private:
    bool LoadDataFromBytes(Bytes file) override;
    void HandleAddOne(const COneMarkData& mark) override;

    DataDictionary<COneMarkData> FBitToData;  // with marks whose own number was taken
    uint16_t m_maxBit = 0;
};
