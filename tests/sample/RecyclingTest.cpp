// What the bins of a house, and merchants, promise for a thing is given.
#include "sample/server/house/House.h"
#include "sample/server/shop/ShopPoints.h"
#include "tests/sample/WorldTest.h"

namespace {

using Recycling = WorldTest;

TEST_F(Recycling, GivesWhatWasPromised) {
    constexpr int kBin = 1, kCupboard = 2;
    ASSERT_TRUE(Enter());
    ASSERT_TRUE(
        Follow("server empty-bag\nserver give 10012\nserver give 26005 3\nserver give 33001 5\n"
               "server furnish 38055 33 45\nserver furnish 39018 36 42\nserver house\nuntil storey 0"));
    // Read after the gifts, so that the sums below come from the bin and the merchant alone: of
    // three 26005, one brings 10 in the bin, and the two left bring 10 together.
    const int64_t before = BalancesOf(Me()).purple;
    const auto ask = [this](const std::string& request) { return Follow("server ask " + request); };

    EXPECT_TRUE(ask(fmt::format("62 5 bag:10012 1 w:{}\nexpect server holds 11031 1", kBin)));
    EXPECT_TRUE(ask(fmt::format("62 5 bag:26005 1 w:{}", kBin)));
    EXPECT_EQ(BalancesOf(Me()).purple, before + 10);
    EXPECT_TRUE(ask("27 3 bag:26005"));  // sold, both at once
    EXPECT_EQ(BalancesOf(Me()).purple, before + 20);

    // All five 33001 go into the cupboard, which leaves 0 in the bag. The bin then takes the
    // cupboard itself, and what was in it has to come back: 5 in the bag again, and no cupboard in
    // the house.
    ASSERT_TRUE(ask(fmt::format("62 41 w:{} bag:33001 1\nexpect server holds 33001 0", kCupboard)));
    EXPECT_TRUE(ask(fmt::format("62 6 w:{} w:{}\nexpect server holds 33001 5", kCupboard, kBin)));
    EXPECT_FALSE(OwnPiece(Me(), kCupboard));
    EXPECT_TRUE(Follow("until same-bag\nuntil same-balances\nexpect same-house"));
}

}  // namespace
