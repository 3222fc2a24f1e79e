/*
 * Plays a guild's life to the client in packets of group 39 and checks COrganManager, the guild
 * windows and the requests that go out. ReceiveGuild() sets the scene in two packets, the player's
 * own guild and then the roster; later packets change that roster, and Roster() gives it as one
 * string, so rank and order are compared together. The windows are driven by taps, and Step() lets
 * them catch up with what has been received.
 */
#include "client/base/types/gString.h"
#include "client/hud/HintMarks.h"
#include "client/pvp/arena/CUI_PkForm.h"
#include "client/social/chat/ChatBuffer.h"
#include "client/social/guild/COrganManager.h"
#include "client/social/guild/CUI_CreateGuildForm.h"
#include "client/social/guild/CUI_GuildChest.h"
#include "client/social/guild/CUI_GuildForm.h"
#include "client/social/guild/CUI_RecommendGuildForm.h"
#include "engine/input/WidgetEvents.h"
#include "engine/widgets/TextInput.h"
#include "engine/widgets/Toggle.h"
#include "tests/client/social/SocialTest.h"

namespace {

class Guild : public SocialTest {
protected:
    static COrganManager& Own() { return *Manager<COrganManager>(); }

    // The record says nothing of the rank: that follows from the place in the roster, chief first,
    // then the deputies, then the others. Degree is 1 for everybody.
    static PacketWriter Member(int id) {
        return Ints(id)
            .WriteText({"M" + std::to_string(id)})
            .Write<uint8_t>(30, 3, 1, 2, 4, 5)
            .Write<int32_t>(444'444'444, 555'555'555)
            .WriteText({"nick"})
            .Write<uint8_t>(6)
            .Write<int32_t>(77)
            .Write<uint8_t>(0, 1, 2, 0, 1, 1, 1, 1, 1, 1);
    }
    // The chief, so many deputies, the others.
    static void ReceiveGuild(int deputies, const std::vector<int>& ids) {
        // The second count is five more than there are others. With one deputy among four members
        // it is 4 + 4 - 1 = 7, for two others.
        PacketWriter out =
            PacketWriter().WriteText({"Oak"}).Write<uint8_t>(deputies, ids.size() + 4 - deputies);
        for (const int id : ids) out.WriteBytes(Member(id));
        Receive(39, 9, Ints(kMyId, 5).WriteText({"Oak"}).Write<double>(45000));
        Receive(39, 2, out.WriteText({"Hello"}).Write<double>(0, 44000).Write<bool>(true));
    }
    // As "chief | deputies | others".
    static std::string Roster() {
        std::string ranks[3];
        // Ranks must run from 1 to 3, as they pick the string to write to. An empty roster gives "
        // | |".
        for (const auto& member : Own().Se_ArmyMemberList())
            ranks[member.rank - 1] += " " + std::to_string(member.ID);
        return ranks[0] + " |" + ranks[1] + " |" + ranks[2];
    }
    static PacketWriter Applicant(int id) {
        return Ints(id)
            .WriteText({"A" + std::to_string(id)})
            .Write<uint8_t>(20, 3, 2, 4, 5)
            .Write<int32_t>(444'444'444, 444'444'444);
    }
    // Levels at 10, 30 and 60 wins; the player has won twice, and 12 is new.
    static void ReceiveChest(int wins, int day, int hour) {
        PacketWriter out = Bytes(3).Write<uint16_t>(10, 30, 60).Write<int32_t>(wins);
        out.Write<uint8_t>(1).Write<int32_t>(kMyId).Write<uint16_t>(2).Write<uint8_t>(0, 2);
        out.Write<int32_t>(11).Write<uint16_t>(9).Write<int32_t>(12).Write<uint16_t>(0);
        Receive(39, 72, out.Write<uint8_t>(day, hour, 1, 0, 0, 3, 0, 1, 1));
    }
};

TEST_F(Guild, ReadsItsRecordAndForgetsItAtLogout) {
    ReceiveGuild(1, {11, 12, kMyId, 14});
    EXPECT_EQ(Roster(), " 11 | 12 | 7 14");
    EXPECT_EQ(Own().Name.Typed() + Own().Declaration, "OakHello");
    EXPECT_EQ(Own().BirthDay, 44000);
    EXPECT_EQ(Me()->GeneralID, 11);
    const TSe_ArmyMember& last = *Own().FindMember(14);
    EXPECT_THAT(
        (std::vector<int>{last.look.level, int(last.look.job), last.Degree, last.look.element, last.look.sex,
                          last.look.head, last.look.vip, last.DonateValue, last.authority.InviteJoin,
                          last.authority.WarehouseView, last.authority.EditEmblem}),
        testing::ElementsAre(30, 3, 1, 2, 4, 5, 6, 77, true, false, true));

    Receive(39, 61, Ints(99).Write<uint8_t>(0).Write<int32_t>(14).Write<uint8_t>(0));
    EXPECT_TRUE(Own().IsOnline(14));
    EXPECT_FALSE(Own().IsOnline(12));
    Receive(39, 24, Ints(14).Write<uint8_t>(2, 7, 1, 2, 0));
    EXPECT_FALSE(Own().GetMemberAuthority(14).InviteJoin);
    // The newcomer's record has its own order: the face is the seventh byte, 8, and the VIP level
    // the last, 4, which make the 84 below.
    Receive(
        39, 8,
        Ints(15).WriteText({"N"}).Write<uint8_t>(9, 0, 0, 1, 2, 3, 8).Write<int32_t>(0, 0).Write<uint8_t>(4));
    EXPECT_EQ(Own().FindMember(15)->Face * 10 + Own().FindMember(15)->look.vip, 84);
    Receive(39, 11, {std::string(300, 'x')});
    EXPECT_EQ(Own().Declaration.size(), 300);

    Form<CUI_GuildForm>()->Appear();
    LogOut();
    EXPECT_EQ(Roster() + Own().Name.Typed(), " | |");
    EXPECT_FALSE(Shown("Form_Guild"));
}

TEST_F(Guild, OfficesChangeAndNobodyIsLostOrDoubled) {
    // In kind 14 the byte is the rank the old chief falls to: 3 puts him among the others, 2 among
    // the deputies, and 0 takes him off the roster. In kind 63 he becomes a deputy. Raising
    // somebody unknown, or the chief himself, changes nothing. Whoever falls or rises without
    // becoming chief goes to the end of his new rank.
    const struct {
        int kind;
        PacketText fields;
        const char* roster;
    } kCases[] = {
        {6, Ints(3), " 1 | 2 4 | 8 9"},
        {6, Ints(1), " | 2 3 4 | 8 9"},
        {8, Ints(8), " 1 | 2 3 4 | 8 9"},
        {12, Ints(9), " 1 | 2 3 4 9 | 8"},
        {12, Ints(99), " 1 | 2 3 4 | 8 9"},
        {12, Ints(1), " 1 | 2 3 4 | 8 9"},
        {13, Ints(2), " 1 | 3 4 | 8 9 2"},
        {14, Bytes(3).Write<int32_t>(4), " 4 | 2 3 | 8 9 1"},
        {14, Bytes(2).Write<int32_t>(8), " 8 | 2 3 4 1 | 9"},
        {14, Bytes(0).Write<int32_t>(9), " 9 | 2 3 4 | 8"},
        {14, Bytes(0).Write<int32_t>(1), " 1 | 2 3 4 | 8 9"},
        {63, Ints(3), " 3 | 2 4 1 | 8 9"},
        {63, Ints(99), " 1 | 2 3 4 | 8 9"},
    };
    for (const auto& one : kCases) {
        // A new roster replaces the old one, so each case starts from the chief 1, the deputies 2,
        // 3 and 4 and the others 8 and 9.
        ReceiveGuild(3, {1, 2, 3, 4, 8, 9});
        Receive(39, one.kind, one.fields);
        EXPECT_EQ(Roster(), one.roster) << one.kind;
    }
    ReceiveGuild(4, {1, 2, 3, 4, 5, 8, 9});
    // Four deputies are the most there can be: 8 isn't raised, and the old chief, for whom the
    // next packet asks rank 2, ends up among the others.
    Receive(39, 12, Ints(8));
    Receive(39, 14, Bytes(2).Write<int32_t>(9));
    EXPECT_EQ(Roster(), " 9 | 2 3 4 5 | 8 1");
}

TEST_F(Guild, IsWarnedOfItsEndAndEnds) {
    const auto& chat = Manager<ChatBuffer>()->ChatListBuff();
    gString::LoadDataFromTextAsset("20801=ends {0}");
    ReceiveGuild(0, {11, kMyId});
    Form<CUI_GuildForm>()->Appear();
    Receive(39, 16, PacketWriter().Write<double>(45000.5));
    Step();
    EXPECT_EQ(TextOf("Lab_Warning"), "ends 2023-03-15");
    EXPECT_EQ(chat.back().text, "ends 2023-03-15");
    // 0 takes the warning back: the label is empty, and the chat gets #20803.
    Receive(39, 16, PacketWriter().Write<double>(0));
    Step();
    EXPECT_EQ(TextOf("Lab_Warning") + chat.back().text, "#20803");

    Told();
    Receive(39, 20);
    // 2 is only told to the player; 0 ends the guild, empties the roster and closes the window.
    Receive(39, 10, Bytes(2));
    EXPECT_TRUE(Shown("Form_Guild"));
    Receive(39, 10, Bytes(0));
    EXPECT_EQ(Told(), (Texts{"#50088", "#40190", "#40188"}));
    EXPECT_EQ(Roster(), " | |");
    EXPECT_FALSE(Shown("Form_Guild"));
}

TEST_F(Guild, CountsThatLie) {
    std::vector<int> ids;
    for (int id = 201; id <= 320; ++id) ids.push_back(id);
    // Of 120 records 100 are kept. The other twenty must still be read over, as the declaration
    // comes after them; stopping early would take it from the middle of a record.
    ReceiveGuild(4, ids);
    Receive(39, 8, Ints(11));
    Receive(39, 13, Ints(202));
    EXPECT_EQ(Own().GetMemberCount(), 100);
    EXPECT_EQ(Own().Declaration, "Hello");

    // The counts promise hundreds, but the packet breaks off after the number 12, and half a
    // member isn't kept.
    Receive(
        39, 2,
        PacketWriter().WriteText({"Oak"}).Write<uint8_t>(200, 255).WriteBytes(Member(11)).Write<int32_t>(12));
    EXPECT_EQ(Roster(), " 11 | |");
    // The name's length is -1 here, and none of the thousand guilds promised may be listed.
    Receive(39, 64, Ints(1000, 5, -1).WriteBytes({"Oak"}));
    EXPECT_THAT(Own().NJ_SuggestOrgList, testing::IsEmpty());

    Receive(39, 66, Bytes(1).WriteBytes(Applicant(21)));
    // 21 is known already and 23 is cut off, so 22 is the only one to join the list.
    Receive(39, 66, Bytes(200).WriteBytes(Applicant(21)).WriteBytes(Applicant(22)).Write<int32_t>(23));
    ASSERT_EQ(Own().Applicants.size(), 2);
    EXPECT_EQ(Own().Applicants[1].look.element, 2);
    EXPECT_EQ(Manager<HintMarks>()->All()[HintMarks::Guild].count, 2);
}

TEST_F(Guild, WhoeverAppliesBeforeThePlayersEyesLeavesNoMark) {
    ReceiveGuild(0, {kMyId, 11});
    Form<CUI_GuildForm>()->Appear();
    Step();
    Receive(39, 66, Bytes(1).WriteBytes(Applicant(21)));
    EXPECT_EQ(Manager<HintMarks>()->All()[HintMarks::Guild].count, 1);
    Tap("Tog_Applicants");
    // The page is open now, so 22 leaves no mark, and the one for 21 is gone too.
    Receive(39, 66, Bytes(1).WriteBytes(Applicant(22)));
    Step();
    EXPECT_EQ(Manager<HintMarks>()->All()[HintMarks::Guild].count, 0);
}

TEST_F(Guild, ADoubleTapAnswersOneApplicant) {
    ReceiveGuild(0, {kMyId, 11});
    Form<CUI_GuildForm>()->Appear();
    Step();
    Tap("Tog_Applicants");
    Receive(39, 66, Bytes(2).WriteBytes(Applicant(21)).WriteBytes(Applicant(22)));
    Wait(0.5);
    const auto slips = [] { return WidgetEvents::Slips(Find("Page_Applicants/Row1/Btn_Agree"), {}); };
    EXPECT_FALSE(slips());
    // 22 moves up into Row1, where a second tap meant for 21 would agree to him.
    Receive(39, 67, Ints(21));
    Step();
    EXPECT_TRUE(slips()) << "the next one has come under the finger";
}

TEST_F(Guild, QuestionsAreAnsweredOnceEach) {
    Meet(11);
    Receive(39, 3, Ints(99));
    EXPECT_THAT(Sent(), testing::IsEmpty());
    Receive(39, 3, Ints(11));
    Receive(39, 18, Ints(11));
    Wait(10.5);
    Receive(39, 19, Ints(99));
    Step(2);
    Tap("se_TalkMsgFormPlus/btn_ok_1/Background");
    Wait(10.5);
    // The 3 in the first two was sent without a tap; the 1 is the tapped yes, and the last wait
    // shows that no 3 follows it.
    EXPECT_EQ(Sent(), (Messages{Message(39, 14, Ints(11).Write<uint8_t>(3)),
                                Message(39, 3, Ints(11).Write<uint8_t>(3)),
                                Message(39, 13, Ints(99).Write<uint8_t>(1))}));
}

TEST_F(Guild, IsLeftWhenTheQuestionWasAboutIt) {
    for (const int guild : {5, 6}) {
        Me()->OrgSerial = guild;
        Own().LeaveBand();
    }
    Step(2);
    Tap("se_TalkMsgFormPlus/btn_ok_1/Background");
    // 39/6 names no guild, so the yes must belong to the question about 6, where the player is
    // now, and not to the one about 5.
    EXPECT_EQ(Sent(), Messages{Message(39, 6)});
}

TEST_F(Guild, TheChiefManagesTheMemberThatHeChose) {
    ReceiveGuild(0, {kMyId, 11, 12});
    Form<CUI_GuildForm>()->Appear();
    Step(2);
    Tap("Page_Members/Row3");
    // The roster moves up, and 12 goes from the third row to the second. The choice must stay with
    // him, as the requests below show.
    Receive(39, 6, Ints(11));
    Step(2);
    Tap("Btn_Manage");
    Step(2);
    for (const char* part : {"Tog_Emblem", "Tog_Deputy", "Btn_Transfer"}) Tap(part);
    EXPECT_FALSE(Find("Tog_Deputy")->Get<Toggle>()->Value());
    Tap("Btn_Expel");
    EXPECT_EQ(Sent(), (Messages{Message(39, 16, Ints(12).Write<uint8_t>(1, 5, 0)),
                                Message(39, 14, Ints(12).Write<uint8_t>(1)), Message(39, 7, Ints(12))}));
    EXPECT_THAT(Told(), testing::Contains("#40168"));

    const auto bulletin = Find("Input_Bulletin")->Get<TextInput>();
    Tap("Btn_Bulletin");
    gString::ProcessIllegalWords("darn");
    const std::string longest(200, 'x');
    // The 201 characters and the forbidden word aren't sent; the full 200 are.
    for (const std::string& text : {longest + 'x', std::string("darn"), longest}) {
        bulletin->Focus();
        bulletin->SetValue(text);
        Receive(39, 11, {"Hello"});  // the answer to an earlier one
        bulletin->Unfocus();         // as by a tap elsewhere
        Step();
        EXPECT_EQ(bulletin->Value(), text);
        for (int round = 0; round < 2; ++round) Form<CUI_GuildForm>()->TriggerAppear();
        Step();
        EXPECT_EQ(bulletin->Value(), "Hello") << "nobody else reads what was refused";
    }
    gString::ProcessIllegalWords("");
    EXPECT_EQ(Sent(), Messages{Message(39, 9, {longest})});
    EXPECT_THAT(Told(), testing::IsSupersetOf({"#40193", "#40327"}));
    Tap("Btn_Bulletin");
    // Comes while he edits. Were the untouched field compared with this text, the old one would be
    // sent over the new.
    Receive(39, 11, {std::string(200, 'y')});
    bulletin->Unfocus();
    EXPECT_EQ(Sent(), Messages()) << "he has changed nothing";
    Step();
    EXPECT_EQ(bulletin->Value(), std::string(200, 'y'));
    Tap("Btn_Bulletin");
    bulletin->SetValue("");
    bulletin->Unfocus();
    // The emptied text has gone out as a 39/9 without fields, but the answer still holds the old
    // one, and that is what must be shown.
    Receive(39, 11, {std::string(200, 'y')});
    Step();
    EXPECT_EQ(bulletin->Value(), std::string(200, 'y')) << "the server has kept it";
    Tap("Btn_Bulletin");
    bulletin->SetValue("Hi");
    // The first call closes the window with the edit unfinished. Hi is sent once for both calls
    // and is still there when the window returns.
    for (int round = 0; round < 2; ++round) UIHandle::DisappearAllCanCloseForm();  // as a fight does
    Form<CUI_GuildForm>()->Appear();
    Step();
    EXPECT_EQ(bulletin->Value(), "Hi");
    EXPECT_TRUE(UIHandle::HasCloseOneAppearForm());
    EXPECT_EQ(Sent(), (Messages{Message(39, 9), Message(39, 9, {"Hi"})}));
    Form<CUI_GuildForm>()->Appear();
    Step();
    Tap("Btn_Bulletin");
    UIHandle::DisappearAllCanCloseForm();
    Destroy(Form<CUI_GuildForm>()->FShowObj());  // with its scene
    Form<CUI_GuildForm>()->Appear();
    Step();
    // Found by name, since bulletin was taken from the window that has been destroyed.
    EXPECT_EQ(TextOf("Input_Bulletin"), std::string(200, 'y'));
    Receive(39, 7, Bytes(0).Write<int32_t>(kMyId));
    EXPECT_EQ(Me()->OrgSerial, 0);
    EXPECT_FALSE(Shown("Form_Guild"));
}

TEST_F(Guild, AppliesFromTheListAndFromASearch) {
    CUI_GuildForm::OpenGuild();
    Receive(39, 64,
            Ints(1, 5, 3)
                .WriteBytes({"Oak"})
                .Write<int32_t>(40, 12)
                .Write<uint8_t>(2)
                .Write<int32_t>(2)
                .WriteBytes({"Al"}));
    Step(2);
    EXPECT_EQ(TextOf("Row1/Lab_Chief") + TextOf("Row1/Lab_Members"), "Al12");
    Type("Input_Search", "Oak");
    Tap("Btn_Search");
    Receive(39, 69,
            Bytes(2)
                .Write<int32_t>(5)
                .WriteText({"Oak"})
                .Write<int32_t>(40, 12)
                .Write<uint8_t>(2)
                .WriteText({"Al"})
                .Write<uint8_t>(2));
    Tap("Found/Btn_Apply");
    // Sends no second search. Guild 5 was applied to from the result, and its row in the list must
    // wait as well.
    Tap("Btn_Search");
    EXPECT_TRUE(Shown("Row1/Lab_Waiting"));
    EXPECT_EQ(Sent(), (Messages{Message(39, 55, Ints(kMyId)),
                                Message(39, 59, PacketWriter().WriteText({"Oak"}).Write<uint8_t>(0)),
                                Message(39, 56, Ints(5, kMyId))}));

    ReceiveGuild(0, {kMyId});
    Form<CUI_GuildForm>()->Appear();
    Receive(39, 69,
            Bytes(2).Write<int32_t>(6).WriteText({"Elm"}).Write<int32_t>(0, 1).Write<uint8_t>(1).WriteText(
                {"Bo"}));
    Step(2);
    // The result came before the search page was opened and has been folded since, yet returning
    // to the page must show it.
    for (const char* part : {"Tog_Search", "Form_Guild/Found/Btn_Fold", "Tog_Members", "Tog_Search"})
        Tap(part);
    EXPECT_EQ(TextOf("Form_Guild/Found/Lab_Name"), "Elm");
    EXPECT_TRUE(Shown("Form_Guild/Found"));

    Receive(39, 40);  // outside an event
    EXPECT_FALSE(Form<CUI_CreateGuildForm>()->Visible());
}

TEST_F(Guild, IsFoundedWithTheWholeNameOrNotAtAll) {
    Receive(20, 61);
    Receive(39, 40);
    Step(2);
    Sent();
    Type("Input_Name", "Oak😀");
    Tap("Btn_Determine");
    EXPECT_EQ(Told(), Texts{"#90277"});
    Tap("Form_createguild/Btn_Cancel");
    Receive(20, 61);
    Receive(39, 40);
    Step(2);
    Type("Input_Name", "Oak");
    Tap("Btn_Determine");
    // Sent() was last read before the first attempt, so Times(1) also proves that the name with
    // the emoji didn't go out cut to Oak.
    EXPECT_THAT(Sent(), testing::Contains(Message(39, 1, {"Oak"})).Times(1));
}

TEST_F(Guild, TheChestRisesAndIsTakenOnce) {
    ReceiveGuild(0, {kMyId, 11, 12});
    const OrganBox& box = Own().Box;
    // With 25 wins the level at 10 is passed: level 1, and 25 - 10 = 15 of the 30 - 10 = 20 that
    // lead to the next. At 75 all three are passed, and the last step stays full at 30 of 30.
    for (const auto& [wins, level, progress, step] :
         {std::array{5, 0, 5, 10}, {10, 1, 0, 20}, {25, 1, 15, 20}, {75, 3, 30, 30}}) {
        ReceiveChest(wins, 5, 23);
        EXPECT_THAT((std::array{box.GetOrganChestLV(), box.GetOrganChestProgress(),
                                box.GetMaxOrganChestProgress(level + 1)}),
                    testing::ElementsAre(level, progress, step));
    }
    EXPECT_TRUE(box.IsNewMemberInOrganBox(12));

    ReceiveChest(25, 5, 23);
    Form<CUI_GuildChest>()->Appear();
    Step(2);
    EXPECT_EQ(TextOf("Row1/Name"), "M11");
    EXPECT_THAT(TextOf("Lab_Time"), testing::StartsWith("#1700056"));
    Receive(39, 75, Bytes(6, 0));
    EXPECT_TRUE(Manager<HintMarks>()->All()[HintMarks::GuildChest].active);
    Step(2);
    Tap("Btn_Receive");
    // The server confirms, and the grey button that now stands there must not ask again.
    Receive(39, 73, Bytes(1));
    Step(2);
    Tap("Btn_ReceiveGrey");
    EXPECT_EQ(Sent(), Messages{Message(39, 60, Ints(kMyId))});
    EXPECT_FALSE(Manager<HintMarks>()->All()[HintMarks::GuildChest].active);
    Receive(39, 74, Bytes(1, 0));
    EXPECT_FALSE(Shown("GuildChest"));
    EXPECT_EQ(box.GetOrganBoxMemberWin(11), 0);
}

TEST_F(Guild, TheChestLeadsToTheArenaAlsoWhenThatIsStillOpen) {
    ReceiveGuild(0, {kMyId});
    ReceiveChest(25, 5, 23);
    // Already open when the button is tapped, so the tap must not merely toggle it.
    Form<CUI_PkForm>()->Appear();
    Form<CUI_GuildChest>()->Appear();
    Step(2);
    Tap("Btn_JoinBattle");
    EXPECT_TRUE(Shown("Form_PlayerKilling"));
}

}  // namespace
