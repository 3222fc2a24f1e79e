#pragma once
// Looks into the tables of items that are bound to one pet and open to some others: a row is the item, then
// the NPC numbers of those pets.
#include <algorithm>

#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"

bool IsPublic(const auto& table, int item) {
    return DataMgrs::ItemData->Exists(item) &&
           std::ranges::any_of(table, [&](const auto& row) { return item && row[0] == item; });
}

// A pet that has changed its career still counts as what it was.
bool IsPublicFor(const auto& table, int item, int npc) {
    const int former = DataMgrs::NpcData->NewNpcToOldNpc(static_cast<uint16_t>(npc));
    return IsPublic(table, item) && std::ranges::any_of(table, [&](const auto& row) {
               return row[0] == item && std::any_of(row.begin() + 1, row.end(), [&](int allowed) {
                          return allowed && (allowed == npc || allowed == former);
                      });
           });
}
