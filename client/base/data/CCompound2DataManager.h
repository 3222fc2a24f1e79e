#pragma once
// The recipes, by the item that they make.
#include "client/base/data/CDataBehaviour_Bytes.h"
#include "client/base/data/COneCompoundItemRdData.h"

class CCompound2DataManager final : public CDataBehaviour_Bytes<COneCompoundItemRdData> {
public:
    const COneCompoundItemRdData& FindOne(uint16_t item) const { return DataMap[item]; }
    const COneCompoundItemRdData& FindOne2(uint16_t item) const { return FindOne(item); }
    uint16_t GetItemId(uint16_t item) const { return FindOne(item).ItemId; }
    uint16_t GetMachineId(uint16_t item) const { return FindOne(item).MachineId; }
    uint16_t DesingID_To_CompoundID(uint16_t blueprint) const;  // the recipe that it unlocks; 0 for none
    // Appends what a machine can make, in the order of the table.
    void FindUtensil(uint16_t machine, std::vector<COneCompoundItemRdData>& result) const;
    // The recipe's place in the table, from 0. One that isn't there answers the number of recipes.
    uint16_t FindOneIdx(uint16_t item) const { return static_cast<uint16_t>(DataMap.Place(item)); }

private:
    void HandleAddOne(const COneCompoundItemRdData& recipe) override;

    std::unordered_map<uint16_t, uint16_t> TrafficDesign_Drawings;
};
