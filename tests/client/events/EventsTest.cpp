// Triggers, results and answers, and that nothing locks the player in.
#include "client/base/app/GameRoot.h"
#include "client/base/data/CTalkDataManager.h"
#include "client/fight/CFightManager.h"
#include "client/hud/TSe_TalkMsgFormPlus.h"
#include "tests/client/events/SceneTest.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Event : public SceneTest {
protected:
    // The type byte of a result. kTalk counts on to 1 and kMove to 4.
    enum { kValue, kTalk, kFight = 3, kMove, kMenu = 6, kNpcFaces = 11, kPlayerFaces = 14 };
    enum { kNpc = 3, kPlayer = 7 };
    enum { kHello = 1, kFirst, kSecond };  // talks

    Event() {
        Load(DataMgrs::TalkData, {COneTalkData{kHello, TableText("hello")},
                                  {kFirst, TableText("first")},
                                  {kSecond, TableText("second")}});
        // The entries of menu 1 end in 3 and those of menu 2 in 2. The first and second choice of
        // menu 1 are answered with 30 and 31, and the second of menu 2 with 21.
        scene.ItrAry[1].SubItemAry = {{1, kHello, 1, 1}, {2, kFirst, 1, 3}, {3, kSecond, 1, 3}};
        scene.ItrAry[2].SubItemAry = {{1, kHello, 1, 1}, {2, 0, 1, 2}, {3, 0, 1, 2}};
        AddNpc(600, 500);
    }
    // Plays the server and sends an event with a single result. The two steps let the client carry
    // it out, so a test may look at the screen or the messages right away.
    void Result(int type, int cls, int parameter, int style, int value = 0, int meaning = 0) {
        PacketWriter out;
        out.Write<uint8_t>(0).Write<uint16_t>(0).Write<uint8_t>(1, type, cls).Write<uint16_t>(parameter);
        out.Write<uint8_t>(style).Write<int32_t>(value).Write<uint16_t>(meaning).Write<uint8_t>(1);
        Receive(20, 1, out.Write<uint16_t>(0, 0, 0, 0));
        Step(2);
    }
    // Tells the server what the player has met: kind 1 is a tapped person, 2 a touched one, 4 a
    // tapped door and 8 an entered one. The index is the slot of that person or door.
    static std::string Trigger(int kind, int index) {
        return Message(20, kind, PacketWriter().Write<uint16_t>(index));
    }
    static std::string Answer(int code) { return Message(20, 9, PacketWriter().Write<uint8_t>(code)); }
    // Returns what was sent since the last look, including what goes out during the wait.
    Messages SentAfter(double seconds) {
        Wait(seconds);
        return Sent();
    }

    const std::string kGoOn = Message(20, 6);
};

TEST_F(Event, ATalkWaitsForATapAndTheSpeakerTurnsBackAtTheEnd) {
    AddNpc(300, 500, {});
    Enter();
    Figure(2)->OnClickMe();  // has nothing to say
    Figure(1)->OnClickMe();
    // A second tap while the first is unanswered must not start the event twice, hence the one
    // trigger below.
    Figure(1)->OnClickMe();
    EXPECT_THAT(SentAfter(0.1), ElementsAre(Trigger(1, 1)));

    Me()->SetPose_Kind(E_Pose::Wave);
    Result(kTalk, kNpc, 1, 1, 0, kHello);
    EXPECT_EQ(TextOf("MsgText"), "hello");
    EXPECT_EQ(TextOf("Face_NPCName"), "Ann");
    EXPECT_EQ(std::pair(Figure(1)->Direction(), Me()->Role()->Direction()),
              (std::pair<uint8_t, uint8_t>(2, 6)));
    // The one message is about the pose. That kGoOn is absent even after a second shows that the
    // line waits for the tap.
    EXPECT_THAT(SentAfter(1), ElementsAre(Message(32, 2, PacketWriter().Write<uint8_t>(14))));  // he stands
    Tap("0,-130");  // on the box itself
    EXPECT_THAT(SentAfter(0.1), ElementsAre(kGoOn));
    // The line is gone, but the event runs until the server ends it with 20, 8, and up to then
    // taps on the map are ignored.
    Tap("100,100");  // neither walks nor asks again
    EXPECT_THAT(SentAfter(0.1), IsEmpty());

    Receive(20, 8);
    EXPECT_FALSE(Events()->DoingEvent());
    EXPECT_EQ(Figure(1)->Direction(), 4);
}

