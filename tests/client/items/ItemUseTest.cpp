/*
 * Follows a tap on a bag slot through ItemUse::Begin, which gets the slot and a target, 0 for the
 * player and 1 for the first pet. Depending on the item and the state of the game, Begin sends a
 * request, gives a notice or asks in a dialog first. What has been asked for stays held until an
 * answer comes, so the tests play answers between the taps and then look at Sent, Told and
 * CheckFree.
 */
#include "client/base/data/CNpcDataManager.h"
#include "client/hud/TSe_TalkMsgFormPlus.h"
#include "client/items/CThingManage.h"
#include "client/items/ItemUse.h"
#include "client/items/forms/CUI_ItemForm.h"
#include "tests/client/items/ItemsTest.h"

namespace {

using Use = ItemsTest;

TEST_F(Use, EachKindOfItemGoesItsOwnWay) {
    AddPet()->m_iMaxHP = 10;
    Me()->SetMaxHp(100);
    Me()->Hp = 100;
    Me()->AttrAddPlusKind = 0;
    // The player has 100 of 100 Hp, so item 20 is refused to him, while its twin 21 goes to the
    // pet, named by its slot 3. Apart from their IDs the last two rows differ only in
    // ItemAvailTime: 255 is sent and 256 refused.
    const struct {
        COneItemData item;
        int order;
        Messages sent;
        Texts told;
    } cases[] = {
        {{.ID = 20, .FitType = 8, .SpecialAbility = 25}, 0, {}, {"#80601"}},
        {{.ID = 21, .FitType = 8, .SpecialAbility = 25}, 1, Only(23, 15, 7, 1, 3, 0), {}},
        {{.ID = 22, .FitType = 8}, 2, {}, {}},  // no such pet
        {{.ID = 23, .Attribute = {0, 64}, .FitType = 8}, 0, {}, {"#80600"}},
        {{.ID = 24, .FitType = 8, .Gender = 3}, 1, {}, {"#80612"}},
        {{.ID = 25}, 0, {}, {"#80591"}},
        {{.ID = 26, .FitType = 7, .SpecialAbility = 146}, 0, Only(23, 96, 7), {}},
        {{.Kind = 24, .ID = 27, .FitType = 7}, 0, {}, {"#80205#80206#80608"}},
        {{.Kind = 26, .ID = 28, .FitType = 7, .NeedLV = 200}, 0, {}, {"#1400415"}},
        {{.Kind = 41, .ID = 29, .FitType = 7}, 0, Only(23, 128, 7, 0), {}},
        {{.Kind = 41, .ID = 34171, .FitType = 7},
         0,
         Only(23, 75, 7, 0),
         {}},  // its number goes before its kind
        {{.ID = 34268, .FitType = 7}, 0, Only(23, 75, 7, 50), {}},
        {{.ID = 30, .Value = {200}, .FitType = 7, .SpecialAbility = 154, .ItemAvailTime = 255},
         0,
         Only(23, 15, 7, 1, 0, 0),
         {}},
        {{.ID = 31, .Value = {200}, .FitType = 7, .SpecialAbility = 154, .ItemAvailTime = 256},
         0,
         {},
         {"#1400719"}},
    };
    for (const auto& [item, order, sent, told] : cases) {
        LoadItems({item});
        Fill({{7, item.ID, 1}, {50, 30334, 1}});
        ItemUse::Begin(7, order);
        EXPECT_EQ(Sent(), sent) << item.ID;
        EXPECT_EQ(Told(), told) << item.ID;
    }
}

TEST_F(Use, ATapTooManyForABoxIsNotForWhatCameOutOfIt) {
    constexpr uint16_t kBox = 34171;
    LoadItems({{.ID = kBox, .FitType = 7}});
    // Counts the requests for slot 7 alone, since a long wait can make the client send other
    // messages. Reading Sent empties it, so each call counts its own taps.
    const auto sent = [&](int taps) {
        for (int tap = 0; tap < taps; ++tap) ItemUse::Begin(7, 0);
        return std::ranges::count(Sent(), Message(23, 75, Fields(7, 0)));
    };
    Fill({{7, kBox, 2}, {8, kBox, 1}});
    // Two boxes allow two open requests, and the third tap gets the notice.
    EXPECT_EQ(sent(3), 2);
    EXPECT_EQ(Told(), Texts{"#72289"});
    // Nothing here answers for slot 7: this loss is in slot 8, and the id in the next message is
    // not kMyId.
    Receive(23, 9, Fields(8, 1));
    Receive(23, 138, PacketWriter().Write<int32_t>(5));  // about somebody else
    Wait(20);                                            // the line has stalled
    EXPECT_EQ(sent(1), 0);
    // One box is used up and one is left, but that one has already been asked for.
    Receive(23, 9, Fields(7, 1));
    EXPECT_EQ(sent(1), 0) << "the second answer is still to come";
    // Either refusal lifts the hold. As one box is left, one of the two taps goes out.
    for (const auto& refusal : {Message(23, 120, Fields(2)), Message(33, 1, Fields(1))}) {
        Receive(PacketText{refusal});
        EXPECT_EQ(sent(2), 1);
    }
    Fill({{7, kBox, 2}});
    // The stack goes from 2 to 1, back to 2 with the added box, then to 1 and 0. A gain between
    // two uses must not upset the count.
    for (const int more : {1, 0, 0}) {
        EXPECT_EQ(sent(1), 1);
        Receive(23, 9, Fields(7, 1));
        Me()->Thing[7]->AddItem(kBox, more, {});
    }
}

TEST_F(Use, WhatIsUsedUpIsNotUsedOnceMoreThanThereIs) {
    constexpr uint16_t kTool = 39203, kTent = 34108, kSpringPack = 34117;
    LoadItems({{.Kind = 29, .ID = kTool},
               {.Kind = 27, .ID = kTent, .FitType = 7},
               {.ID = kSpringPack, .FitType = 8}});
    // Item, quantity and the requests that three taps may cause. Two buns give two. The tool and
    // the tent are not used up, so a single one answers each tap. Spring packs go one at a time,
    // even when there are three.
    const std::array<int, 3> cases[] = {{kBun, 2, 2}, {kTool, 1, 3}, {kTent, 1, 3}, {kSpringPack, 3, 1}};
    for (const auto [item, quantity, uses] : cases) {
        Fill({{7, item, quantity}});
        for (int tap = 0; tap < 3; ++tap) ItemUse::Begin(7, 0);
        EXPECT_EQ(std::ranges::count(Sent(), Message(23, 15, Fields(7, 1, 0, 0))), uses) << item;
    }
}

TEST_F(Use, AnItemThatTheServerDoesNotTakeIsFreeAgain) {
    constexpr uint16_t kBox = 34171;
    LoadItems({{.ID = kBox, .FitType = 7}});
    Fill({{7, kBox, 1}});
    // This message has no kind after its type, so it is written out whole.
    const PacketText arrival = PacketWriter()
                                   .Write<uint8_t>(12)
                                   .Write<int32_t>(kMyId)
                                   .Write<uint16_t>(101, 90, 90)
                                   .Write<uint16_t>(0);
    // Some of these kinds also report other things, and their contents decide: 206 with a 6 frees
    // the slot here, while 206 with a 1 does not below.
    for (const PacketText& answer :
         {arrival, PacketText{Message(23, 25)}, PacketText{Message(33, 1, Fields(1))},
          PacketText{Message(5, 17, Fields(2, 2))}, PacketText{Message(5, 25, Fields(5))},
          PacketText{Message(23, 206, Fields(6))}, PacketText{Message(45, 26)},
          PacketText{Message(45, 27)}}) {
        ItemUse::Begin(7, 0);
        EXPECT_FALSE(CThingManage::CheckFree(7));
        Receive(answer);
        EXPECT_TRUE(CThingManage::CheckFree(7));
    }
    ItemUse::Begin(7, 0);
    Receive(5, 17, Fields(4, 0));              // a potion has ended
    Receive(5, 25, Fields(6, 5, 0, 0, 0, 0));  // somebody else's prize
    Receive(23, 206, Fields(1));               // an attribute has gone up
    EXPECT_FALSE(CThingManage::CheckFree(7));
    // Drops what has gathered, so that the last check sees only what the wait brings about.
    Sent();
    // Silence makes the client probe the line, but it does not free the box.
    Wait(16);
    EXPECT_FALSE(CThingManage::CheckFree(7));
    EXPECT_EQ(Sent(), Messages{std::string(1, '\0')}) << "whether the line has stalled";
}

TEST_F(Use, OnlyABagThatShowsTellsOfAnotherOnesTurn) {
    AddPet();
    Fill({{7, kBun, 2}});
    Me()->SetWar_Style(E_WarType::War_Event);
    // The state and the tap are the same both times; only the form's appearing brings the notice.
    Form<CUI_ItemForm>()->FightInfoPlayer = 1;
    ItemUse::Begin(7, 1);
    EXPECT_THAT(Told(), testing::Not(testing::Contains("#72292")));
    Form<CUI_ItemForm>()->Appear();
    ItemUse::Begin(7, 1);
    EXPECT_THAT(Told(), testing::Contains("#72292"));
}

TEST_F(Use, TellsWhatTheItemHasToWaitFor) {
    constexpr uint16_t kItemBag = 34106, kWhistle = 34451;
    LoadItems({{.ID = kItemBag, .FitType = 7}, {.ID = kWhistle, .FitType = 7}});
    Fill({{7, kItemBag, 1}, {8, kWhistle, 2}});
    Receive(185, 1, PacketWriter().Write<int32_t>(kMyId));
    ItemUse::Begin(8, 0);
    Me()->SetWar_Style(E_WarType::War_Event);
    ItemUse::Begin(7, 0);
    // Both attempts end in notices, and neither sends a request.
    EXPECT_EQ(Told(), (Texts{"#1400319", "#90337", "#72106"}));
    EXPECT_EQ(Sent(), Messages());
}

TEST_F(Use, ARiddleWaitsForTheLastOne) {
    LoadItems({{.ID = 34240, .FitType = 7}});
    Fill({{7, 34240, 2}});
    // Reading Sent also clears it, so the second call reports only its own tap.
    const auto uses = [this] {
        ItemUse::Begin(7, 0);
        return !Sent().empty();
    };
    // The riddle consists of one byte and five texts. While it is open the item is not sent;
    // ChangeSceneDo ends it.
    PacketWriter riddle = PacketWriter().Write<uint8_t>(1);
    for (int text = 0; text < 5; ++text) riddle.WriteText({"?"});
    Receive(16, 1, riddle);
    EXPECT_FALSE(uses());
    Form<TSe_TalkMsgFormPlus>()->ChangeSceneDo();
    Step();
    EXPECT_TRUE(uses());
}

TEST_F(Use, AnotherPotionEndsTheOneThatWorks) {
    LoadItems({{.Name = TableText("1.5\xAD\xBF"), .ID = 34107, .FitType = 8}});
    Fill({{7, 34107, 2}});
    Me()->isExpDBUse = 1;
    // Here 15 means 1.5 times, as in the item's name, so the first potion needs no question. With
    // 20 at work the player is asked, and 217 has to go out before the use.
    Me()->GetExpPotionMul = 15;
    ItemUse::Begin(7, 0);
    EXPECT_EQ(Sent(), Only(23, 15, 7, 1, 0, 0));
    Me()->GetExpPotionMul = 20;
    ItemUse::Begin(7, 0);
    Step();
    Tap("Btn_Confirm");
    EXPECT_EQ(Sent(), (Messages{Message(23, 217), Message(23, 15, Fields(7, 1, 0, 0))}));
    CThingManage::SedUseItem(7);  // by its hot key
    EXPECT_EQ(Told(), Texts{"#72289"}) << "that one would end in turn";
}

TEST_F(Use, APetForgetsNoMoreThanHalfOfWhatItWasBornWith) {
    constexpr uint16_t kTenPoints = 34680;
    LoadItems({{.ID = kTenPoints, .FitType = 7}});
    // Ten points go at once. Half of 40 is 20, so Stg may fall from 30 to exactly 20; half of 42
    // is 21, so Con may not.
    Load(DataMgrs::NpcData, {COneNpcData{.ID = 14001, .Stg = 40, .Con = 42}});
    Fill({{7, kTenPoints, 1}});
    const auto pet = AddPet();
    pet->Lv = 20;
    pet->Stg = pet->Con = 30;
    const auto choose = [&](int stat) { Form<TSe_TalkMsgFormPlus>()->OnClickSelection(stat), Step(); };
    ItemUse::Begin(7, 1);
    choose(1);
    EXPECT_EQ(Told(), Texts{"#72125"});
    ItemUse::Begin(7, 1);
    choose(0);
    choose(4);
    EXPECT_THAT(TextOf("Form_WarningMsg/Lab_Msg"),
                testing::HasSubstr("\n#73092Str）：30->20\n#73093Agi）：0->10\n"));
    Tap("Form_WarningMsg/Btn_Confirm");
    // The choices are sent one higher than they were clicked, 0 as 1 and 4 as 5, after the pet's
    // slot.
    EXPECT_EQ(Sent(), Only(23, 85, 7, 1, 3, 1, 5));

    ItemUse::Begin(7, 1);
    // The item is exchanged while the dialog is open, so the next choice must close it and not go
    // on with the buns.
    Fill({{7, kBun, 1}});
    choose(0);
    EXPECT_FALSE(Form<TSe_TalkMsgFormPlus>()->Visible());
}

}  // namespace
