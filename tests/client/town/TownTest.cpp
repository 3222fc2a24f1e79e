/*
 * Runs the town without a server: tests hand packets of kind 93 to the manager, work the view and
 * the forms, and compare the requests that go out. The fixture loads the kinds of building first,
 * then brings up the screen and the view, and empties Sent. Packets carry the server's cells while
 * Place and LiftedCell hold the client's, so a test often has two pairs of numbers for one spot.
 * Buildings and walls have slots up to 100, and road number n has slot 100 + n.
 */
#include "client/base/data/CBuildingDataManager.h"
#include "client/chars/Cplayer.h"
#include "client/town/CTownMapManager.h"
#include "client/town/CUI_BuildInfoForm.h"
#include "client/town/CUI_BuildManageForm.h"
#include "client/town/TownBuilding.h"
#include "tests/client/fixtures/GameTest.h"

namespace {

using namespace gTownConst;
using testing::ElementsAre;
using testing::IsEmpty;

constexpr int kMill = 101, kCottage = 104;

COneBuildingData Kind(uint16_t id) {
    return {.ID = id,
            .StageSceNo = {1011, 1012, 1013},
            .MaxLevel = 4,
            .Durable = 100,
            .DurableCoe = 1,
            .MachineId = kNoBuilding,
            .cMine = 5,
            .cMetal = 7,
            .cTime = 60,
            .UpgradeCoe = 0.5,
            .UpgradeExp = 1,
            .MaxNum = 9};
}

// With the server's x and y: 24 is the first column, 46 the first row.
PacketText Record(int slot, int type, int x, int y, int turn = 1, int status = 1, int hp = 200) {
    // Has puts records one behind another with nothing between them, so a field of the wrong width
    // spoils those that follow. An hp of 200 is a whole mill here; one with 150 can be repaired.
    return PacketWriter()
        .Write<uint8_t>(slot)
        .Write<uint16_t>(type)
        .Write<uint8_t>(x, y, 1, turn, status)
        .Write<uint16_t>(hp, 0)
        .Write<double>(0.0)
        .Write<uint8_t>(0, 0, 0)
        .Write<double>(2.5)
        .WriteBytes({std::string(24, '\0')});
}

class Town : public GameTest {
protected:
    Town() {
        Load(DataMgrs::BuildingData,
             {Kind(kMill), Kind(kCottage), Kind(kGate), Kind(kWall), Kind(kRoad), Kind(kFireStation)});
        ShowMainScreen();
        QZ::InstanceGameObject("Town", QZ::GameRootObj());
        Step(2);
        view = CTownMapManager::Instance();
        Sent();  // what the main screen asks for
        Receive(35, 4, PacketWriter().Write<uint32_t>(1000).Write<uint8_t>(0));
    }
    // Sends the complete list: a slot that it leaves out is emptied, which is how Has({}) clears
    // the town. The number of records goes as one byte.
    void Has(std::initializer_list<PacketText> records) {
        PacketWriter out;
        out.Write<int32_t>(kMyId).Write<uint8_t>(records.size());
        for (const PacketText& record : records) out.WriteBytes(record);
        Receive(93, 1, out);
        Step();
    }
    static PacketText Bytes(auto... bytes) { return PacketWriter().Write<uint8_t>(bytes...); }
    std::string PictureOf(int slot) {
        return TownPictures::GetBuildPicName(town->Building(slot), slot, town->Grid()).base;
    }
    Vec2 ShownAt(int slot) { return Find(fmt::format("Building_{}", slot))->Position().XY(); }

