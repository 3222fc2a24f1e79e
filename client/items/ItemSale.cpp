/*
 * Sells a whole stack from the bag, after a question that shows the price. DoSellItem checks the
 * slot, then asks; the yes leads to DoConfirmSell, which checks once more, since the bag, the
 * purse or a lock may have changed meanwhile. SellWithinAllowance then compares the proceeds with
 * what may still be earned and sends the request.
 */
#include "client/items/ItemSale.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/app/TradeRules.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/hud/CUI_PopInfo.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "client/items/SlotLock.h"

using CThingManage::ThingAt;
using gString::STR;

namespace {

constexpr int kNotForSale = 1400308, kQuestion = 1400309, kPurseFull = 1400310, kQuestionWithPoints = 1400411,
              kAllowanceLeft = 1400904, kAllowanceSpent = 1400905;

const COneItemData& ItemAt(int slot) { return DataMgrs::ItemData->GetOneItem(CThingManage::IdAt(slot)); }
// The slot must hold something. The quantity is widened first, so that the product is computed in
// 64 bits.
int64_t Proceeds(int slot) { return int64_t{ThingAt(slot)->Quant()} * ItemAt(slot).SellPrice; }

void DoConfirmSell(int slot) {
    if (ItemSale::CheckCanSell(slot)) ItemSale::SellWithinAllowance(slot);
}

}  // namespace

std::optional<int64_t> ItemSale::Allowance() {
    const auto rules = Manager<TradeRules>();
    const int64_t limit = rules->GetTradeRuleData(E_TradeRuleKind::SellToNpc).Income;
    // A limit of 0 means that there is none, and gives nothing. That differs from an allowance of
    // 0, which is a limit used up: 1000 with 1200 already counted gives 0, not -200.
    return limit ? std::optional(std::max<int64_t>(limit - rules->SellToNpcTradeRule(), 0)) : std::nullopt;
}

bool ItemSale::SellWithinAllowance(int slot) {
    if (Allowance() && Proceeds(slot) >= *Allowance()) return Tell(kAllowanceSpent), false;
    SendTaking({slot}, 27, 3, PacketWriter().Write<uint8_t>(slot), kHoldsAll);
    return true;
}

bool ItemSale::CheckCanSell(int slot) {
    const COneItemData& item = ItemAt(slot);
    // An empty slot is refused without a text. This comes first because the thing is dereferenced
    // below.
    if (!item.ID || !CThingManage::CheckFree(slot)) return false;
    const int refusal = item.Restrict & kNoSale ? kNotForSale
                        : QZ::InGamePlayer()->IsOverMaxGold(int64_t{ThingAt(slot)->Quant()} * item.Price)
                            ? kPurseFull
                            : 0;
    return !Refuse(refusal);
}

void ItemSale::DoSellItem(int slot) {
    if (!CheckCanSell(slot)) return;
    Form<CUI_PopInfo>()->PopInfoClose();
    const auto thing = ThingAt(slot);
    // Takes the slot and no numbers, so that quantity, proceeds and allowance are read afresh
    // whenever AskAboutPile asks again.
    const auto text = [slot] {
        const COneItemData& item = ItemAt(slot);
        const std::string question = STR(item.PurplePoint ? kQuestionWithPoints : kQuestion, item.Name.Str(),
                                         ThingAt(slot)->Quant(), Proceeds(slot), item.PurplePoint);
        return Allowance() ? question + "\n" + STR(kAllowanceLeft, *Allowance()) : question;
    };
    AskAboutPile(thing, text, Callback::Do(thing.Get(), [slot] { DoConfirmSell(slot); }));
}
