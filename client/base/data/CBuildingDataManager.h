#pragma once
// The buildings of the player's town, by number and by their place in the table, from 1.
#include "client/base/data/CDataBehaviour_Bytes.h"
#include "client/base/data/COneBuildingData.h"

class CBuildingDataManager final : public CDataBehaviour_Bytes<COneBuildingData> {
public:
    const COneBuildingData& GetOneBuildingData(int id) const { return DataMap[id]; }
    std::string GetName(int id) const { return DataMap[id].Name; }
    int GetBuildingDataNum() const { return static_cast<int>(DataMap.size()); }
    const COneBuildingData& GetOneBuildingDataByIdx(int index) const {
        return DataMap[BuildingIdxToBuildingID(index)];
    }
    int BuildingIdxToBuildingID(int index) const;  // 0 for none

private:
    void HandleAddOne(const COneBuildingData& building) override;
};
