// Ceremonies that somebody leaves.
#include "client/base/types/GTransWordsFunc.h"
#include "sample/server/items/Things.h"
#include "sample/server/social/SocialTeams.h"
#include "sample/server/social/Weddings.h"
#include "tests/sample/WorldTest.h"

namespace {

// Each test needs Enter before it plays further scripts, because that brings the account into the
// world; Begin does so itself.
class Weddings : public WorldTest {
protected:
    // Returns once the welcome is said. A failed Enter skips the rest, and False means that some
    // step did not hold.
    bool Begin() {
        return Enter() && Follow(R"(
            server residents-stay
            server goto 101 1420 1460
            until scene 101
            server team 月牙
            wait 4
            tap Map/@红娘阿喜
            until says se_TalkMsgFormPlus 我们要结婚
            tap text:se_TalkMsgFormPlus:我们要结婚
            until shown Form_wedding
            tap Form_wedding/Btn_OK
            until says se_TalkMsgFormPlus 欢迎你们)");
    }
};

TEST_F(Weddings, GiveTheFeeBackToWhoHasLostTheLineBeforeTheVows) {
    ASSERT_TRUE(Begin());
    // A reference, so the check at the end reads the gold as it is then, while the int below keeps
    // the amount from before.
    const Character& payer = *Me().character;
    const int gold = payer.gold;
    ASSERT_TRUE(Follow("server cut\nwait 8"));
    // Begin returned with the fee already paid, so the 1314 must come on top of the amount read
    // after it.
    EXPECT_EQ(payer.gold, gold + 1314);
}

TEST_F(Weddings, AreAskedForByEitherOfATeam) {
    ASSERT_TRUE(
        Enter() && EnterOther("rich") &&
        Follow("server residents-stay\nserver goto 101 1420 1460\nserver as 金穗 goto 101 1440 1470"));
    // Begin makes its team with a server command; here two playing clients are joined, because
    // both must answer the form.
    ASSERT_TRUE(JoinTeam(*Me().server.Find(GTransWordsFunc::ToLocalStr("金穗")), Me()));
    // The first player's request opens his form and calls the captain. Both then press Btn_OK, and
    // the start is awaited after the second press.
    EXPECT_TRUE(Follow(R"(
        wait 4
        tap Map/@红娘阿喜
        until says se_TalkMsgFormPlus 我们要结婚
        tap text:se_TalkMsgFormPlus:我们要结婚
        until shown Form_wedding
        until told 还要请队长
        other until told 在红娘那里等你
        other tap Map/@红娘阿喜
        other until says se_TalkMsgFormPlus 我们要结婚
        other tap text:se_TalkMsgFormPlus:我们要结婚
        other until shown Form_wedding
        other tap Form_wedding/Btn_OK
        tap Form_wedding/Btn_OK
        until told 婚礼开始了)"));
}

TEST_F(Weddings, AreCompleteOnceTheVowsAreSaid) {
    ASSERT_TRUE(Begin() &&
                Follow("until says se_TalkMsgFormPlus 可以亲吻新娘了 60\nwait 4\nserver goto 102 520 800"));
    // The couple has gone to scene 102 by now, so the marriage must outlast leaving after the
    // vows.
    ASSERT_NE(SpouseOf(Me()), 0);
    EXPECT_TRUE(Follow("until server holds 34325 3\nexpect not told 退回了费用"));
}

TEST_F(Weddings, TheKnotLeadsAshoreToASpouseOnTheWater) {
    ASSERT_TRUE(Enter() && Follow("server marry 船夫阿浪\nserver give 34196\nserver ask 23 113 bag:34196"));
    // The scene alone would not tell where one lands; the walk shows that one can go on from
    // there.
    EXPECT_TRUE(Follow("until scene 104\nwait 1\nwalk 420,600"));
}

TEST_F(Weddings, TheKnotLeadsNobodyIntoADungeonOfOthers) {
    ASSERT_TRUE(Enter() && EnterOther("rich"));
    ASSERT_TRUE(Follow("server as 金穗 ask 85 3 w:106 t:\nserver as 金穗 ask 85 7\nserver as 金穗 ask 85 9"));
    // The spouse must be inside 61501 before the knot is used, or the test would not show that 105
    // is chosen instead.
    ASSERT_TRUE(Follow("other until scene 61501\nserver marry 金穗\nserver give 34196"));
    EXPECT_TRUE(Follow("server ask 23 113 bag:34196\nuntil scene 105"));
}

}  // namespace
