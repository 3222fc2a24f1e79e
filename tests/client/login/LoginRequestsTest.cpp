/*
 * Checks that a login sends each text behind its length, one byte per character, and that text
 * without such bytes is refused.
 */
#include "client/login/LoginRequests.h"
#include "tests/client/fixtures/GameTest.h"

using LoginRequest = GameTest;

TEST_F(LoginRequest, HasAByteForEachCharacter) {
    LoginRequests::LogIn("René", "abc");
    EXPECT_THAT(Sent(), testing::ElementsAre(testing::EndsWith("\4Ren\xE9\3abc")));
    EXPECT_FALSE(LoginRequests::CanBeSent("小满"));
    EXPECT_EQ(Told(), Messages{"#1800090"});
}
