// The guide's table, what it offers, its routes, and the board of bounties.
#include "client/base/app/Managers.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CMarkDataManager.h"
#include "client/base/data/events/CEveDoorLinkData.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/events/CEventManage.h"
#include "client/events/CUI_BountyForm.h"
#include "client/events/guide/CMissionGuideManager.h"
#include "client/events/guide/CUI_TaskViewForm.h"
#include "client/items/CThing.h"
#include "tests/client/events/SceneTest.h"

namespace {

// Fixture that loads the mark and guide tables and reads the recommended entries back as one
// string, so a test compares the whole offer at once, including what must be absent.
class Guide : public GameTest {
protected:
    // The marks are in place before the guide's text, and message 1, 11 comes when both tables are
    // loaded. Mark 1000 has words from steps 1, 3 and 99 on; mark 1001 is tied to bit 9.
    void Start(const std::string& table) {
        Load(DataMgrs::MarkData, {COneMarkData{.ID = 1000, .Desc = TableText("#01one#03three#99end")},
                                  COneMarkData{.ID = 1001, .BitID = 9}});
        DataMgrs::MissionGuideData->LoadDataFromTextResource(table);
        Receive(1, 11);
    }
    std::string Offered() {
        // The list follows changes only as frames pass, so each reading takes two steps first. An
        // entry reads as title, description and number of click actions, as in "a:words:1;".
        Step(2);
        std::string all;
        for (const auto* entry : Manager<CMissionGuideManager>()->CurrGuideList(GuideKind::Recommended))
            all += fmt::format("{}:{}:{};", entry->Title(), entry->Curr_Desc(),
                               entry->GetCurrentClickDo().size());
        return all;
    }
};

TEST_F(Guide, ConditionsJudgeThePlayer) {
    // A row pairs a condition with whether it holds for the player set up below. A condition that
    // fails must leave no trace in the offer, so a wrong judgement shows up as a missing or an
    // extra serial number.
    const std::pair<const char*, bool> kCases[] = {
        {"玩家等級 20~5", true},
        {"玩家等級>10", false},
        {"玩家金幣>=50", true},
        {"商城點數!=0", false},
        {"道具=5", true},
        {"道具=5 數量>0", false},
        {"沒寵物=5", true},
        {"寵物=5", false},
        {"目前場景=101", true},
        {"目前場景!=101", false},
        {"家具=5", false},
        {"搭乘=0", true},
        {"銀行沒寵=5", true},
        {"銀行寵=5", false},
        {"帳篷沒寵=5", true},
        {"帳篷寵=5", false},
        {"到過=101", false},
        {"標記=1001 步驟=-1", true},
        {"標記=1000 完成=1", false},
        {"標記=1002", false},
        {"玩家等級 10", false}};  // a bad part costs the rest of its line
    Me()->SetLv(10);
    // Exactly 50, so that >=50 is tried at its edge. Level 10 likewise fails >10, yet lies within
    // 20~5, a range written with its larger end first.
    Me()->SetGold(50);
    std::string table, expected;
    int serial = 0;
    for (const auto& [condition, holds] : kCases) {
        // The number serves as serial and as title. The "// why" behind the title belongs to the
        // table's text and must not appear in the offer.
        table += fmt::format("流水號={0}\n{1};;顯示={0} // why\n", ++serial, condition);
        if (holds) expected += fmt::format("{}:#1802001:0;", serial);
    }
    // 65536 is one more than 16 bits can hold; the expected text has no entry for it.
    Start(table + "流水號=65536\n顯示=lost");
    EXPECT_EQ(Offered(), expected);
}

TEST_F(Guide, FollowsTheMissionAndForgetsTheAccount) {
    // Entry 1 needs a step above 0 and takes its words from the mark, except at step 5, which has
    // its own words and a route. Entry 2 has two lines to choose from, one for each completed
    // mark.
    Start(
        "流水號=1\n標記=1000 步驟>0;;顯示=a\n標記說明=1000\n標記=1000 "
        "步驟=5;;說明=words;;導航=101,1,2\n標記說明=1000\n"
        "流水號=2\n標記=1000 完成=1;;顯示=b\n標記=1001 完成=1;;顯示=c");
    EXPECT_EQ(Offered(), "");
    Receive(24, 1, PacketWriter().Write<uint16_t>(1000).Write<uint8_t>(5));
    EXPECT_EQ(Offered(), "a:words:1;");
    // 24, 1 adds to the step and 24, 2 takes away: 5 - 1 = 4 no longer meets the line for step 5,
    // so the route's click goes too, and the mark's words for 3 reach up to 98.
    Receive(24, 2, PacketWriter().Write<uint16_t>(1000).Write<uint8_t>(1));
    EXPECT_EQ(Offered(), "a:three:0;");
    Me()->Mission[1].Quantity = 5;  // nobody has told it, so it doesn't look
    EXPECT_EQ(Offered(), "a:three:0;");
    // Mark 1001 counts as completed through its BitID of 9, which brings up the second line of
    // entry 2.
    Receive(24, 5, PacketWriter().Write<uint16_t>(9).Write<uint8_t>(1));
    EXPECT_EQ(Offered(), "c:#1802001:0;");
    LogOut();
    EXPECT_EQ(Offered(), "");
}

TEST_F(Guide, NoticesAToolThatIsUsedUp) {
    constexpr uint8_t kUsedUp = 2, kInBag = 1;
    Load(DataMgrs::ItemData, {COneItemData{.ID = 5, .FitType = 10}});
    Me()->AddItem(5, 1, {}, 4);
    Start("流水號=1\n道具=5 數量>0;;顯示=a");
    EXPECT_EQ(Offered(), "a:#1802001:0;");
    // The message names the bag and slot 4, where the tool was put, but not the item. Its only
    // piece goes, so the amount is no longer above 0 and the entry has to disappear.
    Receive(23, 140, PacketWriter().Write<uint8_t>(kUsedUp, kInBag, 4));
    EXPECT_EQ(Offered(), "");
}

TEST_F(Guide, OffersItselfOnceItIsReady) {
    ShowMainScreen();
    Step();
    // The main screen alone doesn't bring the button; it needs a table with something to offer.
    EXPECT_FALSE(Shown("Btn_mission"));
    Start("流水號=1\n顯示=a");
    Step(2);
    EXPECT_TRUE(Shown("Btn_mission"));
}

TEST_F(Guide, TakesTheFewestDoorsAndTheSkyOnlyInFlight) {
    std::string links;
    // A door stands at X:from, Y:to, so each place in a route tells which door was taken: {2, {2,
    // 4}} is the one from scene 2 to scene 4.
    const auto link = [&](int from, int to) {
        links +=
            fmt::format("[事件ID]={0}\n原場景位置[X:{0},Y:{1}] 目標場景:[{1}],位置[X:0,Y:0]\n", from, to);
    };
    for (int scene = 1; scene < 30; ++scene) link(scene, scene + 1);
    // A short cut past scene 3, and a way from 1 to 5 through the sky scene 58001.
    link(2, 4), link(1, 58001), link(58001, 5);
    DataMgrs::EveDoorLinkData->LoadDataFromTextResource(links);
    const auto route = [](uint16_t from, uint16_t to, bool flies = false) {
        return gGuideMethods::FindGuidePath(*DataMgrs::EveDoorLinkData, from, {to, {7, 8}}, flies);
    };
    using Route = std::vector<GuidePlace>;
    // On foot the short cut gives three doors, 1-2-4-5, instead of four. The last place is the
    // goal itself, not a door.
    EXPECT_EQ(route(1, 5), (Route{{1, {1, 2}}, {2, {2, 4}}, {4, {4, 5}}, {5, {7, 8}}}));
    // In flight the sky needs two doors, one fewer than the way on the ground.
    EXPECT_EQ(route(1, 5, true), (Route{{1, {1, 58001}}, {58001, {58001, 5}}, {5, {7, 8}}}));
    // Somebody on foot may still be led to a sky scene when it is the goal; he just isn't led
    // through one.
    EXPECT_EQ(route(1, 58001).size(), 2u);
    // Twenty doors and the goal make 21 places. One door more, to scene 26, finds nothing, so
    // twenty is the limit.
    EXPECT_EQ(route(5, 25).size(), 21u);
    EXPECT_EQ(route(5, 26), Route{});
    // Links lead one way only, so there is no way back down the chain.
    EXPECT_EQ(route(5, 1), Route{});
}

using Led = SceneTest;

TEST_F(Led, WhoGoesOtherwiseOnTheWayIsntLedAnyMore) {
    const auto guide = Manager<CMissionGuideManager>();
    DataMgrs::MissionGuideData->LoadDataFromTextResource("流水號=1\n顯示=a;;導航=102,1,2");
    DataMgrs::EveDoorLinkData->LoadDataFromTextResource(
        "[事件ID]=101\n原場景位置[X:900,Y:900] 目標場景:[102],位置[X:1,Y:1]");
    AddNpc(800, 800, {kOnTouch});
    Enter();
    Receive(1, 11);
    Step(2);
    guide->DoUIClickFun(GuideKind::Recommended, 1);
    EXPECT_TRUE(guide->IsLeadingTo(GuideKind::Recommended, 1));
    // A single step as a team member is enough to end the leading, and it doesn't resume when he
    // is on his own again.
    Me()->m_TeamStatus = E_TeamStatus::Member;
    Step();
    Me()->m_TeamStatus = {};
    Step();
    EXPECT_FALSE(guide->IsLeadingTo(GuideKind::Recommended, 1));

    guide->DoUIClickFun(GuideKind::Recommended, 1);
    PutPlayer(800, 800);
    Wait(0.5);
    // The same jump to 300,300 comes twice. The first follows the touch of the NPC at 800,800 and
    // keeps the guide going; nothing accounts for the second, which ends it.
    for (const bool byFerryman : {true, false}) {
        Receive(PacketWriter().Write<uint8_t>(7).Write<int32_t>(kMyId).Write<uint16_t>(101, 300, 300));
        EXPECT_EQ(guide->IsLeadingTo(GuideKind::Recommended, 1), byFerryman);
    }

    Me()->isVender = true;
    guide->DoUIClickFun(GuideKind::Recommended, 1);
    EXPECT_THAT(Told(), testing::ElementsAre("#40039"));
    Step();
    EXPECT_FALSE(guide->IsLeadingTo(GuideKind::Recommended, 1)) << "it doesn't wait until the stall closes";

    Me()->isVender = false;
    guide->DoUIClickFun(GuideKind::Recommended, 1);
    Receive(25, 1, PacketWriter().Write<int32_t>(9));
    EXPECT_FALSE(guide->IsLeadingTo(GuideKind::Recommended, 1)) << "a door would end the trade";
}

TEST_F(Guide, TheBoardOfBountiesAnswersTheMenu) {
    // Starts a menu event, puts the talk's own form away and lets the board answer in its place.
    // The lines are set before the message arrives, because their number differs between the two
    // offers.
    const auto offer = [&](size_t lines) {
        TSurface& menu = Manager<CEventManage>()->SurfaceArray[1];
        menu.Sentence.resize(lines);
        Receive(20, 1,
                PacketWriter().Write<uint8_t>(0, 0, 0, 0, /*menu*/ 6, 7, 0, 0, 1, 0, 0, 0, 0,
                                              /*its number*/ 1, 0));
        Find("se_TalkMsgFormPlus")->SetActive(false);
        Form<CUI_BountyForm>()->SetEventData(menu, {1, 2, 3, 0});
        Step();
    };
    offer(8);
    // Nothing is chosen yet, so this tap only brings a text.
    Tap("Btn_Accept");
    EXPECT_EQ(Told(), std::vector<std::string>{"#2000140"});
    Tap("OneInfo_3");
    Tap("Btn_Accept");
    offer(5);
    Tap("Btn_Renew_2");
    const std::string third = Message(20, 9, PacketWriter().Write<uint8_t>(32));
    // One answer from each offer, the same whether it went out through Accept or through Renew.
    // The tap without a choice has sent nothing.
    EXPECT_EQ(Sent(), (Messages{third, third}));
}

TEST_F(Guide, TheOpenBookFollowsItsMission) {
    Start("");
    Me()->AddMission(1000, 1);
    Form<CUI_TaskViewForm>()->Appear();
    Tap("Form_TaskView/1001");
    EXPECT_EQ(TextOf("TaskSteps"), "one");
    // The mission began at step 1; 1 + 2 = 3 is where the words change to "three". The book isn't
    // opened again, so the open form itself has to follow.
    Receive(24, 1, PacketWriter().Write<uint16_t>(1000).Write<uint8_t>(2));
    Step();
    EXPECT_EQ(TextOf("TaskSteps"), "three");
}

}  // namespace
