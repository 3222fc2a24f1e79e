/*
 * Starts a server one minute before each of two turning points of the weekend, and compares two
 * stalls before and after: one that stands throughout and one that comes and goes.
 */
#include <gtest/gtest.h>

#include "client/base/types/GTransWordsFunc.h"
#include "sample/server/GameServer.h"
#include "sample/server/items/Trade.h"
#include "tests/Folders.h"

namespace {

TEST(Market, HasMoreStallsAtTheWeekend) {
    // Days with fractions: 0.375 * 24 is 9 o'clock and 0.625 * 24 is 15.
    constexpr double kMinute = 1.0 / (24 * 60), kSaturdayAtNine = 45815.375, kSundayAtThree = 45816.625;
    for (const auto& [change, opens] : {std::pair{kSaturdayAtNine, true}, {kSundayAtThree, false}}) {
        World world;
        GameServer server{{.files = BuildPath("world/served"), .date = change - kMinute}};
        const auto sells = [&](const char* name) {
            Visitor* one = server.Find(GTransWordsFunc::ToLocalStr(name));
            return one && KeepsStall(*one);
        };
        EXPECT_EQ(std::pair(sells("杏兒"), sells("糕點小蘿")), std::pair(true, !opens));
        server.clock.Advance(121);
        EXPECT_EQ(std::pair(sells("杏兒"), sells("糕點小蘿")), std::pair(true, opens));
    }
}

}  // namespace
