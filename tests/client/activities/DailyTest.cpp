/*
 * Plays the server and the player at once against the daily activities: packets and taps go in,
 * and the tests compare what comes out as messages, told texts, chat lines and visible widgets. A
 * packet is named by two numbers and its body is written field by field, so the order and width of
 * the writes are the wire format under test. Time passes through Step and Wait, which is why many
 * checks step first. Sent() and Told() hand over what has gathered since their last call, so a
 * bare call clears the way for the next check. One base fixture loads items and a mark; the quiz,
 * check-in and timetable fixtures build on it.
 */
#include "client/activities/CActivityExchangeManage.h"
#include "client/activities/CActivityListManage.h"
#include "client/activities/gifts/CCheckinManage.h"
#include "client/activities/gifts/COnlineLotteryManager.h"
#include "client/activities/gifts/CUI_CheckinForm.h"
#include "client/activities/gifts/CUI_LotteryForm.h"
#include "client/activities/sky/CFireWorksManager.h"
#include "client/activities/sky/COneFireWorks.h"
#include "client/activities/sky/CStarSystemManager.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CMarkDataManager.h"
#include "client/base/types/OleDate.h"
#include "client/chars/Cplayer.h"
#include "client/events/CEventManage.h"
#include "client/hud/HintMarks.h"
#include "client/hud/TSe_TalkMsgFormPlus.h"
#include "client/items/CThing.h"
#include "client/pvp/hub/CUI_DuplicationForm.h"
#include "client/shop/mall/CUI_Shop.h"
#include "client/social/chat/ChatBuffer.h"
#include "engine/core/World.h"
#include "engine/input/WidgetEvents.h"
#include "engine/resource/Config.h"
#include "engine/resource/Resources.h"
#include "engine/resource/Settings.h"
#include "tests/client/fixtures/GameTest.h"
#include "tests/engine/TestFolder.h"

namespace {

using Texts = std::vector<std::string>;

// Narrows each value to one byte and returns the writer, so that wider fields and texts can be
// chained on. A number above 255 has to go through a wider Write instead.
template <class... Values>
PacketWriter Bytes(Values... values) {
    return PacketWriter().Write<uint8_t>(values...);
}

class Daily : public GameTest {
protected:
    static constexpr uint16_t kCake = 33003, kStamp = 36250;

