/*
 * Checks items whose use leads to a request or opens a form of its own, and the depot, whose list
 * and amounts come from outside. A test typically fills the bag, acts through calls or taps, lets
 * frames run with Step, and compares the exact messages and texts. Reading Sent or Told empties
 * it, so an expectation covers only what happened since the last reading.
 */
#include "client/base/app/Managers.h"
#include "client/base/data/CPackingIDData.h"
#include "client/base/ui/UIHandle.h"
#include "client/items/CResourceSystemManager.h"
#include "client/items/CThingManage.h"
#include "client/items/ItemUse.h"
#include "client/items/forms/BoxForms.h"
#include "client/items/forms/CUI_ResourceForm.h"
#include "tests/client/items/ItemsTest.h"

using SpecialUses = ItemsTest;

TEST_F(SpecialUses, BallsKnowTheirAccessoriesAndLevels) {
    constexpr uint16_t kSaddle = 25208, kBrooch = 25706, kFriendBall = 34057, kStone = 34546,
                       kGreatStone = 34743;
    LoadItems({{.ID = 34688, .FitType = 7, .SpecialAbility = 153},
               {.ID = 34477, .FitType = 7, .SpecialAbility = 153},
               {.ID = kFriendBall, .FitType = 7, .SpecialAbility = 156},
               {.ID = kBrooch, .FitType = 6}});
    const auto worn = AddPet()->Equips[6];
    // A row with four values leaves the refusal at 0 and so expects a request and silence; a row
    // with kind 0 expects the text and no request. Ball 34688 shows both ends of its range: level
    // 79 gives #1400348, 80 is sent as kind 136, and 120 gives #1400349.
    const std::array<int, 5> cases[] = {
        // ball, accessory, its level; the request's kind or the refusal
        {34688, kSaddle, 79, 0, 1400348},        {34688, kSaddle, 80, 136},
        {34688, kSaddle, 120, 0, 1400349},       {34477, kSaddle, 80, 0, 1400349},
        {34477, 25214, 0, 0, 1400348},           {34477, kBrooch, 0, 0, 1400347},
        {kFriendBall, kBrooch, 100, 0, 1400365}, {kFriendBall, kBrooch, 99, 138},
        {kStone, 25989, 0, 0, 1400366},          {kGreatStone, 25989, 0, 141},
    };
    for (const auto& [ball, accessory, level, kind, refusal] : cases) {
        Fill({{5, ball, 1}});
        worn->Refill(accessory, 1, {});
        worn->SaddleBeatLv = static_cast<uint8_t>(level);
        ItemUse::Begin(5, 1);
        EXPECT_EQ(Sent(), kind ? Only(23, kind, 5, 3) : Messages{}) << ball << " at " << level;
        EXPECT_EQ(Told(), refusal ? Texts{"#" + std::to_string(refusal)} : Texts{})
            << ball << " at " << level;
        Wait(5);
    }
}

TEST_F(SpecialUses, PackingNamesOnlyWhatWasChosen) {
    LoadItems({{.ID = 34200, .FitType = 7}});
    DataMgrs::PackingIDData->Load({'2', '\n', '5'});
    Fill({{1, 34200, 1}, {2, kSword, 1}, {3, kBun, 1}, {4, kHat, 1}});
    ItemUse::Begin(1, 0);
    Step(2);
    Tap("Items/3");
    EXPECT_EQ(Told(), Texts{"#73052"});
    Tap("Items/2");
    Tap("Form_PackingBox/Btn_Confirm");
    // The server takes the one sword from slot 2 while the question about it is open. The question
    // has to close by itself, and the later request names slot 4 alone.
    Receive(23, 9, Fields(2, 1));
    Step(2);
    EXPECT_FALSE(Shown("Form_WarningMsg"));
    Tap("Items/4");
    Tap("Form_PackingBox/Btn_Confirm");
    Tap("Form_WarningMsg/Btn_Confirm");
    EXPECT_EQ(Sent(), Only(23, 112, 1, 1, 4));
    Receive(23, 107, Fields(0));
    EXPECT_EQ(Me()->Thing[4]->SelectedKind(), 0);
    EXPECT_TRUE(Shown("Form_PackingBox"));
}

