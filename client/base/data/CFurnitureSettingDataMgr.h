#pragma once
// Where furniture is put and where people sit on it, by item.
#include "client/base/data/CDataBehaviour_Text.h"
#include "client/base/types/E_Pose.h"
#include "engine/core/Math.h"

struct rOneFurnitureData {
    uint16_t ID = 0;
    uint8_t byPutPosition = 1;                           // 1 to 4
    E_Pose byPose = E_Pose::Sit;                         // or riding
    std::vector<Vec2> v2SitPos_LB{{}}, v2SitPos_RB{{}};  // from 1, for the two ways in which it can stand
};

class CFurnitureSettingDataMgr final : public CDataBehaviour_Text {
public:
    CFurnitureSettingDataMgr() : CDataBehaviour_Text(BadLines::Fail, Comments::BeforeTheBlank) {}
    std::string DataFileName() const override { return "FurnitureSetting"; }
    size_t Count() const override { return FurnitureDatas.size(); }

    const rOneFurnitureData& FindOne(uint16_t item) const;  // zeros for an item that isn't there
    int GetSeatCount(uint16_t item) const { return static_cast<int>(FindOne(item).v2SitPos_LB.size()) - 1; }
    uint8_t GetPutPosition(uint16_t item) const { return FindOne(item).byPutPosition; }

private:
    void Clear() override;
    void ReadLine(std::string_view line) override;

    std::vector<rOneFurnitureData> FurnitureDatas;

    // While the file is read.
    size_t m_wFurnitureCount = 0;
    bool m_known = false;  // the item that the lines tell of
    std::vector<Vec2> rOneFurnitureData::* m_seats = nullptr;
};
