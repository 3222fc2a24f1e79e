/*
 * Fills a row for each exchange offer and asks the player before an exchange is sent. The offers
 * are copied from the manager and thinned out to those whose item is known, and each row's button
 * carries an index into that copy. A tap copies the offer once more for the question, and
 * confirming sends this second copy. The rows are refilled when the page appears and when the
 * manager's change count moves.
 */
#include "client/activities/CUI_ActivityExchangeForm.h"

#include "client/base/app/Managers.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/Format.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Icons.h"
#include "client/base/ui/ScrollRows.h"
#include "client/base/ui/Tell.h"
#include "client/shop/CLuckyBagManager.h"
#include "client/shop/GoodsText.h"
#include "client/shop/mall/LuckyBagPanel.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

using g_Func::GetChildComponent;
using g_Func::SetGOActive;
using g_Func::SetLabelShow;
using gString::STR;

static const TypeName<CUI_ActivityExchangeForm> kName;

namespace {

constexpr int kLimitReached = 1700060, kExchangeFor = 1700050, kSoManyOf = 1700066;
constexpr const char* kGold = "金钱";
constexpr int kIconSide = 46;

// An item at this place goes before gold, and its quantity of 0 is shown as 1. With no item at
// place 1, a price of 500 coins and PlaceOfGold() at 1, the second label names gold and 500. A
// place that needs neither gives an empty text.
std::string NeedText(const OneActivityExchangeNeedInfo& offer, int place) {
    if (const auto [item, quantity] = offer.NeedItems[place]; item)
        return STR(kSoManyOf, DataMgrs::ItemData->GetName(item), std::max<int>(quantity, 1));
    return offer.NeedGameCoin && offer.PlaceOfGold() == place ? STR(kSoManyOf, kGold, offer.NeedGameCoin)
                                                              : "";
}

}  // namespace

// Asks the manager, because m_ExchangeMenu stays empty until the page has filled its rows for the
// first time.
bool CUI_ActivityExchangeForm::Offered() const {
    return !Manager<CActivityExchangeManage>()->ItemMenu().empty();
}

void CUI_ActivityExchangeForm::OnCreate() {
    OnClick("ChildUI/Btn_Buy", &CUI_ActivityExchangeForm::ConfirmExchange2);  // as in the mall
    OnClick("ChildUI/Btn_Cancel", &CUI_ActivityExchangeForm::CancelExchange2);
    OnClick("ChildUI/Btn_Close", &CUI_ActivityExchangeForm::CancelExchange2);
    if (const auto panel = Child("LuckyBag")) panel->Add<LuckyBagPanel>();
}

void CUI_ActivityExchangeForm::OnAppearDo() {
    // The question and the bag panel may still be open from the last visit, so both are closed
    // before the rows are filled.
    CancelExchange2();
    SetGOActive(Child("LuckyBag"), false);
    ShowOffers();
}

void CUI_ActivityExchangeForm::OnFrame() {
    // A question that is open stays open through a refill, since it works on its own copy of the
    // offer.
    if (m_shown.Changed(Manager<CActivityExchangeManage>()->Changes())) ShowOffers();
}

void CUI_ActivityExchangeForm::ShowOffers() {
    m_ExchangeMenu = Manager<CActivityExchangeManage>()->ItemMenu();
    // Drops the offers whose item has no ID in the item data. Only this copy is thinned out, so a
    // row's index counts in m_ExchangeMenu and must not be used on the manager's list.
    std::erase_if(m_ExchangeMenu,
                  [](const Offer& one) { return !DataMgrs::ItemData->GetOneItem(one.Id).ID; });
    if (const auto list = Child<ScrollRows>("Offers"))
        list->Fill(static_cast<int>(m_ExchangeMenu.size()),
                   std::bind_front(&CUI_ActivityExchangeForm::SetOneShopInfo, this));
}

// The picture button, the badge and both exchange buttons are set in either state, so a row that
// was filled before keeps nothing of its earlier offer.
void CUI_ActivityExchangeForm::SetOneShopInfo(Ref<SceneObject> row, int index) {
    const Offer& offer = m_ExchangeMenu.at(index);
    const CItemDataManager& items = *DataMgrs::ItemData;
    const std::string quantity = offer.Quant ? Format("({0}{1})", offer.Quant, STR(Texts::kPieces)) : "";
    SetLabelShow(GetChildComponent<Label>(row, "Label_name"), items.GetName(offer.Id) + quantity);
    SetLabelShow(GetChildComponent<Label>(row, "Label_Word"), GetGoodsDesc(items.GetOneItem(offer.Id)));
    ShowItemIcon(GetChildComponent<Sprite>(row, "Icon_Item"), offer.Id, kIconSide);
    if (const auto picture = GetChildComponent<Button>(row, "Btn_Picture")) {
        picture->SetUsable(items.IsLuckyBag(offer.Id));
        picture->onClick.Set(Callback::To(this, &CUI_ActivityExchangeForm::OnClickBagItem, offer.Id));
    }

    const std::string badge = GoodsBadge(offer.LogKind);
    SetGOActive(row->Child("Icon_Hot"), !badge.empty());
    if (!badge.empty()) g_Func::SetspriteName(GetChildComponent<Sprite>(row, "Icon_Hot"), badge);

    const bool usedUp = Manager<CActivityExchangeManage>()->GetExchangeLimit(offer);
    // Exactly one of the two buttons is shown. When the limit is used up, the first pass hides the
    // normal button and the second shows the gray one. Both get the same handler, so a tap on the
    // gray one still tells the player why nothing can be exchanged.
    for (const bool gray : {false, true}) {
        const auto button = GetChildComponent<Button>(row, gray ? "Btn_Exchange_Gray" : "Btn_Exchange");
        SetGOActive(button, gray == usedUp);
        if (button)
            button->onClick.Set(Callback::To(this, &CUI_ActivityExchangeForm::OnClickExchange, index));
    }
}

void CUI_ActivityExchangeForm::OnClickBagItem(uint16_t item) {
    Manager<CLuckyBagManager>()->SendCheckLuckyBagVer(item, Child<LuckyBagPanel>("LuckyBag"));
}

void CUI_ActivityExchangeForm::OnClickExchange(int index) {
    const Offer& offer = m_ExchangeMenu.at(index);
    // The limit is asked again here, as it may have changed since the row was drawn.
    if (Manager<CActivityExchangeManage>()->GetExchangeLimit(offer)) return Tell(kLimitReached);
    // Copied, not referenced: ShowOffers can replace m_ExchangeMenu while the question is open,
    // and the player must confirm the very offer whose price he was shown.
    m_CurrentExchangeNeedInfo = offer;
    SetLabelShow(Child<Label>("ChildUI/Label_Title"),
                 STR(kExchangeFor, DataMgrs::ItemData->GetName(offer.Id)));
    SetLabelShow(Child<Label>("ChildUI/Label_Item1"), NeedText(offer, 0));
    SetLabelShow(Child<Label>("ChildUI/Label_Item2"), NeedText(offer, 1));
    SetGOActive(Child("ChildUI"), true);
}

void CUI_ActivityExchangeForm::ConfirmExchange2() {
    // When SendExchangeItem returns false the question stays open, and the player can try again or
    // cancel.
    if (Manager<CActivityExchangeManage>()->SendExchangeItem(m_CurrentExchangeNeedInfo)) CancelExchange2();
}

void CUI_ActivityExchangeForm::CancelExchange2() { SetGOActive(Child("ChildUI"), false); }
