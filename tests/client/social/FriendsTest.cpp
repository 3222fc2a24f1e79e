/*
 * Feeds the friend list the packets of group 14 and checks what the client makes of them: the list
 * in CFriendManager, the texts told to the player and the answers sent. The list is read through
 * Ids(), so a wrong order fails as well as a wrong member. Told() and Sent() hand over what has
 * gathered and start anew, so a bare call discards what came before.
 */
#include <numeric>

#include "client/base/ui/ScrollRows.h"
#include "client/social/friends/CFriendManager.h"
#include "client/social/friends/CUI_FriendForm.h"
#include "engine/widgets/ScrollView.h"
#include "tests/client/social/SocialTest.h"

namespace {

class Friends : public SocialTest {
protected:
    static CFriendManager& All() { return *Manager<CFriendManager>(); }
    static std::vector<int> Ids() {
        std::vector<int> ids;
        for (const TOneFriend& entry : All().FriendList()) ids.push_back(entry.ID);
        return ids;
    }
    static std::vector<int> From201(int count) {
        std::vector<int> ids(count);
        std::iota(ids.begin(), ids.end(), 201);
        return ids;
    }
};

TEST_F(Friends, ReadsTheListAndItsChanges) {
    Receive(14, 5, Entry(11).Write<uint8_t>(6).WriteBytes(Entry(12)));
    ASSERT_EQ(Ids(), (std::vector{11, 12}));
    const TOneFriend& first = All().FriendList()[0];
    EXPECT_EQ(first.Name.Typed() + first.Nickname.Typed() + first.OrgName.Typed(), "F11nickguild 会");
    EXPECT_THAT((std::vector<int>{first.LV, int(first.Job), first.Degree, first.Element, first.Sex,
                                  first.HeadStyle, first.Palette5, first.PKWinNum, first.VIPLevel}),
                testing::ElementsAre(30, 3, 1, 2, 4, 5, 555'555'555, 12, 6));
    EXPECT_FALSE(All().IsOnline(12));

    // Here 0 means online. The unknown 99 mustn't stop the reading, and 11, whose state byte is
    // missing, stays offline.
    Receive(14, 9, Ints(99).Write<uint8_t>(0).Write<int32_t>(12).Write<uint8_t>(0).Write<int32_t>(11));
    EXPECT_TRUE(All().IsOnline(12));
    EXPECT_FALSE(All().IsOnline(11));
    Receive(14, 8, Ints(12).WriteText({"New"}));
    // Kind 8 changes a friend who is there, so 13 isn't added; kind 11 adds 14.
    Receive(14, 8, Entry(13));
    Receive(14, 11, Entry(14));
    EXPECT_EQ(All().GetFriendName(12).Typed() + All().GetFriendName(14).Typed(), "NewF14");
    EXPECT_EQ(Ids(), (std::vector{11, 12, 14}));
    LogOut();
    EXPECT_THAT(Ids(), testing::IsEmpty());
}

TEST_F(Friends, NobodyIsLostOrDoubled) {
    ReceiveFriends({11, 100, 12, 102, 11, 13});
    Meet(13);
    Receive(14, 3, Ints(13).Write<uint8_t>(1));
    EXPECT_EQ(Ids(), (std::vector{11, 12, 13}));

    Me()->MarryId = 12;
    // The spouse gets a card on top besides the friend's own row, and asking again adds no second
    // card.
    All().AddMarryToTop(Meet(12), 0);
    All().AddMarryToTop(Player(12), 0);
    EXPECT_EQ(Ids(), (std::vector{12, 11, 12, 13}));
    Receive(14, 4, Ints(12));
    // The first removal took the row; the card stays as long as MarryId is 12.
    Receive(14, 4, Ints(12));
    EXPECT_EQ(Ids(), (std::vector{12, 11, 13}));
    Me()->MarryId = 0;
    Receive(14, 4, Ints(12));
    EXPECT_EQ(Ids(), (std::vector{11, 13}));
}

TEST_F(Friends, WhoPartsMayStayAFriend) {
    ReceiveFriends({12});
    All().AddMarryToTop(Meet(12), 0);
    // 12 stands in the list twice and one removal takes one of them, so he is still a friend after
    // the first.
    for (const bool isLeft : {true, false}) {
        Told();
        Receive(14, 4, Ints(12));
        EXPECT_EQ(All().IsFriend(12), isLeft);
        EXPECT_EQ(Told().empty(), isLeft);  // that they are friends no more
    }
    ReceiveFriends({12});
    All().AddMarryToTop(Meet(12), 0);
    Me()->MarryId = 12;
    Receive(14, 4, Ints(12));
    EXPECT_FALSE(Told().empty());  // though the card stays
}

TEST_F(Friends, AFullListTakesNoMore) {
    ReceiveFriends(From201(60));
    Receive(14, 11, Entry(11));
    All().AddMarryToTop(Meet(12), 0);
    // The list ends at 51 entries, 201 to 251; neither the new friend nor a spouse gets in.
    EXPECT_EQ(Ids(), From201(51));
    Receive(14, 2, Ints(12));
    Step();
    Tap("se_TalkMsgFormPlus/btn_ok_1/Background");
    EXPECT_EQ(Told(), Texts{"#20504"});
    EXPECT_EQ(Sent(), Messages{Message(14, 3, Ints(12).Write<uint8_t>(2))});
}

TEST_F(Friends, RecommendsOnlyStrangersAndEachOnce) {
    for (int id = 11; id <= 16; ++id) Meet(id);
    ReceiveFriends({11, 12, 13});
    All().RefreshRecommandID();
    const int leaver = All().RecommandID[1];
    Receive(1, 1, Ints(leaver));
    // A place may hold 0 instead of a player, and that is nobody to look for.
    for (const int id : {11, 12, 13, leaver}) EXPECT_FALSE(id && All().IsInRecommandID(id));
    for (const int id : {14, 15, 16}) EXPECT_LE(std::ranges::count(All().RecommandID, id), 1);
}

TEST_F(Friends, RowsThatComeRoundActOnWhomTheyShow) {
    ReceiveFriends(From201(50));
    Me()->MarryId = 203;
    All().AddMarryToTop(Meet(203), 0);
    Form<CUI_FriendForm>()->Appear();
    Step();
    EXPECT_TRUE(Shown("Row1/Btn_Love"));
    EXPECT_EQ(TextOf("Row4/Name"), "F204");  // the spouse has one row
    const auto list = Find("Form_Community/List");
    list->Get<ScrollView>()->SetPosition({0, 1});
    Step();
    EXPECT_LT(list->ChildCount(), 10);
    Tap("Row50/Btn_Message");
    EXPECT_EQ(Told(), Texts{"#1900012"});
    Tap("Row50");
    Step();
    Tap("Row50/Btn_Delete");
    Step();
    Tap("Btn_Confirm");
    // 203 comes first, then 201, 202, 204 and so on to 250, so Row50 is 250, though the list has
    // fewer than ten children.
    EXPECT_EQ(Sent(), Messages{Message(14, 4, Ints(250))});
}

}  // namespace
