/*
 * Sells things from the bag to a merchant: the player marks slots, sees their worth against an
 * allowance, and confirms them in one message. Each marked slot holds a mark that can lapse while
 * the form is open, so OnFrame and OnClickConfirm drop lapsed marks before they count. Open takes
 * a turn of the event and OnClose ends it; without a running event the form hides itself.
 */
#include "client/shop/stores/CUI_SaleToNpcForm.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/DimUnless.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/events/CEventManage.h"
#include "client/hud/CUI_PopInfo.h"
#include "client/hud/E_PopInfoShowkind.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "client/items/ItemSale.h"
#include "client/items/SlotLock.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

using namespace g_Func;

namespace {

constexpr int kInUse = 80382, kNotWanted = 80376, kNotForSale = 80110, kOverLimit = 1400905;
constexpr uint8_t kForbidden = 1, kOtherTrade = 255;  // answers of the item table

}  // namespace

void CUI_SaleToNpcForm::Open(E_NpcStoreKind kind) {
    SetCloseDestroyed(true);
    mStoreKind = kind;
    m_marked.clear();
    m_turn = EventTurn::Take();
    Appear();
}

void CUI_SaleToNpcForm::OnClose() {
    m_marked.clear();
    m_turn.End();
}

void CUI_SaleToNpcForm::OnCreateDo() {
    CreateBag(E_PopInfoShowkind::SaleToNpc, Action<int>::To(this, &CUI_SaleToNpcForm::DoSelectOne));
    OnSpend("Btn_Confirm", &CUI_SaleToNpcForm::OnClickConfirm);
    DimUnless::On(Child("Btn_Confirm"), [this] { return !m_marked.empty(); });
    OnClick("Btn_Close", &CUI_SaleToNpcForm::Disappear);
    // Emptied with the new labels, so that the next OnFrame writes all three sums.
    m_sums = {};
}

void CUI_SaleToNpcForm::OnAppearDo() { SetspriteName(Child<Sprite>("Word"), "Word_" + NameOf(mStoreKind)); }

void CUI_SaleToNpcForm::OnFrame() {
    if (!Visible()) return;
    const auto me = QZ::InGamePlayer();
    if (!me || !Manager<CEventManage>()->DoingEvent()) return SetVisible(false);
    std::erase_if(m_marked, [](const auto& mark) { return !mark.second; });
    const int64_t total = CalcTotalSaleGold();
    const auto allowance = ItemSale::Allowance();
    // Hidden labels are left for later: the watch is not asked until the form is shown.
    if (!FShowObj() || !m_sums.Changed(me->Gold(), total, allowance)) return;
    SetLabelShow(Child<Label>("Funds/Label"), std::to_string(me->Gold()));
    SetLabelShow(Child<Label>("Total/Label"), std::to_string(total));
    // No allowance means no limit. With 10000 allowed and 12000 marked the label stops at 0 rather
    // than going negative, and OnClickConfirm is what refuses the sale.
    SetLabelShow(
        Child<Label>("Allowance/Label"),
        allowance ? std::to_string(std::max<int64_t>(*allowance - total, 0)) : gString::STR(Texts::kNoLimit));
}

void CUI_SaleToNpcForm::DoSelectOne(int slot) {
    // A second tap takes the mark off, before any check, so a marked slot can be released even if
    // it would now be refused.
    if (m_marked.erase(slot)) return;
    const CItemDataManager& items = *DataMgrs::ItemData;
    const uint16_t item = CThingManage::IdAt(slot);
    // The kind of store decides which question the item table is asked; both use the same answers.
    const uint8_t answer = mStoreKind == E_NpcStoreKind::Equip ? items.IsCanSellEquipToNpc(item)
                                                               : items.IsCanSellItemToNpc(item);
    if (Refuse({{!CThingManage::ThingIsIdle(slot), kInUse},
                {answer == kOtherTrade, kNotWanted},
                {answer == kForbidden, kNotForSale},
                {CThingManage::IsClientLockCheck(slot, false) != 0, Refusal::kSilently}}))
        return;
    // The slot is surely not in the map here, as the erase above found nothing, so a new mark is
    // made in place and then takes the slot.
    m_marked.try_emplace(slot, gLockConst::SelectedKind_SaleToNpc).first->second.Take(slot);
}

int64_t CUI_SaleToNpcForm::CalcTotalSaleGold() const {
    int64_t total = 0;
    for (const auto& [slot, mark] : m_marked)
        if (mark)
            total += int64_t{DataMgrs::ItemData->GetOneItem(mark.ID()).SellPrice} * mark.Thing()->Quant();
    return total;
}

void CUI_SaleToNpcForm::OnClickConfirm() {
    std::erase_if(m_marked, [](const auto& mark) { return !mark.second; });
    if (m_marked.empty()) return;
    // A total equal to the allowance still passes. A refusal keeps the marks, so the player can
    // take some off and try again.
    if (const auto allowance = ItemSale::Allowance(); allowance && CalcTotalSaleGold() > *allowance)
        return Tell(kOverLimit);
    std::vector<int> slots;
    PacketWriter out;
    for (const auto& [slot, mark] : m_marked) {
        slots.push_back(slot);
        out.Write<uint8_t>(slot);
    }
    // The slots come first in the message and the kind of store last, with no count in front.
    SendTaking(slots, 27, 2, out.Write<uint8_t>(mStoreKind), kHoldsAll);
    // The marks are dropped only after the sale has been handed over for sending.
    m_marked.clear();
    Form<CUI_PopInfo>()->PopInfoClose();
}
