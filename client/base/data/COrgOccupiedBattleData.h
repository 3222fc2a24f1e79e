#pragma once
// What a guild can make in each continent that is fought over.
// A group of servers may have a table of its own.
#include <map>
#include <span>

#include "client/base/data/CDataBehaviour_Text.h"

struct rMakingMaterial {
    uint16_t MID = 0;
    uint8_t MQuant = 0;
};

struct CMakingInfo {
    uint8_t IsOrgItem = 0;
    uint16_t MakingID = 0;
    uint8_t MakingQuant = 0;
    uint8_t MakingRate = 0;  // per cent
    uint32_t MakingCost = 0;
    std::array<rMakingMaterial, 5> MakingMaterials;  // from 1

    std::span<const rMakingMaterial> Materials() const;  // up to the first empty one
    CMakingInfo ForOwnerOf(int states) const;            // a tenth cheaper and likelier for each
};

class COrgOccupiedBattleData final : public CDataBehaviour_Text {
public:
    COrgOccupiedBattleData() : CDataBehaviour_Text(BadLines::Fail, Comments::BeforeTheBlank) {}
    std::string DataFileName() const override { return "OrgOccupiedBattleData"; }
    size_t Count() const override { return m_areas.making.size(); }

    int GetOpenContinentsNum() const { return Current().count; }
    // Empty for a continent that isn't there.
    const std::vector<CMakingInfo>& GetOne(int continent) const;

    // The table of the server's group. Until it has arrived,
    // and when it can't be had, the general one answers.
    void DoDownloadFileForSpecificDB(uint16_t server);
    std::string GroupFileName() const;
    bool LoadDataFromTextResourceForSpecificDBData(std::string_view text);
    void DownloadFailDo();

private:
    struct Areas {
        int count = 0;
        std::map<int, std::vector<CMakingInfo>> making;
    };
    const Areas& Current() const { return m_groupAreas.count ? m_groupAreas : m_areas; }
    void Clear() override;
    void ReadLine(std::string_view line) override;

    Areas m_areas, m_groupAreas;
    uint16_t m_SpecificDBNum = 0;

    // While a file is read.
    Areas* m_reading = &m_areas;
    int m_area = 0;
};
