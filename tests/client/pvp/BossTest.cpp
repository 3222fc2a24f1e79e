/*
 * Plays packets of family 189 into the world boss manager and checks fights, rewards, settings and
 * teams. The constructor delivers the rules that everything else counts against, Progress reports
 * the day's fights and damage, and Page delivers one page of the team list. A test calls Open only
 * if it needs the form, since the manager works without it. Sent and Told are emptied by reading,
 * so every check starts from the one before.
 */
#include "client/base/data/CNpcDataManager.h"
#include "client/pvp/boss/CWorldBossManage.h"
#include "engine/resource/Settings.h"
#include "tests/client/social/SocialTest.h"

namespace {

class WorldBoss : public SocialTest {
protected:
    // Three fights are free, two cost 20 points; rewards for 100 and 500 damage.
    WorldBoss() {
        PacketWriter out = Bytes(1, 3, 2).Write<uint16_t>(5, 10, 20).Write<uint8_t>(2);
        out.Write<uint16_t>(33001).Write<uint8_t>(2).Write<uint32_t>(100);
        Receive(189, 7, out.Write<uint16_t>(33002).Write<uint8_t>(1).Write<uint32_t>(500));
    }
    // The setting is stored under the own number, 7, and would reach a later test if it stayed.
    ~WorldBoss() override { Settings::Remove("WorldBossSetting_7"); }
    static CWorldBossManage& Boss() { return *Manager<CWorldBossManage>(); }
    void Open() {
        Receive(20, 61);
        Receive(189, 3, Bytes(1).Write<uint16_t>(900, 109));
        Step(2);
        // The client answers these packets with one request. Checking it here also keeps it out of
        // the lists that the tests compare.
        EXPECT_EQ(Sent(), Messages{Message(20, 6)});
        Receive(20, 8);
    }
    void Progress(int fights, int damage = 0, int taken = 0) {
        // The packet has the rewards taken before the fights and the damage last, which isn't the
        // order of the parameters.
        Receive(189, 4, Ints(1).Write<uint8_t>(taken, 0, fights).Write<uint32_t>(damage));
        Step(2);
    }
    // Teams of four, whose tag is their leader's number.
    void Page(int page, int last, int all, const std::vector<std::array<int, 4>>& teams) {
        PacketWriter out = Bytes(page, last, all);
        for (const auto& team : teams) {
            // Empty seats are 0, and the member count leaves them out: {kMyId, 0, 0, 12} counts 2,
            // and {11} alone counts 1 because the array fills up with zeros.
            out.Write<int32_t>(team[0], 5, 10, 1, 2)
                .Write<uint8_t>(4, 4 - std::ranges::count(team, 0), team[0]);
            for (int seat = 1; seat < 4; ++seat) out.Write<int32_t>(team[seat], 5, 10, 1, 2);
        }
        Receive(189, 13, out);
        Step(2);
    }
};

TEST_F(WorldBoss, TheRankingShowsEachPlayerOnceAndOffersItsRewardWhenAllIsOver) {
    Open();
    Tap("Btn_Ranking_Gray");
    EXPECT_EQ(Sent(), Messages{Message(189, 1)});
    PacketWriter out = Bytes(6);
    // Player 11 comes twice, at places 1 and 3. The later entry replaces the earlier one but keeps
    // its row, so the first row shows 4'000'000'000 - 3, a score that a signed 32-bit number
    // couldn't hold. Five players remain, four to a page, which leaves P7 alone on the second.
    for (int place = 0; const int id : {11, 12, 11, 13, 14, kMyId}) {
        out.Write<uint16_t>(++place)
            .Write<int32_t>(id)
            .WriteText({"P" + std::to_string(id)})
            .Write<uint8_t>(30, 1, 2);
        out.Write<int32_t>(444'444'444, 555'555'555)
            .Write<uint8_t>(3)
            .Write<uint32_t>(4'000'000'000u - place);
    }
    Receive(189, 1, out.Write<uint8_t>(2));
    Step(2);
    EXPECT_EQ(TextOf("parent_PlayerInfoObj1/Label_Score"), "3999999997");
    Tap("Btn_arrow_last");
    EXPECT_EQ(TextOf("parent_PlayerInfoObj1/Name"), "P7");
    EXPECT_FALSE(Shown("parent_PlayerInfoObj2"));
    Tap("Rank_parent/Btn_Reward");
    EXPECT_EQ(Sent(), Messages{Message(189, 5)});
}

TEST_F(WorldBoss, RewardsAreDueInOrder) {
    // The next reward is the one after those taken, and its damage must be reached: 499 with one
    // taken falls short of 500, and 500 is enough. With both taken, no damage makes another one
    // due.
    for (const auto& [damage, taken, due] :
         {std::tuple{99, 0, false}, {100, 0, true}, {499, 1, false}, {500, 1, true}, {900, 2, false}}) {
        Progress(1, damage, taken);
        EXPECT_EQ(Boss().CheckCanGetDmgReward(), due) << damage;
    }
}

TEST_F(WorldBoss, ABoughtFightCountsUntilFightsAreCountedAnew) {
    Open();
    // One fight is bought, so 3 + 1 may be fought. After four none is left, and one of the two
    // purchases is used.
    Receive(189, 15, Bytes(1));
    Progress(4);
    EXPECT_EQ(TextOf("Label_number2"), "0/4");
    EXPECT_EQ(TextOf("Label_number1"), "1/2");
    Tap("Btn_SingleJoin");
    Tap("Btn_Confirm");
    Receive(189, 15, Bytes(2));
    // Both purchases are made and 3 + 2 fights are used up, so this tap is refused at once without
    // a question.
    Progress(5);
    Tap("Btn_SingleJoin");
    EXPECT_EQ(Told(), (Texts{"#1200233", "#1400966"}));
    // The count starts again from 0, and the bought fights must not be carried over: 3 of 3, not
    // 5.
    Progress(0);
    EXPECT_EQ(TextOf("Label_number2"), "3/3");
}

TEST_F(WorldBoss, WhoGetsNoAnswerYetIsntOfferedAnotherFight) {
    Open();
    Progress(3);
    // Brings 100 points, enough for a fight that costs 20.
    Receive(35, 4, PacketWriter().Write<uint32_t>(100).Write<uint8_t>(0).Write<int32_t>(0));
    Tap("Btn_SingleJoin");
    Tap("Btn_Confirm");
    // The purchase has no answer yet. A second question now could lead to paying twice, so the tap
    // must open none.
    Wait(2);
    Tap("Btn_SingleJoin");
    EXPECT_FALSE(Shown("Form_WarningMsg"));
    // The answer ends the wait, and with four of 3 + 1 fights used the second purchase is offered
    // as usual.
    Receive(189, 15, Bytes(1));
    Progress(4);
    Tap("Btn_SingleJoin");
    Tap("Btn_Confirm");
    EXPECT_EQ(Sent(), (Messages{Message(189, 14), Message(189, 14)}));
}

TEST_F(WorldBoss, ADoubleTapIsOneQuickFight) {
    Open();
    Boss().OneClickSingleChallenge = true;
    Tap("Btn_SingleJoin");
    Wait(1);
    Tap("Btn_SingleJoin");
    EXPECT_EQ(Sent(), Messages{Message(189, 22)}) << "the answer is still to come";
    Wait(1);
    Receive(189, 22, Bytes(1));
    // Two fingers hold the button. The first release sends the request and its answer comes before
    // the second release, which must not count as a new tap although nothing is being waited for.
    for (const int finger : {0, 1}) Press("Btn_SingleJoin", finger);
    Release();
    Receive(189, 22, Bytes(1));
    Release(1);
    EXPECT_EQ(Sent(), Messages{Message(189, 22)}) << "the answer was quicker than the finger";
    for (int refused = 0; refused < 2; ++refused) {
        Wait(1);
        Tap("Btn_SingleJoin");
        EXPECT_EQ(Sent(), Messages{Message(189, 22)});
        // A refusal has to end the wait as an answer does, or the tap in the second round would
        // send nothing.
        Receive(189, 9, Bytes(11));
    }
    // One free fight is left. The first finger uses it and the count rises to 3 before the second
    // is lifted, which would then be a tap on a fight that costs points.
    Progress(2);
    Wait(1);
    for (const int finger : {0, 1}) Press("Btn_SingleJoin", finger);
    Release();
    Receive(189, 22, Bytes(1));
    Progress(3);
    Release(1);
    EXPECT_FALSE(Shown("Form_WarningMsg")) << "another fight would cost points";
}

TEST_F(WorldBoss, TheSettingChangesOnlyWhenThePlayerEditsIt) {
    Settings::Set("WorldBossSetting_7", "2,True,5");
    Progress(1);
    Open();
    // Nothing has been edited, so looking at another tab must not bring up the question about
    // saving.
    Tap("Btn_Reward_Gray");
    EXPECT_FALSE(Shown("Form_WarningMsg"));
    Tap("Btn_Setting_Gray");
    Tap("Icon_50/ICON_YES");
    Tap("Btn_Ranking_Gray");
    // Cancelling drops the edit. The round through the tabs that follows would bring the question
    // again if the edit were still remembered.
    Tap("Form_WarningMsg/Btn_Cancel");
    for (const char* tab : {"Btn_Reward_Gray", "Btn_Setting_Gray", "Btn_Ranking_Gray", "Btn_Setting_Gray"}) {
        Tap(tab);
        EXPECT_FALSE(Shown("Form_WarningMsg")) << tab;
    }
    Tap("Icon_50/ICON_YES");
    // 300 is cut to the fights that are left without buying: 3 free less 1 fought is 2, the last
    // number of the stored text.
    Type("Icon_Auto/box", "300");
    Tap("Btn_Reward_Gray");
    Tap("Btn_Confirm");
    EXPECT_EQ(Settings::GetString("WorldBossSetting_7"), "1,True,2");

    Boss().AfterBossFight();
    Wait(2.1);
    EXPECT_EQ(Told(), Texts{"#1400930"});  // it would have gone on, in the boss's scene
    // No free fight remains, so the series ends although the setting still says to go on.
    Progress(3);
    EXPECT_FALSE(Boss().CheckContinueFight());
}

TEST_F(WorldBoss, OnlyAFightAloneIsFollowedByAnotherUnlessThePlayerActsMeanwhile) {
    Open();
    // The three actions need one common type, because the tuples in the list below must be alike
    // and every lambda has a type of its own.
    const std::function<void()> nothing = [] {}, switchesOff = [] { Boss().SetSettingInfo({}); },
                                fights = [] { Boss().IntoBossFight(); };
    for (const auto& [asTeam, acts, goesOn] : {std::tuple{false, nothing, true},
                                               {true, nothing, false},
                                               {false, switchesOff, false},
                                               {false, fights, false}}) {
        Boss().SetSettingInfo({0, /*continues*/ true, 2});
        Page(1, 1, 1, {{kMyId, 11}});  // who waits in a team may go on alone
        Boss().OnFightBegins(asTeam);
        Boss().AfterBossFight();
        // The next fight follows about two seconds after the last. The player acts in the middle
        // of that pause, the notices so far are thrown away, and the remaining 1.1 seconds show
        // whether the series went on.
        Wait(1);
        acts();
        Told();
        Wait(1.1);
        EXPECT_EQ(Told(), goesOn ? Texts{"#1400930"} : Texts{});  // the boss is in another scene
    }
}

TEST_F(WorldBoss, FightsInARowAreNoMoreThanAskedForWhenMidnightComesBetweenThem) {
    Progress(2);
    Boss().SetSettingInfo({0, /*continues*/ true, 1});
    // The count falls from 2 to 0 after the series was set. Its start has to move along: measured
    // from the old 2, the one fight that follows would give 1 - 2 = -1, and the series would run
    // on beyond the one asked for.
    Progress(0);
    EXPECT_TRUE(Boss().CheckContinueFight());
    Progress(1);
    EXPECT_FALSE(Boss().CheckContinueFight());
}

TEST_F(WorldBoss, TheSearchForANewTeamEndsAfterOneRound) {
    Receive(189, 9, Bytes(4));
    Messages asked;
    // None of these pages holds the own number. The search asks for pages 1 and 2 once each and
    // then gives up; without that end, each page that arrives would cause another request.
    for (const int page : {2, 1, 2, 1, 2}) {
        Page(page, 2, 5, {{11}});
        for (const auto& message : Sent()) asked.push_back(message);
    }
    EXPECT_EQ(asked, (Messages{Message(189, 13, Bytes(1)), Message(189, 13, Bytes(2))}));
}

TEST_F(WorldBoss, TheOwnTeamIsFollowedToAnotherPageWhileTheListStaysWhereItIs) {
    Page(1, 2, 5, {{kMyId}, {11}, {12}, {13}});
    Sent();
    // The second round, with another mate, shows that the team is looked up anew each time and not
    // only once.
    for (const int mate : {12, 14}) {
        Receive(189, 16);
        EXPECT_EQ(Sent(), Messages{Message(189, 13, Bytes(1))});
        // The own team isn't on page 1 any more, so the client goes on to page 2 by itself. That
        // page updates only the own team; the list that the player is looking at still starts with
        // leader 21.
        Page(1, 2, 8, {{21}, {22}, {23}, {24}});
        EXPECT_EQ(Sent(), Messages{Message(189, 13, Bytes(2))});
        Page(2, 2, 8, {{kMyId, mate}, {11}, {15}, {13}});
        EXPECT_EQ(Boss().teams.Mine()->members.at(1).iPID, mate);
        EXPECT_EQ(Boss().teams.List().teams.front().LeaderID(), 21);
        EXPECT_EQ(Sent(), Messages{});
    }
}

TEST_F(WorldBoss, TeamsAreJoinedLeftAndLed) {
    Load(DataMgrs::NpcData, {COneNpcData{.Name = TableText("[FF0000]ox"), .ID = 900}});
    Meet(12);
    Open();
    Tap("Btn_TeamJoin");
    EXPECT_EQ(Sent(), Messages{Message(189, 13, Bytes(0))});
    Page(1, 0, 6, {{11}, {12}, {13}, {14}, {15}, {16}});
    // Leader 11 was never met, so a dash stands for the name. The colour tag in front of the
    // boss's name isn't shown.
    EXPECT_EQ(TextOf("Team1/Name") + TextOf("Team1/Lab_Title"), "—ox");
    EXPECT_FALSE(Shown("Team5"));
    // Two taps send one join, with the team's tag and its leader's number, both 12 here.
    for (int i = 0; i < 2; ++i) Tap("Team2/Btn_Join");
    // Code 6 confirms the join. The own player appears in seat 2 at once, while page 1 is only
    // being asked for.
    Receive(189, 9, Bytes(6));
    Step();
    EXPECT_EQ(Sent(), (Messages{Message(189, 11, Bytes(12).Write<int32_t>(12)), Message(189, 13, Bytes(1))}));
    EXPECT_EQ(TextOf("Seat2/Name"), "Me");
    Receive(189, 9, Bytes(8));
    Step();
    EXPECT_TRUE(Shown("ChallengeBOSSList"));

    // With nine teams and four to a page, page 3 has room for one, so the second team sent gets no
    // row. Empty seats are closed up: player 12 was sent in the last seat but is kicked from seat
    // 2.
    Page(3, 3, 9, {{kMyId, 0, 0, 12}, {13}});
    EXPECT_FALSE(Shown("Team2"));
    Tap("Team1/Btn_View");
    Sent();
    for (const char* button : {"Seat2/Btn_Kick", "Btn_DoTeamFight", "Btn_Disband"}) Tap(button);
    EXPECT_EQ(Sent(), (Messages{Message(189, 18, Bytes(kMyId).Write<int32_t>(12)),
                                Message(189, 17, Bytes(kMyId)), Message(189, 19, Bytes(kMyId))}));
}

}  // namespace