    Daily() {
        Load(DataMgrs::ItemData, {COneItemData{.ID = kCake}, COneItemData{.ID = kStamp}});
        Load(DataMgrs::MarkData, {COneMarkData{.ID = 12051, .BitID = 1}});
        // The setting holds the last day on which the check-in form opened by itself. A check-in
        // test leaves 4 there, and a later run that found it would take day 4 for already shown.
        Settings::Remove("CheckinID_7");
    }
    // Copies the chat without emptying it, so the expected lists must also hold the lines that
    // came earlier in the same test.
    static Texts Chat() {
        Texts lines;
        for (const auto& line : Manager<ChatBuffer>()->ChatListBuff()) lines.push_back(line.text);
        return lines;
    }
};

class Quiz : public Daily {
protected:
    // The one-byte message 3 begins a quiz; a test below sends it again to show that a second quiz
    // starts with fresh state.
    Quiz() { Receive(57, 8, Bytes(3)); }
    // Sends a question numbered 0x1234 with four answers. The client's reply has to carry that
    // number back, low byte first, which is why the tests expect 0x34, 0x12 at its end.
    void Question(const std::string& text) {
        PacketWriter out = Bytes(1).Write<uint16_t>(0x1234).WriteText({text});
        for (const char* answer : {"a", "b", "c", "d"}) out.WriteText({answer});
        Receive(57, 8, out);
        Step();
    }
};

// After one answer further taps are swallowed until message 11 arrives. Sent() is emptied by the
// first check, so the second sees just the answer given after the permission.
TEST_F(Quiz, TakesOneAnswerUntilTheServerAllowsAnother) {
    Question("Why?");
    Tap("Choose_2");
    Tap("Choose_3");
    EXPECT_EQ(Sent(), Messages{Message(57, 8, Bytes(3, 2, 0x34, 0x12))});
    Receive(57, 8, Bytes(11));
    Tap("Choose_3");
    EXPECT_EQ(Sent(), Messages{Message(57, 8, Bytes(3, 3, 0x34, 0x12))});

    // The result names 1 as the right answer, so the player's last answer, 3, gets the wrong mark.
    Receive(57, 8, Bytes(5, 1, 4, 2));
    Step();
    EXPECT_TRUE(Shown("Choose_1/Icon_correct") && Shown("Choose_3/Icon_incorrect"));
    EXPECT_TRUE(Shown("Life3") && !Shown("Life2"));

    Question("And now?");  // while the result still shows
    // The new question came while the marks of the last result were up. It has to wait for them to
    // go, and by now it has taken their place with its clock standing at 8.
    Wait(3.5);
    EXPECT_TRUE(Shown("Question_parent") && !Shown("Choose_1/Icon_correct"));
    EXPECT_TRUE(Shown("Time8") && !Shown("Time7"));
}

// The press belongs to the first question and the release falls into the second. Counting it would
// answer a question the player has not read.
TEST_F(Quiz, ATapThatANewQuestionHasOvertakenAnswersNothing) {
    Question("Why?");
    Press("Choose_2");
    Question("And now?");
    Release();
    EXPECT_EQ(Sent(), Messages());
}

TEST_F(Quiz, TheHighlightFollowsThePointerUntilThePlayerHasAnswered) {
    // Joins the numbers of the lit answers, so two highlights at once would give a text like "23"
    // and fail, and none gives an empty one.
    const auto litOver = [&](std::string_view path) {
        WidgetEvents::Hover(Find(path));
        Step();
        std::string lit;
        for (const std::string answer : {"1", "2", "3", "4"})
            if (Shown("Choose_" + answer + "/Icon_Focus")) lit += answer;
        return lit;
    };
    Question("Why?");
    // A braced list is evaluated from left to right, so the pointer really goes from answer 2 to 3
    // and then off the answers. Plain function arguments would not promise that order.
    EXPECT_EQ((Texts{litOver("Choose_2"), litOver("Choose_3"), litOver("Btn_Exit")}), (Texts{"2", "3", ""}));
    Tap("Choose_1");
    // Once answer 1 is given, the highlight stays on it although the pointer is over 4.
    EXPECT_EQ(litOver("Choose_4"), "1");
}

TEST_F(Quiz, WhoIsOutOnlyWatchesAndBeginsAfreshNextTime) {
    Question("Why?");
    // The miss is shown first; the sign for being out comes with the next question, which arrives
    // as message 7 without answers to choose from.
    Receive(57, 8, Bytes(5, 1, 0, 3));
    EXPECT_TRUE(Shown("Icon_miss") && !Shown("Icon_gameover"));
    Receive(57, 8, Bytes(7).WriteText({"How?"}));
    EXPECT_EQ(TextOf("Question_parent/Question"), "How?");
    EXPECT_TRUE(Shown("Icon_gameover") && !Shown("Choose"));

    Receive(57, 8, Bytes(9));
    // Two names give two ranked lines, "#300961" and "#300962" with the rank as last digit of the
    // first part. The 200 before them does not appear in the chat.
    Receive(57, 8, Bytes(10, 200).WriteText({"Ann"}).WriteText({"Bob"}));
    EXPECT_EQ(Chat(), (Texts{"#72280", "#300961#30097#80201Ann", "#300962#30097#80201Bob"}));
    // A new quiz must drop the state of being out, or the player would go on as a mere onlooker.
    Receive(57, 8, Bytes(3));
    EXPECT_TRUE(Shown("Life1") && !Shown("Icon_gameover"));
}

// Two reasons keep the form closed, and they last differently: a fight holds it back while it goes
// on, so the next question afterwards opens it, whereas leaving through the exit button holds for
// the questions that follow.
TEST_F(Quiz, ComesBackAfterAFightWithTheNextQuestionUnlessThePlayerHasLeft) {
    Me()->SetWar_Style(E_WarType::War_Server);
    UIHandle::DisappearAllCanCloseForm();
    Question("Who strikes?");
    EXPECT_FALSE(Shown("Form_Conundrum"));
    Me()->SetWar_Style(E_WarType::War_None);
    Question("Who is left?");
    EXPECT_EQ(TextOf("Question_parent/Question"), "Who is left?");
    Tap("Btn_Exit");
    Question("Who is late?");
    EXPECT_FALSE(Shown("Form_Conundrum"));
}

class Checkin : public Daily {
protected:
    // Gives check-ins 1 to 8 and 32 a reward of one cake. The gap from 9 on is used below for a
    // player with nothing to collect. The closing 0 is the length of a second reward list, here
    // empty.
    Checkin() {
        PacketWriter out = Bytes(1, 9);
        for (const int checkin : {1, 2, 3, 4, 5, 6, 7, 8, 32})
            out.Write<uint8_t>(checkin).Write<uint16_t>(kCake).Write<uint8_t>(1);
        Receive(1, 30, out.Write<uint8_t>(0));
    }
    // Reports how many check-ins are made, whether today's is among them, and today's day number,
    // followed by the id of the player concerned.
    static void State(int count, bool done, int day) {
        Receive(1, 30, Bytes(2, count).Write<bool>(done).Write<uint8_t>(day).Write<int32_t>(kMyId));
    }
    // Sets the bit that the base fixture's mark data refers to, then closes the form in case that
    // opened it, so that later visibility checks start from a closed form.
    static void Arrive() {
        Me()->SetBitMission(1, 1);
        Form<CUI_CheckinForm>()->Disappear();
    }
};

TEST_F(Checkin, OpensOnceADayAndNotInAFight) {
    const auto checkin = Manager<CCheckinManage>();
    // Asks for the automatic opening and closes the form again before returning, so one call
    // cannot make the next one look successful.
    const auto opens = [&] {
        checkin->OpenFormIfDue();
        const bool visible = Form<CUI_CheckinForm>()->Visible();
        Form<CUI_CheckinForm>()->Disappear();
        return visible;
    };
    State(1, false, 3);
    EXPECT_FALSE(opens());  // the player has yet to arrive
    Arrive();
    EXPECT_EQ(Manager<HintMarks>()->All()[HintMarks::Checkin].count, 1);
    Me()->SetWar_Style(E_WarType::War_Guest);
    State(1, false, 4);
    EXPECT_FALSE(Form<CUI_CheckinForm>()->Visible());
    // The war style is still set here, yet the direct call opens the form. So the fight that kept
    // it closed when the packet came has not used up the opening for day 4.
    EXPECT_TRUE(opens());
    State(1, false, 4);
    EXPECT_FALSE(opens());
    EXPECT_EQ(Settings::GetInt("CheckinID_7"), 4);
    // Eight check-ins are made, so the ninth is next, and the reward list has no entry for 9.
    State(8, false, 9);
    EXPECT_FALSE(opens());  // no reward waits
}

TEST_F(Checkin, OffersToMakeUpOnlyForDaysBeforeToday) {
    Form<CUI_CheckinForm>()->Appear();
    // On day 8 there are 7 days before today. Five check-ins leave a gap and 7 leave none. With
    // today's included, 7 cover just 6 earlier days, so one can be made up, while 8 cover them
    // all.
    for (const auto& [count, done, offered] :
         {std::tuple{5, false, true}, {7, false, false}, {7, true, true}, {8, true, false}}) {
        State(count, done, 8);
        EXPECT_EQ(Shown("Btn_resign"), offered) << count << done;
    }
    State(5, false, 8);
    // The second tap comes 5 seconds after the first, while that request is still waiting, so it
    // must not send another.
    for (int i = 0; i < 2; ++i) Tap("Btn_daily"), Wait(5);
    EXPECT_EQ(Sent(), Messages{Message(1, 30, Bytes(3))});

    Receive(1, 30, Bytes(5).Write<int32_t>(0, 2));
    const auto makeUp = [this] { Tap("Btn_resign"), Tap("Form_WarningMsg/Btn_Confirm"); };
    Receive(1, 30, Bytes(4, 0));
    makeUp();
    Wait(20);  // the server is silent
    makeUp();
    Receive(1, 30, Bytes(4, 1));
    makeUp();
    // Three make-ups are confirmed and one message goes out. The 20 silent seconds are longer than
    // the 16 that end a daily request in the next test, but they do not let a second make-up
    // through.
    EXPECT_EQ(Sent(), Messages{Message(1, 30, Bytes(4))});
    Receive(1, 30, Bytes(4, 31));
    Tap("Btn_resign");
    EXPECT_EQ(Told(), (Texts{"#1400926", "#1400922"}));
}

TEST_F(Checkin, BothRewardsOfADayMustFitIntoTheBag) {
    // Fills both reward lists for check-in 6: the first holds two cakes, the second one stamp.
    // Each list is a length followed by entries of check-in number, 16-bit item and amount.
    Receive(
        1, 30,
        Bytes(1, 1, 6).Write<uint16_t>(kCake).Write<uint8_t>(2, 1, 6).Write<uint16_t>(kStamp).Write<uint8_t>(
            1));
    // Five check-ins are made, so the sixth, the one with two rewards, is next.
    State(5, false, 8);
    Form<CUI_CheckinForm>()->Appear();
    // The stack in slot 1 can grow to 50. With 48 cakes both new ones fit there and the stamp
    // needs one free cell. With 49 one cake is left over, so cake and stamp need a cell each, and
    // one free cell is too few.
    const struct {
        int cakes, freeCells;
        bool fits;
    } kCases[] = {{48, 0, false}, {48, 1, true}, {49, 1, false}, {49, 2, true}};
    for (const auto& [cakes, freeCells, fits] : kCases) {
        Me()->Thing[1]->Refill(kCake, cakes, {});
        // Fills the other slots with full stacks, so a stamp cannot slip into a started one, and
        // empties the last freeCells of them: for 2 these are slots 49 and 50.
        for (int slot = 2; slot <= 50; ++slot)
            Me()->Thing[slot]->Refill(kStamp, slot <= 50 - freeCells ? 50 : 0, {});
        Tap("Btn_daily");
        EXPECT_EQ(Sent(), fits ? Messages{Message(1, 30, Bytes(3))} : Messages()) << cakes << freeCells;
        EXPECT_EQ(Told(), fits ? Texts() : Texts{"#80335"});
        Wait(16);  // the request ends by itself
    }
}

TEST_F(Daily, TheLotteryCountsDownToZeroWhileThereIsRoomForADraw) {
    // These dates count in days, so World::Time() is divided by the 86400 seconds of a day. The
    // calendar then moves exactly as fast as the test's steps.
    OleDate::UseClock([] { return 45000 + World::Time() / 86400; });
    const auto lottery = Manager<COnlineLotteryManager>();
    Step();
    // Time is perDraw minus gathered, in minutes, and a new count starts one second short. 120
    // steps take 2 seconds more: 10 - 9 minutes leave 60 - 3 = 57. A perDraw of 0 gives three
    // hours, and 11 gathered of 10 stops at 0 instead of going below. With three draws in hand the
    // count stands still, so just the first second is missing.
    const struct {
        int draws, perDraw, gathered, secondsLeft;
    } kCases[] = {{0, 0, 0, 3 * 3600 - 3}, {2, 10, 9, 57}, {0, 10, 11, 0}, {3, 2000, 0, 2000 * 60 - 1}};
    for (const auto& one : kCases) {
        Receive(122, 1, Bytes(one.draws).Write<uint16_t>(one.perDraw, one.gathered));
        Step(120);
        EXPECT_EQ(lottery->SecondsLeft(), one.secondsLeft);
    }
    // The clock is shared by the tests that follow, so the replacement has to be taken out again.
    OleDate::UseClock({});
    LogOut();
    EXPECT_EQ(lottery->RemainNum(), 0);
}

TEST_F(Daily, ADoubleTapDrawsOnce) {
    Load(DataMgrs::ItemData, {COneItemData{.ID = 10001}});
    Receive(122, 1, Bytes(3).Write<uint16_t>(10, 4));
    Form<CUI_LotteryForm>()->Appear();
    Step(2);
    // The first tap's request is still unanswered when the second comes, and a draw must not be
    // spent twice.
    Tap("Btn_receive");
    Tap("Btn_receive");
    EXPECT_EQ(Sent(), Messages{Message(122, 2)}) << "the answer is still to come";
    Receive(122, 2, PacketWriter().Write<uint16_t>(kCake).Write<uint8_t>(1));
    EXPECT_TRUE(WidgetEvents::Slips(Find("Btn_receive"), {})) << "the answer was quicker than the finger";
}

TEST_F(Daily, ALotteryPrizeShowsUntilTheFormIsClosedHoweverThatIs) {
    const auto win = [] { Receive(122, 2, PacketWriter().Write<uint16_t>(kCake).Write<uint8_t>(1)); };
    // Opens the form and leaves it open, which the ways of closing rely on: the gift button's call
    // is used here to close an open form.
    const auto showsPrize = [this] {
        Form<CUI_LotteryForm>()->Appear();
        Step(2);
        return Shown("item_pic");
    };
    // Each way of closing must forget a prize that was on show and keep one that arrived while the
    // form was closed; the loop checks both for each way.
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"its button", [this] { Tap("Form_loginreward/Btn_Close"); }},
        {"the gift button", [] { Form<CUI_LotteryForm>()->TriggerAppear(); }},
        {"a fight, a journey, the back key", UIHandle::DisappearAllCanCloseForm},
    };
    for (const auto& [way, close] : ways) {
        EXPECT_FALSE(showsPrize());
        win();
        Wait(0.5);
        EXPECT_TRUE(Shown("item_pic"));
        close();
        EXPECT_FALSE(showsPrize()) << way;
        close();
        win();  // he has left before the answer, and has yet to see it
        EXPECT_TRUE(showsPrize()) << way;
        close();
    }
    // An unseen prize waits for the next opening, but it must not wait across a logout.
    win();
    LogOut();
    EXPECT_FALSE(showsPrize());
}

