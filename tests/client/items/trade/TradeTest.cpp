/*
 * Checks trades with a partner, parcels carried by a pet, and stalls, both the player's own and
 * one that is looked at. Server messages are written field by field and fed in with Receive; the
 * tests then compare what was read, what is sent, and whether CThingManage holds a slot to be
 * free. Begin opens a trade with partner 9 and chooses the buns in slot 4. Trade and parcel hold
 * things of the same bag, so a thing must become free again when it is taken back.
 */
#include "client/base/app/Managers.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/CHumManage.h"
#include "client/chars/COtherPlayer.h"
#include "client/hud/CUI_PopInfo.h"
#include "client/items/CThingManage.h"
#include "client/items/trade/CUI_TradeItemForm.h"
#include "client/items/trade/CUI_TransportForm.h"
#include "client/items/trade/CUI_VenderForm.h"
#include "client/items/trade/CVenderManager.h"
#include "engine/widgets/TextInput.h"
#include "tests/client/items/ItemsTest.h"

class TradeTest : public ItemsTest {
protected:
    void Begin() {
        Fill({{4, kBun, 3}});
        Receive(25, 1, PacketWriter().Write<int32_t>(9));
        Step(2);
        Tap("background/Items/4");
        Sent();
    }
    static PacketText Offered(int item) {
        // The numbers 1 to 12 are all different, so that a field read at the wrong place shows up.
        // One record takes 28 bytes.
        PacketWriter out = PacketWriter().Write<uint16_t>(item).Write<uint8_t>(1, 2).Write<int32_t>(3);
        out.Write<uint16_t>(4).Write<uint8_t>(5, 6).Write<uint16_t>(7).Write<double>(8.5);
        return out.Write<uint8_t>(9, 10).Write<uint16_t>(11, 12);
    }
    void LookAtAStall() {  // with fifty buns
        PacketWriter out = PacketWriter().Write<int32_t>(9, 0, 0, 0).Write<uint8_t>(0);
        out.WriteText(PacketText{std::string(44, 'a')}).Write<uint8_t>(21).Write<uint16_t>(kBun);
        out.Write<uint8_t>(50, 1).Write<int32_t>(INT32_MAX).Write<uint8_t>(2, 3).Write<uint16_t>(4);
        out.Write<double>(5.5).Write<uint8_t>(6, 7).Write<uint16_t>(8).Write<uint32_t>(77).Write<uint16_t>(0);
        Receive(23, 33, out.Write<int32_t>(9).Write<uint16_t>(10).Write<uint8_t>(11).Write<uint16_t>(12));
    }
};

TEST_F(TradeTest, ANewOfferReplacesTheOldOneWhole) {
    Begin();
    // The count claims INT32_MAX items while only two follow, so reading has to stop at the end of
    // the data. The next offer has one item and must empty the second place.
    Receive(25, 3, PacketWriter().Write<int32_t>(INT32_MAX, 5).WriteBytes(Offered(kHat) + Offered(kTea)));
    Receive(25, 3, PacketWriter().Write<int32_t>(1, 0).WriteBytes(Offered(kSword)));
    const auto& offer = Me()->TradeItemOtherSpace;
    EXPECT_EQ(offer[1]->ID(), kSword);
    EXPECT_EQ(offer[2]->ID(), 0);
    EXPECT_EQ(ThingState(*offer[1]), (ThingState{2, 5, 6, 3, 4, 7, 8.5, 9, 0, 0, 10, 11, 12}));
}

// The partner's offer may change up to the last moment.
TEST_F(TradeTest, OnlyWhatCouldBeReadIsAgreedTo) {
    Begin();
    Tap("Form_TradeItem/Btn_Confirm");
    Sent();
    const auto offer = [](int count, int gold) {
        Receive(25, 3, PacketWriter().Write<int32_t>(count, gold).WriteBytes(Offered(kSword)));
    };
    offer(1, 500);
    for (const auto& [count, gold] : {std::pair(1, 50), {0, 50}, {0, 0}}) {
        // The offer changes between press and release, so the agreement would go to something the
        // player has not read. Nothing may be sent, even if only the gold or only the item has
        // changed.
        Press("Btn_TradeItem");
        offer(count, gold);
        Release();
        EXPECT_EQ(Sent(), Messages{}) << count << " and " << gold;
    }
    for (const int gold : {0, 1}) {
        offer(0, gold);
        Tap("Btn_TradeItem");
        EXPECT_EQ(Sent(), Only(25, 3, 1)) << "each offer wants an agreement of its own";
    }
}

TEST_F(TradeTest, NegativeGoldIsRefusedAndClosingCancels) {
    Begin();
    Type("Money_Input", "-5");
    Tap("Form_TradeItem/Btn_Confirm");
    EXPECT_EQ(Sent(), Messages{});
    // A refused confirm keeps the trade open and its thing busy. Closing frees it and tells the
    // server with 2, where an agreement sends 1.
    EXPECT_FALSE(CThingManage::IsFree(4));
    Form<CUI_TradeItemForm>()->Disappear();
    EXPECT_EQ(Sent(), Only(25, 3, 2));
    EXPECT_TRUE(CThingManage::IsFree(4));
}