TEST_F(Event, ResidentsTakeTapsBeforeTheirPicturesHaveCome) {
    AddNpc(600, 600, {kOnTap}, kGiant);
    Enter();
    Tap("100,-50");
    EXPECT_THAT(SentAfter(0.1), ElementsAre(Trigger(1, 2)));
}

TEST_F(Event, MenusAreAnsweredOnce) {
    Enter();
    Result(kMenu, kNpc, 1, 0, 0, 1);
    EXPECT_THAT(SentAfter(1), IsEmpty());
    Tap("Selection 2");
    // With style 0 the client sends the choice and then the go-on itself. With style 1, as below,
    // the answer alone is sent.
    EXPECT_THAT(SentAfter(0.1), ElementsAre(Answer(31), kGoOn));

    Result(kMenu, kPlayer, 0, /*the server goes on*/ 1, 0, 2);
    EXPECT_FALSE(Shown("btn_cancel_1"));  // which closes
    Tap("0,180");
    Tap("Btn_Close_1");
    EXPECT_THAT(SentAfter(0.1), ElementsAre(Answer(21)));
}

TEST_F(Event, APlayerMayAskHimself) {
    Enter();
    // Person 0 does not exist either, but unlike person 9 in the next test this one still gets its
    // menu.
    Result(kMenu, kNpc, /*nobody*/ 0, 0, 0, 1);
    Tap("Selection 1");
    EXPECT_THAT(SentAfter(0.1), ElementsAre(Answer(30), kGoOn));
}

TEST_F(Event, WhatCantBeShownLetsTheEventGoOn) {
    Enter();
    // Code 40 stands for a menu that could not be answered. It is sent at once, as the server
    // would otherwise wait for a choice that nobody can make.
    Result(kMenu, kNpc, 9, 0, 0, 1);
    EXPECT_THAT(Sent(), ElementsAre(Answer(40), kGoOn));
    Result(kMenu, kNpc, 1, 0, 0, 51);
    EXPECT_THAT(Sent(), ElementsAre(Answer(40), kGoOn));
    // Each row is type, class, parameter, style, value and meaning, with zeros for what is left
    // out. They name talks, people, paths or marks that are not there, and each must still be
    // acknowledged exactly once.
    for (const auto& r : std::vector<std::array<int, 6>>{{kTalk, kNpc, 1, 1, 0, 999},
                                                         {kMove, kNpc, 9, 1, 1},
                                                         {kMove, kNpc, 1, 1, -7},
                                                         {kValue, kNpc, 9, 3, 1},
                                                         {kValue, 2, 201, 1, 1},
                                                         {kNpcFaces, 1, 0, 2, 9},
                                                         {kPlayerFaces, 2, 9, 0}}) {
        Result(r[0], r[1], r[2], r[3], r[4], r[5]);
        EXPECT_THAT(Sent(), ElementsAre(kGoOn)) << r[0];
    }

    Result(kMenu, kNpc, 1, 0, 0, 1);
    // A change of scene closes the open menu, which has to count as unanswered rather than leave
    // the event hanging.
    Form<TSe_TalkMsgFormPlus>()->ChangeSceneDo();
    EXPECT_THAT(SentAfter(0.1), ElementsAre(Answer(40), kGoOn));
}

TEST_F(Event, TheNextLoginInheritsNoEvent) {
    Enter();
    Result(kMenu, kNpc, 1, 0, 0, 1);
    Receive(20, 7);
    Receive(20, 12);
    LogOut();
    EXPECT_FALSE(Shown("MsgText"));
    Enter();
    // If the menu's event had survived the logout, this tap would be swallowed as one made during
    // an event.
    Figure(1)->OnClickMe();
    EXPECT_THAT(SentAfter(0.1), ElementsAre(Trigger(1, 1)));
}