TEST_F(Daily, ADrawDoesNotTurnTheLotterysClockBack) {
    OleDate::UseClock([] { return 45000 + World::Time() / 86400; });
    const auto lottery = Manager<COnlineLotteryManager>();
    Receive(122, 1, Bytes(2).Write<uint16_t>(10, 4));
    Step(30 * 60);
    const int left = lottery->SecondsLeft();
    // The server repeats its 10 and 4, which taken afresh would give 6 minutes less a second, 359.
    // About 30 seconds have passed by now, so the running count has to win.
    Receive(122, 1, Bytes(1).Write<uint16_t>(10, 4));
    EXPECT_EQ(lottery->SecondsLeft(), left);
    // Gathered minutes that fall back to 0 mean a new wait, so this time the count does restart:
    // 10 minutes less the first second.
    Receive(122, 1, Bytes(2).Write<uint16_t>(10, 0));
    EXPECT_EQ(lottery->SecondsLeft(), 10 * 60 - 1);
    OleDate::UseClock({});
}

class Timetable : public Daily {
protected:
    // One activity of the list. The start is a date in days, so the .5 means noon, and day 0 fits
    // whatever day it is.
    struct Entry {
        int index, day = 0, status = 2;
        double start = 45000.5;
        int minutes = 60;
    };
    // No number of entries is sent, so the reader has to go on until the packet ends. Bytes given
    // as rest follow the last entry and can imitate one that breaks off.
    static void List(std::initializer_list<Entry> entries, const PacketText& rest = {}) {
        PacketWriter out = Bytes(3).Write<int32_t>(1);
        for (const Entry& one : entries) {
            out.Write<uint8_t>(one.index, 9, one.day)
                .WriteText({std::to_string(one.index)})
                .Write<double>(one.start);
            out.Write<uint16_t>(one.minutes, 108, 30, 40)
                .Write<uint8_t>(0, one.status)
                .WriteText({"about"})
                .Write<uint8_t>(1);
        }
        Receive(90, 0, out.WriteBytes(rest));
    }
    static Texts Rows() {
        Texts rows;
        for (const rActionInfo& one : Manager<CActivityListManage>()->Today())
            rows.push_back(one.Name + " " + one.StartText() + "-" + one.EndText() + one.StatusText());
        return rows;
    }
};

