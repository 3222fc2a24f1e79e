/*
 * Answers what has to be known before things or gold change hands: a player's level, the marks and
 * limits on a thing, the scene, and the gold still allowed. The gold limits come from the trade
 * rules, less what was already earned or spent.
 */
#include "client/items/trade/TradeTerms.h"

#include "client/base/app/Managers.h"
#include "client/base/app/TradeRules.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/rules/LevelRules.h"
#include "client/base/types/gString.h"
#include "client/base/ui/CommonTexts.h"
#include "client/chars/CBasePlayer.h"
#include "client/items/CBaseThing.h"

namespace TradeTerms {

int TrueLv(const CBasePlayer& player) { return gGameRuleFunc::CalcTrueLv(player.Lv(), player.Degree); }

bool IsImproved(const ThingState& state) {
    return state.BeatLv || state.Modeling || state.MagicSparId || state.SaddleBeatLv || state.EnhanceLv;
}

// Only the bit of value 2 counts: a restriction of 3 or 6 blocks the item, 1 or 4 does not.
bool IsRestricted(int item) {
    constexpr int kNoTrade = 2;
    return DataMgrs::ItemData->GetRestrict(item) & kNoTrade;
}

bool IsVehicle(int item) {
    return DataMgrs::ItemData->IsTrafficTool(item) || DataMgrs::ItemData->IsTrafficOrgTool(item);
}

bool IsNoMarket(int scene) { return scene == 12064 || scene == 11073; }

// Shows no debt: with 500 left and 700 planned it writes 0, though Covers(700) is false.
std::string Allowance::Text(int64_t planned) const {
    return left ? std::to_string(std::max<int64_t>(*left - planned, 0)) : gString::STR(Texts::kNoLimit);
}

Allowance MayEarn() {
    const TradeRules& rules = *Manager<TradeRules>();
    const uint32_t limit = rules.GetTradeRuleData(E_TradeRuleKind::Interchangeable).Income;
    if (!limit) return {};
    // Widened to 64 bits before the subtraction, so that an overdrawn amount falls below 0 instead
    // of wrapping round.
    return {int64_t{rules.GetRemainSellValue(limit)} - rules.InterchangeableTradeRule().Income};
}

Allowance MaySpend() {
    const TradeRules& rules = *Manager<TradeRules>();
    const int64_t limit = rules.GetTradeRuleData(E_TradeRuleKind::Interchangeable).Expenditure;
    if (!limit) return {};
    return {limit - rules.InterchangeableTradeRule().Expenditure};
}

}  // namespace TradeTerms
