/*
 * Sorts items for the bins by fixed numbers and by the item data, and picks the text for a refusal
 * or a question. It keeps no state, so the answers depend only on the item.
 */
#pragma once
// What may be thrown into the bins of a house, and what the player is asked before.
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/gFurConst.h"
#include "client/base/ui/Tell.h"

namespace Recycling {

inline constexpr int kGoneForGood = 80333, kBecomesScrap = 80104, kDoorCloses = 1200512, kIsBarred = 80329;

inline bool IsBin(int item) { return item == 38055 || item == 38059 || item == 38060; }

inline bool IsBarred(int item) {
    const CItemDataManager& items = *DataMgrs::ItemData;
    return item == gFurConst::WorkPlatformID || items.IsCareerCape(item) || items.IsUpStatsItem(item) ||
           items.IsBeRecycle(item);
}
inline void TellBarred(int item) { Tell(DataMgrs::ItemData->GetName(item) + gString::STR(kIsBarred)); }

inline bool LeavesScrap(int item) {
    const COneItemData& data = DataMgrs::ItemData->GetOneItem(item);
    return data.Level > 1 && data.Spare1 != 0;
}
// Scrap is tested first: a special door with a level above 1 and a Spare1 other than 0 gets the
// question about scrap, not the one about the door.
inline int Question(int item) {
    return LeavesScrap(item)                         ? kBecomesScrap
           : DataMgrs::ItemData->IsFurSpecDoor(item) ? kDoorCloses
                                                     : kGoneForGood;
}

}  // namespace Recycling