// Other messages may stand before it in the box.
TEST_F(Event, ALineIsNeverLostUnread) {
    Enter();
    // Occupies the box first, so that the event's line has to queue behind it.
    Form<TSe_TalkMsgFormPlus>()->showMsg(Callback::Do(Me().Get(), [] {}), "come along", nullptr, false);
    Result(kTalk, kNpc, 1, 1, 0, kHello);
    // Running the event again while its line is still queued must not be taken for a line that was
    // read.
    Events()->RunEvent();
    EXPECT_THAT(SentAfter(0.1), IsEmpty());
    // This tap closes the first message and brings up the line; the one further below closes the
    // line itself and releases the event.
    Tap("0,-130");
    EXPECT_EQ(TextOf("MsgText"), "hello");
    // A stranger marries.
    Receive(45, 20, PacketWriter().Write<uint8_t>(29).WriteText({"a"}).WriteText({"b"}).WriteBytes({"c"}));
    Receive(31, 1, PacketWriter().Write<uint8_t>(0));
    EXPECT_THAT(SentAfter(0.1), IsEmpty());
    Tap("0,-130");
    EXPECT_THAT(SentAfter(0.1), ElementsAre(kGoOn));
}

TEST_F(Event, WhatItHasOpenedLetsItGoOnOnce) {
    Enter();
    const std::pair<int, int> kOpen[] = {{29, 5}, {29, 6}, {31, 7}, {27, 3}, {39, 40}, {15, 34}};
    for (const auto& [type, kind] : kOpen) {
        SCOPED_TRACE(type);
        // Opens a form, lets something happen while it is open, discards what was sent so far and
        // returns what closing causes. Closing is done twice so that a form left after the first
        // time goes too.
        const auto openAndClose = [&](auto meanwhile) {
            Receive(type, kind, PacketWriter().Write<uint8_t>(0));
            Step(2);
            meanwhile();
            Sent();
            UIHandle::DisappearAllCanCloseForm();
            UIHandle::DisappearAllCanCloseForm();
            return SentAfter(0.1);
        };
        const auto nothing = [] {};
        // 20, 61 announces that the event opens something and makes the client owe a go-on, which
        // is paid when that form closes. Without it a closed form sends nothing, as the last case
        // shows.
        Receive(20, 61);
        EXPECT_THAT(openAndClose(nothing), ElementsAre(kGoOn));
        Receive(20, 61);
        const auto again = [&] {
            Receive(type, kind, PacketWriter().Write<uint8_t>(0));
            Step(2);
        };
        EXPECT_THAT(openAndClose(again), ElementsAre(kGoOn)) << "it was told twice";
        Receive(20, 61);
        EXPECT_THAT(openAndClose([] { Receive(20, 61); }), IsEmpty()) << "another event runs";
        EXPECT_THAT(openAndClose([] { Receive(20, 8); }), IsEmpty()) << "it is over";
        EXPECT_THAT(openAndClose(nothing), IsEmpty()) << "there was none";
    }
}

// The officiant's event waits for nothing else.
TEST_F(Event, ARefusedWeddingLetsItGoOn) {
    Enter();
    // The refusal and the server's answer to the tap may arrive in either order, and the event
    // goes on once in both.
    for (const bool answeredFirst : {false, true}) {
        Figure(1)->OnClickMe();
        Sent();
        if (answeredFirst) Receive(20, 9);
        Receive(45, 20, PacketWriter().Write<uint8_t>(4));
        if (!answeredFirst) Receive(20, 9);
        EXPECT_THAT(SentAfter(0.1), ElementsAre(kGoOn));
        Receive(20, 8);
    }
}

