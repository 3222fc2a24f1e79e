/*
 * Keeps the contents of lucky bags by item ID and asks the server for them by version. An answer
 * comes in two parts: RevWeights starts a new entry with the bare weights, then RevContents adds
 * the prizes and pairs them with the weights by position. The weights must therefore be read
 * first.
 */
#include "client/shop/CLuckyBagManager.h"

#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/shop/mall/LuckyBagPanel.h"
#include "engine/core/Log.h"

void CLuckyBagManager::SendCheckLuckyBagVer(uint16_t wItemID, Ref<LuckyBagPanel> panel) {
    if (!DataMgrs::ItemData->IsLuckyBag(wItemID)) return;
    m_panel = panel;
    const TOneBagItemInfo* bag = Find(wItemID);
    // Version 0 stands for a bag whose prizes aren't known here.
    const uint8_t version = bag && !bag->ItemList.empty() ? bag->Version : 0;  // weights alone don't count
    Manager<CConnect>()->SedMessage(91, 1, PacketWriter().Write<uint16_t>(wItemID).Write<uint8_t>(version));
}

const TOneBagItemInfo* CLuckyBagManager::Find(uint16_t wItemID) const {
    const auto found = m_LuckyBagList.find(wItemID);
    return found == m_LuckyBagList.end() ? nullptr : &found->second;
}

void CLuckyBagManager::RevWeights(PacketReader& in) {
    const auto id = in.Read<uint16_t>();
    // A message with nothing but the ID leaves the stored bag untouched.
    if (in.AtEnd()) return;
    TOneBagItemInfo& bag = m_LuckyBagList[id] = {.Version = in.Read<uint8_t>()};
    while (!in.AtEnd()) bag.SumProbability += bag.Probability.emplace_back(in.Read<uint16_t>());
}

void CLuckyBagManager::RevContents(PacketReader& in) {
    const auto id = in.Read<uint16_t>();
    if (!in.AtEnd()) {
        TOneBagItemInfo& bag = m_LuckyBagList[id];
        bag.Version = in.Read<uint8_t>();
        bag.ItemList.clear();
        for (size_t i = 0; !in.AtEnd(); ++i) {
            // The braces make the reads run from left to right, as the bytes lie. The index counts
            // the rows received and not the prizes kept, so merging doesn't shift the weights:
            // rows A, A, B with 10, 20, 30 become A 30 and B 30.
            const TOneBagItemInfo::Prize prize{in.Read<uint16_t>(), in.Read<uint8_t>(),
                                               i < bag.Probability.size() ? bag.Probability[i] : 0};
            const auto same = std::ranges::find_if(bag.ItemList, [&](const auto& known) {
                return known.item == prize.item && known.quantity == prize.quantity;
            });
            if (same == bag.ItemList.end()) {
                bag.ItemList.push_back(prize);
            } else {
                same->weight += prize.weight;
                Log::Debug("CLuckyBagManager", "福袋物品ID重複! 福袋ID:{} 物品ID:{}", id, prize.item);
            }
        }
    }
    // The panel is opened even if the message held just the ID, and then shows what was stored
    // before.
    if (m_panel) m_panel->OpenBag(id);
}