TEST_F(Timetable, ShowsTodaysActivitiesWithTheirHours) {
    // Activity 11 begins at 23:00 for 60 minutes and must end at 24:00, not 0:00. 12 belongs to
    // another day and 13 is left out by its status 3. 14 starts on a date too large to show, so
    // its hours stay empty, and the three bytes at the end make no row.
    List({{11, 3, 2, 45000 + 23 / 24.0}, {12, 4}, {13, 0, 3}, {14, 0, 7, 1e9}}, Bytes(15, 0, 0));
    EXPECT_EQ(Rows(), (Texts{"11 23:00-24:00#1400236", "14 -"}));
    // The day turns from 3 to 4: activity 11 goes and 12 comes. The same packet changes states, so
    // 13 now shows and 14 no longer does.
    Receive(90, 1, Bytes(0, 4, 200, 2, 2, 2, 4, 3));
    EXPECT_EQ(Rows(), (Texts{"12 12:00-13:00#1400236", "13 12:00-13:00#1400235"}));
}

TEST_F(Timetable, TravelsToWhatWasChosenWhenTheListChangesMeanwhile) {
    List({{11}, {12}});
    Form<CUI_DuplicationForm>()->OpenOn(E_Page::Activity);
    Step(2);
    Tap("Activities/Row2");
    Tap("Btn_TransTo");
    Tap("Activities/Row1");
    Step();
    EXPECT_FALSE(Form<TSe_TalkMsgFormPlus>()->Visible());  // it asked about the other one
    Tap("Btn_TransTo");
    // A question must not outlive the window it was asked from, or a yes during the fight would
    // still send the player off.
    Form<CUI_DuplicationForm>()->Disappear();  // as for a fight
    Step();
    EXPECT_FALSE(Form<TSe_TalkMsgFormPlus>()->Visible());
    Form<CUI_DuplicationForm>()->OpenOn(E_Page::Activity);
    Step(2);
    Tap("Activities/Row2");
    for (const bool stays : {true, false}) {
        Tap("Btn_TransTo");
        // Row 2 was activity 12. The new list moves it to the first place, or drops it in favour
        // of 13, while 11 takes the second. A choice kept by row would travel to 11; kept by
        // activity it goes to 12 or is refused.
        List({{stays ? 12 : 13}, {11}});
        // Throws away what was sent before the yes, so the check below sees its effect alone.
        Sent();
        Form<TSe_TalkMsgFormPlus>()->OnClickBtn_OK();
        Step(2);
        EXPECT_EQ(Sent(), stays ? Messages{Message(89, 1, Bytes(12))} : Messages{});
    }
    EXPECT_EQ(Told(), Texts{"#1400239"});
    EXPECT_TRUE(Form<CUI_DuplicationForm>()->Visible());
    // The hub stays open after a refusal and closes when the server answers a journey with 1.
    Receive(90, 2, Bytes(1));
    EXPECT_FALSE(Form<CUI_DuplicationForm>()->Visible());
}

