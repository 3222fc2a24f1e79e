/*
 * Feeds packets of family 183 to the arena and checks the requests that go out, the rows and texts
 * on the form, and the standing and lists that the manager keeps. Small builders make the
 * payloads, Hear delivers one and lets two frames pass, and Open brings up the form and answers
 * its first ranking request. Sent and Told empty their records when read, so a bare call to either
 * discards what came before the part under test.
 */
#include "client/base/data/CItemDataManager.h"
#include "client/chars/Cplayer.h"
#include "client/hud/HintMarks.h"
#include "client/pvp/arena/CPkManager.h"
#include "client/pvp/arena/CUI_PkForm.h"
#include "engine/draw/Sprite.h"
#include "engine/input/WidgetEvents.h"
#include "engine/widgets/Toggle.h"
#include "tests/client/fixtures/GameTest.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Arena : public GameTest {
protected:
    static CPkManager& Pk() { return *Manager<CPkManager>(); }
    static PacketWriter Bytes(auto... values) { return PacketWriter().Write<uint8_t>(values...); }
    static PacketWriter Ints(auto... values) { return PacketWriter().Write<int32_t>(values...); }
    // "P" and its number, with as many wins.
    static PacketWriter Players(int first, int last) {
        PacketWriter out;
        for (int n = first; n <= last; ++n) {
            // Role numbers start at 1001, clear of the own number and of 99, which stands for
            // somebody else in these tests.
            out.Write<int32_t>(1000 + n, n).Write<uint8_t>(3, 1).Write<int32_t>(444'444'444, 555'555'555);
            out.Write<uint8_t>(40).WriteText({"P" + std::to_string(n)}).Write<uint8_t>(2);
        }
        return out;
    }
    void Hear(int kind, const PacketText& fields) {
        Receive(183, kind, fields);
        Step(2);
    }
    void HearRanking(int total, int ownPlace, int forWhom = kMyId) {
        // The ranking comes in two parts. The first has the own place, the total and at most 100
        // rows, the second has the rest: a total of 250 is split into 1 to 100 and 101 to 250.
        // With a total of 9 the second part is still sent but has no rows, because the loop in
        // Players doesn't run from 101 to 9.
        Hear(7, Bytes(1)
                    .Write<int32_t>(forWhom, ownPlace)
                    .Write<uint16_t>(total)
                    .WriteBytes(Players(1, std::min(total, 100))));
        Hear(7, Bytes(2).Write<int32_t>(forWhom).WriteBytes(Players(101, total)));
    }
    void HearChests(int first, int second, int third) {
        PacketWriter out = Bytes(5);
        // A chest in state 0 is sent with a 0 behind it, one in any other state with a 2.
        for (const int state : {first, second, third})
            out.Write<uint8_t>(state).Write<uint16_t>(state ? 2 : 0);
        Hear(11, out);
    }
    void Open() {
        Form<CUI_PkForm>()->Appear();
        Step(2);
        // Besides checking the two opening requests, this empties the record. The ranking that
        // follows settles request 7, which would otherwise hold back the next one of its kind.
        EXPECT_THAT(Sent(), ElementsAre(Message(183, 9), Message(183, 7)));
        HearRanking(9, 0);
    }
    // "place name" of the rows that show.
    static std::vector<std::string> RowsOf(const std::string& list) {
        std::vector<std::string> rows;
        // Hidden rows are skipped, so a short page gives a short list and callers can compare
        // exactly what is visible.
        for (int n = 1; n <= 5; ++n)
            if (const std::string row = list + "/Row" + std::to_string(n); Shown(row))
                rows.push_back(TextOf(row + "/Label_RankNumber") + " " + TextOf(row + "/Name"));
        return rows;
    }
};

