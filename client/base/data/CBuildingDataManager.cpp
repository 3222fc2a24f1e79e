#include "client/base/data/CBuildingDataManager.h"

int CBuildingDataManager::BuildingIdxToBuildingID(int index) const {
    return index >= 1 && index <= GetBuildingDataNum() ? (DataMap.begin() + index - 1)->ID : 0;
}

void CBuildingDataManager::HandleAddOne(const COneBuildingData& building) {
    // These numbers stand for the ground and for what the server builds itself.
    if (building.ID < 60000 && building.ID != 149 && building.ID != 150) Add(building.ID, building);
}
