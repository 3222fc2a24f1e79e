/*
 * Offers one row of the catalogue for purchase or exchange and sends the order once it is
 * confirmed. Offer copies the row, its price, its needs and the catalogue's revision; later steps
 * compare these with the current catalogue through WithdrawIfChanged and close the panel if the
 * offer no longer stands. Counts go through Allowed, whether typed or stepped. CofirmBuy checks
 * the offer, then room and means, and only then sends.
 */
#include "client/shop/mall/PurchasePanel.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/Numbers.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/DimUnless.h"
#include "client/base/ui/Icons.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/hud/CUI_PopInfo.h"
#include "client/items/CThingManage.h"
#include "client/shop/CShoppingManager.h"
#include "client/shop/topup/CUI_LinkToExchange.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widgets/TextInput.h"

using namespace g_Func;
using gString::STR;

namespace {

// The most purchases in one order, whatever the catalogue's own limit leaves.
constexpr int kMostAtOnce = 50;
constexpr int kCountTitle = 1900003, kSingleTitle = 1900004, kExchangeTitle = 1700050, kNeed = 1700066;
// The purple total and the single purchase for points share text 1900005, so a change to that text
// shows in both.
constexpr int kCountPoints = 1900001, kCountBonus = 1900002, kSinglePoints = 1900005, kSingleBonus = 1900006,
              kPurpleTotal = 1900005;
constexpr int kAtLimit = 1700021, kAtDailyLimit = 1700022, kExchangedAlready = 1700060,
              kExchangedAll = 1700068;
constexpr int kTooLittleBonus = 73005, kTooFewPurple = 1700049, kTooLittleGold = 90057, kLacksFirst = 1700071,
              kLacksSecond = 80101, kOfferChanged = 2460003;

const ShopCatalogue& Catalogue() { return Manager<CShoppingManager>()->Catalogue; }

// Each limit is asked for only in its own shop, because SIdx repeats between shops and would find
// another shop's row.
int LimitReached(const THL_rdImgShopItemInfo& row) {  // its text, or 0
    const ShopCatalogue& all = Catalogue();
    return FirstReason({{row.shop == ShopKind::Points && all.CheckIsReachLimit(row.SIdx),
                         all.IsDailyLimit(row.SIdx) ? kAtDailyLimit : kAtLimit},
                        {row.shop == ShopKind::Purple && all.GetPurpleBuyInfo(row.SIdx), kExchangedAlready},
                        {row.shop == ShopKind::Items && all.GetExchangeLimit(row.SIdx), kExchangedAll}});
}

}  // namespace

void PurchasePanel::OnCreate() {
    CSingleView::OnCreate();
    for (const auto& [button, step] : std::initializer_list<std::pair<const char*, int>>{
             {"Btn_Less", -1}, {"Btn_More", 1}, {"Btn_Less10", -10}, {"Btn_More10", 10}}) {
        OnClick(button, &PurchasePanel::ChangeCount, step);
        // A step is dimmed when it would change nothing. At 1, a step of -1 is put back to 1 and
        // dims; at 45, a step of 10 still leads to 50 and stays lit.
        DimUnless::On(Child(button),
                      [this, step] { return Allowed(m_iCurrentBuyCount + step) != m_iCurrentBuyCount; });
    }
    if (const auto input = Child<TextInput>("Label_Count"))
        input->onChange.Set(Action<Ref<TextInput>>::To(this, &PurchasePanel::TypeCount));
    // The first tap closes the panel, as another price does. OnSpend would miss one that comes right after
    // the last purchase's answer.
    OnClick("Btn_Confirm", &PurchasePanel::CofirmBuy);
    OnClick("Btn_Cancel", &PurchasePanel::CancelBuy);
    OnClick("Btn_Close", &PurchasePanel::CancelBuy);
}