TEST_F(Event, AWalkHoldsTheEventUntilItEndsOrItsWalkerIsHidden) {
    // Path 1 leads over 700,500 to 700,600, which is 200 from the person's place at 600,500. It is
    // still under way after 0.8 seconds and finished by 1.3.
    scene.NpcAry[1].ParaNodeAry = {{1, true, 0, 2, {{{}, {700, 500}, {700, 600}}}},
                                   {2, true, 0, 1, {{{}, {100, 100}}}}};
    Enter();
    Result(kMove, kNpc, 1, 1, 1);
    EXPECT_THAT(SentAfter(0.8), IsEmpty());
    EXPECT_THAT(SentAfter(0.5), ElementsAre(kGoOn));
    EXPECT_EQ(PlaceOf(1), TPoint(700, 600));
    EXPECT_EQ(Figure(1)->CurrPose(), E_Pose::Stand);

    Result(kMove, kNpc, 1, /*and vanishes*/ 3, 2);
    // Hides the walker long before 100,100 is reached. No arrival can come any more, so hiding him
    // has to release the event.
    Receive(22, 6, PacketWriter().Write<uint16_t>(1).Write<uint8_t>(2));
    EXPECT_THAT(SentAfter(0.1), ElementsAre(kGoOn));
    EXPECT_FALSE(Figure(1));
}

TEST_F(Event, ResultsChangeValuesAndDirections) {
    Enter();
    Me()->Mission[3] = {501, 250};
    int told = 0;  // the guide, for one
    Cplayer::InfoChanged().Add(Callback::Do(Me().Get(), [&] { ++told; }));
    Result(kValue, 2, 3, 1, 10);
    Result(kValue, 2, 3, 2, 50);
    // Style 1 adds and style 2 takes away. Adding 10 to 250 changes nothing and tells nobody;
    // taking away 50 then gives 200 and the one notice.
    EXPECT_EQ(std::pair(int{Me()->Mission[3].Quantity}, told), std::pair(200, 1));
    Result(kValue, 1, 5, 1, 3);
    EXPECT_THAT(Told(), ElementsAre("tea3"));
    // The server numbers directions differently from the figures: its 2 becomes 7 here, and its 6
    // becomes 3 for the player below.
    Result(kNpcFaces, 1, 10, 3, /*up and right*/ 2);
    Result(kPlayerFaces, 2, /*down and left*/ 6, 0);
    EXPECT_EQ(std::pair(Figure(1)->Direction(), Me()->Role()->Direction()),
              (std::pair<uint8_t, uint8_t>(7, 3)));
    Sent();
    // A fight is requested from the server and sends no go-on of its own.
    Result(kFight, 0, 0, 0);
    EXPECT_THAT(SentAfter(0.1), ElementsAre(Message(11, 1, PacketWriter().Write<uint8_t>(0))));
}

TEST_F(Event, DoorsAndPeopleAreMetOnceUntilThePlayerHasLeftThem) {
    // Cells 11 to 12 cover 200 up to but not including 240. The next door starts exactly at 240
    // and ends before 280, so the steps below test both sides of each edge.
    scene.DoorAry[2] = {{{.Left = 11, .Top = 11, .EveNoAry = {kOnEnter}}, 12, 12}};
    scene.DoorAry[9] = {{{.Left = 13, .Top = 11, .EveNoAry = {kOnEnter}}, 14, 12}};
    AddNpc(800, 800, {kOnTouch});
    TRe_Npc& monster = AddNpc(900, 900, {kOnTouch});
    // A pursuing monster is not met by walking up to it, so the step to 900,900 sends nothing
    // although it has a touch event.
    monster.MoveMode = TRe_Npc::Pursues, monster.TraceRangeW = monster.TraceRangeH = 5;
    Enter();
    // The player is put on each place in turn. Within one door or beside one person he triggers
    // once, and again only after he has been away. A person is met within 40 on both axes: 759 is
    // too far from 800, 760 is not.
    const struct {
        float x, y;
        Messages sent;
    } steps[] = {{200, 200, {Trigger(8, 2)}},
                 {239, 239, {}},
                 {240, 200, {Trigger(8, 9)}},
                 {280, 200, {}},
                 {279, 200, {Trigger(8, 9)}},
                 {759, 800, {}},
                 {760, 840, {Trigger(2, 2)}},
                 {800, 800, {}},
                 {900, 900, {}},
                 {800, 800, {Trigger(2, 2)}}};
    for (const auto& [x, y, sent] : steps) {
        PutPlayer(x, y);
        EXPECT_EQ(SentAfter(0.5), sent) << x << "," << y;
        // Ends the event just triggered, since a running one would hold back the next.
        Receive(20, 8);
    }
}