TEST_F(TradeTest, EndsAlsoForWhoHasSwitchedTradesOffMeanwhile) {
    Begin();
    // Trades are switched off here while one is running. The end message still has to close the
    // form and free slot 4.
    Receive(33, 2, PacketWriter().Write<uint8_t>(2, 2, 2, 2, 2));
    Receive(25, 2, PacketWriter().Write<uint8_t>(3));
    EXPECT_FALSE(Form<CUI_TradeItemForm>()->Visible());
    EXPECT_TRUE(CThingManage::IsFree(4));
}

TEST_F(TradeTest, TakingSomethingBackTellsAboutIt) {
    const auto box = Form<CUI_PopInfo>();
    const auto takeBack = [&](const char* from) {
        Step();
        // The box is closed first, so that seeing it after the tap proves that the tap opened it.
        box->PopInfoClose();
        EXPECT_FALSE(CThingManage::IsFree(4));
        Tap(from);
        EXPECT_TRUE(CThingManage::IsFree(4) && box->Visible()) << from;
        EXPECT_TRUE(Find("Items/4")->Get<CTCY_EquipImage>()->IsSelected()) << from;
    };
    Begin();
    takeBack("MySide/Items/1");
    Form<CUI_TradeItemForm>()->Disappear();
    Form<CUI_TransportForm>()->Open(AddPet());
    Step(2);
    Tap("Form_Transport/Items/4");
    takeBack("ExpressItems/1");
}

TEST_F(TradeTest, TheExpressClosesWhenItsPetLeaves) {
    Form<CUI_TransportForm>()->Open(AddPet());
    Step(2);
    EXPECT_TRUE(Shown("Form_Transport"));
    Me()->DelFollowNpcFIdx(3);
    Step(2);
    EXPECT_FALSE(Shown("Form_Transport"));
}

TEST_F(TradeTest, NoPetDeliversWithItsRiderOnItsBack) {
    const auto pet = AddPet();
    Form<CUI_TransportForm>()->Open(pet);
    // Mounting comes after the form has opened, so the check has to be made when Btn_Transport is
    // tapped.
    Me()->MountHorse(pet->ID, 3, 0);
    Step(2);
    Tap("Btn_Transport");
    EXPECT_EQ(Told(), Texts{"#50074"});
}

// The server searches for room and takes away without knowing what has been chosen.
TEST_F(TradeTest, WhatIsChosenIsBusyFromTheRequestOn) {
    const auto ann = Manager<CHumManage>()->OtherPlayers[9] = Record::Make<COtherPlayer>();
    ann->SetID(9);
    ann->Name = Manager<CHumManage>()->OtherPlayersNameList[9] = GivenName("Ann");
    ann->Degree = Me()->Degree = 2;
    // Kind 6 adds buns and kind 7 takes some away; neither names a slot, so the client picks it.
    const auto change = [](int kind, int quantity) {
        Receive(23, kind, PacketWriter().Write<uint16_t>(kBun, quantity));
    };
    struct Case {
        std::function<void()> choose, request;
    };
    const Case cases[] = {{[&] { Begin(); }, [&] { Tap("Form_TradeItem/Btn_Confirm"); }},
                          {[&] {
                               Fill({{4, kBun, 3}});
                               Form<CUI_TransportForm>()->Open(AddPet());
                               Step(2);
                               Tap("Form_Transport/Items/4");
                           },
                           [&] {
                               Type("Name_Input", "Ann");
                               Tap("Btn_Transport");
                           }}};
    for (const Case& one : cases) {
        one.choose();
        // While only chosen, slot 4 still takes part: 3 and 4 make 7, and taking 5 leaves 2. Once
        // the request is out it is passed over, so the next 4 go to slot 9, where 5 become 9.
        change(6, 4);
        EXPECT_EQ(Held(), (Content{{4, kBun, 7}}));
        Me()->Thing[9]->AddItem(kBun, 5, {});
        change(7, 5);
        EXPECT_EQ(Held(), (Content{{4, kBun, 2}, {9, kBun, 5}}));
        one.request();
        change(6, 4);
        EXPECT_EQ(Held(), (Content{{4, kBun, 2}, {9, kBun, 9}}));
        Form<CUI_TradeItemForm>()->Disappear();
    }
    Receive(25, 22, Fields(2));  // refused: it is still in the parcel, but free again
    change(6, 4);
    EXPECT_EQ(Held(), (Content{{4, kBun, 6}, {9, kBun, 9}}));
    EXPECT_FALSE(CThingManage::IsFree(4));
}

