/*
 * Drives one or two clients against the sample server with short scripts, then looks at the
 * figures of other players as the first client keeps them. A script line beginning with "other"
 * acts in the second client and one beginning with "server as" acts for the named player on the
 * server, while a plain line belongs to the first client. Both clients have to be in the world
 * before a figure is looked up, so the scripts wait for it to be shown first.
 */
#include "client/actions/CRoleAction.h"
#include "client/base/app/Managers.h"
#include "client/base/types/gRoleConst.h"
#include "client/chars/CHumManage.h"
#include "client/chars/COtherPlayer.h"
#include "client/chars/Cplayer.h"
#include "client/items/TEquip.h"
#include "client/map/CMap.h"
#include "sample/server/Residents.h"
#include "tests/sample/WorldTest.h"

namespace {

class InTown : public WorldTest {
protected:
    // The name leads to an ID and the ID to the player. The handle turns empty once the player is
    // gone, which the first test checks at its end.
    static Ref<CBasePlayer> Seen(const char* name) {
        return Manager<CHumManage>()->FindPlayer(Manager<CHumManage>()->NameFindID(name));
    }
};

TEST_F(InTown, TwoClientsSeeEachOtherWalkSitAndLeave) {
    ASSERT_TRUE(Enter("demo"));
    ASSERT_TRUE(Follow("server residents-leave"));
    ASSERT_TRUE(EnterOther("rich"));
    ASSERT_TRUE(Follow("until shown Map/@金穗\nother until shown Map/@小满"));
    const auto rich = Seen("金穗");
    const Vec2 start = rich->LocalPos();

    // The tap lies 120 to the left and 60 below the middle of the screen, where she stands. The
    // short wait catches her on the way, the longer one after her arrival.
    ASSERT_TRUE(Follow("other tap -120,-60\nwait 0.3"));
    EXPECT_EQ(rich->Pose_Kind(), E_Pose::Walk);
    ASSERT_TRUE(Follow("wait 2"));
    EXPECT_EQ(rich->Pose_Kind(), E_Pose::Stand);
    // A start at x 1000 allows 860 to 900 here.
    EXPECT_NEAR(rich->LocalPos().x, start.x - 120, 20);
    EXPECT_NEAR(rich->LocalPos().y, start.y - 60, 20);

    ASSERT_TRUE(
        Follow("other tap Btn_5\nother tap Btn_20\nother until shown Form_Action\n"
               "other tap Btn_Action_13\nother tap Tog_EmotionSelect\nother tap Btn_mood_3\n"
               "until shown Map/@金穗/Emotion"));
    EXPECT_EQ(rich->Pose_Kind(), E_Pose::Sit);

    // Who comes back finds her sitting.
    ASSERT_TRUE(
        Follow("server goto 102 400 400\nother until gone Map/@小满\nwait 2\nexpect gone Map/@金穗\n"
               "server goto 101 1010 1020\nother until shown Map/@小满\nuntil shown Map/@金穗"));
    // This is still the handle from the beginning, so her figure has to outlast the first client's
    // trip to map 102 and back.
    EXPECT_EQ(rich->Pose_Kind(), E_Pose::Sit);
    ASSERT_TRUE(Follow("server as 金穗 cut\nuntil gone Map/@金穗"));
    EXPECT_FALSE(rich);
}

TEST_F(InTown, WhatWasTakenOffElsewhereIsNotSeenAgain) {
    ASSERT_TRUE(Enter() && Follow("server residents-leave") && EnterOther("rich"));
    ASSERT_TRUE(Follow("server as 金穗 ask 10 4 1\nuntil shown Map/@金穗/Lab_Title"));
    const auto rich = Seen("金穗");
    // Without something on the body now, the zero at the end would prove nothing.
    ASSERT_TRUE(rich->Equip[gRoleConst::Equip_Body]->ID());
    // She changes while she is on map 102 and the first client is on 101, so it has to learn of
    // both changes when she returns.
    ASSERT_TRUE(
        Follow("server as 金穗 goto 102 600 600\nuntil gone Map/@金穗\nother until scene 102\n"
               "server as 金穗 ask 10 4 0\nserver as 金穗 ask 23 12 2 50\nwait 1\n"
               "server as 金穗 goto 101 1010 1020\nuntil shown Map/@金穗\nexpect gone Map/@金穗/Lab_Title"));
    EXPECT_EQ(rich->Equip[gRoleConst::Equip_Body]->ID(), 0);
}

// The button is tapped twice, so the others are hidden, then shown again, and the setting ends as
// it began.
constexpr const char* kHideAndShow =
    "wait 1\ntap Btn_BackGround_2/Btn_6\nuntil shown Form_System\ntap Btn_OthersPlayer\nwait 0.5\n"
    "tap Btn_OthersPlayer\nwait 1\nkey back\nuntil gone Form_System";

TEST_F(InTown, WhoIsHiddenForAWhileBathesAndSitsOn) {
    ASSERT_TRUE(Enter() && Follow("server residents-leave") && EnterOther("rich"));
    ASSERT_TRUE(
        Follow("server goto 11045 330 490\nserver as 金穗 goto 11045 540 500\nother until scene 11045\n"
               "other walk 620,480\nuntil beside-is bathing"));
    ASSERT_TRUE(Follow(kHideAndShow));
    EXPECT_EQ(Seen("金穗")->Pose_Kind(), E_Pose::Bath);

    ASSERT_TRUE(
        Follow("server as 金穗 house\nother until storey 0\nother walk 470,640\nother tap piece:39156\n"
               "other tap Form_Furniture/Btn_OK\nother until player-is seated\nserver house 金穗\n"
               "until storey 0\nuntil beside-is seated"));
    // The seat is noted before she is hidden. Pose and place are then compared exactly, so being
    // put back beside the seat would fail too.
    const Vec2 seat = Seen("金穗")->LocalPos();
    ASSERT_TRUE(Follow(kHideAndShow));
    EXPECT_EQ(std::pair(Seen("金穗")->Pose_Kind(), Seen("金穗")->LocalPos()), std::pair(E_Pose::Sit, seat));
}

TEST_F(InTown, ResidentsKeepToOpenGround) {
    ASSERT_TRUE(Enter("demo"));
    // The list is taken once, so those who came later would not be watched.
    const auto residents = Manager<CHumManage>()->PlayersInScene();
    ASSERT_GE(residents.size(), 12u);
    std::set<std::string> walkers, trespassers;
    for (int frame = 0; frame < 60 * 60; ++frame) {
        Step();
        for (const auto& one : residents) {
            if (one->Pose_Kind() == E_Pose::Walk) walkers.insert(one->Name.Typed());
            // This is asked in each of the 3600 steps, whatever the pose. The set keeps one entry
            // for each name and destination, however long somebody stays on blocked ground.
            if (CMap::CheckMapBlocked(one->MapX(), one->MapY()))
                trespassers.insert(fmt::format("{} to {},{}", one->Name.Typed(), one->DestX, one->DestY));
        }
    }
    // If nearly everybody stood still, an empty list of trespassers would say little.
    EXPECT_GE(walkers.size(), 8u);
    EXPECT_THAT(trespassers, testing::IsEmpty());
}

TEST_F(InTown, OddPlayersDoNoHarm) {
    ASSERT_TRUE(Enter("demo"));
    Character odd = Character::Named("怪人", 101, 60000, 60000);
    odd.figure = 9;
    Visitor& one = server.AddResident(std::move(odd));
    ASSERT_TRUE(Follow("wait 0.5"));
    // Map coordinates grow downwards and local ones upwards, so this is 2048,2048 on the map, in
    // place of the 60000,60000 that the server holds.
    EXPECT_EQ(Seen("怪人")->LocalPos(), (Vec2{2048, -2048}));
    WalkResident(one, 1010, 1100);
    EXPECT_TRUE(Follow("until shown Map/@怪人 15"));
}

}  // namespace