TEST_F(SpecialUses, TheDepotCountsOnlyGoodLinesAndLimitsWhatMoves) {
    const auto depot = Manager<CResourceSystemManager>();
    // Only the lines starting with 9 and 4 count for kind 2, and they get the numbers 1 and 2, so
    // skipped lines use up no number.
    depot->SuccessDownloadSettingData("// list\n9,2,1,1,0,1\nbad,2,2\n3,6,2\n4,2,3//tea\r\n");
    EXPECT_EQ(depot->GetOneKindList(2), (std::vector{1, 2}));
    Receive(26, 12, Fields(240, 250));
    Fill({{1, kBun, 30}});
    for (const int item : {0, int{kSword}, int{kTea}, int{kBun}}) depot->SaveOneFromDrag(item);
    EXPECT_EQ(Sent(), Only(26, 6, 1));

    Form<CUI_ResourceForm>()->Appear();
    Step(2);
    for (const char* place : {"Tab2", "Basic1", "Btn_SaveAll"}) Tap(place);
    // 300 is more than can move, so the first confirm only corrects the number. The second sends
    // 10, which takes the amount from 240 to 250.
    Type("Tap_Number", "300");
    Tap("Check_Number/Btn_Confirm");
    EXPECT_EQ(Sent(), Messages{});
    Tap("Check_Number/Btn_Confirm");
    EXPECT_EQ(Sent(), Only(26, 7, 1, 10));
    for (const char* place : {"Btn_GetOne", "Btn_ADDTEN", "Tab1"}) Tap(place);
    EXPECT_FALSE(Shown("Check_Number"));
}

TEST_F(SpecialUses, AVehicleThatIsOutStaysSoWhenTheBagIsSentAgain) {
    Fill({{1, kChest, 1}});
    Me()->Thing[1]->isUsed = E_TrafficUse::Use;
    // The same chest arrives again with nothing but zeros behind it. The refusal below shows that
    // the mark set above outlived this.
    Receive(23, 5,
            PacketWriter().Write<uint8_t>(1).Write<uint16_t>(kChest).Write<uint8_t>(1).WriteBytes(
                {std::string(28, 0)}));
    CThingManage::SedThrowThing(1, 1);
    EXPECT_EQ(Told(), Texts{"#60069"});
}

TEST_F(SpecialUses, ThePicnicBoxTakesFoodAsFarAsItHasRoom) {
    constexpr uint16_t kBox = 34376, kFish = 20, kDud = 21;
    COneItemData fish{.Kind = 23, .ID = kFish, .FitType = 8};
    fish.Attribute[1] = 26;
    LoadItems({{.ID = kBox, .FitType = 7}, fish, {.Kind = 24, .ID = kDud, .FitType = 8}});
    Fill({{1, kFish, 5}, {2, kDud, 1}, {3, kFish, 1}, {9, kBox, 1}});
    // Place 7 is the one gap among fifteen: the fish from slot 1 goes there, the dud is refused,
    // and the fish from slot 3 finds no room.
    for (int place = 1; place <= 15; ++place)
        if (place != 7) Me()->PicnicBoxSpace[place]->AddItem(kFish, 1, {});
    ItemUse::Begin(9, 0);
    Step(2);
    for (const char* place : {"Items/1", "Items/2", "Items/3", "Btn_ToStorage"}) Tap(place);
    EXPECT_EQ(Sent(), Only(23, 131, 1, 1, 7, 0, 9));
    EXPECT_EQ(Told(), (Texts{"#72213", "#1400417"}));
    for (const char* place : {"StorageItems/4", "Btn_ToBody"}) Tap(place);
    EXPECT_EQ(Sent(), Only(23, 131, 2, 4, 0, 9));
    Form<CUI_PicnicBoxForm>()->Disappear();
    EXPECT_EQ(Me()->Thing[9]->SelectedKind(), 0);
}

TEST_F(SpecialUses, ThePledgeBoxNamesItsFurniture) {
    LoadItems({{.Kind = 21, .ID = 20, .FitType = 10}});
    Fill({{1, kBun, 5}, {3, 20, 1}});
    Me()->PledgeBoxSpace[1]->AddItem(20, 1, {});
    // Both requests carry this index, so it is set before the form appears. Place 1 is taken
    // already, which is why the thing from slot 3 is sent to place 2; the bun is not sent at all.
    Form<CUI_PledgeBoxForm>()->mwFurIdx = 12;
    Form<CUI_PledgeBoxForm>()->Appear();
    Step(2);
    for (const char* place : {"Items/1", "Items/3", "Btn_ToStorage", "StorageItems/1", "Btn_ToBody"})
        Tap(place);
    EXPECT_EQ(Sent(), (Messages{Message(62, 52, Fields(7, 12, 2, 3)), Message(62, 52, Fields(8, 12, 1))}));
}