TEST_F(TradeTest, AStallsArticleIsReadBehindANameOfAnyLength) {
    LookAtAStall();
    const auto stalls = Manager<CVenderManager>();
    // 21 is the number the article brought along, while GetLookItem counts from 1. The values
    // behind it stand in another order than in the message.
    EXPECT_EQ(stalls->GetLookItem(1),
              (StallArticle{21, kBun, 50, INT32_MAX, 77, {1, 2, 3, 9, 10, 4, 5.5, 6, 11, 12, 7, 8, 0}}));
    // 50 times INT32_MAX is 107374182350, far beyond 32 bits, so the total needs 64.
    EXPECT_EQ(stalls->GetLookItem(1).Total(), 50 * int64_t{INT32_MAX});
    EXPECT_EQ(stalls->GetLookItem(2).ID, 0);
    Receive(23, 32, PacketWriter().Write<int32_t>(9));
    EXPECT_EQ(stalls->miUserID(), 0);
}

TEST_F(TradeTest, ALateLookAtAStallLeavesTheOwnOneAlone) {
    const auto stalls = Manager<CVenderManager>();
    Fill({{4, kBun, 3}});
    // The look is asked for, but the player's own stall opens before the answer comes, which then
    // must not overwrite place 1. Asked for again from the own stall, the answer is taken.
    stalls->LookAt(9);
    Form<CUI_VenderForm>()->Appear();
    stalls->SetShopItem(1, 4, 300);
    LookAtAStall();
    EXPECT_EQ(stalls->GetShopItem(1).ItemIdx, 4);
    stalls->LookAt(9);  // from the own one
    LookAtAStall();
    EXPECT_EQ(stalls->miUserID(), 9);
}

TEST_F(TradeTest, WhoCannotBuyIsNotAskedFirst) {
    LookAtAStall();
    const auto buy = [&] {
        Step(2);
        Told();
        Tap("Btn_Buy1");
        EXPECT_FALSE(Shown("Form_WarningMsg"));
        return Told();
    };
    EXPECT_EQ(buy(), Texts{"#1400714"});  // too young
    Me()->Degree = 2;
    EXPECT_EQ(buy(), Texts{"#40004"});  // too poor
}

TEST_F(TradeTest, ARefusedTapLeavesNothingChosen) {
    Fill({{4, kBun, 3}, {9, kSword, 1}});
    Me()->Thing[9]->BeatLv = 1;
    Form<CUI_VenderForm>()->Appear();
    Step(2);
    EXPECT_EQ(Told(), Texts{"#1400705"});  // that he can't open it yet is told before he fills it
    Tap("Btn_Sell1");
    // The bun is accepted and the sword refused with the one text. The refusal also drops the bun,
    // so the confirm below puts nothing into the stall rather than a thing that is no longer
    // marked.
    for (const char* cell : {"Items/4", "Items/9"}) {
        Tap(cell);
        Form<CUI_PopInfo>()->PopInfoClose();
    }
    EXPECT_EQ(Told(), Texts{"#80378"});
    Type("Input_Money", "300");
    Tap("Btn_DoConfirmItem");
    EXPECT_EQ(Manager<CVenderManager>()->GetShopItem(1).ItemIdx, 0) << "the sword was marked";
    for (const char* cell : {"Items/4", "Items/30"}) Tap(cell);  // an empty one only closes the box
    Tap("Btn_DoConfirmItem");
    EXPECT_EQ(Manager<CVenderManager>()->GetShopItem(1).ItemIdx, 4);
}

TEST_F(TradeTest, AStallsNameIsLimitedInBig5BytesAndTravelsInUtf16) {
    Fill({{4, kBun, 3}, {9, kTea, 1}});
    Me()->Degree = 2;
    Me()->isEnoughPlayTime = true;
    Form<CUI_VenderForm>()->Appear();
    Manager<CVenderManager>()->SetShopItem(4, 4, 300);
    Manager<CVenderManager>()->SetShopItem(2, 9, 5);
    const auto open = [&](const std::string& name) {
        Step(2);
        Find("Input_name")->Get<TextInput>()->SetValue(name);
        Tap("Btn_Startsell");
    };
    // Seven characters of two bytes and one of a single byte make 15 in Big5, which is refused.
    // The next name has 14 and goes out as eight UTF-16 units, hence the length byte 16.
    open("一一一一一一一A");
    EXPECT_EQ(Told(), Texts{"#40024"});
    open("一一一一一一AB");
    PacketWriter out = PacketWriter().Write<uint8_t>(16);
    out.Write<uint16_t>(0x4E00, 0x4E00, 0x4E00, 0x4E00, 0x4E00, 0x4E00, 0x41, 0x42).Write<uint8_t>(1);
    // Articles go out by their place in the stall, not in the order they were set: place 2 with
    // slot 9 comes before place 4 with slot 4.
    out.Write<uint8_t>(9).Write<int32_t>(5).Write<uint8_t>(4).Write<int32_t>(300);
    EXPECT_EQ(Sent(), Messages{Message(23, 30, out)});
    Receive(33, 1, PacketWriter().Write<uint8_t>(1));  // the server refuses
    open("A");
    EXPECT_EQ(Sent().size(), 1u);
}
