/*
 * Keeps an index from blueprint to item beside the table of recipes and fills it as the records
 * are added.
 */
#include "client/base/data/CCompound2DataManager.h"

uint16_t CCompound2DataManager::DesingID_To_CompoundID(uint16_t blueprint) const {
    const auto found = TrafficDesign_Drawings.find(blueprint);
    return found == TrafficDesign_Drawings.end() ? 0 : found->second;
}

void CCompound2DataManager::FindUtensil(uint16_t machine, std::vector<COneCompoundItemRdData>& result) const {
    std::copy_if(DataMap.begin(), DataMap.end(), std::back_inserter(result),
                 [machine](const auto& recipe) { return recipe.MachineId == machine; });
}

void CCompound2DataManager::HandleAddOne(const COneCompoundItemRdData& recipe) {
    // Only what Add took is indexed. Of two recipes with one blueprint the first stays, since
    // emplace doesn't overwrite.
    if (Add(recipe.ItemId, recipe) && recipe.BluePrint)
        TrafficDesign_Drawings.emplace(recipe.BluePrint, recipe.ItemId);
}
