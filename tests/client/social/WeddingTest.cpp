/*
 * Plays the server for the wedding code: packets go in through Receive, and the results are read
 * from the friend list, the forms, the chat and the requests sent back. Sent and Told hand out
 * what has gathered since their last call, so a test that wants to see a single step has to empty
 * them before it. A player turns up in the texts by name once Meet has made him known.
 */
#include "client/base/data/CItemDataManager.h"
#include "client/items/CThingManage.h"
#include "client/items/TEquip.h"
#include "client/social/chat/ChatBuffer.h"
#include "client/social/friends/CFriendManager.h"
#include "client/social/friends/CUI_FriendForm.h"
#include "client/social/wedding/CUI_BlessBallon.h"
#include "client/social/wedding/CWeddingManager.h"
#include "engine/input/WidgetEvents.h"
#include "tests/client/social/SocialTest.h"

namespace {

class Wedding : public SocialTest {
protected:
    // Both names go with their length in front as an int32, 3 for Ann and for Oak. Nothing
    // separates the fields, so a changed width shifts whatever is read behind it.
    static void ReceiveSpouse(int id) {
        PacketWriter out = Ints(id).Write<uint8_t>(4, 1, 5, 0, 2).Write<uint16_t>(0, 0, 0, 0, 0, 25609);
        out.Write<int32_t>(444'555'444, 444'444'444, 300).Write<uint16_t>(90, 1, 2, 3, 4, 5);
        out.Write<uint8_t>(38).Write<int32_t>(1000).Write<uint8_t>(1, 3).Write<uint16_t>(101);
        out.Write<int32_t>(3).WriteBytes({"Ann"}).Write<int32_t>(3).WriteBytes({"Oak"}).Write<int32_t>(0);
        Receive(45, 3, out.WriteText({"at"}));
    }
    static const std::vector<TOneFriend>& Friends() { return Manager<CFriendManager>()->FriendList(); }
    static std::string LastLine() { return Manager<ChatBuffer>()->ChatListBuff().back().text; }
};

TEST_F(Wedding, TheSpouseStandsOnTopOfTheFriendsWhicheverComesFirst) {
    // With the list first, the spouse has to be put in front of friend 11; with the spouse first,
    // the list that arrives later mustn't push her out. LogOut lets the second pass begin with
    // nothing left over.
    for (const bool listFirst : {true, false}) {
        if (listFirst) ReceiveFriends({11});
        ReceiveSpouse(12);
        if (!listFirst) ReceiveFriends({11});
        ASSERT_EQ(Friends().size(), 2);
        EXPECT_EQ(Friends()[0].Name.Typed() + Friends()[0].OrgName.Typed(), "AnnOak");
        EXPECT_THAT((std::vector<int>{Friends()[0].LV, Friends()[0].Palette1, Friends()[0].ConnectStatus,
                                      Manager<CWeddingManager>()->cMarryInfoForFriendUI()->Agi}),
                    testing::ElementsAre(38, 444'555'444, 3, 5));
        Receive(45, 6, Bytes(0));
        EXPECT_TRUE(Manager<CFriendManager>()->IsOnline(12));
        LogOut();
    }
    ReceiveFriends({11});
    ReceiveSpouse(12);
    Sent();
    Receive(45, 24, Bytes(9));
    EXPECT_EQ(Sent(), Messages{Message(14, 5, Ints(12))});
    EXPECT_EQ(Me()->MarryId, 0);
}

TEST_F(Wedding, TheRingInTheListShowsTheCardAlsoWhenItIsStillOpen) {
    ReceiveFriends({11});
    ReceiveSpouse(12);
    // The second pass finds the card of the first still open, and the tap has to lead to it all
    // the same.
    for (int i = 0; i < 2; ++i) {
        Form<CUI_FriendForm>()->Appear();
        Step(2);
        Tap("Form_Community/Row1/Btn_Love");
        EXPECT_FALSE(Shown("Form_Community"));
        EXPECT_TRUE(Shown("Form_MarryCard"));
    }
}

TEST_F(Wedding, NoticesNameWhomTheirLengthSays) {
    Meet(11);
    // A code comes first and then the ids it brings, two with code 1 and one with code 6. Code 11
    // tells nothing here, yet it writes a chat line, as the last check shows.
    const std::pair<PacketText, Texts> kCases[] = {
        {Bytes(1).Write<int32_t>(11, kMyId), {"P11#1300174"}},
        {Bytes(6).Write<int32_t>(11), {"#1300219#1300179"}},
        {Bytes(13).Write<int32_t>(kMyId), {"#1300202"}},
        {Bytes(5).Write<int32_t>(11), {"#1300178"}},
        {Bytes(11), {}},
        {Bytes(33), {}},
    };
    for (const auto& [fields, told] : kCases) {
        Receive(45, 20, fields);
        EXPECT_EQ(Told(), told);
    }
    // The length would also fit two ids, so it is the code that has to decide; the digits must
    // turn up as text.
    Receive(45, 20, Bytes(8).WriteText({"1234567"}));  // as long as two numbers
    EXPECT_EQ(LastLine(), "#13001821234567#1300228");
    Receive(45, 20, Bytes(28).Write<int32_t>(4321));
    EXPECT_EQ(Me()->Gold(), 4321);
    Receive(45, 20, Bytes(19).Write<int32_t>(11, kMyId).WriteBytes({"here"}));
    Receive(45, 20, Bytes(19).Write<int32_t>(kMyId, 11).WriteBytes({"again"}));
    // Still the line of the first packet: the one with the own player in front adds none to the
    // chat.
    EXPECT_EQ(LastLine(), "P11#1300168Me#1300231here#1300232#1300215");
    Receive(45, 20, Bytes(11));
    EXPECT_EQ(LastLine(), "#1300188");
}

TEST_F(Wedding, EachHasARingOfHisOwn) {
    Load(DataMgrs::ItemData, {COneItemData{.Name = TableText("Hers"), .ID = 25609, .FitType = 6},
                              COneItemData{.Name = TableText("His"), .ID = 25610, .FitType = 6}});
    Meet(11);
    Me()->Sex = 2;
    Receive(45, 20, Bytes(27).Write<int32_t>(11));
    Receive(45, 20, Bytes(27).Write<int32_t>(kMyId));
    EXPECT_EQ(Told(), (Texts{"#1300219#1300227His", "#1300227Hers"}));

    // Slot 6 is where an item of FitType 6 goes. Behind player and ring the record needs 37 more
    // bytes: with 36 it is dropped as a whole, and ring 0 leaves the worn one in place.
    const auto give = [](int player, int ring, size_t rest) {
        Receive(45, 20,
                Bytes(23).Write<int32_t>(player).Write<uint16_t>(ring).WriteBytes({std::string(rest, 0)}));
        return Me()->Equip[6]->ID();
    };
    EXPECT_EQ(give(11, 25610, 37), 0);
    EXPECT_EQ(give(kMyId, 25609, 36), 0);  // cut short
    EXPECT_EQ(give(kMyId, 25609, 37), 25609);
    EXPECT_EQ(give(kMyId, 0, 37), 25609);
}

TEST_F(Wedding, OnlyATeamIsAskedAndAYesGoesOnce) {
    Meet(11)->BodyOffId = 14301;
    Receive(45, 1, Ints(11));
    EXPECT_FALSE(Shown("Form_wedding"));
    Receive(13, 5, Ints(11, kMyId));
    Receive(45, 1, Ints(11));
    Receive(45, 1, Ints(11));
    Step(2);
    EXPECT_TRUE(WidgetEvents::Slips(Find("Form_wedding/Btn_OK"), {})) << "it has come under the finger";
    Tap("Form_wedding/Btn_OK");
    // The answer has gone, and the button must not take another tap, or the yes would go twice.
    EXPECT_ANY_THROW(Tap("Form_wedding/Btn_OK"));
    Receive(45, 20, Bytes(14));
    EXPECT_FALSE(Shown("Form_wedding"));
    Receive(45, 23, Ints(11).Write<uint8_t>(0));
    Step(2);
    Tap("Form_wedding/Btn_Cancel");
    EXPECT_EQ(Sent(), (Messages{Message(45, 11, Ints(kMyId, 11).Write<uint8_t>(1)),
                                Message(45, 12, Ints(kMyId, 11).Write<uint8_t>(0))}));
    EXPECT_EQ(Player(11)->BodyOffId, 14301);
}

TEST_F(Wedding, AStepKeepsTheCoupleOfTheLastOne) {
    Meet(11);
    Receive(45, 21, Bytes(6));  // nobody is known yet
    Receive(45, 21, Bytes(0).Write<int32_t>(11, kMyId));
    // 99 stands where 11 stood before, but the line still names P11 and Me, the couple that step 0
    // brought.
    Receive(45, 21, Bytes(23).Write<int32_t>(99, kMyId));
    EXPECT_EQ(LastLine(), "#1300186P11#1300168Me#1300172");
}

TEST_F(Wedding, OneBalloonFliesAtATime) {
    Load(DataMgrs::ItemData, {COneItemData{.ID = 34325}});
    CThingManage::ThingAt(4)->SetID(34325);
    Form<CUI_BlessBallon>()->UseItem(4);
    Step(2);
    Type("Input_Name", "Me");
    Type("Input_Text", "hi");
    Tap("Btn_Send");
    // This is about somebody else, so the own greeting still waits for its answer and the second
    // tap sends nothing.
    Receive(23, 220, Bytes(5).Write<int32_t>(99));
    Tap("Btn_Send");
    // The text takes two bytes a character, low byte first: hi makes 104, 0, 105, 0, and the 4 in
    // front is its length.
    EXPECT_EQ(Sent(),
              Messages{Message(23, 129, Bytes(4).Write<int32_t>(kMyId).Write<uint8_t>(4, 104, 0, 105, 0))});
    EXPECT_EQ(Told(), Texts{"#1400231"});
    Receive(23, 220, Bytes(4).Write<int32_t>(kMyId, kMyId).Write<uint16_t>(104, 105));
    EXPECT_EQ(LastLine(), "Me#1300366hi");
    EXPECT_FALSE(Shown("Form_SendMessaging"));

    Form<CUI_BlessBallon>()->UseItem(4);
    Step(2);
    Type("Input_Name", "Me");
    Type("Input_Text", "hi");
    // Two ways to begin another greeting while the last one is still unanswered: open the form
    // again or change the text. The late answer must not close the form then.
    const std::function<void()> next[] = {[] { Form<CUI_BlessBallon>()->UseItem(4); },
                                          [&] { Type("Input_Text", "!"); }};
    for (const auto& begin : next) {
        Wait(1);
        Tap("Btn_Send");
        EXPECT_EQ(Sent().size(), 1u);
        begin();
        Receive(23, 220, Bytes(4).Write<int32_t>(kMyId, kMyId));
        EXPECT_TRUE(Shown("Form_SendMessaging")) << "the next greeting stands there";
    }
}

}  // namespace