void PurchasePanel::Offer(const THL_rdImgShopItemInfo& row) {
    // Turned away before anything is stored, so an offer that is already open stays as it was.
    if (const int text = LimitReached(row)) return Tell(text);
    const bool forItems = row.shop == ShopKind::Items;
    m_CurrentBuyInfo = row;
    m_CurrentExchangeInfo = forItems ? Catalogue().NeedsOf(row.SIdx) : THL_rdExchangeInfo();
    // The price and the revision are what WithdrawIfChanged measures the catalogue against later.
    m_price = Catalogue().PriceOf(row).now;
    m_revision = Catalogue().Revision();
    m_iCurrentBuyCount = 1;
    // Only stackable goods of the point shop are counted, and not those limited for all players.
    // For other rows the count stays 1 and its field is hidden.
    m_counted = row.shop == ShopKind::Points && row.Item_Kind == THL_rdImgShopItemInfo::Stacks &&
                DataMgrs::ItemData->GetCanOverlap(row.Id) && !Catalogue().IsLimitedForAll(row.SIdx);

    const int title = forItems || row.shop == ShopKind::Purple ? kExchangeTitle
                      : m_counted                              ? kCountTitle
                                                               : kSingleTitle;
    SetLabelShow(Child<Label>("Label_Title"), STR(title, DataMgrs::ItemData->GetName(row.Id)));
    ShowItemIcon(Child<Sprite>("Icon"), row.Id, 48);
    SetGOActive(Child("Count"), m_counted);
    SetGOActive(Child("Label_LimitInfo"), false);
    SetGOActive(Child("Label_Total"), !forItems);
    SetGOActive(Child("Needs"), forItems);
    forItems ? ShowNeeds() : RefreshConfirmInfo();
    Object().SetActive(true);
}

bool PurchasePanel::WithdrawIfChanged() {
    const ShopCatalogue& all = Catalogue();
    // The new revision is stored at once, so each one is examined a single time. An unchanged
    // revision ends the check here.
    if (std::exchange(m_revision, all.Revision()) == all.Revision()) return false;
    const THL_rdImgShopItemInfo& row = m_CurrentBuyInfo;
    // A count that no longer fits also ends the offer: with 10 chosen and 4 left, the panel closes
    // instead of lowering the number unasked.
    const bool same = all.IsOnSale(row) && all.PriceOf(row).now == m_price &&
                      (row.shop != ShopKind::Items || all.NeedsOf(row.SIdx) == m_CurrentExchangeInfo) &&
                      (!m_counted || m_iCurrentBuyCount <= all.PurchasesLeft(row.SIdx));
    const int limit = LimitReached(row);
    // The limit comes first, so a player who has used it up reads that and not the general text
    // about a changed offer.
    if (!Refuse({{limit != 0, limit}, {!same, kOfferChanged}})) return false;
    CancelBuy();
    return true;
}

// An empty field stays so, or the first digit could never be replaced. The limits are those of the point
// shop: other shops, where nothing is counted, have rows of the same number.
void PurchasePanel::TypeCount(Ref<TextInput> input) {
    if (!m_counted) return;
    // Text that isn't a number counts as 1.
    if (!input->Value().empty()) return SetCount(ParseNumber<int>(input->Value()).value_or(1));
    // An empty field buys one. Only the total is renewed, since RefreshConfirmInfo would write the
    // 1 back into the field.
    m_iCurrentBuyCount = 1;
    ShowTotal();
}

int PurchasePanel::Allowed(int wanted) const {
    // With 7 purchases left, a wish for 80 becomes 50 and then 7; a wish for 0 becomes 1. Without
    // a limit PurchasesLeft is INT_MAX, and 50 decides.
    return std::min(std::clamp(wanted, 1, kMostAtOnce), Catalogue().PurchasesLeft(m_CurrentBuyInfo.SIdx));
}

void PurchasePanel::SetCount(int wanted) {
    if (WithdrawIfChanged()) return;
    m_iCurrentBuyCount = Allowed(wanted);
    // Shown when the catalogue's limit cut the number, not when kMostAtOnce did. For a wish of 80,
    // 7 is below 50 and shows it; 50 is not below 50 and doesn't.
    SetGOActive(Child("Label_LimitInfo"), m_iCurrentBuyCount < std::min(wanted, kMostAtOnce));
    RefreshConfirmInfo();
}

void PurchasePanel::RefreshConfirmInfo() {
    if (const auto input = Child<TextInput>("Label_Count"))
        input->SetValue(std::to_string(m_iCurrentBuyCount));
    ShowTotal();
}

void PurchasePanel::ShowTotal() {
    const int total = m_CurrentBuyInfo.shop == ShopKind::Purple  ? kPurpleTotal
                      : m_CurrentBuyInfo.shop == ShopKind::Bonus ? (m_counted ? kCountBonus : kSingleBonus)
                                                                 : (m_counted ? kCountPoints : kSinglePoints);
    SetLabelShow(Child<Label>("Label_Total"), STR(total, Total()));
}

