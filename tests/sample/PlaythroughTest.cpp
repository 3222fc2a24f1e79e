/*
 * Runs scripts through Follow, which tells whether a script held, against a server that lives in
 * the test itself, so that its clock and visitors can be read as well. Steps act on the client
 * entered first unless "other" or "server" precedes them. Some scripts here have to fail, which
 * shows that a false expectation is noticed.
 */
#include "client/base/app/QZ.h"
#include "client/base/types/OleDate.h"
#include "client/chars/Cplayer.h"
#include "tests/sample/WorldTest.h"

namespace {

using Together = WorldTest;

TEST_F(Together, ScriptsCommandTheServerWhoseClockKeepsStep) {
    ASSERT_TRUE(Enter("rich"));
    EXPECT_EQ(QZ::InGamePlayer()->Name.Typed(), "金穗");
    const double before = server.clock.Now();
    ASSERT_TRUE(Follow("wait 5"));
    EXPECT_NEAR(server.clock.Now() - before, 5, 0.001);
    EXPECT_NEAR(server.clock.Date(), OleDate::Now(), 0.1 / 86400);

    // A take without a number takes one: 5 less 2 leaves 3, so taking 4 fails below.
    EXPECT_TRUE(
        Follow("server give 33006 5\nrepeat 2 server take 33006\nexpect not server holds 33006 5\nexpect "
               "server holds 33006 3"));
    EXPECT_TRUE(Follow("server send 8 1 35 1 i:91 i:0\nuntil Status/LV text 91"));
    EXPECT_FALSE(Follow("server take 33006 4"));
    EXPECT_FALSE(Follow("expect not server holds 33006 3"));
    EXPECT_TRUE(
        Follow("key back\nexpect says Form_WarningMsg 离开\ntap text:Form_WarningMsg:取消\nexpect gone "
               "Form_WarningMsg"));
}

TEST_F(Together, ASecondClientPlaysOnTheSameServer) {
    ASSERT_TRUE(Enter("demo"));
    ASSERT_TRUE(EnterOther("rich"));
    EXPECT_EQ(server.visitors.size(), 2u);
    EXPECT_TRUE(Follow("expect Status/LV text 12\nother expect Status/LV text 90"));
    EXPECT_FALSE(Follow("other expect Status/LV text 12"));
    // It lives on while the first one has the word.
    EXPECT_TRUE(Follow(
        "server as 金穗 cut\nwait 5\nother expect shown Form_WarningMsg\nexpect gone Form_WarningMsg"));
}

}  // namespace
