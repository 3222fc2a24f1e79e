/*
 * Drives the guild siege through message 187: states and owners, reward chests, scores, joining,
 * results and the making of items. The fixture loads two recipes and gives the player a guild. A
 * test then opens the form with a list of states, plays the server's answers and compares the
 * forms, the texts and the outgoing messages. Much of it is about waiting: a request, a join or a
 * result stays pending until an answer, a time limit or another message ends it.
 */
#include "client/base/app/ServerSettings.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/COrgOccupiedBattleData.h"
#include "client/base/rules/SceneRules.h"
#include "client/hud/HintMarks.h"
#include "client/pvp/siege/COrgOccupiedBattleMgr.h"
#include "engine/resource/Config.h"
#include "tests/client/social/SocialTest.h"

namespace {

class Siege : public SocialTest {
protected:
    // Above 65,535, so a serial cut to 16 bits wouldn't match.
    static constexpr int kMyGuild = 70'000;
    struct State {
        int chests = 0, score = 0, owner = 0, wins = 0, losses = 0;
    };

    Siege() {
        // By the outcomes below, the first recipe costs 1000 gold and five of one material, the
        // second 1 gold and one of item 5.
        DataMgrs::OrgOccupiedBattleData->LoadDataFromTextResource(
            "OpenContinentsNum 5\nIndex 1\nMakingInfo 1 5 1 80 1000 6 5\nMakingInfo 0 6 1 50 1 5 1\n");
        Load(DataMgrs::ItemData, {COneItemData{.ID = 5}, COneItemData{.ID = 6}});
        Manager<ServerSettings>()->SetServerID(201);
        Me()->OrgSerial = kMyGuild;
    }
    static COrgOccupiedBattleMgr& Model() { return *Manager<COrgOccupiedBattleMgr>(); }
    // Sends the states, numbered from 1 by their order, then a 1 or 0 and, after a 1, their
    // owners. With 0 the form has to manage on the scores alone.
    void Open(const std::vector<State>& states, bool withOwners = true) {
        PacketWriter out = Bytes(states.size(), 1);
        for (const State& one : states)
            out.Write<uint8_t>(one.chests).Write<uint16_t>(one.score, one.wins, one.losses);
        out.Write<uint16_t>(withOwners ? 1 : 0);
        for (size_t n = 0; withOwners && n < states.size(); ++n)
            out.Write<uint8_t>(n + 1)
                .Write<uint32_t>(states[n].owner)
                .WriteText({"Guild"})
                .WriteText({"Chief"});
        Receive(187, 1, out);
        Step(2);
    }
};

TEST_F(Siege, ChestsFollowScoreOwnerAndWhatIsTakenAlsoBeforeOwnersAreKnown) {
    Open({{.chests = 1, .score = 70}}, /*withOwners=*/false);
    EXPECT_TRUE(Shown("Reward01_Taken"));
    EXPECT_FALSE(Shown("Reward02"));
    Tap("Reward03");
    EXPECT_EQ(Sent(), Messages{Message(187, 7, Bytes(1, 3))});
    // The 5 has a bit for each chest taken, 1 + 4: the first and the third. Nothing is left to
    // collect, so the hint goes out.
    Receive(187, 7, Bytes(1, 5));
    Step();
    EXPECT_TRUE(Shown("Reward03_Gray"));
    EXPECT_FALSE(Manager<HintMarks>()->All()[HintMarks::SiegeReward].active);

    // Each state probes a limit. Chest 1 isn't due at 9 points in state 1 but is at 10 in state 2;
    // likewise at 29 and 30 in states 4 and 5. Chest 2 goes with owning the state, unless its bit
    // is set, as in state 5. Chest 3, due at 70 above, isn't due at 69.
    Open({{0, 9, kMyGuild}, {0, 10, 8}, {0, 69}, {0, 29}, {2, 30, kMyGuild}});
    std::string due;
    for (int state = 1; state <= 5; ++state, due += ' ')
        for (int chest = 1; chest <= 3; ++chest) due += Model().IsChestDue(state, chest) ? 'x' : '-';
    EXPECT_EQ(due, "-x- x-- x-- --- x-- ");
    EXPECT_TRUE(Manager<HintMarks>()->All()[HintMarks::SiegeReward].active);
    LogOut();
    EXPECT_FALSE(Model().CheckRewardNotGet());
}

TEST_F(Siege, ScoresAreKeptByVersionAndAShorterListLeavesNoRows) {
    Open({{.owner = 8}});
    Tap("Btn_LookScore");
    EXPECT_EQ(Sent(), Messages{Message(187, 2, Bytes(1, 0, 0))});
    // 9, 1 is the version 0x109, low byte first; the state and the number of guilds follow.
    PacketWriter out = Bytes(9, 1, 1, 2);
    out.Write<uint32_t>(8).Write<uint16_t>(300).WriteText({"Them"});
    out.Write<uint32_t>(kMyGuild).Write<uint16_t>(40).WriteText({"Us"});
    out.Write<uint8_t>(1).Write<uint16_t>(2, 40).WriteText({"Us"}).Write<uint8_t>(2);
    out.Write<int32_t>(11).Write<uint16_t>(30).WriteText({"Mate"});
    Receive(187, 2, out.Write<int32_t>(kMyId).Write<uint16_t>(10).WriteText({"Me"}));
    // With a version already held nothing follows the state, and the scores have to stay as they
    // are.
    Receive(187, 2, Bytes(9, 1, 1));  // the same version
    Step(2);
    EXPECT_EQ(TextOf("guild_scorelist/Row1/Label_Score"), "300");
    EXPECT_TRUE(Shown("guild_scorelist/Row2/Own"));
    EXPECT_EQ(TextOf("member_scorelist/Row1/Name"), "Mate");
    EXPECT_EQ(TextOf("Sprite_mygroup/Label_Score"), "40");
    EXPECT_EQ(TextOf("Sprite_myscore/Label_RankNumber"), "2");

    // The first request carries the version held. The scores belong to a guild, so after the
    // change of guild the members' are dropped and the version sent falls back to 0.
    for (const int version : {0x109, 0}) {
        Model().C_SSendGetStateAllOrgScoreInfo(1);
        EXPECT_EQ(Sent(), Messages{Message(187, 2, Bytes(1).Write<uint16_t>(version))});
        EXPECT_EQ(Model().GetStateInfo(1).MemberID_Score.empty(), version == 0);
        ++Me()->OrgSerial;  // he has gone over to another guild
    }

    // The version is new and the lists are empty, so the rows of the older one have to go.
    Receive(187, 2, Bytes(10, 1, 1, 0, 0, 0));
    Step(2);
    for (const char* row : {"guild_scorelist/Row1", "Sprite_mygroup", "Sprite_myscore"})
        EXPECT_FALSE(Shown(row)) << row;

    // Twelve scores, 12 down to 1, are cut to ten, which makes 3 the last. The empty list for 3
    // leaves those of 4 alone.
    out = Bytes(4, 12);
    for (int n = 12; n > 0; --n) out.WriteText({"P"}).Write<int32_t>(n);
    Receive(187, 14, out);
    Receive(187, 14, Bytes(3, 0));
    ASSERT_EQ(Model().State4RankList().size(), 10u);
    EXPECT_EQ(Model().State4RankList().back().Score, 3);
}

TEST_F(Siege, AJoinWithoutAnAnswerHoldsThePlayerOnlyForAWhile) {
    Receive(187, 6, Bytes(1));
    Open({{}, {}});
    Tap("castle2");
    Tap("Btn_Check");
    Tap("Btn_join");
    Tap("Confirm");
    EXPECT_THAT(Told(), testing::Contains("#1400664"));  // the guild's roster hasn't come
    Receive(
        39, 8,
        Ints(15).WriteText({"N"}).Write<uint8_t>(9, 0, 0, 1, 2, 3, 8).Write<int32_t>(0, 0).Write<uint8_t>(4));
    Sent();
    // The second call is held back while the first waits, and he is told so. After eight seconds
    // the hold ends by itself.
    Model().AskToJoin(2);
    Model().AskToJoin(2);
    EXPECT_EQ(Sent(), Messages{Message(187, 4, Bytes(2))});
    EXPECT_EQ(Told(), Texts{"#1400667"});
    Wait(8.1);
    EXPECT_FALSE(COrgOccupiedBattleMgr::HoldsPlayer());
    Model().AskToJoin(2);
    Receive(187, 4, Bytes(2, 15));
    EXPECT_EQ(Told(), Texts{"#1400739"});
    EXPECT_FALSE(COrgOccupiedBattleMgr::HoldsPlayer());
    // 0 accepts him, and the 12 that follows mustn't undo that or tell him anything.
    for (const int refusal : {0, 12}) Receive(187, 4, Bytes(2, refusal));  // he has asked twice
    EXPECT_EQ(Told(), Texts{});
    EXPECT_TRUE(COrgOccupiedBattleMgr::HoldsPlayer());
}

TEST_F(Siege, AMemberWaitsWithHisLeaderUntilThatOneLeaves) {
    for (const int id : {11, 12}) Meet(id);
    Receive(13, 6, Ints(11).Write<uint8_t>(2).Write<int32_t>(kMyId, 12));
    Open({{}, {}});
    Told();
    Receive(187, 4, Bytes(2, 3));  // refusals are the leader's business
    Receive(187, 4, Bytes(2, 0));
    // The leader comes first, and an unused place is 0. The mark on him is the number of the
    // state, 2.
    EXPECT_EQ(Model().MySide(), (COrgOccupiedBattleMgr::Side{11, kMyId, 12, 0}));
    EXPECT_EQ(Player(11)->m_byWaittingFight, 2);
    // When a member goes, just his place is emptied; when the leader goes, the wait ends for the
    // player too.
    Receive(187, 5, Ints(12));
    Step();
    EXPECT_EQ(TextOf("SW_waitform/Sprite0/Name"), "P11");
    EXPECT_EQ(TextOf("SW_waitform/Sprite2/Name"), "");
    EXPECT_EQ(Told(), Texts{});
    Receive(187, 5, Ints(11));
    Step();
    EXPECT_EQ(Told(), Texts{"#1400694"});
    EXPECT_FALSE(Shown("SW_waitform") || COrgOccupiedBattleMgr::HoldsPlayer() ||
                 Player(11)->m_byWaittingFight);
}

TEST_F(Siege, ALeadersMarkGoesAlsoForWhoHasLeftHim) {
    for (const bool hearsOfIt : {true, false}) {
        Meet(11);
        Receive(13, 5, Ints(11, kMyId));
        Receive(187, 4, Bytes(2, 0));
        ASSERT_EQ(Player(11)->m_byWaittingFight, 2);
        // Once the player has left the party, it no longer tells whose mark to clear. Both
        // messages tried below still have to reach player 11.
        Receive(13, 4, Ints(kMyId));
        hearsOfIt ? Receive(187, 5, Ints(kMyId)) : Receive(187, 6, Bytes(0));
        EXPECT_EQ(Player(11)->m_byWaittingFight, 0) << hearsOfIt;
    }
}

TEST_F(Siege, TheResultOpensTheFormOnTheStateOfTheFight) {
    for (const bool isOpen : {false, true}) {  // who is in a hurry opens it himself
        Receive(187, 9, Bytes(3));
        Receive(187, 8, Bytes(2, 3).Write<uint16_t>(1, 11));
        if (isOpen) Open({{}, {}, {}, {}, {}});
        // The result waits about two seconds: nothing at 1.9, shown at 2.2. The scores of state 3
        // are asked for once, whether or not the form was open already.
        Wait(1.9);
        EXPECT_FALSE(Shown("SW_lose"));
        Wait(0.3);
        EXPECT_TRUE(Shown("SW_lose"));
        EXPECT_FALSE(Find("SW_lose")->Child("Label")->IsSelfActive());
        EXPECT_EQ(Sent(), Messages{Message(187, 2, Bytes(3, 0, 0))}) << isOpen;
    }
}

TEST_F(Siege, TheResultDoesntCoverTheNextFight) {
    Receive(187, 8, Bytes(2, 3).Write<uint16_t>(1, 11));
    Wait(1);
    // The next fight begins within the two seconds and holds the result back. It isn't lost:
    // AfterFight starts the wait anew.
    Me()->SetWar_Style(E_WarType::War_Server);
    Wait(2);
    EXPECT_FALSE(Shown("SW_lose"));
    Me()->SetWar_Style(E_WarType::War_None);
    Model().AfterFight();
    Wait(2.1);
    EXPECT_TRUE(Shown("SW_lose"));
}

TEST_F(Siege, TheOwnerMakesThingsCheaper) {
    EXPECT_EQ(CMakingInfo{.MakingCost = 100}.ForOwnerOf(4).MakingCost, 61u);
    Me()->SetGold(700);
    // Three states owned bring 1000 gold down to 700, which he has, so the text is about the
    // lacking material. Under another owner the price is 1000 again, and the gold is complained of
    // first.
    Open({{.owner = kMyGuild}, {.owner = kMyGuild}, {.owner = kMyGuild}});
    Tap("Btn_Check");
    EXPECT_EQ(TextOf("Label_Cost"), "700");
    EXPECT_EQ(TextOf("Label_Quant1"), "4");
    Tap("Btn_creat");
    Open({{.owner = 8}});
    EXPECT_EQ(TextOf("Label_Quant1"), "5");
    Tap("Btn_creat");
    EXPECT_EQ(Told(), (Texts{"#1400658", "#1400687"}));
    // From the first recipe the left arrow wraps round to the second, the 2 in the message sent.
    Tap("btn_left");
    Receive(23, 6, PacketWriter().Write<uint16_t>(5, 1));
    Tap("Btn_creat");
    EXPECT_EQ(Sent(), Messages{Message(187, 3, Bytes(1, 2))});
}

TEST_F(Siege, TheNextItemIsMadeOnceThePlayerKnowsHowTheLastOneWent) {
    Me()->SetGold(5000);
    Receive(23, 6, PacketWriter().Write<uint16_t>(5, 9));
    Open({{.owner = 8}});
    Tap("Btn_Check");
    Tap("btn_left");
    const Messages one{Message(187, 3, Bytes(1, 2))};
    // Three fingers are down before the answer comes. The first release sends; the answer ends the
    // wait, yet the other two releases belong to the same burst and mustn't send again.
    for (int finger : {0, 1, 2}) Press("Btn_creat", finger);
    Release();
    Receive(187, 3, Bytes(1, 2, 0));
    for (int finger : {1, 2}) Release(finger);
    EXPECT_EQ(Sent(), one) << "quick taps, and an answer between them";
    // Taps two seconds apart aren't one burst, but without an answer just the first of them is
    // sent.
    for (int tap = 0; tap < 3; ++tap) {
        Tap("Btn_creat");
        Wait(2);
    }
    EXPECT_EQ(Sent(), one) << "on a slow line";
    Receive(187, 3, Bytes(1, 2, 1));
    Tap("Btn_creat");
    EXPECT_EQ(Sent(), one);
}

TEST_F(Siege, TheCheckIsAnsweredAtOnceAndByItsSettings) {
    // The fights add up to 18: 2 + 1 + 12 + 3.
    Open({{.wins = 2, .losses = 1}, {.wins = 12, .losses = 3}});
    Receive(187, 13);
    // There is no Step between the question and the answer, so the reply has to go out while the
    // packet is handled.
    EXPECT_EQ(Sent(),
              Messages{Message(187, 13, PacketWriter().WriteText({"E5841DF2166DD424A57127423D276BBE"}))});
    Config::Override("siege.key", "key");
    Config::Override("siege.reduction", "5123");  // 18 fights pick the third digit
    Receive(187, 13);
    // Of 7123key.
    EXPECT_EQ(Sent(),
              Messages{Message(187, 13, PacketWriter().WriteText({"296B20CBE9DD15C6378ACC98D9B8A967"}))});
    // The overrides aren't tied to the fixture, so they are taken back before other tests run.
    for (const char* setting : {"siege.key", "siege.reduction"}) Config::Override(setting, "");
}

TEST_F(Siege, TheReadMeLosesItsComments) {
    // What follows // goes, as do spaces at the ends and lines left empty. Each line kept ends in
    // a newline, even the last, which came without one.
    Model().SuccessDownloadReadMeData("// all of it\r\n one// two\n\n  \nthree");
    EXPECT_EQ(Model().ReadMe(), "one\nthree\n");
}

TEST_F(Siege, NobodyTravelsFromTheScenesOfGuilds) {
    // Tries both ends of the range: 10068 and 11129 are held, 10067 and 11131 aren't.
    for (const auto& [scene, held] : {std::pair{10067, false}, {10068, true}, {11129, true}, {11131, false}})
        EXPECT_EQ(gGameRuleFunc::IsSpecTransRestrainScene(static_cast<uint16_t>(scene)), held) << scene;
}

}  // namespace
