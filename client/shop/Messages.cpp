/*
 * Connects the server's messages about shops, card top-ups, lucky bags and the advert with the
 * code that handles them. Most lines in the table hand the reader to a manager's method or show a
 * fixed text. Rows for the mall's lists go to the catalogue inside CShoppingManager through
 * ToCatalogue. The few handlers written out here decide for themselves whether the player hears of
 * the message.
 */
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/IncomingMessages.h"
#include "client/base/net/PacketReader.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Notices.h"
#include "client/base/ui/Tell.h"
#include "client/events/CEventManage.h"
#include "client/items/trade/CUI_TradeItemForm.h"
#include "client/shop/CAdvertisementManager.h"
#include "client/shop/CLuckyBagManager.h"
#include "client/shop/CShoppingManager.h"
#include "client/shop/CUI_ADToShopForm.h"
#include "client/shop/mall/CUI_Shop.h"
#include "client/shop/stores/CUI_SaleToNpcForm.h"

namespace {

// The manager is looked up when a message arrives and not when the handler is made, because the
// table is built during static initialisation.
MessageHandler ToCatalogue(void (ShopCatalogue::*read)(PacketReader&)) {
    return [read](PacketReader& in) { (Manager<CShoppingManager>()->Catalogue.*read)(in); };
}

// The form, too, is looked up on arrival. The kind is fixed by the table's line, and nothing is
// read from the message.
MessageHandler OpenBuyer(E_NpcStoreKind kind) {
    return [kind](PacketReader&) { Form<CUI_SaleToNpcForm>()->Open(kind); };
}

// Whoever is free may go there at once.
void AdvertiseMall(PacketReader&) {
    // A busy player doesn't get the advert later: it is dropped for this message.
    if (QZ::IsFighting() || Manager<CEventManage>()->DoingEvent() || Form<CUI_Shop>()->Visible() ||
        Form<CUI_TradeItemForm>()->Visible())
        return;
    Form<CUI_ADToShopForm>()->Appear();
}

void RecvCardAddPointResult(PacketReader& in) {
    constexpr int kPointsArrived = 20680;
    // A result without points passes silently.
    if (const auto points = in.Read<int32_t>(); points > 0) Tell(kPointsArrived, points);
}

}  // namespace

// The numbers must agree with what the managers' readers and pending requests expect. Lines with
// kAlso stand beside another handler of the same message: 75, 2 loads the point menus, shows a
// text and may advertise the mall, while 75, 1 loads the same menus without either and drops a
// beating that still waits. 75, 6 isn't among the answers that m_purchase lists, and RevBeatResult
// itself decides whether m_beat ends.
const IncomingMessages kMessages{
    {23, 6, To(&CShoppingManager::RevGoods), kAlso},

    {27, {1, 1}, Say(30037)},
    {27, {1, 2}, Say(30038)},
    {27, {1, 3}, Say(30039)},
    {27, {1, 4}, Say(30040)},
    {27, {2, 1}, Say(30041)},
    {27, {2, 2}, Say(30042)},
    {27, {2, 3}, Say(30043)},
    {27, {2, 4}, Say(30044)},
    {27, {2, 5}, Say(1400903)},
    {27, 3, OpenBuyer(E_NpcStoreKind::Thing)},
    {27, 4, OpenBuyer(E_NpcStoreKind::Equip)},
    {27, {7, 1}, [](PacketReader& in) { Tell(1500101, DataMgrs::ItemData->GetName(in.Read<uint16_t>())); }},
    {27, {7, 2}, Say(30038)},
    {27, {7, 3}, Say(30039)},
    {27, {7, 4}, Say(1500102)},
    {27, {7, 5}, Say(1500103)},

    {35, {3, 0}, RecvCardAddPointResult},
    {35, {3, 1}, Say(20681)},
    {35, {3, 2}, Say(20682)},
    {35, {3, 3}, Say(20683)},
    {35, {3, 4}, Say(20684)},
    {35, {3, 5}, Say(20685)},
    {35, 4, To(&CShoppingManager::RevSavePoint)},

    {75, 1, ToCatalogue(&ShopCatalogue::RevPointMenus)},
    {75, 1, To(&CShoppingManager::ForgetBeat), kAlso},
    {75, 2, ToCatalogue(&ShopCatalogue::RevPointMenus)},
    {75, 2, Say(73009), kAlso},
    {75, 2, AdvertiseMall, kAlso},
    {75, 3, To(&CShoppingManager::RevPointPurchase)},
    {75, 4, CShoppingManager::RevRowResult},
    {75, {5, 1}, Say(73022)},
    {75, {5, 2}, Say(73023)},
    {75, 6, To(&CShoppingManager::RevBeatResult)},
    {75, 8, To(&CShoppingManager::GetShopBonus)},
    {75, 9, To(&CShoppingManager::RevBonusPurchase)},
    {75, 10, ToCatalogue(&ShopCatalogue::RevBonusMenus)},
    {75, 11, ToCatalogue(&ShopCatalogue::RevBonusMenus)},
    {75, 11, Say(73009), kAlso},
    {75, 11, AdvertiseMall, kAlso},
    {75, 12, ToCatalogue(&ShopCatalogue::RevDayFloatShop)},
    {75, 14, Say(1700020)},
    {75, 15, ToCatalogue(&ShopCatalogue::RevAllLimitInfo)},
    {75, 16, ToCatalogue(&ShopCatalogue::RevOneLimitInfo)},
    {75, 17, To(&CShoppingManager::RevPurpleDiamond)},
    {75, 18, ToCatalogue(&ShopCatalogue::RevPurpleBuyInfo)},
    {75, 19, ToCatalogue(&ShopCatalogue::RevPurpleShopInfo)},
    {75, 20, ToCatalogue(&ShopCatalogue::RevDBLimitItemInfo)},
    {75, {21, 1}, Say(1700061)},
    {75, {21, 2}, Say(1700062)},
    {75, {21, 3}, Say(1700063)},
    {75, {21, 4}, Say(1700064)},
    {75, {21, 5}, Say(1700067)},
    {75, {21, 6}, Say(1700068)},
    {75, {21, 7}, Say(1700069)},
    {75, {21, 8}, Say(1700070)},
    {75, {21, 9}, Say(Texts::kBagIsFull)},
    {75, 22, ToCatalogue(&ShopCatalogue::RevItemExchangeShop)},
    {75, 23, ToCatalogue(&ShopCatalogue::RevExchangeLimit)},

    {91, 2, To(&CLuckyBagManager::RevContents)},
    {91, 3, To(&CLuckyBagManager::RevWeights)},

    {106, 1, To(&CAdvertisementManager::RevPayMoneySuccess)},
};