    Ref<CTownManager> town = Manager<CTownManager>();
    Ref<CTownMapManager> view;
};

TEST_F(Town, TheWayThereAndBackIsAskedForOnceWhileOthersChangeMaps) {
    for (const auto& [scene, request] : {std::pair{101, 1}, {25000, 2}, {101, 1}}) {
        Me()->SetSceneNum(scene);
        town->Send_EnterTown();
        const PacketText id = request == 1 ? PacketWriter().Write<int32_t>(kMyId) : PacketWriter();
        EXPECT_THAT(Sent(), ElementsAre(Message(93, request, id)));
        // Somebody else's change of map must not count as the answer, so the second call still
        // sends nothing. Setting the next scene frees the request again.
        Receive(12, 21, PacketWriter().Write<uint8_t>(0, 0, 0).Write<uint16_t>(102, 300, 300));
        town->Send_EnterTown();
        EXPECT_THAT(Sent(), IsEmpty());
    }
}

TEST(TownRules, TheServerCountsCellsAndTurnsItsOwnWay) {
    // The base is x - 23 and 47 - y, so 24, 46 becomes 1, 1. Some kinds then shift x with their
    // turn: the cottage at 30 stands at 7 unturned and at 8 turned, the gate at 9 unturned and at
    // 7 turned. For the road and kind 127 the turn itself is reversed.
    const std::tuple<int, TownPlace, TownPlace> cases[] = {
        {kRoad, {24, 46, false}, {1, 1, true}},     {kHall, {30, 40, true}, {10, 7, false}},
        {kCottage, {30, 40, false}, {7, 7, false}}, {kCottage, {30, 40, true}, {8, 7, true}},
        {kGate, {30, 40, false}, {9, 7, false}},    {kGate, {30, 40, true}, {7, 7, true}},
        {127, {30, 40, false}, {9, 7, true}},       {127, {30, 40, true}, {9, 7, false}},
    };
    for (const auto& [type, server, client] : cases) {
        EXPECT_EQ(TownRules::GSxyrToCLxyr(server, type), client) << type;
        EXPECT_EQ(TownRules::CLxyrToGSxyr(client, type), server) << type;
    }
}

TEST(TownRules, HalvesOfACostGoToTheEvenNumber) {
    // 7 * 0.5 is 3.5 and goes up to 4, but 5 * 0.5 is 2.5 and goes down to 2; rounding halves up
    // would give 3 there.
    EXPECT_THAT(TownRules::Calc_BuildCost(Kind(kMill), 1).of, ElementsAre(4, 2, 0, 0));
    EXPECT_EQ(TownRules::RepairCost(Kind(kMill), 1, 0, 0).minutes, 1);
}

TEST_F(Town, RecordsThatMakeNoSenseAreSkippedAndTheRestIsRead) {
    // Slots 0 and 101 are outside the range of buildings, and 200, 3 is off the map, so slot 3 is
    // the one that stays. In the road packet 0 and 101 are dropped as well, and 100 lands in slot
    // 200.
    Has({Record(0, kMill, 30, 40), Record(101, kMill, 30, 40), Record(2, kMill, 200, 3),
         Record(3, kMill, 24, 46, 1, Struct_Making)});
    Receive(93, 13, Bytes(3, /**/ 0, 30, 40, 9, 0, /**/ 101, 30, 40, 9, 0, /**/ 100, 30, 40, 9, 0));
    // A place that the queue doesn't have, an empty slot, the one outside the town, and a good one.
    Receive(93, 3,
            Bytes(4, /**/ 11, 3, 1, 0, 0, 0, /**/ 1, 50, /**/ 2, 2, 1, 0, 0, 0, /**/ 3, 3, 15, 0, 0, 0));
    Step();
    for (int slot = 0; slot < CTownManager::kSlots; ++slot)
        EXPECT_EQ(bool(Find(fmt::format("Building_{}", slot))), slot == 3 || slot == 200) << slot;
    // Column 24 is cell 1, which the turned mill shifts to 2; row 46 is 1. The queue entry for the
    // empty slot 50 is two bytes long and the others six, so a wrong length there would garble the
    // 3 and the 15.
    const rOneBuilding& mill = town->Building(3);
    EXPECT_EQ(std::tuple(mill.Place, mill.Extract, mill.BuildTime, mill.BuildTimeMax),
              std::tuple(TownPlace{2, 1}, 3, 15, 30));
    EXPECT_EQ(PictureOf(3), "p_2x2-2");

    Has({});
    EXPECT_FALSE(Find("Building_3"));
}

TEST_F(Town, RoadsAndWallsJoinUp) {
    Has({Record(1, kGate, 26, 46, 0), Record(2, kWall, 29, 46, 1, 1, 50), Record(3, kWall, 25, 46),
         Record(4, kWall, 25, 45)});
    int number = 0;
    // Road 3 at 32, 40 ends up with neighbours on three sides, one in its own row and two in its
    // column, so it needs the picture of a junction.
    for (const auto& [x, y] : {std::pair{30, 40}, {31, 40}, {32, 40}, {32, 39}, {32, 41}})
        Receive(93, 12, Bytes(++number, x, y));
    const std::pair<int, std::string> pictures[] = {{2, "B20190_02"}, {3, "fm20210"},   {101, "fm20270"},
                                                    {102, "fm20261"}, {103, "fm20300"}, {104, "fm20271"}};
    for (const auto& [slot, picture] : pictures) EXPECT_EQ(PictureOf(slot), picture) << slot;
    // Without road 5 the junction turns into a corner. Slot 201 lies behind the last road; it has
    // a picture of its own now and is emptied when a road comes onto that cell again.
    Receive(93, 14, Bytes(5));
    EXPECT_EQ(PictureOf(103), "fm20293");
    EXPECT_EQ(PictureOf(201), "a_1x1");
    Receive(93, 12, Bytes(5, 32, 41));
    EXPECT_EQ(town->Building(201).BuildID, 0);
}

TEST_F(Town, AfterAnHourTheBrigadeIsCalledToFiresThatRoadsLeadTo) {
    Has({Record(1, kFireStation, 24, 46), Record(2, kMill, 27, 46), Record(3, kMill, 27, 43)});
    // This road lies between the station and mill 2. Mill 3 burns too, but no road leads there, so
    // no call may go out for it.
    Receive(93, 12, Bytes(1, 26, 46));
    for (const int slot : {2, 3}) Receive(93, 19, Bytes(1, 7, 0, 0, 0, slot, kMill, 0, 1, 1));
    Destroy(&view->Object());  // it is called from anywhere
    Destroy(Find("UI_Main"));
    // 59 minutes are counted by hand, and none may bring a call; the wait of 61 seconds lets the
    // clock count the sixtieth itself.
    for (int minute = 1; minute < 60; ++minute) town->CountDownFires();
    const std::string call = Message(93, 9, Bytes(2, kMill, 0));
    const auto calls = [&] {
        Messages sent = Sent();
        std::erase_if(sent, [](const std::string& one) { return one[0] != 93; });
        return sent;
    };
    EXPECT_THAT(calls(), IsEmpty());
    Wait(61);
    EXPECT_THAT(calls(), ElementsAre(call));
}

TEST_F(Town, AMoveThatIsRefusedOrNeverAnsweredIsPutBack) {
    Has({Record(1, kCottage, 30, 40, 0)});
    const Vec2 home = TownBuilding::PositionOf({7, 7});
    const auto turn = [&] {
        view->OnClickBuildingPic(1);
        view->BuildingRotate();
        view->BuildingConfirm();
        Step();
        // The turn adds one to the cottage's column, so the server must get 29 for the building to
        // keep its cell: 29 - 23 + 1 is 7. The view shows the move before any answer.
        EXPECT_THAT(Sent(), ElementsAre(Message(93, 40, Bytes(0, 1, 29, 40, 1))));
        EXPECT_NE(ShownAt(1), home);
    };
    turn();
    Receive(93, 7, Bytes(5, 1));
    Step();
    EXPECT_EQ(ShownAt(1), home);
    turn();
    Wait(6);
    EXPECT_EQ(ShownAt(1), home);
    EXPECT_EQ(town->Building(1).Place, (TownPlace{7, 7, false}));
    Receive(93, 41, Bytes(1, 29, 40, 1));
    EXPECT_EQ(town->Building(1).Place, (TownPlace{7, 7, true}));
}

TEST_F(Town, ARowGoesOnWhereTheServerHasRefusedAPiece) {
    Has({});
    view->SetNewBuild(kRoad, 1);
    const auto lay = [&] {
        // Read before the confirm, because confirming moves the lifted piece on to the next cell
        // of the row.
        const TPoint cell = view->LiftedCell();
        view->BuildingConfirm();
        EXPECT_THAT(Sent(), ElementsAre(Message(93, 12, Bytes(23 + cell.x, 47 - cell.y))));
        return cell;
    };
    const auto stands = [](int number, TPoint cell) {
        Receive(93, 12, Bytes(number, 23 + cell.x, 47 - cell.y));
    };
    const TPoint first = lay(), second = lay(), third = lay();  // quicker than the answers
    EXPECT_EQ(third, (TPoint{2 * second.x - first.x, 2 * second.y - first.y}));
    stands(1, first);
    // The first refusal belongs to the second piece and the next one to the third; both times the
    // lifted piece must stand at the earliest cell that has no road.
    for (int refused = 0; refused < 2; ++refused) {
        Receive(93, 28, Bytes(3));  // too little stone
        EXPECT_EQ(view->LiftedCell(), second);
    }
    EXPECT_EQ(lay(), second);
    EXPECT_EQ(view->LiftedCell(), third);
    stands(2, second);
    Receive(93, 28, Bytes(5));  // of something else
    EXPECT_EQ(view->LiftedCell(), third);
}

TEST_F(Town, AQuickFingerTakesTheBuildingAlongAllTheWay) {
    Has({Record(1, kCottage, 30, 40, 0)});
    view->Object().SetPosition(Vec2{} - TownBuilding::PositionOf({7, 7}));  // into the middle of the screen
    view->OnClickBuildingPic(1);
    Wait(0.5);  // the ring opens
    // The finger has to travel as far as the building, so the way between the two cells is added
    // to the handle's place. Drag takes its target in the coordinates of FormRoot, hence the way
    // through the world's.
    const Vec2 way = TownBuilding::PositionOf({9, 7}) - TownBuilding::PositionOf(view->LiftedCell());
    const auto handle = Find("Ring/Sprite_Move");
    const Vec2 there = handle->Parent()->ToWorld().Point(handle->Position().XY() + way);
    const Vec2 place = QZ::FormRoot()->ToWorld().Inverse().Point(there);
    Drag("Ring/Sprite_Move", fmt::format("{},{}", place.x, place.y));
    EXPECT_EQ(view->LiftedCell(), (TPoint{9, 7}));
}

TEST_F(Town, AQuestionEndsWithItsBuilding) {
    Has({Record(1, kMill, 30, 40)});
    view->BuildingDestroy(1);
    Step();
    Tap("Form_WarningMsg/Btn_Confirm");
    EXPECT_THAT(Sent(), ElementsAre(Message(93, 4, Bytes(1, kMill, 0))));
    Form<CUI_BuildManageForm>()->Appear();
    view->BuildingDestroy(1);
    // The new record takes slot 1 while the question about the old mill is open. A yes would now
    // tear down the new one, so the question has to go.
    Receive(93, 2, Record(1, kMill, 24, 46));
    Step(2);
    EXPECT_FALSE(Shown("Form_WarningMsg"));
    EXPECT_FALSE(Shown("Row_1"));
}

// By the time of the answer something new may have the number.
TEST_F(Town, WhatIsToGoIsAskedForOnceAndTheNextOneWithItsNumberAgain) {
    Has({Record(1, kMill, 30, 40), Record(2, kMill, 27, 46, 1, Struct_Upgrade)});
    const auto layRoad = [](int x) { Receive(93, 12, Bytes(1, x, 46)); };
    layRoad(24);
    const auto ask = [&] {
        town->Send_DelBuild(1);
        town->Send_CancleBuilding(2);
        town->Send_DelBuild(CTownManager::kFirstRoad);
        return Sent();
    };
    const Messages all{Message(93, 4, Bytes(1, kMill, 0)), Message(93, 7, Bytes(2, kMill, 0)),
                       Message(93, 13, Bytes(1))};
    EXPECT_EQ(ask(), all);
    EXPECT_THAT(ask(), IsEmpty());
    // Three answers free three numbers: a refusal for 1, the normal state for 2, and the removal
    // of road 1, whose number is then used anew.
    Receive(93, 7, Bytes(3, 1));                                      // it is at work
    Receive(93, 6, Bytes(2, kMill, 0, Struct_Normal, 200, 0, 1, 0));  // it was called off
    Receive(93, 14, Bytes(1));
    layRoad(25);
    EXPECT_EQ(ask(), all);
}

TEST_F(Town, TheListLeadsToABuildingThatHasComeMeanwhile) {
    const auto build = [](int slot) { Receive(93, 2, Record(slot, kMill, 30, 40)); };
    for (int slot = 1; slot <= 5; ++slot) build(slot);
    Form<CUI_BuildManageForm>()->Appear();
    build(6);
    Step();
    Tap("Form_Build_Manage/Btn_arrow_Right");
    EXPECT_EQ(TextOf("Form_Build_Manage/Lab_Page"), "2/2");
}

TEST_F(Town, OnlyWhatFitsIsBoughtAndNothingWraps) {
    // 80000 and 218450 are more than 16 bits hold, although the fields of this packet are no
    // wider. A stock of 79955 leaves room for 45 below 80000, and just that is asked for, low byte
    // first.
    Receive(93, 21, PacketWriter().Write<uint16_t>(65535, 3, 0, 40000, 100, 30, 0, 0));
    Receive(93, 10, PacketWriter().Write<double>(79955.0, 40050.0, 0.0, 10.0));
    Step();
    EXPECT_EQ(TextOf("T1/Label_3"), "80000");
    EXPECT_EQ(TextOf("T1/Label_4"), "+218450");
    Tap("T2/Btn_Add");
    EXPECT_THAT(Told(), ElementsAre("#45055"));
    Tap("T1/Btn_Add");
    Tap("Form_WarningMsg/Btn_Confirm");
    EXPECT_THAT(Sent(), ElementsAre(Message(93, 52, Bytes(1, 45, 0))));

    LogOut();
    EXPECT_EQ(town->Resource(kMetal).Town_Max, 0);
}

TEST_F(Town, ARepairThatIsNoLongerNeededDoesNotBecomeAnUpgrade) {
    Has({Record(1, kMill, 30, 40, 1, Struct_Normal, 150)});
    view->DoBuildingFix(1);
    Step();
    ASSERT_TRUE(Shown("Form_BuildingInfo"));
    // At 200 the mill is whole. Were the form left open, its button would mean an upgrade, so it
    // has to close.
    Receive(93, 6, Bytes(1, kMill, 0, Struct_Normal, 200, 0, 1, 0));
    Step();
    EXPECT_FALSE(Shown("Form_BuildingInfo"));
}

TEST_F(Town, NothingIsSownUntilOneSaysHowOften) {
    Has({Record(1, kMill, 30, 40)});
    Form<CUI_BuildInfoForm>()->SetRefarm(1);
    Step();
    for (const char* button : {"Btns3/Btn_Confirm", "Container_Refarm/Btn_Dec"})
        EXPECT_ANY_THROW(Tap(button)) << button;
    Tap("Container_Refarm/Btn_Add");
    Tap("Btns3/Btn_Confirm");
    EXPECT_THAT(Sent(), ElementsAre(Message(93, 43, Bytes(1, 1))));
}

// The sample's server sends none of these.
TEST_F(Town, WorkTimesWallLevelsRoadRepairsAndFortunesAreRead) {
    Has({Record(1, kMill, 30, 40, 1, Struct_Upgrade), Record(100, kWall, 24, 46)});
    Receive(93, 4, Bytes(2, 1, 0, 0, 0, 0));
    // Place 11 isn't in the queue, and its time is read and dropped. For place 2, 179 seconds are
    // two whole minutes, so 58 of 60 remain.
    Receive(93, 5, Bytes(2, /**/ 11, 0, 1, 0, 0, /**/ 2, 179, 0, 0, 0));
    EXPECT_EQ(std::pair(town->Building(1).BuildTime, town->Building(1).BuildTimeMax), std::pair(58, 60));
    Receive(93, 32, Bytes(3));
    EXPECT_EQ(town->GetWallLv(), 3);

    Receive(93, 13, Bytes(1, 7, 26, 46, 50, 0));
    view->DoBuildingFix(107);
    Step();
    Receive(93, 10, PacketWriter().Write<double>(9.0, 9.0, 0.0, 0.0));
    Tap("Btns/Btn_Confirm");
    EXPECT_THAT(Sent(), ElementsAre(Message(93, 15, Bytes(7, kRoad, 0))));
    Receive(93, 15, Bytes(7, 200, 0));
    Receive(93, 19, Bytes(2, 7, 0, 0, 0, 1, 1, 1, 1, 12));
    Receive(93, 19, Bytes(5, 4));
    // 44 and 1 are the low and the high byte of 300, the number in the last notice.
    Receive(93, 30, Bytes(1, kMill, 0, 44, 1, 0, 0));
    EXPECT_THAT(Told(), ElementsAre("#45039", "#4502512#45026", "#450314#45032", "#45071300#45075"));
}

TEST_F(Town, TheWallIsUpgradedAsAWholeAndWhatIsMissingCanBeBought) {
    Has({Record(4, kWall, 30, 40), Record(5, kWall, 31, 40), Record(6, kWall, 32, 40)});
    view->DoBuildingUpgrate(5);
    Step();
    // Three walls at 7 each, though slot 5 alone was chosen. The stock of 21 and 15 that comes
    // later covers the whole wall exactly.
    EXPECT_EQ(TextOf("BuildingInfos/Label_2"), "21");
    Receive(35, 4, PacketWriter().Write<uint32_t>(1).Write<uint8_t>(0));  // the server judges that
    Tap("Btns/Btn_Confirm");
    Tap("Form_WarningMsg/Btn_Confirm");
    Receive(93, 10, PacketWriter().Write<double>(21.0, 15.0, 0.0, 0.0));
    Step();
    Tap("Btns/Btn_Confirm");
    EXPECT_THAT(Sent(), ElementsAre(Message(93, 51, Bytes(6, 5)), Message(93, 5, Bytes(5, kWall, 0))));
}

TEST_F(Town, PointsBuyWhatIsMissingOnlyAtThePriceThatWasAsked) {
    Has({Record(4, kWall, 30, 40), Record(5, kWall, 31, 40)});
    view->DoBuildingUpgrate(5);
    Step();
    Tap("Btns/Btn_Confirm");
    // One piece has come, so the price falls and the question may stay. The third wall then raises
    // it above what was asked, and a yes must no longer be possible.
    Receive(93, 10, PacketWriter().Write<double>(1.0, 0.0, 0.0, 0.0));
    Step();
    EXPECT_TRUE(Shown("Form_WarningMsg")) << "it costs less now";
    Receive(93, 2, Record(6, kWall, 32, 40));
    Step();
    EXPECT_FALSE(Shown("Form_WarningMsg"));
    for (const char* button : {"Btns/Btn_Confirm", "BuildingInfos/Btn_2"}) {
        Receive(93, 10, PacketWriter().Write<double>(0.0, 0.0, 0.0, 0.0));
        Step();
        Tap(button);
        ASSERT_TRUE(Shown("Form_WarningMsg"));
        Receive(93, 10, PacketWriter().Write<double>(99.0, 99.0, 0.0, 0.0));
        Step();
        EXPECT_FALSE(Shown("Form_WarningMsg")) << "all has come";
    }
}

TEST_F(Town, EachConfirmedPurchaseIsSentOnceUntilItsAnswerComes) {
    const auto buy = [&](int resource) {
        town->Send_BuyOneSource(resource, 9);
        return Sent().size();
    };
    // The answer doesn't say which purchase it is for, so it goes to the oldest one still waiting:
    // stone was bought before metal, and stone is free again first.
    const auto come = [] { Receive(93, 10, PacketWriter().Write<double>(0.0, 0.0, 0.0, 0.0)); };
    EXPECT_EQ(buy(kStone), 1u);
    EXPECT_EQ(buy(kMetal), 1u);
    EXPECT_EQ(buy(kStone), 0u);
    come();
    EXPECT_EQ(buy(kMetal), 0u) << "that was the stone";
    EXPECT_EQ(buy(kStone), 1u);
    come();
    Receive(93, 28, PacketWriter().Write<uint8_t>(5));
    EXPECT_EQ(buy(kStone), 1u) << "it was refused";
    town->Send_BuyBuildSource(1, kMill, Struct_Upgrade);
    come();
    EXPECT_TRUE(town->IsBuyingAllMissing()) << "that was the stone, too";
    // Two messages: the purchase for the building, which nobody has taken out of Sent yet, and the
    // metal.
    EXPECT_EQ(buy(kMetal), 2u);
}

// Once the server has heard of it, another one may have its place in the queue.
TEST_F(Town, FinishingABuildingAtOnceIsPaidForOnce) {
    Has({Record(1, kMill, 30, 40, 1, Struct_Upgrade)});
    Receive(93, 4, Bytes(2, 1, 0, 0, 0, 0));
    const auto finish = [&] {
        town->AskToSkipBuilding(1);
        Step();
        Tap("Form_WarningMsg/Btn_Confirm");
        return Sent();
    };
    EXPECT_THAT(finish(), ElementsAre(Message(93, 41, Bytes(2))));
    Wait(20);  // the server is silent
    Sent();
    // The question opens and is confirmed once more, but the request for queue place 2 has gone
    // out and stays blocked even after 20 seconds of silence.
    EXPECT_THAT(finish(), IsEmpty());
}

}  // namespace