TEST_F(Timetable, HasNoTabsWhenItIsTheOnlyPage) {
    // With dungeons switched off the activities are the only page, and the grid of tabs stays
    // hidden. The form is closed and opened again for each setting.
    for (const bool hasDungeons : {false, true}) {
        Config::Override("develop.dungeons", hasDungeons ? "true" : "false");
        Form<CUI_DuplicationForm>()->Appear();
        Step(2);
        EXPECT_EQ(Shown("Grid_ActivityList"), hasDungeons);
        Form<CUI_DuplicationForm>()->Disappear();
    }
}

TEST_F(Timetable, TravelsToWhatWasChosenLast) {
    List({{11}, {12}});
    const auto list = Manager<CActivityListManage>();
    // Asks about 11 and then 12 with no answer in between. The second question replaces the first,
    // so a single yes travels to 12 and nothing is left to confirm.
    for (const rActionInfo& chosen : list->Today()) list->CheckCanTransTo(chosen);
    Form<TSe_TalkMsgFormPlus>()->OnClickBtn_OK();
    EXPECT_EQ(Sent(), Messages{Message(89, 1, Bytes(12))});
    EXPECT_FALSE(Form<TSe_TalkMsgFormPlus>()->Visible());
    list->CheckCanTransTo(list->Today().back());  // nothing has happened so far
    // The journey to 12 has no answer yet, so a second yes must not send another request.
    Form<TSe_TalkMsgFormPlus>()->OnClickBtn_OK();
    EXPECT_THAT(Sent(), testing::IsEmpty());
}