// There are two lines: gold takes the first one that is free.
void PurchasePanel::ShowNeeds() {
    const THL_rdExchangeInfo& needs = m_CurrentExchangeInfo;
    const std::string gold = needs.NeedGameCoin ? STR(kNeed, "金钱", needs.NeedGameCoin) : "";
    const auto line = [](uint16_t item, int quantity, const std::string& otherwise) {
        // An item id of 0 leaves the line to gold or empty. A quantity of 0 is shown as 1, as
        // CanPayWithItems counts it.
        return item ? STR(kNeed, DataMgrs::ItemData->GetName(item), std::max(quantity, 1)) : otherwise;
    };
    SetLabelShow(Child<Label>("Label_NeededItem_1"), line(needs.NeedItem1, needs.NeedQuant1, gold));
    // Gold comes here only if the first line has an item. With two items it has no line, and
    // CanPayWithItems doesn't ask for it either.
    SetLabelShow(Child<Label>("Label_NeededItem_2"),
                 line(needs.NeedItem2, needs.NeedQuant2, needs.NeedItem1 ? gold : ""));
}

// What can stand in the house is sent there. Only an exchange needs room for one of them in the bag.
bool PurchasePanel::HasRoom() const {
    const THL_rdImgShopItemInfo& row = m_CurrentBuyInfo;
    if (DataMgrs::ItemData->IsCanPutInHome(row.Id) == 0)
        return row.shop != ShopKind::Items || CThingManage::HasRoomFor(row.Id);
    // Three purchases of 10 pieces need room for 30.
    return CThingManage::HasRoomFor(row.Id, m_iCurrentBuyCount * row.Quant);
}

bool PurchasePanel::CanPayWithItems() const {
    const Cplayer& me = *QZ::InGamePlayer();
    const THL_rdExchangeInfo& needs = m_CurrentExchangeInfo;
    const auto lacks = [&](uint16_t item, int quantity) {
        return item && me.GetItemQuant(item) < std::max(quantity, 1);
    };
    // The order follows the lines on the panel: first item, gold, second item, all of them after
    // the room in the bag.
    return !Refuse({{!HasRoom(), Texts::kBagIsFull},
                    {lacks(needs.NeedItem1, needs.NeedQuant1), kLacksFirst},
                    {!(needs.NeedItem1 && needs.NeedItem2) && me.Gold() < needs.NeedGameCoin, kTooLittleGold},
                    {lacks(needs.NeedItem2, needs.NeedQuant2), kLacksSecond}});
}

// Not a mere test: too few purple points or shop points close the panel, while a full bag or too
// little bonus leaves it open.
bool PurchasePanel::CanPay() {
    const CShoppingManager& shop = *Manager<CShoppingManager>();
    const ShopKind kind = m_CurrentBuyInfo.shop;
    if (kind == ShopKind::Items) return CanPayWithItems();
    if (kind == ShopKind::Purple && shop.PurplePoint() < Total()) {
        Tell(kTooFewPurple);
        CancelBuy();
        return false;
    }
    if (Refuse({{!HasRoom(), Texts::kBagHasNoRoom},
                {kind == ShopKind::Bonus && shop.SaveShopBonus() < Total(), kTooLittleBonus}}))
        return false;
    // Purple and bonus were settled above, so only shop points can still be short. The player is
    // then led to the form for getting more.
    if (kind != ShopKind::Points || shop.SavePoint() >= Total()) return true;
    CancelBuy();
    Form<CUI_PopInfo>()->PopInfoClose();
    Form<CUI_LinkToExchange>()->Appear();
    return false;
}

void PurchasePanel::CofirmBuy() {
    // The offer is compared before the means, so that the total is reckoned for a price that still
    // holds. SendBuy isn't given m_price, which makes this the last place where it counts.
    if (WithdrawIfChanged() || !CanPay()) return;
    Manager<CShoppingManager>()->SendBuy(m_CurrentBuyInfo, m_iCurrentBuyCount);
    CancelBuy();
}

// Only hides the panel. The stored row and count stay until the next Offer overwrites them.
void PurchasePanel::CancelBuy() { Object().SetActive(false); }
