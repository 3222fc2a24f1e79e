// The mall and the merchants: what is shown, and what is sent for it.
#include "client/actions/CRoleAction.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/OleDate.h"
#include "client/base/ui/CLoadingAnimManager.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/events/CEventManage.h"
#include "client/hud/CUI_PopInfo.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "client/items/ItemUse.h"
#include "client/items/TEquip.h"
#include "client/shop/CAdvertisementForm.h"
#include "client/shop/CLuckyBagManager.h"
#include "client/shop/CShoppingManager.h"
#include "client/shop/CUI_ADToShopForm.h"
#include "client/shop/GoodsText.h"
#include "client/shop/mall/CUI_Shop.h"
#include "client/shop/stores/CUI_NpcStoreForm.h"
#include "client/shop/topup/CUI_LinkToExchange.h"
#include "engine/input/WidgetEvents.h"
#include "engine/resource/Resources.h"
#include "tests/client/fixtures/GameTest.h"

namespace {

using Texts = std::vector<std::string>;
using Out = PacketWriter;
// kUnknown isn't loaded below, so there is no item behind it. kClosed is loaded, but its OpenUsed
// keeps it off the shelves.
constexpr uint16_t kCake = 500, kSword = 501, kClosed = 502, kCoupon = 503, kKnife = 11101, kUnknown = 9;

// Plays the server for the mall, the smithy, the stores and the adverts. The packets built by the
// helpers belong together: the same cake, category 3 and index 7 turn up in the rows, in today's
// price and in the purchase expected back.
class Shop : public GameTest {
protected:
    Shop() {
        // The cake's price is just below 2,147,483,647, the most a signed 32-bit number holds, so
        // the price of two already exceeds it. The sword's 7 is odd, which shows how halving
        // rounds.
        Load(DataMgrs::ItemData,
             {COneItemData{
                  .ID = kCake, .FitType = 8, .Price = 2'000'000'000, .SellPrice = 10, .ItemW = 1, .ItemH = 1},
              COneItemData{.ID = kSword,
                           .Attribute = {210, 0},
                           .Value = {105, 0},
                           .FitType = 3,
                           .Price = 7,
                           .ItemW = 1,
                           .ItemH = 1},
              COneItemData{.ID = kClosed, .OpenUsed = 1}, COneItemData{.ID = kCoupon, .SpecialAbility = 135},
              Weapon(kKnife), Weapon(kKnife + 2)});
        Receive(35, 4, Out().Write<uint32_t>(1000).Write<uint8_t>(0));
    }
    static COneItemData Weapon(uint16_t id) {  // of the shop
        return {.Kind = 2, .ID = id, .GirlSGID = 1001, .FitType = 3, .Restrict = 0x200};
    }
    // The mark goes into the packet before the category, although it is the last argument.
    static PacketText Row(int item, int money, int rebate, int category, int index, int mark = 0) {
        return Out()
            .Write<uint16_t>(item)
            .Write<uint8_t>(1)
            .Write<uint16_t>(money)
            .Write<uint8_t>(rebate, mark, category)
            .Write<uint16_t>(index);
    }
    // The missing rows are added to the count alone, so the packet promises more than it holds.
    static PacketText Menu(std::initializer_list<PacketText> rows, int missing = 0) {
        Out out = Out().Write<uint16_t>(rows.size() + missing);
        for (const PacketText& row : rows) out.WriteBytes(row);
        return out;
    }
    // Sets today's price for index 7 of the point shop, where the usual price is 20.
    static void FloatCake(int price) {
        Receive(75, 12,
                Out()
                    .Write<int32_t>(1)
                    .Write<uint16_t>(kCake, 20, price)
                    .Write<uint8_t>(3, 0)
                    .Write<uint16_t>(7));
    }
    // The kind is the message number and so decides what is paid with: 1 is points, 5 is bonus.
    static std::string Purchase(int kind, int count) {
        return Message(
            75, kind,
            Out().Write<uint8_t>(1).Write<uint16_t>(kCake).Write<uint8_t>(3, count).Write<uint16_t>(7));
    }
    static const ShopCatalogue& Catalogue() { return Manager<CShoppingManager>()->Catalogue; }
    // The page is set before Appear, so the mall opens on it.
    void Open(int page) {
        Form<CUI_Shop>()->ExchangeToShop = page;
        Form<CUI_Shop>()->Appear();
        Step(2);
    }
};

TEST_F(Shop, TheBackKeyAnswersItsQuestionsFirst) {
    Form<CUI_Shop>()->Appear();
    Step();
    Form<CUI_LinkToExchange>()->Appear();
    // The first Back closes the question and leaves the mall standing; the second closes the mall,
    // with no warning.
    for (const bool asks : {true, false}) {
        EXPECT_TRUE(Shown("Form_Shop"));
        EXPECT_EQ(Shown("Form_LinkToExchange"), asks);
        Back();
    }
    EXPECT_FALSE(Shown("Form_Shop") || Shown("Form_WarningMsg"));
}

TEST_F(Shop, ListsKeepOnlyWholeRowsOfKnownItems) {
    // Seven rows, the last cut off after its item, under a count of 60,007: reading has to stop
    // where the packet ends. The unknown item, the closed one and index 0 are left out, and
    // category 6 isn't on this page. The cakes of categories 3 and 4 remain.
    Receive(75, 1,
            Menu({Row(kCake, 199, 50, 3, 7), Row(kUnknown, 5, 100, 3, 8), Row(kClosed, 5, 100, 3, 9),
                  Row(kCake, 5, 100, 3, 0), Row(kCake, 5, 100, 6, 10), Row(kCake, 0, 50, 4, 7),
                  Out().Write<uint16_t>(kCake)},
                 60000));
    const auto rows = Catalogue().OnSale(ShopKind::Points, CUI_Shop::Things);
    ASSERT_EQ(rows.size(), 2u);
    // Half of 199 is 99.5, cut to 99. The price of 0 is raised to 1.
    EXPECT_EQ(Catalogue().PriceOf(rows[0]).now, 99);
    EXPECT_EQ(Catalogue().PriceOf(rows[1]).now, 1);

    // Sold to all players on day 3 only, and today is day 2.
    Receive(75, 20, Out().Write<int32_t>(1).Write<uint16_t>(7).Write<uint8_t>(5, 1, 9, 1, 3, 2));
    // Both rows carry index 7, so the one rule takes both away.
    EXPECT_TRUE(Catalogue().OnSale(ShopKind::Points, CUI_Shop::Things).empty());

    // 0x05 has bits 0 and 2 set, and index 1 is bit 0: 1 and 3 are taken, 2 and 8 aren't. Index 0
    // lies before the byte and 9 beyond it; both count as taken, so neither can be bought.
    Receive(75, 18, Out().Write<uint8_t>(1, 0x05));
    for (const auto& [index, taken] :
         {std::pair{0, true}, {1, true}, {2, false}, {3, true}, {8, false}, {9, true}})
        EXPECT_EQ(Catalogue().GetPurpleBuyInfo(index), taken) << index;
}

TEST_F(Shop, EachPieceCostsTodaysPriceUpToTheLimit) {
    Receive(75, 1, Menu({Row(kCake, 20, 100, 3, 7)}));
    FloatCake(15);
    // With 2 bought out of 5, three are left, and Btn_More10 stops there. At today's 15 apiece
    // they cost 45, so 44 points are one short.
    Receive(75, 15, Out().Write<int32_t>(1).Write<uint16_t>(7).Write<uint8_t>(3, 5, 2));
    Open(CUI_Shop::Offers);
    for (const int points : {44, 45}) {
        Receive(35, 4, Out().Write<uint32_t>(points).Write<uint8_t>(0));
        for (const char* place : {"Row1/Tile1/Btn_Special", "Btn_More10", "Purchase/Btn_Confirm"}) Tap(place);
        EXPECT_EQ(Sent(), points == 45 ? Messages{Purchase(1, 3)} : Messages());
        // The form offering more points has to be closed before the next round taps the mall.
        if (points == 44) Tap("Form_LinkToExchange/Btn_Cancel");
    }
}

TEST_F(Shop, TheSamePurchaseWaitsForTheLastOnesAnswer) {
    Receive(75, 1, Menu({Row(kCake, 20, 100, 3, 7)}));
    Open(CUI_Shop::Things);
    // The first is sent, the second held back, and the third sent because the answer has come by
    // then.
    for (const size_t sent : {1u, 0u, 1u}) {
        Tap("Row1/Tile1/Btn_Buy");
        EXPECT_FALSE(WidgetEvents::IsTooSoon(Find("Purchase/Btn_Confirm"), {})) << "the next one is meant";
        Tap("Purchase/Btn_Confirm");
        EXPECT_EQ(Sent().size(), sent);
        if (!sent) Receive(75, 21, Out().Write<uint8_t>(2));
    }
}

TEST_F(Shop, TheGoodsAndTheWordOfOnePurchaseDontAnswerTheNextOne) {
    Receive(75, 1, Menu({Row(kCake, 20, 100, 3, 7), Row(kCake, 30, 100, 3, 8)}));
    Open(CUI_Shop::Things);
    const auto buy = [&](const std::string& tile) {
        Tap("Row1/" + tile + "/Btn_Buy");
        Tap("Purchase/Btn_Confirm");
        return Sent().size();
    };
    // Another row is another purchase, so it doesn't wait for the first.
    EXPECT_EQ(buy("Tile1"), 1u);
    EXPECT_EQ(buy("Tile2"), 1u);
    // One purchase brings two messages, the goods and the word of it. They have to count as one
    // answer, or a single pair would release both purchases.
    const auto come = [] {
        Receive(23, 6, Out().Write<uint16_t>(kCake, 1));
        Receive(75, 3, Out().Write<int32_t>(500, 20).Write<uint16_t>(kCake).Write<uint8_t>(1));
    };
    // The pairs settle the purchases in the order of buying: the first is for Tile1, so Tile2
    // still waits; the second is for Tile2.
    for (const size_t sent : {0u, 1u}) {
        come();
        Step();
        EXPECT_EQ(buy("Tile2"), sent);
    }
    // Tile2 is still pending from above, and Tile1 joins it. A refusal and a pair settle the two,
    // whichever comes first.
    for (const bool isRefusedFirst : {false, true}) {
        EXPECT_EQ(buy("Tile1"), 1u);
        if (!isRefusedFirst) come();
        Receive(75, 21, Out().Write<uint8_t>(9));
        if (isRefusedFirst) come();
        EXPECT_EQ(buy("Tile2"), 1u) << isRefusedFirst;
    }
}

TEST_F(Shop, AnExchangeIsNotPaidAgainForTheAnswerToWhatWasBoughtBeforeIt) {
    // Goes straight to the manager, so no form or confirmation takes part.
    const auto buy = [this](ShopKind shop, uint16_t index) {
        Manager<CShoppingManager>()->SendBuy({.shop = shop, .SIdx = index, .Id = kCake}, 1);
        return Sent().size();
    };
    const auto bring = [](uint16_t item) { Receive(23, 6, Out().Write<uint16_t>(item, 1)); };
    // The word is the number of the message that reports a purchase in that shop. The item is a
    // cake in both purchases, so the goods alone don't tell which of them has been answered.
    for (const auto& [first, word] :
         {std::pair{ShopKind::Points, 3}, {ShopKind::Purple, 18}, {ShopKind::Items, 23}}) {
        EXPECT_EQ(buy(first, 1) + buy(ShopKind::Items, 2), 2u) << word;
        // These goods and the word after them both belong to the first purchase. The exchange
        // stays pending after each, until its own pair arrives.
        bring(kCake);
        EXPECT_EQ(buy(ShopKind::Items, 2), 0u) << word;
        Receive(75, word, Out().Write<uint8_t>(0));
        EXPECT_EQ(buy(ShopKind::Items, 2), 0u) << word;
        bring(kCake);
        Receive(75, 23, Out().Write<uint8_t>(0));
    }
    // The sword isn't what was bought and settles nothing; the cake settles the purchase by
    // itself. If it didn't, the second round would send nothing.
    for (int time = 0; time < 2; ++time) {
        EXPECT_EQ(buy(ShopKind::Items, 2), 1u);
        bring(kSword);
        EXPECT_EQ(buy(ShopKind::Items, 2), 0u) << "this was a gift";
        bring(kCake);  // without a limit there is no count to tell of
    }
}

TEST_F(Shop, AnotherPriceWithdrawsTheConfirmation) {
    Receive(75, 1, Menu({Row(kCake, 20, 100, 3, 7)}));
    FloatCake(15);
    Open(CUI_Shop::Offers);
    Tap("Row1/Tile1/Btn_Special");
    // The same price again changes nothing. 20 in place of 15 closes the question, so he can't
    // confirm a price other than the one he was shown.
    FloatCake(15);
    Step();
    EXPECT_TRUE(Shown("Purchase"));
    FloatCake(20);
    Step();
    EXPECT_FALSE(Shown("Purchase"));
    EXPECT_EQ(Sent(), Messages());
}

TEST_F(Shop, ABonusRowKeepsItsOwnPriceAndCurrency) {
    Receive(75, 10, Menu({Row(kCake, 20, 100, 3, 7, 4)}));
    FloatCake(15);  // of a row of the point shop with the same index
    Open(CUI_Shop::Offers);
    Tap("Toggle_Bonus");
    Tap("Row1/Tile1/Btn_Buy");
    // The 1000 points he holds don't help: 19 bonus is too little, and 20 pays the row's own
    // price, not the 15 of the point shop.
    for (const int bonus : {19, 20}) {
        Receive(75, 8, Out().Write<uint16_t>(bonus));
        Tap("Purchase/Btn_Confirm");
        EXPECT_EQ(Sent(), bonus == 20 ? Messages{Purchase(5, 1)} : Messages());
    }
}

TEST_F(Shop, APurpleRowKnowsNoLimitOfThePointShop) {
    // Five of five are used up at index 7 of the point shop. The purple row can be chosen all the
    // same and fails just for want of diamonds.
    Receive(75, 15, Out().Write<int32_t>(1).Write<uint16_t>(7).Write<uint8_t>(3, 5, 5));
    Receive(75, 18, Out().Write<uint8_t>(1, 0));
    Receive(75, 19, Out().Write<int32_t>(1).Write<uint16_t>(kCake, 4).Write<uint8_t>(1).Write<int32_t>(7));
    Open(CUI_Shop::Purple);
    Tap("Row1/Tile1/Btn_Buy");
    EXPECT_EQ(TextOf("Purchase/Label_Total"), "#1900005");
    Tap("Purchase/Btn_Confirm");
    EXPECT_EQ(Told(), Texts{"#1700049"}) << "without diamonds";
    EXPECT_EQ(Sent(), Messages());
}

TEST_F(Shop, AnExchangeChecksItsNeedsAndItsCounter) {
    // One exchange, with index 4: a sword for three cakes and 50 gold.
    Receive(75, 22,
            Out()
                .Write<int32_t>(1, 4)
                .Write<uint16_t>(kSword)
                .Write<uint8_t>(1)
                .Write<uint16_t>(kCake)
                .Write<uint8_t>(3)
                .Write<uint16_t>(0)
                .Write<uint8_t>(0)
                .Write<int32_t>(50)
                .Write<uint8_t>(0, 9, 1, 2));
    Receive(75, 23, Out().Write<uint8_t>(2, 7, 0));
    Open(CUI_Shop::ItemExchange);
    Tap("Row1/Tile1/Btn_Exchange");
    // The needs are checked in turn: first the cakes are lacking, then the gold. With both at hand
    // the request goes out, carrying the index.
    Tap("Purchase/Btn_Confirm");
    CThingManage::ThingAt(1)->Refill(kCake, 3, {});
    Tap("Purchase/Btn_Confirm");
    EXPECT_EQ(Told(), (Texts{"#1700071", "#90057"}));
    Me()->AddGold(50);
    Tap("Purchase/Btn_Confirm");
    EXPECT_EQ(Sent(), Messages{Message(75, 9, Out().Write<uint16_t>(4))});
    // The last byte is the counter. It was 0 and is now 1, which uses the exchange up.
    Receive(75, 23, Out().Write<uint8_t>(2, 7, 1));
    Step();
    EXPECT_TRUE(Shown("Row1/Tile1/Btn_ExchangeGray"));
}

TEST_F(Shop, SeveralPiecesNeedACellEach) {
    for (const int pieces : {0, 2, 49, 50}) {
        // The 14 zero bytes fill the two needs, the gold and the four bytes after it (3 + 3 + 4 +
        // 4), so nothing has to be paid.
        Receive(75, 22,
                Out().Write<int32_t>(1, 4).Write<uint16_t>(kSword).Write<uint8_t>(pieces).WriteBytes(
                    {std::string(14, '\0')}));
        Open(CUI_Shop::ItemExchange);
        // The cake fills one cell. 49 pieces still fit beside it and 50 don't.
        CThingManage::ThingAt(1)->Refill(kCake, 3, {});
        Step(2);
        Tap("Row1/Tile1/Btn_Exchange");
        Tap("Purchase/Btn_Confirm");
        EXPECT_EQ(Told(), pieces == 50 ? Texts{"#80335"} : Texts()) << pieces;
        EXPECT_EQ(Sent().size(), pieces == 50 ? 0u : 1u) << pieces;
        // Without it the next round's exchange would still be held back.
        Receive(75, 23, Out().Write<uint8_t>(0));  // the answer
    }
}

TEST_F(Shop, TheHammerOpensTheSmithyAlsoInTheMall) {
    constexpr uint16_t kHammer = 30101;
    CThingManage::ThingAt(1)->Refill(kHammer, 1, {});
    Receive(75, 1, Menu({Row(kCake, 20, 100, 3, 7)}));
    Open(CUI_Shop::Things);
    EXPECT_FALSE(Shown("Label_Empty"));
    Tap("Toggle_Bonus");
    EXPECT_TRUE(Shown("Label_Empty"));
    // The mall is already open here, so using the hammer has to turn its page to the smithy.
    ItemUse::Begin(1, 0);
    EXPECT_TRUE(Shown("Btn_Beat"));
    Tap("Tab_4");
    EXPECT_TRUE(Shown("Label_Empty")) << "it still offers what bonus buys";
}

TEST_F(Shop, WhatIsPutOnInFrontOfTheMallShowsThere) {
    Open(CUI_Shop::Offers);
    Me()->Equip[3]->SetID(kSword);
    Me()->Atk = 77;
    // The figure in the mall follows the player's equipment and values with the next step.
    Step();
    EXPECT_EQ(TextOf("TryOn/Label_Atk"), "77");
    EXPECT_EQ(Find("TryOn/Role")->Get<CRoleAction>()->WornItem(3), kSword);
}

TEST_F(Shop, ASingleBeatIsNeverSentAsTen) {
    CThingManage::ThingAt(2)->Refill(kSword, 1, {.BeatLv = 1});
    Open(CUI_Shop::Beat);
    Tap("Items/2");
    Tap("Btn_BeatTen");
    Tap("SmithCheck/Btn_Confirm");
    Receive(75, 6, Out().Write<uint8_t>(3, 2));  // no result yet
    Wait(16);
    Tap("Btn_BeatTen");
    // The log holds one message for both taps on Btn_BeatTen: the answer 3 leaves the result open,
    // and even 16 seconds later a second isn't sent.
    EXPECT_EQ(Sent(), Messages{Message(75, 7, Out().Write<uint8_t>(2))});

    // Slot 2 has reached level 6, which ends the wait. A single beat asks for its own confirmation
    // and goes out as 3, not as the 7 that stands for ten.
    Receive(75, 6, Out().Write<uint8_t>(1, 2, 6));
    EXPECT_EQ(CThingManage::ThingAt(2)->BeatLv, 6);
    Tap("Btn_Beat");
    Tap("SmithCheck/Btn_Confirm");
    EXPECT_EQ(Sent(), Messages{Message(75, 3, Out().Write<uint8_t>(2))});
    Tap("Btn_CloseShop");
    EXPECT_TRUE(CThingManage::CheckFree(2));
}

TEST_F(Shop, ADoubleTapPaysForBeatsOnce) {
    CThingManage::ThingAt(2)->Refill(kSword, 1, {.BeatLv = 1});
    Open(CUI_Shop::Beat);
    for (const char* place : {"Items/2", "Btn_BeatTen", "SmithCheck/Btn_Confirm"}) Tap(place);
    Receive(75, 6, Out().Write<uint8_t>(1, 2, 5));
    // Throws away what the first ten beats sent, so that the check below counts just the double
    // tap.
    Sent();
    // Ten beats have been confirmed once and aren't asked about again, so a release sends at once.
    // The answer ends the wait before the second finger lifts; that release still mustn't pay.
    for (const int finger : {0, 1}) Press("Btn_BeatTen", finger);
    Release(0);
    Receive(75, 6, Out().Write<uint8_t>(2));  // quicker than the other finger
    Release(1);
    EXPECT_EQ(Sent(), Messages{Message(75, 7, Out().Write<uint8_t>(2))});
}

TEST_F(Shop, TheNextWeaponOfAChainStaysInTheSmithy) {
    // The knife gives way to its successor in the same slot: one is taken away, then the slot is
    // filled again. The result may come before or after that, and the new weapon has to carry the
    // smithy's mark in both cases.
    for (const bool resultFirst : {true, false}) {
        CThingManage::ThingAt(2)->Refill(kKnife, 1, {});
        if (resultFirst) Open(CUI_Shop::Beat);
        Tap("Items/2");
        if (resultFirst) Receive(75, 6, Out().Write<uint8_t>(6));
        Receive(23, 9, Out().Write<uint8_t>(2, 1));
        Step();
        CThingManage::ThingAt(2)->Refill(kKnife + 2, 1, {});
        if (!resultFirst) Receive(75, 6, Out().Write<uint8_t>(6));
        Step(2);
        EXPECT_EQ(CThingManage::ThingAt(2)->SelectedKind(), gLockConst::SelectedKind_BeatItem);
        // Taking the weapon out of the smithy clears the mark, which also readies the slot for the
        // second round.
        Tap("SmithItem");
        Step(2);
        EXPECT_TRUE(CThingManage::CheckFree(2));
    }
}

TEST_F(Shop, TheItemBoxCoversTheHalfThatWasNotTapped) {
    for (const int slot : {1, 6, 46}) CThingManage::ThingAt(slot)->Refill(kSword, 1, {});
    Open(CUI_Shop::Beat);
    // A tap opens the item's box, which lies over part of the grid. Slot 6 has to stay within
    // reach, or Tap would throw; the same goes for 41 after 46.
    Tap("Items/1");
    EXPECT_NO_THROW(Tap("Items/6"));
    Form<CUI_PopInfo>()->PopInfoClose();
    Tap("Items/46");
    EXPECT_NO_THROW(Tap("Items/41"));
}

TEST_F(Shop, NewGoodsAreAdvertisedToWhoeverIsFree) {
    const auto advert = Form<CUI_ADToShopForm>();
    const auto isShown = [&] {
        for (const int kind : {2, 11}) Receive(75, kind, Menu({Row(kCake, 20, 100, 3, 7)}));
        return advert->Visible();
    };
    EXPECT_TRUE(isShown());
    // The advert is closed by hand, or it would still be visible at the next check. Each state
    // below is likewise undone before the next is tried, so a refusal has one cause.
    advert->Disappear();
    Me()->SetWar_Style(E_WarType::War_Event);
    EXPECT_FALSE(isShown());
    Me()->SetWar_Style(E_WarType::War_None);
    Manager<CEventManage>()->SetDoingEvent(true);
    EXPECT_FALSE(isShown());
    Manager<CEventManage>()->SetDoingEvent(false);
    Receive(25, 1, PacketWriter().Write<int32_t>(99));  // a trade, which the mall's back key would call off
    EXPECT_FALSE(isShown());
    Receive(25, 2, PacketWriter().Write<uint8_t>(4));
    Open(CUI_Shop::Offers);
    // With the mall open already, the advert's button has to leave it open rather than switch it
    // off.
    advert->Appear();
    Tap("Btn_ADToShop");
    EXPECT_TRUE(Form<CUI_Shop>()->Visible());
    EXPECT_FALSE(isShown());
}

TEST_F(Shop, TheMallShowsThatItIsLoading) {
    const auto mall = Form<CUI_Shop>();
    const auto isAwaited = [&] { return Manager<CLoadingAnimManager>()->IsNeededBy(mall.Get()); };
    // TriggerAppear switches between open and shut. The first two calls do so with everything
    // loaded; the third has to wait for its files, and the fourth calls the wait off.
    mall->TriggerAppear();
    EXPECT_FALSE(isAwaited());
    mall->TriggerAppear();
    Resources::SetFolders({});  // nothing has been downloaded yet
    mall->TriggerAppear();
    EXPECT_TRUE(isAwaited());
    mall->TriggerAppear();
    EXPECT_FALSE(isAwaited());
}

TEST_F(Shop, TheGameRoomFollowsTheListOfGames) {
    // The page is open before the list of games comes, so it has to redraw itself when it does.
    Open(CUI_Shop::GameRoom);
    EXPECT_TRUE(Shown("Label_NoGames"));
    Receive(57, 3, Out().Write<uint8_t>(3, 7, 1, 7, 1).Write<uint16_t>(5, 1));
    Step();
    EXPECT_TRUE(Shown("Info_7"));
    EXPECT_FALSE(Shown("Label_NoGames"));
}

TEST_F(Shop, ARepeatedPrizeKeepsTheChancesInLine) {
    // The chances come without items and go by position: 10, 20, 70. The two cakes are merged with
    // theirs added up, 30. Merging the items before matching would hand the sword the 20.
    Receive(91, 3, Out().Write<uint16_t>(40).Write<uint8_t>(5).Write<uint16_t>(10, 20, 70));
    Out contents = Out().Write<uint16_t>(40).Write<uint8_t>(5);
    for (const int item : {kCake, kCake, kSword}) contents.Write<uint16_t>(item).Write<uint8_t>(1);
    Receive(91, 2, contents);
    const auto& prizes = Manager<CLuckyBagManager>()->Find(40)->ItemList;
    ASSERT_EQ(prizes.size(), 2u);
    EXPECT_EQ(prizes[0].weight, 30);
    EXPECT_EQ(prizes[1].weight, 70);
}

TEST_F(Shop, AStoreSendsItsSlotsAndNoTotalOverflows) {
    // The store stays open just while an event is under way, as its closing below shows.
    Manager<CEventManage>()->SetDoingEvent(true);
    Me()->AddGold(100);
    // The repeated cake takes no slot of its own, so slot 2 is the sword; two cost 14, within his
    // 100 gold. Each tap goes out as its own pair of slot and count.
    Form<CUI_NpcStoreForm>()->OpenStore(E_NpcStoreKind::Equip, {kCake, kCake, kSword});
    for (const char* place : {"SaleThingGrid_2", "SaleThingGrid_2", "Btn_Buy"}) Tap(place);
    EXPECT_EQ(Sent(), Messages{Message(27, 1, Out().Write<uint8_t>(2, 2, 1, 2, 1))});
    // Eleven taps give ten cakes: 20,000,000,000 is ten times the price and far beyond 32 bits. He
    // can't pay that, so Btn_Buy sends nothing.
    for (int i = 0; i < 11; ++i) Tap("SaleThingGrid_1");
    EXPECT_EQ(TextOf("Total/Label"), "20000000000");
    Tap("Btn_Buy");
    Manager<CEventManage>()->SetDoingEvent(false);
    Step();
    EXPECT_FALSE(Shown("Form_NpcStore"));
    EXPECT_EQ(Sent(), Messages());
}

TEST_F(Shop, AWornCouponHalvesWhatTheGoldMustCover) {
    Manager<CEventManage>()->SetDoingEvent(true);
    // 3 gold doesn't cover the 7. With the coupon worn, half of 7 is cut to 3, exactly what he
    // has.
    Me()->SetGold(3);
    Form<CUI_NpcStoreForm>()->OpenStore(E_NpcStoreKind::Equip, {kSword});
    for (const char* place : {"SaleThingGrid_1", "Btn_Buy"}) Tap(place);
    Me()->Equip[6]->SetID(kCoupon);
    Tap("Btn_Buy");
    EXPECT_EQ(Told(), (Texts{"#80371", "#1200029#1200030"}));
    EXPECT_EQ(Sent(), Messages{Message(27, 1, Out().Write<uint8_t>(1, 1, 1))});
}

TEST_F(Shop, DescriptionsTellOfSpecialAbilities) {
    // Values count from 100: 95 reads as -5 and 130 as +30.
    const auto item = [](uint16_t id, uint8_t ability, auto change) {
        COneItemData data{.ID = id, .Attribute = {210, 0}, .Value = {95, 0}};
        data.SpecialAbility = ability;
        change(data);
        return GetItemDesc(data);
    };
    EXPECT_EQ(item(1, 137, [](auto& it) { it.Level = 3; }), "#80166-5 , #7226616%#72267");
    // Attribute 250 is told of together with ability 145 and left out without it, while an
    // ordinary second attribute such as 211 is joined on with 、.
    const auto resistSeals = [](auto& it) { it.Attribute[1] = 250, it.Value[1] = 130; };
    EXPECT_EQ(item(1, 145, resistSeals), "#80166-5#80202 #7226630%#1200248");
    EXPECT_EQ(item(1, 0, resistSeals), "#80166-5");
    EXPECT_EQ(item(1, 0, [](auto& it) { it.Attribute[1] = 211, it.Value[1] = 130; }), "#80166-5、#80167+30");
    EXPECT_EQ(item(1, 113, [](auto& it) { it.Attribute[0] = 36; }), "#20035-5%");
    // This ID has a text of its own, which replaces the line for its attribute.
    EXPECT_EQ(item(33053, 0, [](auto&) {}), " #73032#73033#73031");
}

TEST_F(Shop, ASaleStaysWithinTheAllowanceAndLeavesNoMarks) {
    Manager<CEventManage>()->SetDoingEvent(true);
    // 950 of the 1000 allowed are used, which leaves 50. Six cakes at 10 each make 60 and are
    // refused; taking back the one in slot 3 makes exactly 50.
    Receive(1, 25, Out().Write<uint8_t>(3).Write<uint32_t>(0, 0, 1000, 0, 0, 0, 950));
    for (const auto& [slot, quantity] : {std::pair{1, 2}, {2, 3}, {3, 1}})
        CThingManage::ThingAt(slot)->Refill(kCake, quantity, {});
    Receive(27, 3);
    for (const char* place : {"Items/2", "Items/3", "Items/1"}) Tap(place);
    Form<CUI_PopInfo>()->PopInfoClose();
    Tap("Form_SaleToNpc/Btn_Confirm");
    EXPECT_EQ(Told(), Texts{"#1400905"});
    Tap("Items/3");
    Form<CUI_PopInfo>()->PopInfoClose();
    Tap("Form_SaleToNpc/Btn_Confirm");
    // The slots go out in the order of the taps, 2 before 1.
    EXPECT_EQ(Sent(), Messages{Message(27, 2, Out().Write<uint8_t>(1, 2, 1))});

    // Leaves a sale unfinished: when the event ends, the item in slot 3 has to be released.
    Tap("Items/3");
    Manager<CEventManage>()->SetDoingEvent(false);
    Step();
    EXPECT_TRUE(CThingManage::CheckFree(3));
}

TEST_F(Shop, TheAdvertisedFunctionIsNotBoughtAgainBeforeTheServerHasAnswered) {
    Form<CAdvertisementForm>()->Appear();
    // The second tap doesn't even ask, because the first request is still unanswered.
    for (const bool asks : {true, false}) {
        Tap("Form_Advertisement/Btn_Buy");
        EXPECT_EQ(Shown("AC_ShorMsgForm"), asks);
        if (asks) Tap("AC_ShorMsgForm/btn_ok_1");
    }
    EXPECT_EQ(Sent(), Messages{Message(106, 1)});
}

TEST_F(Shop, TheAdvertStaysAwayForOneDay) {
    double date = 46000.5;
    // The clock reads the variable by reference, so raising it below moves the time on. A whole
    // day is 1 in an OLE date.
    OleDate::UseClock([&] { return date; });
    const auto advert = Form<CAdvertisementForm>();
    advert->Appear();
    Tap("Toggle_TodayNoShow");
    Tap("Form_Advertisement/Btn_Close");
    advert->Appear();
    EXPECT_FALSE(advert->Visible());
    date += 1;
    advert->Appear();
    EXPECT_TRUE(advert->Visible());
    // The clock refers to a local variable, so it has to be given back before the test returns.
    OleDate::UseClock({});
}

}  // namespace
