#include "sample/server/SocialTeams.h"
#include "tests/sample/WorldTest.h"

namespace {

using Teams = WorldTest;

TEST_F(Teams, AreNotGivenUpForTheOwnTown) {
    ASSERT_TRUE(Enter() && Follow("server residents-stay\nserver team 月牙\nwait 1"));
    ASSERT_TRUE(Follow("tap Btn_Town\nuntil told 先离开队伍"));
    EXPECT_TRUE(IsInTeam(Me()));
}

}  // namespace
