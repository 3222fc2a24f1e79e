/*
 * Works out from a building's own fields and the data of its type whether it can be shown, is at
 * work, or how far that work has come.
 */
#include "client/town/rOneBuilding.h"

#include "client/base/data/CBuildingDataManager.h"
#include "client/base/data/DataMgrs.h"

using namespace gTownConst;

const COneBuildingData& rOneBuilding::Data() const {
    return DataMgrs::BuildingData->GetOneBuildingData(BuildID);
}

bool rOneBuilding::Stands() const { return TownRules::CheckBuildingInMapRange(BuildID, Place) && Data().ID; }

bool rOneBuilding::IsAtTopLevel() const { return BuildLV == Data().MaxLevel; }

bool rOneBuilding::IsAtWork() const {
    return BuildStatus == Struct_Making || BuildStatus == Struct_Repair || BuildStatus == Struct_Upgrade ||
           BuildStatus == Struct_Search;
}

float rOneBuilding::WorkDone() const {
    // With 15 of 60 minutes left this gives 0.75.
    return BuildTimeMax ? 1 - static_cast<float>(BuildTime) / static_cast<float>(BuildTimeMax) : 1;
}
