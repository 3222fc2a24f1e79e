// The paid mini-games: what is sent for a play, and that no way of ending one loses its prize.
#include "client/actions/CNpcAction.h"
#include "client/activities/games/CDollManager.h"
#include "client/activities/games/CSportManage.h"
#include "client/activities/games/RouteLamp.h"
#include "client/base/app/CAudioManager.h"
#include "client/base/ui/CUI_WarningMsgForm.h"
#include "client/events/CEventManage.h"
#include "client/fight/CFightManager.h"
#include "client/hud/TSe_TalkMsgFormPlus.h"
#include "engine/core/World.h"
#include "engine/draw/Sprite.h"
#include "engine/input/Input.h"
#include "tests/client/items/ItemsTest.h"

namespace {

using Out = PacketWriter;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;
// The first five are the numbers by which packets name a game; the last two are the items that can
// pay for a play.
constexpr int kClaw = 7, kSlots = 8, kRolls = 14, kCards = 16, kBoard = 21, kTicket = 34007, kCoin = 34008;

class Games : public ItemsTest {
protected:
    void SetUp() override {
        LoadItems({{.ID = kTicket}, {.ID = kCoin}});
        Points(1000);
    }
    // Sets the points to this amount; it does not add to them.
    static void Points(int points) { Receive(35, 4, Out().Write<uint32_t>(points).Write<uint8_t>(0)); }
    // Puts a sword into each slot from cells + 1 to 50, so LeaveFree(5) leaves slots 1 to 5 empty
    // and LeaveFree(0) none.
    static void LeaveFree(int cells) {
        Content content;
        for (int slot = cells + 1; slot <= 50; ++slot) content.push_back({slot, kSword, 1});
        Fill(content);
    }
    // Sends the price before the opening, since a game without one counts as closed, and for slots
    // and rolls their prize list as well. What the opening itself sends is thrown away, so tests
    // see their own messages alone.
    void Open(int kind, int points = 10, int tokens = 0) {
        Receive(57, 3, Out().Write<uint8_t>(3, 21, 1, kind, 1).Write<uint16_t>(points, tokens));
        if (kind == kSlots || kind == kRolls)
            Receive(71, kind, Out().Write<uint8_t>(kind == kRolls ? 6 : 3, 3).Write<uint16_t>(0, kBun, kTea));
        Receive(57, 1, Fields(kind, 0, 0, 0));
        Step();
        Sent();
    }
    // Taps what leads to paying, chooses a line if there is a choice, and says yes.
    void Pay(std::string_view button, int line = 1) {
        Tap(button);
        if (Form<TSe_TalkMsgFormPlus>()->Visible()) Tap("Selection " + std::to_string(line));
        Tap("Form_WarningMsg/Btn_Confirm");
    }
    // Told() has to move World::Time() on, because the loop takes no step of its own and would not
    // end otherwise.
    Texts ToldWithin(double seconds) {
        Texts all;
        for (const double end = World::Time() + seconds; World::Time() < end;)
            std::ranges::move(Told(), std::back_inserter(all));
        return all;
    }
    static std::string PictureOf(std::string_view path) { return Find(path)->Get<Sprite>()->Picture(); }
    // Deals a whole board of 20 cells whatever the list's length: cells without a given rank get
    // 0, so Deal({}) is a board with no special prizes.
    static void Deal(std::initializer_list<int> ranks) {
        Out board = Out().Write<uint8_t>(5);
        for (size_t cell = 0; cell < 20; ++cell)
            board.Write<uint8_t>(cell < ranks.size() ? ranks.begin()[cell] : 0)
                .Write<uint16_t>(kBun)
                .Write<uint8_t>(cell);
        Receive(57, 12, board);
    }
};

TEST_F(Games, PricesOutsideTheTableAreClosed) {
    // The 8 is the highest kind the table takes, so the record for 9 is passed over and reading
    // goes on. A record is a kind, an open flag and two 16-bit prices: 44 + 256 * 1 = 300 points
    // and 2 tokens for 7. Kinds without a valid place cost 65535, so a missing price cannot pass
    // for a free play.
    Receive(57, 3, Fields(3, 8, 3, /**/ 9, 1, 1, 0, 1, 0, /**/ 7, 1, 44, 1, 2, 0, /**/ 8, 1, 5));
    const CSportManage& games = *Manager<CSportManage>();
    const auto priced = [&](uint8_t kind) {
        return std::tuple(games.IsOpenSport(kind), games.GetCosts(kind), games.GetTokens(kind));
    };
    EXPECT_EQ(priced(7), std::tuple(true, 300, 2));
    EXPECT_EQ(priced(8), std::tuple(false, 0, 0));  // its record is cut off
    EXPECT_EQ(priced(9), std::tuple(false, 65535, 65535));
    EXPECT_EQ(priced(0), std::tuple(false, 65535, 65535));
    LogOut();
    EXPECT_EQ(priced(7), std::tuple(false, 65535, 65535));
}

TEST_F(Games, EachEndsOnceHoweverItIsClosed) {
    for (const int kind : {kClaw, kSlots, 10, 19, kRolls, kCards, kBoard}) {
        SCOPED_TRACE(kind);
        // Closing tells the server once, and neither a second closing nor the server's own message
        // 2 may repeat it. Cards give up their play first. When the server is the one to close,
        // cards send nothing and the others still say goodbye.
        Messages farewell = Only(57, 1, 0);
        if (kind == kCards) farewell.insert(farewell.begin(), Message(57, 9, Fields(2)));
        Open(kind);
        UIHandle::DisappearAllCanCloseForm();
        UIHandle::DisappearAllCanCloseForm();
        EXPECT_EQ(Manager<CSportManage>()->Sport_Kind, 0);
        Receive(57, 2);
        Step();
        EXPECT_EQ(Sent(), farewell);

        Open(kind);
        Receive(57, 2);
        Step();
        EXPECT_EQ(Sent(), kind == kCards ? Messages() : farewell);
    }
}

TEST_F(Games, AFightEndsThemAndTheirMusic) {
    const auto music = [] { return Manager<CAudioManager>()->CurrentBGM(); };
    QZ::PlayBGM("BGM0021");
    Open(kSlots);
    Pay("Rod");
    EXPECT_EQ(music(), "BGM0019");
    // The fight ends the game and brings its own music. Afterwards the tune from before the game
    // must return, not the game's, so the game has to give it back before the fight remembers what
    // was playing.
    Receive(11, 250, Fields(50, 0, 0));
    EXPECT_EQ(Manager<CSportManage>()->Sport_Kind, 0);
    EXPECT_EQ(music(), "BGM0014");
    Manager<CFightManager>()->Return();
    EXPECT_EQ(music(), "BGM0021");
}

TEST_F(Games, AQuestionEndsWithItsGameAndItsPrice) {
    Open(kClaw);
    Tap("Btn_Play");
    // The claw's price changes to 99 while the question still names the old one, so a yes would
    // agree to something else. The question has to go.
    Receive(57, 3, Fields(3, 21, 1, kClaw, 1, 99, 0, 0, 0));
    Step();
    EXPECT_FALSE(Form<CUI_WarningMsgForm>()->Visible());
    Open(kSlots);
    Tap("Rod");
    Receive(57, 2);
    EXPECT_FALSE(Form<TSe_TalkMsgFormPlus>()->Visible());
}

TEST_F(Games, ALeverIsPulledByWhoLetsGoOfItAndNotByAWindowThatLosesTheMouse) {
    Open(kSlots);
    for (const bool isMeant : {false, true}) {
        Press("Rod");
        Move("Btn_Five");
        // The pointer has left the lever before it is let go, and the pull still counts. The same
        // ending marked as not meant must do nothing; it runs first, so a visible question can
        // only come from the real release.
        Input::FeedPointer(0, Input::Phase::Ended, {}, isMeant);
        Step(2);
        EXPECT_EQ(Form<TSe_TalkMsgFormPlus>()->Visible(), isMeant);  // asks how to pay
    }
}

TEST_F(Games, ThePriceOfASeriesDoesNotWrap) {
    Points(69'999);
    // Ten plays cost 70,000, one more than the player has. In 16 bits the sum would wrap to 4,464
    // and the series would seem affordable.
    Open(kSlots, 7000);
    Tap("Btn_Ten");
    Pay("Rod");
    EXPECT_EQ(Told(), Texts{"#1100002"});
}

TEST_F(Games, ASeriesNeedsRoomOnlyForThePlaysLeft) {
    LeaveFree(5);
    Open(kSlots);
    Tap("Btn_Five");
    // Five free cells serve five plays, but not when the prizes are doubled, so the same series is
    // refused first and accepted after the flag is cleared.
    Me()->isItemDouble = true;
    Tap("Rod");
    EXPECT_EQ(Told(), Texts{"#30038"});
    Me()->isItemDouble = false;
    Pay("Rod");
    Tap("Rod");
    for (int play = 1; play <= 5; ++play) {
        ASSERT_EQ(Sent(), Only(71, kSlots, 1, 0)) << play;
        // After the first play four cells are left for four plays, and after the last none.
        // Counting the whole series again each time would stop it at the second play.
        LeaveFree(5 - play);
        Receive(71, kSlots, Fields(1, 2, 16, 1, play, 3));
        // The text has to wait until the wheels stand still, or it would give the result away; it
        // comes within the next 4 seconds.
        EXPECT_THAT(ToldWithin(2.5), IsEmpty());
        EXPECT_THAT(ToldWithin(4), ElementsAre(StartsWith("#400493#40050")));
        EXPECT_EQ(PictureOf("Pet1/01") + PictureOf("Pet3/01"),
                  "SlotmachRing16SlotmachRing0" + std::to_string(play));
    }
    EXPECT_THAT(Sent(), IsEmpty());
}

TEST_F(Games, AResultThatIsEarlyLateOrOutOfRangeShowsItsPrize) {
    Open(kSlots);
    // Nobody has pulled the lever, and the second result comes while the first is showing, with
    // wheel numbers that have no picture. Both prizes must be told all the same. The last number
    // of a result ends the first part of its text, as in "#400494", which tells the results apart.
    Receive(71, kSlots, Fields(1, 1, 1, 1, 1, 4));
    Receive(71, kSlots, Fields(1, 1, 0, 17, 200, 5));
    EXPECT_THAT(ToldWithin(5), ElementsAre(StartsWith("#400494"), StartsWith("#400495")));
    Open(kRolls);
    Receive(71, kRolls, Fields(4, 2, 8, 9, 1, 77, 6));
    EXPECT_THAT(ToldWithin(8), ElementsAre(StartsWith("#400496")));
    EXPECT_EQ(PictureOf("Panel_top/Sprite_2") + PictureOf("Panel_bottom/Sprite_2"), "top_8buttom_1");
    Receive(57, 2);
    Receive(71, kRolls, Fields(3, 2, 1, 1, 1, 7));
    Open(kBoard);
    Deal({});
    Receive(71, kBoard, Fields(3, 4, 1));
    Receive(71, kBoard, Fields(3, 21, 9));  // no cell, so nothing to name
    Step();
    EXPECT_THAT(Told(), ElementsAre(StartsWith("#400497"), StartsWith("#300981")));
    // Three more ways to lose a prize: a new board replaces the one it lies on, the game closes
    // before it is told, and a result comes after the closing. The client still has to find cell 4
    // in the board it had.
    Receive(71, kBoard, Fields(3, 4, 2));
    Deal({});
    Receive(71, kBoard, Fields(3, 4, 3));
    Receive(57, 2);
    Receive(71, kBoard, Fields(3, 4, 4));
    EXPECT_THAT(Told(), ElementsAre(StartsWith("#300982"), StartsWith("#300983"), StartsWith("#300984")));
}

// A refusal of a single roll cancels the payment, so the player must confirm again. Within a
// series the agreement stands, and a tap alone repeats the refused roll: two messages from one
// confirmation.
TEST_F(Games, ARefusedRollIsConfirmedAnewUnlessInASeries) {
    Fill({{1, kTicket, 5}});
    Open(kRolls, 0, 1);
    Pay("Btn_play");
    Tap("Btn_play");
    Tap("Btn_play");
    EXPECT_EQ(Sent(), Only(71, kRolls, 2));
    Receive(71, kRolls, Fields(2));
    Tap("Btn_Five");
    Pay("Btn_play");
    Tap("Btn_play");
    Receive(71, kRolls, Fields(2));
    Tap("Btn_play");
    EXPECT_EQ(Sent(), Messages(2, Message(71, kRolls, Fields(2))));
}

TEST_F(Games, APaymentIsGoodForOneRoll) {
    Open(kRolls);
    Pay("Btn_play");
    Tap("Btn_play");
    // Silence does not free the payment for a second roll, since the first may still be under way.
    // After the answer the payment is used up, and the last tap sends nothing.
    Wait(20);  // the server is silent
    Tap("Btn_play");
    Receive(71, kRolls, Fields(1));
    Tap("Btn_play");
    EXPECT_EQ(Sent(), Only(71, kRolls, 1));
}

TEST_F(Games, TheClawAsksThenTellsOfTooFewPointsAndLastOfAFullBag) {
    LeaveFree(0);
    // The bag is full from the start, yet the first attempt tells of the points, 1000 against a
    // price of 1001. Only with 2000 points does the bag become the reason.
    Open(kClaw, 1001);
    Pay("Btn_Play");
    Points(2000);
    Pay("Btn_Play");
    EXPECT_EQ(Told(), (Texts{"#1100002", "#1200008"}));
}

TEST_F(Games, CardsStartCleanAfterGivingUpOverAPair) {
    Fill({{1, kCoin, 5}});
    // The second round repeats the first exactly, so a card, a pair or a wait left over from the
    // play given up would make it fail.
    for (int play = 0; play < 2; ++play) {
        Open(kCards, 10, 1);
        Pay("Readme/Btn_close_s", 3);
        EXPECT_EQ(Sent(), Only(71, kCards, 3));
        Receive(57, 9, Fields(6));
        Receive(71, kCards, Out().Write<uint8_t>(3, 4).Write<int32_t>(kBun));  // not for this play
        Wait(1.1);
        Tap("Grid/8");
        Tap("Grid/2");
        // The tap on card 2 is not sent, because the turn of card 8 is still unanswered.
        EXPECT_EQ(Sent(), Only(57, 9, 3, 8));
        Receive(57, 9, Fields(3, 8, 15, 1));
        Receive(57, 9, Fields(3, 2, 14, 2));
        // Two different cards lie open, 15 and 14, and the miss is showing, so a third card must
        // not be turned.
        Tap("Grid/3");
        EXPECT_THAT(Sent(), IsEmpty());
        EXPECT_EQ(PictureOf("Grid/8/Front") + PictureOf("Icon_Currect"), "PokeCard_15Icon_Miss_1");
        Tap("BackGround/Btn_close_s");
        Tap("Form_WarningMsg/Btn_Confirm");
    }
    Sent();
    Receive(71, kCards, Out().Write<uint8_t>(4, 4).Write<int32_t>(kBun));
    EXPECT_THAT(Told(), ElementsAre(StartsWith("#1200017#1200001")));
    EXPECT_THAT(Sent(), IsEmpty());
}

TEST_F(Games, CardsThatArePaidForAreNotLeftWithoutAQuestion) {
    Open(kCards);
    Pay("Readme/Btn_close_s");
    Tap("BackGround/Btn_close_s");  // before the server has started the play
    // The payment has left already, so closing the window has to ask first, or the play would be
    // lost by a slip of the finger.
    EXPECT_EQ(Sent(), Only(71, kCards, 1));
    EXPECT_TRUE(Form<CUI_WarningMsgForm>()->Visible());
}

TEST_F(Games, TheClawFinishesItsGrabBeforeTheServerClosesIt) {
    Open(kClaw);
    Pay("Btn_Play");
    Tap("Btn_Down");
    // The server closes the game while the claw is on its way down. The grab still has to be sent
    // and its prize shown; the goodbye waits until the catch window has gone.
    Receive(57, 2);
    Wait(2.6);
    EXPECT_EQ(Sent(), Only(71, kClaw, 1, 0));
    Receive(71, kClaw, Out().Write<uint8_t>(3).Write<int32_t>(kBun).Write<uint8_t>(2, 1));
    EXPECT_TRUE(Shown("Form_Catch"));
    EXPECT_THAT(Told(), IsEmpty());
    Wait(2.2);
    EXPECT_FALSE(Shown("Form_Catch"));
    EXPECT_THAT(Told(), ElementsAre(StartsWith("#12000182#40050")));
    EXPECT_EQ(Sent().front(), Message(57, 1, Fields(0)));
}

TEST_F(Games, TheClawHoldsTheNearestDollFirmlyOnlyNearItsMiddle) {
    Open(kClaw);
    const auto sheet = std::make_shared<Atlas::Sheet>();
    sheet->pictures = {{.name = "Doll", .width = 50, .height = 50}};
    // Finds the pictures by name, so it has to run after they are set and before a sprite asks for
    // "Doll".
    sheet->BuildIndex();
    const auto atlas = SceneObject::Create("Atlas")->Add<Atlas>();
    atlas->SetSheet(sheet);
    for (const int number : {3, 4}) {  // the others have no picture
        const auto doll = Find("DollMachine" + std::to_string(number))->Get<CNpcAction>();
        doll->RoleSprite()->SetAtlas(atlas);
        doll->RoleSprite()->SetPicture("Doll");
        doll->SetPosition(number == 3 ? 0 : 30, 80);
    }
    // The claw is 44 wide and the dolls' middles lie at 0 and 30. At 15 both are equally near and
    // the first wins; at 16 the second is nearer, by 14. A hold is firm up to 15 from the middle,
    // loose at 15.5 and still at 40, and gone at 40.5.
    const auto grab = [](float x) {
        const auto hold = Find("Dolls")->Get<CDollManager>()->DoCatchCheck({x - 22, -70, x + 22, -13});
        return hold ? std::to_string(hold->doll + 1) + (hold->look ? " firm" : " loose") : "none";
    };
    EXPECT_EQ((Texts{grab(15), grab(16), grab(-15.5), grab(-40), grab(-40.5)}),
              (Texts{"3 firm", "4 firm", "3 loose", "3 loose", "none"}));
}

TEST_F(Games, TheLampRunsAboutThreeRoundsToItsGoal) {
    // The ring has 20 cells. From 5 to 17 it is 12 ahead plus two rounds, 52 steps; from 17 to 5
    // it is 8 plus three rounds, 68. A goal equal to the start still takes three full rounds.
    for (const auto& [from, to, expected] : {std::array{5, 17, 52}, {17, 5, 68}, {9, 9, 60}, {20, 1, 61}}) {
        RouteLamp lamp(from);
        lamp.RunTo(to);
        RouteLamp skipped = lamp;
        skipped.Skip();
        int steps = 0, skippedSteps = 0;
        // Step() moves the test's time and lamp.Step() says whether the light moved. The skipped
        // copy jumps to the goal in one move and adds nothing on later calls.
        for (; lamp.IsRunning(); Step()) {
            steps += lamp.Step();
            skippedSteps += skipped.Step();
        }
        EXPECT_EQ((std::array{steps, lamp.Cell(), skippedSteps, skipped.Cell()}),
                  (std::array{expected, to, 1, to}));
    }
}

TEST_F(Games, RanksFillTheListOfGoodPrizes) {
    Open(kBoard);
    // Gives the framed cell for each of the six frames by comparing positions, with 0 for a frame
    // that is hidden.
    const auto framed = [] {
        std::vector<int> cells(6);
        for (size_t slot = 0; slot < cells.size(); ++slot)
            for (int cell = 1; cell <= 20; ++cell)
                if (const auto frame = Find("PrizeFrame" + std::to_string(slot + 1));
                    frame->IsActive() && frame->Position() == Find("item" + std::to_string(cell))->Position())
                    cells[slot] = cell;
        return cells;
    };
    // Frame 1 lies on cell 9 with rank 30, frame 2 on cell 3 with rank 40, and so on; cells 2, 4
    // and 8 with ranks 91, 5 and 80 get none. On the second board a lone 31 takes frame 2 and
    // leaves frame 1 empty, so places are not simply filled from the front.
    Deal({61, 91, 40, 5, 90, 60, 70, 80, 30});
    EXPECT_THAT(framed(), ElementsAre(9, 3, 6, 1, 5, 7));
    Deal({0, 31});
    EXPECT_THAT(framed(), ElementsAre(0, 2, 0, 0, 0, 0));
}

TEST_F(Games, ANewBoardIsSeenBeforeItIsPlayedOrChangedForAnother) {
    Open(kBoard);
    Deal({});
    Pay("btn_Start");
    EXPECT_EQ(Sent(), Only(57, 12, 3, 0));
    // Three presses, but one request: the second release finds the first still waiting, and the
    // third comes after the new board has arrived. It was aimed at the old board and must not
    // change one the player has not seen.
    for (const int finger : {0, 1, 2}) Press("btn_Change", finger);
    for (const int finger : {0, 1}) Release(finger);
    Deal({31});
    Release(2);
    EXPECT_EQ(Sent(), Only(57, 12, 1, 0)) << "three quick taps, with no board for the payment";
    Tap("btn_Start");
    EXPECT_EQ(Sent(), Only(71, kBoard, 1, 0));
}

TEST_F(Games, ASeriesOnTheBoardIsLockedDoubledAndGoesOnAfterARefusal) {
    Open(kBoard, 30);
    Deal({});
    Tap("Btn_Five");
    Tap("btn_Lock");
    Pay("btn_Start");
    Tap("btn_Change");
    Tap("btn_Double");
    Tap("Form_WarningMsg/Btn_Confirm");
    EXPECT_EQ(Sent(), (Messages{Message(57, 12, Fields(3, 1)), Message(57, 12, Fields(2, 2))}));
    Receive(57, 12, Fields(2, 1));
    // Five plays at 30, doubled, cost 300, so 299 are refused and 300 are enough.
    Points(299);
    Tap("btn_Start");
    Points(300);
    Tap("btn_Start");
    Tap("btn_Start");
    Receive(71, kBoard, Fields(2));
    EXPECT_EQ(Told(), (Texts{"#1400824", "#1100002", "#1100002"}));
    Tap("btn_Start");
    for (int run = 0; run < 5; ++run) {
        Receive(71, kBoard, Fields(3, 1, 1));
        Wait(5);
    }
    // One play is sent and refused, and the next tap sends it again. Four of the five results then
    // start a further play by themselves: 1 + 1 + 4 = 6.
    EXPECT_EQ(Sent(), Messages(6, Message(71, kBoard, Fields(1, 1))));

    // After a logout the series, the lock and the doubling must be forgotten. The price is 30
    // again, which the 30 points just cover, and the request ends in 0 instead of 1.
    LogOut();
    Points(30);
    Open(kBoard, 30);
    Pay("btn_Start");
    EXPECT_EQ(Sent(), Only(57, 12, 3, 0));
}

}  // namespace
