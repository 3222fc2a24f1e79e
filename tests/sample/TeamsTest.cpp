#include "sample/server/SocialTeams.h"
#include "tests/sample/WorldTest.h"

namespace {

using Teams = WorldTest;

TEST_F(Teams, StayBehindWhenTheirLeaderGoesToHisTown) {
    ASSERT_TRUE(Enter() && Follow("server residents-stay\nserver team 月牙\nwait 1"));
    const Visitor& mate = *TeamOf(Me()).back();
    ASSERT_NE(&mate, &Me());
    ASSERT_TRUE(Follow("tap Btn_Town\nuntil scene 25000\nwait 1"));
    EXPECT_EQ(mate.character->scene, 101);
}

}  // namespace
