#include "client/login/LoginRequests.h"
#include "tests/client/fixtures/GameTest.h"

using LoginRequest = GameTest;

TEST_F(LoginRequest, HasAByteForEachCharacter) {
    LoginRequests::LogIn("René", "abc");
    EXPECT_THAT(Sent(), testing::ElementsAre(testing::EndsWith("\4Ren\xE9\3abc")));
    EXPECT_FALSE(LoginRequests::CanBeSent("小满"));
    EXPECT_EQ(Told(), Messages{"#1800090"});
}

TEST_F(LoginRequest, AnImpatientTapDoesNotMakeTheNewAccountTwice) {
    for (int tap = 0; tap < 2; ++tap) LoginRequests::CreateAccount("neu");
    EXPECT_EQ(Sent().size(), 1u);
    Receive(1, 12, PacketWriter().Write<uint8_t>(2, 1));  // the name is taken
    LoginRequests::CreateAccount("neuer");
    EXPECT_EQ(Sent().size(), 1u);
}