TEST_F(Timetable, TellsTheFirstReasonAgainstTravelling) {
    List({{11}});
    const auto list = Manager<CActivityListManage>();
    // A copy, so the changed level and kind below do not reach the manager's list. The last reason
    // works the other way round: it changes the list and leaves the copy alone, so the manager
    // must look the activity up again.
    rActionInfo chosen = list->Today().at(0);
    Cplayer& me = *Me();
    // Each comes on top of those before it, and goes before them.
    const std::pair<std::function<void()>, const char*> kReasons[] = {
        {[&] { chosen.byLimitLv = 200; }, "#1400240"},
        {[&] { me.m_TeamStatus = E_TeamStatus::Member; }, "#1200135"},
        {[&] { me.m_bisAutoGather = true; }, "#1200134"},
        {[&] { me.isDoFishing = true; }, "#1200130"},
        {[&] { me.isVender = true; }, "#1200129"},
        {[&] { Manager<CEventManage>()->SetDoingEvent(true); }, "#1400035"},
        {[&] { me.SetWar_Style(E_WarType::War_Guest); }, "#1400025"},
        {[&] { me.m_byTraOrgIdx = 1; }, "#2000024"},
        {[&] { chosen.byKind = 15; }, "#1400391"},
        {[&] { me.SetSceneNum(10065); }, "#1300105"},
        {[&] { Receive(90, 1, Bytes(1, 1)); }, "#1400239"}};
    for (const auto& [arise, text] : kReasons) {
        arise();
        list->CheckCanTransTo(chosen);
        // Some reasons are told at once and others after the yes, so a question that appears is
        // confirmed. In both cases exactly one text may result.
        if (const auto box = Form<TSe_TalkMsgFormPlus>(); box->Visible()) box->OnClickBtn_OK();
        EXPECT_EQ(Told(), Texts{text});
    }
    // Other messages may have gone out along the way; what must be missing is the journey to 11.
    EXPECT_THAT(Sent(), testing::Not(testing::Contains(Message(89, 1, Bytes(11)))));
}

TEST_F(Daily, AnExchangeIsSentOnlyAtThePriceThatWasShown) {
    // Announces 1000 offers but holds one, so the reader must stop at the packet's end. The
    // offer's number is 0x10005, of which the request below carries the low 16 bits, 5 and 0.
    const auto offer = [&](int gold) {
        PacketWriter out =
            PacketWriter().Write<int32_t>(1000, 0x10005).Write<uint16_t>(kCake).Write<uint8_t>(2);
        Receive(75, 200,
                out.Write<uint8_t>(0, 0, 0, 0, 0, 0).Write<int32_t>(gold).Write<uint8_t>(1, 9, 2, 3));
        Step(2);
    };
    Me()->AddGold(100);
    offer(101);
    Form<CUI_DuplicationForm>()->OpenOn(E_Page::exchange);
    Step(2);
    // Clears what opening the page has told and sent, so that the checks see the purchase alone.
    Told();
    Sent();
    Tap("Offers/Row1/Btn_Exchange");
    Tap("ChildUI/Btn_Buy");
    // The price drops to what the player has while the purchase window still shows 101. Buying now
    // must report the change; the window has to be opened again before the purchase goes out at
    // 100.
    offer(100);
    Tap("ChildUI/Btn_Buy");
    EXPECT_EQ(Told(), (Texts{"#90057", "#1700070"}));
    Tap("ChildUI/Btn_Cancel");
    Tap("Offers/Row1/Btn_Exchange");
    Tap("ChildUI/Btn_Buy");
    EXPECT_EQ(Sent(), Messages{Message(75, 200, Bytes(5, 0))});
    Receive(75, 202, Bytes(3, 0, 0, 2));
    Step(2);
    EXPECT_TRUE(Shown("Offers/Row1/Btn_Exchange_Gray"));
}