TEST_F(Event, NobodyIsMetBehindTheFieldOfAFight) {
    AddNpc(800, 800, {kOnTouch});
    Enter();
    Receive(11, 250, PacketWriter().Write<uint8_t>(51, 0, 0));  // the player's own part is over
    PutPlayer(800, 800);
    // Looks for the one trigger and not for silence, because other messages may be sent around a
    // fight.
    EXPECT_THAT(SentAfter(0.5), testing::Not(testing::Contains(Trigger(2, 2))));
    // The player has not moved, so the person he already stands on must be noticed once the field
    // is gone.
    Manager<CFightManager>()->Return();
    EXPECT_THAT(SentAfter(0.5), testing::Contains(Trigger(2, 2)));
}

TEST_F(Event, ADoorIsTappedFromNearby) {
    // Cells 33 to 36 cover 640 up to 720. Seen from a player at 500, the tap 200 to the right hits
    // the door at 700 and is refused as too far, while 160 hits it at 660 and is accepted.
    scene.DoorAry[1] = {{{.Left = 33, .Top = 26, .EveNoAry = {kOnTap}}, 36, 26}};
    Enter();
    Tap("200,-10");
    EXPECT_THAT(Told(), ElementsAre("#40007"));
    Tap("160,-10");
    EXPECT_THAT(SentAfter(0.1), ElementsAre(Trigger(4, 1)));
}

TEST_F(Event, ATappedDoorLeavesTheOneAroundThePlayerMet) {
    // This door surrounds the player at 500,500. He enters it first, and that trigger is thrown
    // away before the other door is tapped.
    scene.DoorAry[1] = {{{.Left = 26, .Top = 26, .EveNoAry = {kOnEnter}}, 27, 27}};
    scene.DoorAry[2] = {{{.Left = 33, .Top = 26, .EveNoAry = {kOnTap}}, 36, 26}};
    Enter();
    PutPlayer(500, 500);
    SentAfter(0.5);
    Receive(20, 8);
    Tap("160,-10");
    EXPECT_THAT(SentAfter(0.1), ElementsAre(Trigger(4, 2)));
    Receive(20, 8);
    // Had the tap made the client forget the surrounding door, it would trigger a second time here
    // without the player having moved.
    EXPECT_THAT(SentAfter(0.5), IsEmpty());
}

TEST_F(Event, QuestionsOfTheServerAreAnswered) {
    Enter();
    Receive(16, 1,
            PacketWriter()
                .Write<uint8_t>(1)
                .WriteText({"?"})
                .WriteText({"a"})
                .WriteText({"b"})
                .WriteText({"c"})
                .WriteText({"d"}));
    Step();
    Tap("Selection 3");
    // The reply repeats the number of the question, 1, and counts choices from 1, unlike the menus
    // above, where the second choice ends in 1.
    EXPECT_THAT(Sent(), ElementsAre(Message(16, 1, PacketWriter().Write<uint8_t>(1, 3))));

    Me()->SetGold(50);
    // Sent once for both prices: the purchase at 50 sends no go-on, so the debt is still open when
    // 51 exceeds the gold and has to be settled.
    Receive(20, 61);
    for (const auto& [price, sent] : {std::pair(50, Message(31, 1)), {51, kGoOn}}) {
        Receive(31, 2, PacketWriter().Write<int32_t>(price));
        Step();
        Tap("Btn_Confirm");
        EXPECT_THAT(SentAfter(0.1), ElementsAre(sent));
    }
}

// --- Things on the ground

class GroundThings : public SceneTest {
protected:
    // One entry of a list, 15 bytes long. Entries simply follow one another without a count.
    static PacketWriter Listed(int kind, int slot, int item, int x = 600) {
        return PacketWriter()
            .Write<uint8_t>(kind)
            .Write<uint16_t>(slot)
            .Write<int32_t>(item)
            .Write<uint16_t>(x, 500)
            .Write<int32_t>(0);
    }
};

