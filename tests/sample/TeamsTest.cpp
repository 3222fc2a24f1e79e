/*
 * Plays parties of players through scripts: "server as" acts for anybody by name, while taps and
 * "until" go to the client entered first, or to the second after "other". Enter without a name
 * brings 小滿 in; "rich" is 金穗. Who gives the team step leads, and whom it names follows. Steps run
 * in order, with waits that let news reach the clients, and afterwards IsInTeam, IsFighting or
 * positions tell what became of the party.
 */
#include "client/base/app/QZ.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/chars/CHumManage.h"
#include "client/chars/COtherPlayer.h"
#include "client/chars/Cplayer.h"
#include "sample/server/fight/Fights.h"
#include "sample/server/social/SocialTeams.h"
#include "tests/sample/WorldTest.h"

namespace {

using Teams = WorldTest;

TEST_F(Teams, AreNotGivenUpForTheOwnTown) {
    ASSERT_TRUE(Enter() && Follow("server residents-stay\nserver team 月牙\nwait 1"));
    ASSERT_TRUE(Follow("tap Btn_Town\nuntil told 先离开队伍"));
    EXPECT_TRUE(IsInTeam(Me()));
}

TEST_F(Teams, AreNotLeftAtTheHeraldByWhoFollows) {
    ASSERT_TRUE(Enter() && Follow("server as 月牙 team 小滿\nserver as 月牙 goto 101 700 1680\nwait 2"));
    // 月牙 leads and the player follows, so the herald's journey isn't his to choose.
    EXPECT_TRUE(
        Follow("tap Map/@传令官阿号\nuntil says se_TalkMsgFormPlus 去龙眠崖\n"
               "tap text:se_TalkMsgFormPlus:去龙眠崖\nuntil told 跟着队长走吧\nuntil event-over"));
    EXPECT_TRUE(IsInTeam(Me()));
}

TEST_F(Teams, TakeInWhoAsksAgainBeforeTheAnswer) {
    // The same question comes twice, 3 seconds apart, and is answered once. The second mustn't
    // undo the first: one tap has to make the team.
    ASSERT_TRUE(Enter() &&
                Follow("server as 月牙 ask 13 1 id:小滿\nwait 3\nserver as 月牙 ask 13 1 id:小滿\nwait 1"));
    ASSERT_TRUE(Follow("tap se_TalkMsgFormPlus/btn_ok_1/Background\nwait 1"));
    EXPECT_TRUE(IsInTeam(Me()));
}

TEST_F(Teams, AfterThemAResidentSitsDownAgainInHisPlace) {
    ASSERT_TRUE(Enter() && Follow("server goto 101 1180 1060\nwait 3"));
    const auto resident = [&] {
        return Manager<CHumManage>()->FindOther(server.Find(GTransWordsFunc::ToLocalStr("月牙"))->Id());
    };
    // First the player leads, then the resident does; either way the resident has 40 seconds to
    // get back after the parting.
    for (const char* together :
         {"server team 月牙\nwait 1\nwalk 1100,1060", "server as 月牙 team 小滿\nwait 1"}) {
        ASSERT_TRUE(Follow(together));
        EXPECT_NE(resident()->Pose_Kind(), E_Pose::Sit) << together;
        ASSERT_TRUE(Follow("server ask 13 4 id:小滿\nwait 40"));
        EXPECT_EQ(resident()->Pose_Kind(), E_Pose::Sit) << together;
        // The client's y is the negative of the scripts', so this is 1210,1040 there.
        EXPECT_EQ(resident()->LocalPos(), (Vec2{1210, -1040})) << together;
    }
}

TEST_F(Teams, LetNobodyBatheWhoIsLed) {
    // The player is at home, and his guest leads him. Even a piece of his own is refused as long
    // as he follows.
    ASSERT_TRUE(Enter() &&
                Follow("server resident 阿乘\nserver furnish 39024 33 45\nserver house\n"
                       "until storey 0\nserver as 阿乘 house 小滿\nserver as 阿乘 team 小滿\nwait 1"));
    EXPECT_TRUE(Follow("tap piece:39024\ntap Form_Furniture/Btn_OK\nuntil told 组队的时候不能使用"));
}

TEST_F(Teams, HaveAPlaceForEachAfterAJourney) {
    ASSERT_TRUE(Enter() && Follow("server residents-leave"));
    for (const char* name : {"阿乘", "阿福", "小桃"})
        ASSERT_TRUE(Follow(fmt::format("server resident {0}\nserver team {0}", name)));
    ASSERT_TRUE(Follow("wait 1\nserver goto 108 1500 900\nuntil scene 108\nwait 3"));
    std::vector<Vec2> places{QZ::InGamePlayer()->LocalPos()};
    for (const auto& mate : Manager<CHumManage>()->PlayersInScene()) {
        // Compares a mate with the player and with the mates before him, so all pairs are seen, 6
        // for four people.
        for (const Vec2 place : places) EXPECT_GT((mate->LocalPos() - place).Length(), 30);
        places.push_back(mate->LocalPos());
    }
    // Without this, mates that never arrived would pass unnoticed.
    EXPECT_EQ(places.size(), 4u);
}

TEST_F(Teams, WhoRodeInABusGetsOffBesideItsDriver) {
    ASSERT_TRUE(
        Enter("rich") &&
        Follow("server residents-stay\nserver goto 101 1110 1190\nserver as 小桃 goto 101 1230 1190\nwait 2\n"
               "server drive 48101\nserver ask 15 19 id:小桃\nuntil told 小桃上来了\nwait 1\n"
               "server ask 15 23\nwait 1"));
    const auto people = Manager<CHumManage>();
    EXPECT_GT((people->FindPlayer(people->NameFindID("小桃"))->LocalPos() - QZ::InGamePlayer()->LocalPos())
                  .Length(),
              30);
}

TEST_F(Teams, InABusTakeInAlsoWhoAnswersAfterTheNextOneWasInvited) {
    // 小滿 leaves his question open until 小桃, invited after him, has come up. His late yes must
    // still count.
    ASSERT_TRUE(Enter("rich") && EnterOther("demo") && Follow(R"(
        server residents-stay
        server as 小滿 guild-join 金穗
        server goto 101 1110 1190
        server as 小滿 goto 101 1150 1190
        server as 小桃 goto 101 1230 1190
        wait 2
        server drive 48101
        server ask 15 19 id:小滿
        other until shown se_TalkMsgFormPlus/btn_ok_1
        server ask 15 19 id:小桃
        until told 小桃上来了
        other tap se_TalkMsgFormPlus/btn_ok_1)"));
    EXPECT_TRUE(Follow("until told 小满上来了"));
}

TEST_F(Teams, FightingTogetherLeaveRoomForAFriendWhoIsThere) {
    ASSERT_TRUE(Enter() && EnterOther("rich"));
    // The 15 seconds in the first team mustn't count for the second. After 20 more the seat is
    // still free, though 35 have gone by; within another 20 somebody is ready in it.
    EXPECT_TRUE(Follow(R"(
        server goto 101 1010 1180
        server as 金穗 goto 101 1060 1180
        wait 2
        tap Btn_7
        until shown Form_Activity
        tap Btn_TeamFight
        tap Btn_NewTeam
        tap NormalFight/Btn_Join
        tap Btn_CreateTeam
        wait 15
        tap Btn_Quit
        until shown Btn_NewTeam
        tap Btn_NewTeam
        tap NormalFight/Btn_Join
        tap Btn_CreateTeam
        wait 20
        expect gone Seat2/Label_ready
        until shown Seat2/Label_ready 20)"));
}

TEST_F(Teams, FightingTogetherHearThatOneOfThemStillTalks) {
    ASSERT_TRUE(Enter() && EnterOther("rich"));
    // 金穗 says that he is ready while he still talks, so the start waits and the player is told
    // why. Moving him ends the talk, and the fight begins without another request.
    EXPECT_TRUE(Follow(R"(
        server goto 101 960 800
        server as 金穗 goto 101 960 800
        wait 2
        server ask 186 1 2 1 0
        server as 金穗 ask 186 4 w:1
        server ask 186 7 w:1 1
        other tap Map/@禾爷爷
        other until says se_TalkMsgFormPlus 欢迎
        server as 金穗 ask 186 7 w:1 1
        until told 忙完就开始
        server as 金穗 goto 101 960 800
        until shown FightUI)"));
}

TEST_F(Teams, PartAtADungeonThatOnlyLetsTheLeaderIn) {
    // The player first gets in alone, then comes back from the town with 月牙 in his team; the way
    // opens for him, and he is in no team afterwards.
    ASSERT_TRUE(Enter("rich") && Follow(R"(
        server ask 85 3 w:106 t:
        server ask 85 7
        server ask 85 9
        until scene 61501
        server ask 74 1 bag:34373 1
        server goto 101 960 800
        server team 月牙
        server ask 74 2 bag:34373 1
        until scene 61501)"));
    EXPECT_FALSE(IsInTeam(Me()));
}

TEST_F(Teams, TakeTheSailorAshoreUntilTheyPart) {
    ASSERT_TRUE(Enter() && Follow("server goto 104 560 460\nwait 2\nserver ask 13 1 id:船夫阿浪\nwait 12"));
    ASSERT_TRUE(Follow("server ask 13 10 3\nwait 1\nwalk 500,460\nwait 2"));
    const Visitor& sailor = *server.Find(GTransWordsFunc::ToLocalStr("船夫阿浪"));
    const auto x = sailor.character->x;
    ASSERT_TRUE(Follow("wait 8"));
    // An exact comparison, as he mustn't move at all in these 8 seconds with the team.
    EXPECT_EQ(sailor.character->x, x) << "he strolls on the water";
    ASSERT_TRUE(Follow("server ask 13 4 id:小滿\nuntil shown Map/@船夫阿浪/Traffic_Cover 15"));
}

TEST_F(Teams, TakeAHunterAwayFromHisPreyUntilTheyPart) {
    ASSERT_TRUE(Enter() &&
                Follow("server goto 103 1000 800\nwait 2\nserver as 獵人阿岩 leave-fight\nwait 1"));
    ASSERT_TRUE(Follow("server team 獵人阿岩\nserver goto 101 1010 1100\nwait 15"));
    EXPECT_FALSE(IsFighting(Me()));
    Visitor& hunter = *server.Find(GTransWordsFunc::ToLocalStr("獵人阿岩"));
    // They part in the town, where he mustn't take up his fight. Back in 103 he has to be hunting
    // again after 12 seconds.
    ASSERT_TRUE(Follow("server ask 13 4 id:小滿\nserver goto 101 1000 1100\nwait 1"));
    EXPECT_FALSE(IsFighting(hunter)) << "in the middle of the town";
    ASSERT_TRUE(Follow("server goto 103 1000 800\nwait 12"));
    EXPECT_TRUE(IsFighting(hunter));
}

TEST_F(Teams, TellTheTruthAboutWhyNobodyComes) {
    ASSERT_TRUE(Enter() && Follow("server residents-leave\nserver resident 阿乘\nserver team 阿乘"));
    // The last number of the answer is the reason: 3 becomes "现在没空", and 2 below becomes "不想当队长".
    EXPECT_TRUE(
        Follow("server ask 13 10 1 id:阿乘\nserver as 阿乘 ask 13 10 2 3\nuntil told 现在没空\nwait 1"));
    EXPECT_TRUE(Follow("server ask 13 10 1 id:阿乘\nserver as 阿乘 ask 13 10 2 2\nuntil told 不想当队长"));
    ASSERT_TRUE(Follow("server ask 13 4 id:小滿\nserver as 阿乘 fight 12001\nserver ask 13 1 id:阿乘"));
    EXPECT_TRUE(Follow("until told 对方正在忙"));
}

TEST_F(Teams, OfferTheLeadAgainToWhoHasPutItOff) {
    ASSERT_TRUE(Enter() && Follow("server residents-leave\nserver resident 阿乘\nserver as 阿乘 team 小滿"));
    // Cancel puts the question off. It has to close first, or the last step would find the old one
    // still there.
    EXPECT_TRUE(Follow(R"(
        until says se_TalkMsgFormPlus 请你当队长
        tap btn_cancel_1
        until gone se_TalkMsgFormPlus
        until says se_TalkMsgFormPlus 请你当队长 25)"));
}

TEST_F(Teams, WhoFollowsCallsResidentsToHisLeader) {
    ASSERT_TRUE(Enter() && EnterOther("rich") && Follow(R"(
        server residents-stay
        server goto 101 1180 1060
        server as 金穗 goto 101 1150 1060
        wait 2
        server as 金穗 team 小滿)"));
    // The question must show at the client of 金穗, who leads, though 小滿 sent the request.
    EXPECT_TRUE(Follow("server ask 2 3 id:月牙 w:32452 w:38431\nother until says se_TalkMsgFormPlus 月牙"));
}

TEST_F(Teams, WhoDrivesIsAskedForASeat) {
    ASSERT_TRUE(Enter() && Follow(R"(
        server residents-stay
        server goto 101 1150 1060
        server drive 48007
        wait 2)"));
    EXPECT_TRUE(Follow("server ask 2 3 id:月牙 w:32452 w:38431\nuntil says se_TalkMsgFormPlus 月牙"));
}

TEST_F(Teams, DontTakeAnybodyAwayFromHisStall) {
    ASSERT_TRUE(Enter());
    EXPECT_TRUE(Follow("server ask 2 3 id:杏兒 w:32452 w:38431\nuntil says ChatArea 走不开"));  // 组队
    EXPECT_FALSE(JoinTeam(Me(), *server.Find(GTransWordsFunc::ToLocalStr("杏兒"))));
}

// 金穗 and behind him 小满, on a scooter that leaves the town.
std::string Rides(int x, int y) {
    // Both start from the same spot, so that the second can get on, and the team is made before
    // the scooter is there.
    return fmt::format(
        "server residents-leave\nserver goto 101 {0} {1}\nserver as 小滿 goto 101 {0} {1}\n"
        "wait 2\nserver team 小滿\nserver drive 48007\nwait 3\n",
        x, y);
}

TEST_F(Teams, FindEachOtherWhereTheirScooterMayNotGo) {
    ASSERT_TRUE(Enter("rich") && EnterOther("demo") && Follow(Rides(400, 975)));
    EXPECT_TRUE(Follow("walk 48,975\nuntil scene 108 20\nother until scene 108 20\nwait 5"));
    // The two could land apart without the scooter, so the follower's own client has to show him
    // at 438,388.
    EXPECT_TRUE(Follow("other expect at 438,388"));
}

TEST_F(Teams, CrossBordersTogetherOnAScooter) {
    ASSERT_TRUE(Enter("rich") && EnterOther("demo") && Follow(Rides(1850, 1245)));
    EXPECT_TRUE(Follow("walk 2000,1245\nuntil scene 103 20\nother until scene 103 20\nwait 3"));
    // Over the border and back: the passenger's client must change maps both times, and the team
    // has to outlast it.
    EXPECT_TRUE(Follow("walk 48,555\nuntil scene 101 20\nother until scene 101 20"));
    EXPECT_TRUE(IsInTeam(Me()));
}

}  // namespace