TEST_F(Daily, AFullBagTakesFurnitureOnlyBesideItsLike) {
    constexpr uint16_t kStool = 39402;
    Load(DataMgrs::ItemData,
         {COneItemData{.ID = kCake},
          COneItemData{.Kind = 30, .ID = kStool, .SizeH = 1, .SizeW = 1, .SizeL = 1, .Evolution = 1}});
    // One offer, number 5, for the stool. The 15 zero bytes fill the rest of its record, from the
    // amount through the price to the last limits.
    Receive(75, 200,
            PacketWriter().Write<int32_t>(1, 5).Write<uint16_t>(kStool).WriteBytes({std::string(15, 0)}));
    for (int slot = 1; slot <= 50; ++slot) Me()->AddItem(kCake, 50, {}, slot);
    const auto exchange = [] {
        const auto model = Manager<CActivityExchangeManage>();
        return model->SendExchangeItem(model->ItemMenu().at(0));
    };
    EXPECT_FALSE(exchange());
    // One stool in the bag is enough to let the exchange through although no cell is free.
    Me()->Thing[9]->Refill(kStool, 1, {});
    EXPECT_TRUE(exchange()) << "the server may send it home";
    EXPECT_TRUE(exchange());
    // The second call also returned true, so the result says that the exchange is allowed, not
    // that a message left.
    EXPECT_EQ(Sent().size(), 1u) << "the first one still waits";
}

TEST_F(Daily, EachExchangeWaitsForItsOwnAnswer) {
    Receive(75, 200,
            PacketWriter()
                .Write<int32_t>(2, 5)
                .Write<uint16_t>(kCake)
                .WriteBytes({std::string(15, 0)})
                .Write<int32_t>(6)
                .Write<uint16_t>(kCake)
                .WriteBytes({std::string(15, 0)}));
    const auto exchange = [this](int place) {
        const auto model = Manager<CActivityExchangeManage>();
        model->SendExchangeItem(model->ItemMenu().at(place));
        return Sent().size();
    };
    EXPECT_EQ(exchange(0), 1u);
    // Answers settle the requests in the order they were sent. Round one sends the second offer
    // beside the waiting first, and its answer frees the first. In round two the second still
    // waits, so 0; that round's answer frees it, and round three sends 1.
    for (const size_t sent : {1u, 0u, 1u}) {
        EXPECT_EQ(exchange(1), sent);
        Receive(23, 6, PacketWriter().Write<uint16_t>(kCake, 1));
        EXPECT_EQ(exchange(1), 0u) << "the goods may be somebody's gift";
        Receive(75, 201, Bytes(1));
    }
}

TEST_F(Daily, ALuckyBagIsLookedIntoWhereItWasTapped) {
    Load(DataMgrs::ItemData, {COneItemData{.Kind = 41, .ID = 40}, COneItemData{.ID = kCake}});
    Receive(75, 200,
            PacketWriter().Write<int32_t>(1, 1).Write<uint16_t>(40).WriteBytes({std::string(15, 0)}));
    const auto answer = [&] {
        EXPECT_THAT(Sent(), testing::Contains(Message(91, 1, Bytes(40, 0, 0))));
        Receive(
            91, 2,
            PacketWriter().Write<uint16_t>(40).Write<uint8_t>(0).Write<uint16_t>(kCake).Write<uint8_t>(1));
        Step(2);
    };
    const auto hub = Form<CUI_DuplicationForm>();
    // The second round shows that the bag's contents close with their window, and that they move
    // from hub to shop and back to wherever the tap was.
    for (int i = 0; i < 2; ++i) {
        hub->OpenOn(E_Page::exchange);
        Step(2);
        EXPECT_FALSE(Shown("LuckyBag"));
        Tap("Offers/Row1/Btn_Picture");
        answer();
        EXPECT_TRUE(Shown("Form_Activity/LuckyBag/Prize1"));
        hub->Disappear();

        Form<CUI_Shop>()->Appear();
        Step(2);
        Form<CUI_Shop>()->OnClickBagItem(40);
        answer();
        EXPECT_TRUE(Shown("Form_Shop/LuckyBag/Prize1"));
        Form<CUI_Shop>()->Disappear();
    }
}