TEST_F(GroundThings, ShowWhenTheMapIsThereAndKeepTheServersSlots) {
    Receive(23, 4,
            Listed(3, 1, 5)
                .WriteBytes(Listed(1, 2, 5))
                .WriteBytes(Listed(4, 3, 5))
                .WriteBytes(Listed(3, 4, 5, 671))
                .WriteBytes(Listed(3, 256, 5)));
    // The list arrives before the map does. It must be kept through this wait and shown after
    // Enter.
    Wait(3);
    Receive(23, 2, PacketWriter().Write<uint16_t>(3));
    Receive(23, 3, PacketWriter().Write<uint16_t>(6, 400, 500).Write<int32_t>(0));
    Enter();
    // The dropped item 6 takes slot 2, the lowest free one: the entry of kind 1 did not occupy it,
    // and slot 3 was emptied by the message before. Slot 256 is not shown at all.
    EXPECT_TRUE(Find("Good_1_5") && Find("Good_2_6"));
    EXPECT_FALSE(Find("Good_3_5") || Find("Good_2_5") || Find("Good_256_5"));

    // It lies at 671 and is too far away, whereas slot 1 at 600 is within reach.
    Tap("Good_4_5");
    EXPECT_THAT(Told(), ElementsAre("#40007"));
    Tap("Good_1_5");
    EXPECT_THAT(Sent(), ElementsAre(Message(23, 2, PacketWriter().Write<int32_t>(1))));

    // A new list replaces what lies there, so slot 1 changes from item 5 to item 6.
    Receive(23, 4, Listed(3, 1, 6));
    Wait(1.1);
    EXPECT_TRUE(Find("Good_1_6") && !Find("Good_1_5"));

    // Some servers send short numbers of items.
    PacketWriter list;
    // With two bytes for the item an entry has 13 bytes and the list 26, which is no multiple of
    // 15.
    for (const int slot : {1, 2}) list.Write<uint8_t>(3).Write<uint16_t>(slot, 5, 600, 500).Write<int32_t>(0);
    Receive(23, 4, list);
    Wait(1.1);
    EXPECT_TRUE(Find("Good_1_5") && Find("Good_2_5"));
}

TEST_F(GroundThings, OfASceneThatWasOnlyOnTheWayDoNotShowInTheNext) {
    // The list belongs to scene 102, and the player is sent on to 101 before its map has come.
    // Slot 1 must be free afterwards, which the item dropped below proves by taking it.
    Me()->SetSceneNum(102);
    Receive(23, 4, Listed(3, 1, 5));
    Receive(PacketWriter()
                .Write<uint8_t>(12)
                .Write<int32_t>(kMyId)
                .Write<uint16_t>(101, 500, 500)
                .Write<uint8_t>(0));
    Manager<GameRoot>()->DecChangePlayerGameSceneNeed(E_ChangePlrSceneNeed::MapData, /*bCancel=*/true);
    Enter();  // with a map of the test
    Wait(1.1);
    Receive(23, 3, PacketWriter().Write<uint16_t>(6, 400, 500).Write<int32_t>(0));
    EXPECT_TRUE(Find("Good_1_6") && !Find("Good_1_5"));
}

TEST_F(GroundThings, WhatHasGrownInTheHouseIsHarvested) {
    Enter();
    Me()->NowFloorIdx = 2;
    const auto grow = [](int row, int spot) {
        Receive(
            81, 1,
            PacketWriter().Write<uint8_t>(row).Write<uint16_t>(5).Write<uint8_t>(spot).Write<int32_t>(kMyId));
    };
    // Four messages leave one thing in slot 1: neither another row or spot nor the repeated one
    // fills slot 2.
    grow(3, 1), grow(1, 4), grow(1, 1), grow(1, 1);
    Step();
    EXPECT_FALSE(Find("Good_2_5"));
    EXPECT_EQ(Find("Good_1_5")->Position().XY(), Vec2(622, -575));
    Tap("Good_1_5");
    EXPECT_THAT(Sent(), ElementsAre(Message(81, 1)));
    // The thing disappears with the server's confirmation; the tap alone just asks for the
    // harvest.
    Receive(81, 2, PacketWriter().Write<int32_t>(kMyId));
    EXPECT_FALSE(Find("Good_1_5"));
}

}  // namespace
