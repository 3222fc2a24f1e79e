#pragma once
// Words that the queue of orders and the panels of machines share.
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/gString.h"

namespace MakingTexts {

inline constexpr int kMaking = 80322, kIsDone = 80325, kBegins = 80327, kBagIsFull = 80335,
                     kHouseIsFull = 80336, kIsMakingAlready = 80340, kOnlyTheLeader = 73108;

inline std::string Making(uint16_t item) { return gString::STR(kMaking) + DataMgrs::ItemData->GetName(item); }
inline std::string Stressed(const std::string& text) { return "[FF0000]" + text + "[-]"; }
// These take no time, yet nobody makes them twice in a row.
constexpr bool ClosesList(uint16_t recipe) { return recipe == 38027 || recipe == 37002; }

}  // namespace MakingTexts