TEST_F(Arena, ReadsTheStanding) {
    // 70'000 is too large for 16 bits and 300 for 8, so a counter that is read or kept too narrow
    // would fail the check below.
    PacketWriter out = Bytes(0).Write<int32_t>(70'000).Write<uint16_t>(300);
    out.Write<uint8_t>(1)
        .Write<uint16_t>(3)
        .Write<uint8_t>(2)
        .Write<uint16_t>(1)
        .Write<uint8_t>(0)
        .Write<uint16_t>(0);
    Hear(3, out.Write<int32_t>(999));
    EXPECT_THAT(Pk().Standing().treasures,
                ElementsAre(ArenaTreasure{1, 3}, ArenaTreasure{2, 1}, ArenaTreasure{}));
    EXPECT_EQ(std::pair(Me()->m_uPKWinNum_Total, +Me()->m_uPKVictoryCount), std::pair(70'000, 300));
    EXPECT_FALSE(Manager<HintMarks>()->All()[HintMarks::InvitePK].active) << "999 isn't in the scene";

    Open();
    Tap("Btn_refuse");
    EXPECT_THAT(Sent(), ElementsAre(Message(183, 17, Bytes(2))));
    // In the first round packet 5 changes the standing, which sets the form back and closes the
    // rules. In the second round the same values arrive again, and the page that the player is
    // reading must stay.
    for (const bool isNews : {true, false}) {
        Tap("Btn_Rule");
        Hear(5, Ints(kMyId, 88).Write<uint16_t>(4).Write<int32_t>(12));
        EXPECT_EQ(Shown("Rule"), !isNews);
    }
    Tap("Btn_PlayerState");
    // These figures are for player 99, so the own labels keep 12 and 88.
    Hear(5, Ints(99, 1).Write<uint16_t>(1).Write<int32_t>(1));
    EXPECT_EQ(TextOf("Label_MyRank") + " " + TextOf("Label_result"), "12 88");
    Hear(18, Ints(99, 31));
    EXPECT_EQ(Pk().GetTotalWinNum(99), 31);
}

TEST_F(Arena, AChoiceThatTheServerRefusesIsTakenBackAndCanBeMadeAgain) {
    Hear(17, Bytes(1));
    Open();
    Tap("Btn_Rule");
    // The second round proves that a refusal also ends the wait: the same tap has to send the same
    // request again.
    for (int i = 0; i < 2; ++i) {
        Tap("ICON_NO");
        EXPECT_THAT(Sent(), ElementsAre(Message(183, 17, Bytes(2))));
        // The request was for 2 and the server answers 1, so the toggle has to jump back to yes.
        Hear(17, Bytes(1));
        EXPECT_TRUE(Find("ICON_YES")->Get<Toggle>()->Value());
    }
    for (const char* choice : {"ICON_NO", "ICON_YES"}) Tap(choice);  // he takes it back himself
    EXPECT_THAT(Sent(), ElementsAre(Message(183, 17, Bytes(2)), Message(183, 17, Bytes(1))));
}

TEST_F(Arena, AJoinIsSentOnceAndEndsWithoutAnAnswer) {
    Open();
    // With no chest free, joining leads through two questions, first about the space and then
    // about the energy. Nothing may be sent until both are confirmed.
    HearChests(1, 2, 3);
    Tap("Btn_Join");
    Tap("Form_SpaceFull_Before/Btn_confirm");
    EXPECT_THAT(Sent(), IsEmpty());
    Tap("Form_EnergyShortage/Btn_confirm");
    // Calls the sender directly while the first join is unanswered; it must not add a second
    // message.
    Pk().SendJoinPkSequence();
    EXPECT_THAT(Sent(), ElementsAre(Message(183, 1, Ints(kMyId))));
    EXPECT_TRUE(Shown("Btn_Cancel"));
    // Just over eight seconds without an answer ends the attempt and shows the lost link.
    Wait(8.1);
    Tap("Info_LostLink/Btn_Dismiss");

    // One chest is free now and packet 12 brings an energy of 4, so the next tap joins without a
    // question.
    HearChests(1, 2, 0);
    Hear(12, Bytes(1, 4));
    Tap("Btn_Join");
    Hear(1, Ints(kMyId));
    // The same wait after an answer must not end anything, for the player is in the queue by then.
    Wait(8.1);
    EXPECT_TRUE(Pk().IsInPkQueue());
    EXPECT_TRUE(Manager<HintMarks>()->All()[HintMarks::SearchingPK].active);
    // Two taps, but one cancel message, as the first is still waiting for its answer.
    Tap("Btn_Cancel");
    Tap("Btn_Cancel");
    EXPECT_THAT(Sent(), ElementsAre(Message(183, 1, Ints(kMyId)), Message(183, 2, Ints(kMyId))));
    Hear(2, Ints(kMyId));
    EXPECT_TRUE(Shown("Btn_Join"));

    Told();
    // The flag stays set for the second call too, yet that call gives the other notice, so
    // m_byTraOrgIdx is tested before isStallPet.
    Me()->isStallPet = true;
    Pk().JoinPkSequence();
    Me()->m_byTraOrgIdx = 1;
    Pk().JoinPkSequence();
    EXPECT_THAT(Told(), ElementsAre("#72178", "#2000023"));
}

TEST_F(Arena, EnergyThatWasBoughtIsNotOfferedAgain) {
    Open();
    Hear(12, Bytes(1, 0));
    for (const char* button : {"Btn_Join", "Btn_recover", "Ask_AddEnergy/Btn_confirm"}) Tap(button);
    // The purchase above is still unanswered when the player opens the question a second time.
    // When the energy and the answer arrive, that question has to close, or a confirmation would
    // buy again.
    for (const char* button : {"Btn_Join", "Btn_recover"}) Tap(button);  // the line is slow
    EXPECT_TRUE(Shown("Ask_AddEnergy"));
    Hear(12, Bytes(1, 10));
    Hear(12, Bytes(4));
    EXPECT_FALSE(Shown("Ask_AddEnergy"));
}

TEST_F(Arena, ChestsOpenAndAreCleared) {
    Load(DataMgrs::ItemData, {COneItemData{.ID = 5, .BoySGID = 77}});
    Open();
    HearChests(1, 2, 0);
    // Box 3 is in state 0 and does nothing. Box 1 is tapped twice here and once more after 20
    // seconds of silence, and all of that makes one request.
    for (const char* box : {"RewardBox_3", "RewardBox_1", "RewardBox_1"})
        Tap(std::string(box) + "/Btn_GetTreasure");
    Wait(20);
    Tap("RewardBox_1/Btn_GetTreasure");  // the server is silent
    EXPECT_THAT(Sent(), ElementsAre(Message(183, 11, Bytes(1))));
    // Slot 1 goes from state 1 to state 2, in which a tap means clearing the chest. The button is
    // therefore held back for a moment, while that of box 2, which didn't change, answers at once.
    Hear(11, Bytes(2, 1, 2));
    EXPECT_TRUE(WidgetEvents::IsTooSoon(Find("RewardBox_1/Btn_GetTreasure"), {}))
        << "a double tap only opens it";
    EXPECT_FALSE(WidgetEvents::IsTooSoon(Find("RewardBox_2/Btn_GetTreasure"), {})) << "the next one opens";
    // The chest gives three of item 5, hence the three children that fly out. Leaving the page and
    // returning must remove them instead of leaving them on the box.
    Hear(11, Bytes(6, 1, 1).Write<uint16_t>(5).Write<uint8_t>(3));
    EXPECT_EQ(Find("RewardBox_1/Btn_GetTreasure")->Get<Sprite>()->Picture(), "reward_00002_02");
    const auto flying = Find("RewardBox_1/PumpItemParent");
    EXPECT_EQ(flying->ChildCount(), 3);
    Tap("Btn_Rule");
    Tap("Btn_PlayerState");
    EXPECT_EQ(flying->ChildCount(), 0);

    // Box 2 is in state 2, so its tap asks before anything is sent, and the confirmed request
    // carries the slot.
    Tap("RewardBox_2/Btn_GetTreasure");
    Tap("Ask_ClearChest/Btn_confirm");
    EXPECT_THAT(Sent(), ElementsAre(Message(183, 11, Bytes(2))));

    // The server clears it while the question stands.
    Tap("RewardBox_1/Btn_GetTreasure");
    Hear(11, Bytes(4, 1).Write<uint16_t>(0).Write<uint8_t>(0));
    EXPECT_FALSE(Shown("Ask_ClearChest"));

    const auto before = Pk().Standing();
    // Slots count from 1 to 3. 0 and 4 lie just outside, and a packet that names them must leave
    // the standing as it was.
    for (const int slot : {0, 4}) Hear(11, Bytes(4, slot).Write<uint16_t>(1).Write<uint8_t>(1));
    EXPECT_EQ(Pk().Standing(), before);
}

TEST_F(Arena, TheLastMinuteIsCountedOnce) {
    // The packet counts in minutes: 125 are 2 hours and 05 minutes.
    Hear(11, Bytes(9, 1).Write<uint16_t>(125));
    EXPECT_EQ(Pk().Standing().resetTime, "自动清除宝箱 : 2小时05分后");
    // The last minute runs in seconds. After 2.2 seconds 58 are left; if the repeated packet had
    // started a second countdown beside the first, two would be taken off each second and 56 would
    // show.
    for (int i = 0; i < 2; ++i) Hear(11, Bytes(9, 1).Write<uint16_t>(1));
    Wait(2.2);
    EXPECT_EQ(Pk().Standing().resetTime, "自动清除宝箱 : 58秒后");
    // By now more than 67 seconds have passed, and the count has to stop at 0.
    Wait(65);
    EXPECT_EQ(Pk().Standing().resetTime, "自动清除宝箱 : 0秒后");
}

TEST_F(Arena, TheRankingTurnsToTheOwnPlace) {
    Open();
    Me()->m_iPkRankToday = 249;
    Tap("Btn_CheckRank");
    EXPECT_THAT(Sent(), ElementsAre(Message(183, 7)));
    EXPECT_TRUE(Shown("NowLoading"));
    // Four rows make a page, so place 249 is on page 63: 248 / 4 is 62, and pages count from 1.
    // The 75 pages in the label don't depend on the 250 players sent.
    HearRanking(250, 249);
    EXPECT_THAT(RowsOf("PKRanking"), ElementsAre("249 P249", "250 P250"));
    EXPECT_EQ(TextOf("PKRanking/Label_Page"), "63/75");
    Tap("PKRanking/Btn_arrow_Left");
    // A ranking addressed to 99 must not replace the rows on the screen.
    HearRanking(3, 1, /*forWhom=*/99);
    EXPECT_THAT(RowsOf("PKRanking"), ElementsAre("245 P245", "246 P246", "247 P247", "248 P248"));
    // There are only two rows, so no page holds place 301 and the list goes back to its first
    // page.
    HearRanking(2, 301);
    EXPECT_THAT(RowsOf("PKRanking"), ElementsAre("1 P1", "2 P2"));

    Tap("Btn_MyRank");
    EXPECT_THAT(Sent(), ElementsAre(Message(183, 8)));
    // The 2 says how many of the players stand above the own place, nearest first: P1 is 300 and
    // P2 is 299. The rest follow below, so P3 is 302.
    Hear(8, Ints(kMyId, 301, 5).Write<uint8_t>(2).WriteBytes(Players(1, 3)));
    EXPECT_THAT(RowsOf("Nearby"), ElementsAre("299 P2", "300 P1", "301 Me", "302 P3"));
    // Nobody can stand above place 1, so the count of 3 is overruled and P8 comes second.
    Hear(8, Ints(kMyId, 1, 5).Write<uint8_t>(3).WriteBytes(Players(8, 8)));
    EXPECT_THAT(RowsOf("Nearby"), ElementsAre("1 Me", "2 P8"));
    Tap("Btn_MyRank");
    // Packet 10 brings no rows but still ends the wait, and a text takes the place of the rank.
    Hear(10, Ints(kMyId));
    EXPECT_FALSE(Shown("NowLoading"));
    EXPECT_EQ(TextOf("Label_Rank"), "#1950012");
}

TEST_F(Arena, TheTwoReviewsKeepTheirOwnPages) {
    Open();
    Tap("Btn_Review");
    Tap("Btn_Guild");
    EXPECT_THAT(Sent(), ElementsAre(Message(183, 26), Message(183, 27)));
    PacketWriter guilds = Bytes(0).Write<int32_t>(kMyId);
    for (int n = 1; n <= 6; ++n)
        guilds.Write<uint32_t>(n)
            .WriteText({"G" + std::to_string(n)})
            .Write<int32_t>(90 - n, 12)
            .Write<uint8_t>(1)
            .WriteText({"chief"});
    // A guild number of 0 ends the list.
    Hear(27, guilds.Write<uint32_t>(0));
    // Goes to the last page that has guilds. With five rows to a page, the sixth guild is alone on
    // page 2, although the label counts 20 pages.
    Tap("Guild_Ranking/Btn_arrow_last");
    // The personal list arrives while the guild list is on its second page and must not turn it
    // back. The score of 84 is 90 - 6.
    Hear(26, Bytes(1).Write<int32_t>(kMyId).Write<uint16_t>(2).WriteBytes(Players(1, 2)));
    EXPECT_THAT(RowsOf("Guild_Ranking"), ElementsAre("6 G6"));
    EXPECT_EQ(TextOf("Guild_Ranking/Row1/Label_Score") + " " + TextOf("Guild_Ranking/Label_Page"), "84 2/20");
    Tap("Btn_personal");
    EXPECT_THAT(RowsOf("personal_Ranking"), ElementsAre("1 P1", "2 P2"));
}

TEST_F(Arena, TodaysRewardWaitsUntilItIsTaken) {
    Load(DataMgrs::ItemData, {COneItemData{.ID = 55164}});
    Me()->m_uPKVictoryCount = 4;
    Me()->Job = E_CareerType{2};
    PacketWriter group = Bytes(1).Write<int32_t>(kMyId).Write<uint8_t>(10);
    for (int n = 1; n <= 10; ++n) {
        group.Write<int32_t>(100 + n).Write<uint16_t>(n).Write<uint8_t>(3, 1).Write<int32_t>(444'444'444,
                                                                                             444'444'444);
        group.Write<uint8_t>(30).WriteText({std::to_string(n)});
    }
    // Ten players are sent, but with Me added only ten rows fit, so the tenth one read is left
    // out. The rest are sorted by wins, and at 4 wins Me comes before the other player with 4. Job
    // is 0 in every row, in the own one too, although Me has 2.
    Hear(13, group);
    std::string order;
    for (const auto& row : Pk().Lists().today.rows) {
        order += row.Name.Typed();
        EXPECT_EQ(row.Job, 0) << row.Name.Typed();
    }
    EXPECT_EQ(order, "98765Me4321");

    Open();
    EXPECT_TRUE(Shown("Form_10PlayerRank")) << "each time";
    Tap("BigConfirm");
    // The form is set back by the new standing, but a result the player has already dismissed must
    // not come up again by itself.
    Hear(5, Ints(kMyId, 88).Write<uint16_t>(4).Write<int32_t>(12));  // the form starts afresh
    EXPECT_FALSE(Shown("Form_10PlayerRank"));
    Hear(13, Bytes(3).Write<int32_t>(kMyId).Write<uint8_t>(6));
    // The second tap falls into the wait for the answer and sends nothing.
    Tap("Btn_GetReward");
    Tap("Btn_GetReward");
    EXPECT_THAT(Sent(), ElementsAre(Message(183, 13, Bytes(3))));
    Hear(13, Bytes(4, 1));
    EXPECT_FALSE(Shown("Form_10PlayerRank"));
    EXPECT_TRUE(Shown("Reward"));
}

TEST_F(Arena, NoRequestWaitsForEver) {
    Load(DataMgrs::ItemData, {COneItemData{.ID = 55164}});
    // Makes six different requests and returns how many of them went out. Reading Sent empties the
    // record, so every call counts only its own.
    const auto askAll = [&] {
        Pk().QuitPkSequence();
        Pk().SendGreenDimondRegainEnergy();
        Pk().RequireGetReward_Pk_10RankToday();
        Pk().RequireTop10RankPlayersInfos();
        Pk().RequireNearByRankInfo();
        Pk().RequireReviewPersonal();
        return Sent().size();
    };
    Open();
    Tap("Btn_ranking");
    EXPECT_EQ(askAll(), 6u);
    // Player 99 leaving the queue must not end the own wait.
    Hear(2, Ints(99));
    // Only the first part has come, with 100 of 101 rows, so the ranking request is still open
    // like the others and the next round sends nothing.
    Hear(7, Bytes(1).Write<int32_t>(kMyId, 0).Write<uint16_t>(101).WriteBytes(Players(1, 100)));
    // The total is already known, so this goes to page 26 (100 / 4 + 1) before its only row has
    // come.
    Tap("PKRanking/Btn_arrow_last");
    EXPECT_EQ(askAll(), 0u);
    // After 16 seconds each of the waits has run out, and all six can be asked again.
    Wait(16);
    EXPECT_FALSE(Shown("NowLoading"));
    Hear(7, Bytes(2).Write<int32_t>(kMyId).WriteBytes(Players(101, 101)));
    EXPECT_THAT(RowsOf("PKRanking"), ElementsAre("101 P101")) << "what comes late still shows";
    Sent();
    EXPECT_EQ(askAll(), 6u);
}

TEST_F(Arena, TheNextAccountInheritsNothing) {
    HearChests(1, 2, 3);
    HearRanking(9, 2);
    Hear(1, Ints(kMyId));
    // This request is left unanswered on purpose. If its wait outlived the logout, the same call
    // for the next account would send nothing.
    Pk().SendGreenDimondRegainEnergy();
    LogOut();
    Sent();
    EXPECT_FALSE(Pk().IsInPkQueue());
    EXPECT_EQ(Pk().Standing(), ArenaStanding());
    EXPECT_THAT(Pk().Lists().top.rows, IsEmpty());
    Pk().SendGreenDimondRegainEnergy();
    EXPECT_THAT(Sent(), ElementsAre(Message(183, 12, Bytes(4))));
}

}  // namespace
