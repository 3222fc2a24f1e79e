#pragma once
// What the player has of the materials of a recipe, and from where an order would take them: gas cans, the
// bag, and furniture that stands empty.
#include <array>

#include "client/base/data/COneCompoundItemRdData.h"
#include "client/base/types/PacketText.h"

struct Materials {
    static constexpr int kMost = 5;
    using Counts = std::array<int, kMost + 1>;  // from 1

    static Materials Count(const COneCompoundItemRdData& recipe, int batches, uint16_t machine);
    static int KindsOf(const COneCompoundItemRdData& recipe) {
        return recipe.StuffNum < kMost ? recipe.StuffNum : kMost;
    }
    static int MostBatches(const COneCompoundItemRdData& recipe);

    Counts OwnThingQuant{};
    bool enough = true;
    PacketText SedMsg;  // the order's fields from the quantity on
};