TEST_F(Daily, NoticesKeepWithinTheirMessage) {
    // Three groups, each a count and then names with their lengths. The second is empty. The third
    // claims two billion names and gives its one name the length -1, yet the reader stays inside
    // the packet and takes "C". The number told is that of the names found: 2, 0 and 1.
    Receive(69, 2,
            PacketWriter()
                .Write<int32_t>(2, 1)
                .WriteBytes({"A"})
                .Write<int32_t>(1)
                .WriteBytes({"B"})
                .Write<int32_t>(0, 2'000'000'000, -1)
                .WriteBytes({"C"}));
    Receive(20, 55, Bytes(5).Write<uint16_t>(3).WriteBytes({"Ann"}));
    // This notice has no name behind its first byte and leaves no line in the chat.
    Receive(20, 65, Bytes(5));
    EXPECT_EQ(Chat(), (Texts{" #90351A,B,#903542#90355", " #90352#903540#90355", " #90353C,#903541#90355",
                             "#81105Ann#81107"}));
}

TEST_F(Daily, ContestNoticesGoToTheChatOrFly) {
    // Five codes give two texts; the other three must stay silent instead of telling an empty or
    // wrong one.
    for (const int code : {0, 5, 24, 70, 75}) Receive(69, 1, Bytes(code));
    EXPECT_EQ(Told(), (Texts{"#90350", "#78721"}));
    for (const int code : {1, 74}) Receive(69, 1, Bytes(code));
    EXPECT_EQ(Chat(), (Texts{"#90346", "#78730"}));
}

TEST_F(Daily, FireworksWaitForTheirTemplateUnlessItsDownloadFails) {
    const auto sky = Manager<CFireWorksManager>();
    // With no folders set no template can be found, so the shots asked for next have to wait for a
    // download.
    Resources::SetFolders({});
    for (const uint8_t kind : {1, 1, 2, 3}) sky->SetFireWorks(Me(), kind, 0);
    sky->FailPrefabDownload("FireWorks_Heart");
    // Asked for after the failure, so it is dropped like the waiting one of kind 3, even though
    // the template turns up later.
    sky->SetFireWorks(Me(), 3, 0);

    TestFolder folder;
    for (const std::string name : {"FireWorks_Heart", "FireWorks_Banger"}) {
        folder.Write("late/Prefabs/" + name + ".xml",
                     R"(<object><object name="Fireworks"><TweenPosition duration="1"/></object></object>)");
        Resources::SetFolders({folder.Path("late")});
        sky->AfterPrefabDownload(name);
    }
    std::vector<int> kinds;
    for (const auto& shot : QZ::GameRootObj()->GetAllBelow<COneFireWorks>()) kinds.push_back(shot->BombKind);
    // The waiting shots go off in the order they were asked for, and the two of kind 1 are not
    // merged.
    EXPECT_THAT(kinds, testing::ElementsAre(1, 1, 2));
}

TEST_F(Daily, FinishedFireworksAreShotAgain) {
    const auto shoot = [&](int kind) {
        Receive(23, 148, PacketWriter().Write<int32_t>(kMyId).Write<uint8_t>(kind, 0));
    };
    // Kinds 0 and 5 produce nothing, so two objects are made. The first is done after 2 seconds
    // and the second is not, which gives one to reuse and one to leave alone.
    for (const int kind : {0, 1, 2, 5}) shoot(kind);
    const auto made = QZ::GameRootObj()->GetAllBelow<COneFireWorks>();
    ASSERT_EQ(made.size(), 2);
    Wait(2);
    EXPECT_TRUE(made[0]->IsFinished && !made[1]->IsFinished);
    shoot(1);
    EXPECT_FALSE(made[0]->IsFinished);
    EXPECT_EQ(QZ::GameRootObj()->GetAllBelow<COneFireWorks>().size(), 2);
}

TEST_F(Daily, AStarHoldsNoEventUpWithoutAPictureOrInAFight) {
    // A reference, not a copy, so each check reads the manager's current value.
    const uint8_t& holds = Manager<CEventManage>()->C_Effect_Kind;
    for (const auto& ignored : {Bytes(0, 1), Bytes(30, 1), Bytes(3, 0)}) Receive(15, 20, ignored);
    EXPECT_FALSE(holds);
    // Three ways to release the events: the wait for the picture runs out after 5 seconds, SetStar
    // is called for star 3, or a fight begins, which takes a step to be noticed. The fight comes
    // last because nothing here ends it.
    const std::function<void()> kEnds[] = {[&] { Wait(5.1); },
                                           [] { Manager<CStarSystemManager>()->SetStar("Atlas_Star_3"); },
                                           [&] {
                                               Me()->SetWar_Style(E_WarType::War_Server);
                                               Step();
                                           }};
    for (const auto& end : kEnds) {
        Receive(15, 20, Bytes(3, 1));
        Step();
        EXPECT_TRUE(holds);
        end();
        EXPECT_FALSE(holds);
    }
}

}  // namespace
