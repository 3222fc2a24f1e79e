#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "sample/server/GameServer.h"
#include "sample/server/Requests.h"
#include "tests/sample/PackedWorld.h"

namespace {

// The bag of a new character has 8 pieces of 33001 in its first place, and nothing in the sixth.
TEST(Requests, AreHeldAgainstTheSheet) {
    const struct {
        std::initializer_list<int> bytes;
        const char* wrong;
    } kCases[] = {
        {{23, 15, 1, 8, 0, 0}, ""},
        {{23, 15, 1, 9, 0, 0}, "quantity can't be 9"},
        {{23, 15, 6, 1, 0, 0}, "slot can't be 6"},
        {{23, 15, 1, 1, 0}, "it ends before use"},
        {{23, 15, 1, 1, 0, 0, 7}, "1 bytes are left over"},
        {{15, 10, 1, 0xE9, 0x80}, ""},                     // 33001
        {{15, 10, 1, 0xEA, 0x80}, "item can't be 33002"},  // which lies elsewhere
        {{13, 10, 2, 3}, ""},                              // the second of three lines
        {{13, 10, 2, 4}, "choice can't be 4"},             // of them it came furthest
        {{30, 2, 1, 2, 3}, ""},                            // up to the end
        {{30, 2, 1, 2, 30}, "slot can't be 30"},
        {{27, 2, 1, 2, 1}, ""},              // the last one is the store's kind
        {{25, 2, 0, 0, 0, 0, 2, 1, 2}, ""},  // as many as a field says
        {{25, 2, 0, 0, 0, 0, 2, 1}, "it ends before slot"},
        {{69, 3}, ""},  // no kind
        {{39, 59, 2, 'A', 'B', 0}, ""},
        {{39, 59, 2, 'A'}, "it ends within name"},
        {{250, 1}, "requests.txt has no line for it"},
    };
    int errors = 0;
    const auto former = Log::Listen([&](Log::Level, std::string_view, std::string_view) { ++errors; });
    GameServer server{{ServedFolder()}};
    const auto loan = server.files.LendToRules();
    Visitor& one = server.AddResident(Character::Named("阿福", 101, 600, 400));
    for (const auto& [bytes, wrong] : kCases) {
        const PacketText request{std::string(bytes.begin(), bytes.end())};
        EXPECT_EQ(WrongWith(one, request), wrong) << *bytes.begin() << ", " << bytes.begin()[1];
    }
    Log::Listen(former);
    EXPECT_EQ(errors, 0);  // each line of the sheet can be read
}

}  // namespace
