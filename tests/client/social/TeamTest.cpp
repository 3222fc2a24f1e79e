/*
 * Plays teams, the player's menu and his pets through packets and taps. Group 13 packets form and
 * change teams among the player and the five met in the constructor, and Of() and ExpectTeam()
 * check that every member's own record tells the same. Questions of other players wait in
 * TSe_TalkMsgFormPlus until Answer() taps a button or ten seconds pass, and Sent() then shows the
 * reply. Pets are put straight into the player's slots by Pet(), and CUI_GroupForm gives them
 * their orders.
 */
#include "client/actions/CFollowNpc.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/types/gString.h"
#include "client/hud/TSe_TalkMsgFormPlus.h"
#include "client/social/CUI_ClickPlayer.h"
#include "client/social/chat/CUI_NewChatMsgForm.h"
#include "client/social/team/CUI_GroupForm.h"
#include "engine/draw/Sprite.h"
#include "engine/widgets/TextInput.h"
#include "tests/client/social/SocialTest.h"

namespace {

class Team : public SocialTest {
protected:
    Team() {
        for (int id = 11; id <= 15; ++id) Meet(id);
    }
    // The leader and the members as that player's record has them; nothing without a team.
    static std::vector<int> Of(int id) {
        // The player must be in the scene, as his record is read without a check.
        const TCY_Team& team = Player(id)->Team;
        const auto status = !team.LeaderID        ? E_TeamStatus::None
                            : team.LeaderID == id ? E_TeamStatus::Leader
                                                  : E_TeamStatus::Member;
        EXPECT_EQ(Player(id)->m_TeamStatus, status) << id;
        std::vector<int> ids{team.LeaderID};
        for (const auto& partner : team.Partner) ids.push_back(partner.ID);
        // Empty places hold 0, and so does the leader of a player without a team, for whom the
        // list ends up empty.
        std::erase(ids, 0);
        // The leader isn't counted: 11, 12 and 13 make 2. Without a team -1 is raised to 0.
        EXPECT_EQ(team.PartnerNum, std::max<int>(std::ssize(ids) - 1, 0)) << id;
        return ids;
    }
    static void ExpectTeam(const std::vector<int>& ids) {
        for (const int id : ids) EXPECT_EQ(Of(id), ids) << id;
    }
    static void Form4(int leader, int a, int b, int c) {
        Receive(13, 6, Ints(leader).Write<uint8_t>(3).Write<int32_t>(a, b, c));
    }
    void Answer(const char* button) {
        Step();
        Tap(std::string("se_TalkMsgFormPlus/") + button);
    }
    static Ref<CFollowNpc> Pet(int slot, int npc) {
        const auto pet = Me()->AddFollowNpcFIdx(slot, npc);
        pet->ID = npc;
        pet->Name = GivenName("Pet");
        pet->Faith = 60;
        pet->CanGrow = E_FollowNpcType::None;
        return pet;
    }
    void ShowPets() {
        Form<CUI_GroupForm>()->Appear();
        Step();
        Tap("Tog_Pets");
        Step(2);
    }
};

TEST_F(Team, EveryRecordFollowsJoiningLeavingAndANewLeader) {
    // 12 comes twice, 11 leads already, 99 isn't in the scene, and 14 would be the fifth.
    for (const int id : {kMyId, 12, 12, 11, 99, 13, 14}) Receive(13, 5, Ints(11, id));
    ExpectTeam({11, kMyId, 12, 13});  // nobody twice, nobody unknown, and no fifth
    EXPECT_THAT(Of(14), testing::IsEmpty());
    Told();

    Receive(13, 4, Ints(12));
    ExpectTeam({11, kMyId, 13});
    EXPECT_THAT(Of(12), testing::IsEmpty());
    // The new leader and the old one trade places: 11, 7, 13 becomes 7, 11, 13.
    Receive(13, 15, Bytes(3).Write<int32_t>(kMyId, 11));
    ExpectTeam({kMyId, 11, 13});
    Receive(13, 4, Ints(kMyId));
    for (const int id : {kMyId, 11, 13}) EXPECT_THAT(Of(id), testing::IsEmpty());
    EXPECT_EQ(Told(), (Texts{"P12#40093", "P11#50344", "Me#40092"}));
}

TEST_F(Team, WhoWasNoMemberTakesNobodyAlong) {
    Receive(13, 5, Ints(11, 12));
    // His record claims a leader whose team doesn't list him, so his leaving must not touch 11 and
    // 12.
    Player(13)->Team.LeaderID = 11;
    Receive(13, 4, Ints(13));
    ExpectTeam({11, 12});
    Receive(13, 4, Ints(12));
    EXPECT_THAT(Of(11), testing::IsEmpty());
    EXPECT_THAT(Told(), testing::IsEmpty());
}

TEST_F(Team, WhoHasLeftTheGameLeavesHisTeam) {
    const auto leave = [](int id) {
        // The player is out of the scene when the packet about his team arrives, yet the texts
        // below must still name him.
        Receive(1, 1, Ints(id));
        Receive(13, 4, Ints(id));
    };
    Form4(11, kMyId, 12, 13);
    leave(12);
    ExpectTeam({11, kMyId, 13});
    leave(11);
    for (const int id : {kMyId, 13}) EXPECT_THAT(Of(id), testing::IsEmpty());
    EXPECT_EQ(Told(), (Texts{"P12#40093", "P11#40092"}));

    Form4(14, kMyId, 13, 15);
    Receive(1, 1, Ints(14));  // and the server keeps his place for him
    Receive(13, 4, Ints(kMyId));
    EXPECT_THAT(Of(kMyId), testing::IsEmpty());
    for (const int id : {13, 15}) EXPECT_EQ(Of(id), (std::vector{14, 13, 15}));
}

TEST_F(Team, PetsStayOutOfAFightWhenTheirMastersTeamEnds) {
    const auto pet = Me()->m_cGoFightNpc = Pet(1, 501);
    Receive(13, 5, Ints(11, kMyId));
    Me()->SetWar_Style(E_WarType::War_Event);
    // The leader goes and the team ends during the fight; the pet may come out only after it.
    Receive(13, 4, Ints(11));
    EXPECT_FALSE(pet->Visible());
    Me()->SetWar_Style(E_WarType::War_None);
    EXPECT_TRUE(pet->Visible());
}

TEST_F(Team, ACountThatLiesEndsTheListOfTeams) {
    for (const int count : {3, 4, 255}) {
        // Three teams: 99 with 15, 11 with 12, and 13 with more mates than the 14 that follows.
        // The first has a leader nobody knows and the last is cut short, so only the second is
        // formed.
        Receive(13, 6,
                Ints(99)
                    .Write<uint8_t>(1)
                    .Write<int32_t>(15, 11)
                    .Write<uint8_t>(1)
                    .Write<int32_t>(12, 13)
                    .Write<uint8_t>(count)
                    .Write<int32_t>(14));
        ExpectTeam({11, 12});
        for (const int id : {13, 14, 15}) EXPECT_THAT(Of(id), testing::IsEmpty());
    }
}

TEST_F(Team, OneQuestionAtATimeAndEachHasItsTenSeconds) {
    Receive(13, 1, Ints(11));
    Receive(13, 1, Ints(12));
    Receive(13, 9, Ints(13));
    Receive(14, 2, Ints(14));
    // Three are refused at once while 11's question is open. The number for that isn't the same
    // everywhere: 13/8 has 2 where the other two have 3.
    EXPECT_EQ(Sent(), (Messages{Message(13, 3, Bytes(3).Write<int32_t>(12)),
                                Message(13, 8, Bytes(2).Write<int32_t>(13)),
                                Message(14, 3, Ints(14).Write<uint8_t>(3))}));
    Wait(9);
    Answer("btn_ok_1/Background");
    Receive(13, 9, Ints(13));
    // The second question has its own ten seconds: 18 have passed since the first one came, and
    // nothing has run out.
    Wait(9);
    EXPECT_EQ(Sent(), Messages{Message(13, 3, Bytes(1).Write<int32_t>(11))});
    Answer("Btn_Close_1/Background");
    // Longer than the question would have lasted, so a timeout after the answer would show.
    Wait(11);
    EXPECT_EQ(Sent(), Messages{Message(13, 8, Bytes(2).Write<int32_t>(13))});
}

TEST_F(Team, ATimeoutWithdrawsOnlyItsOwnQuestionAndNoneOutlivesTheLogout) {
    const auto box = Form<TSe_TalkMsgFormPlus>();
    const int other = box->showMsg(Callback::Do(box.Get(), [] {}), "other", false);
    Receive(13, 9, Ints(11));
    Wait(10.1);
    EXPECT_EQ(Sent(), Messages{Message(13, 8, Bytes(3).Write<int32_t>(11))});
    EXPECT_TRUE(box->Waits(other));
    EXPECT_FALSE(box->FindRepeat("#40074"));

    Receive(13, 1, Ints(11));
    LogOut();
    // Drops what the logout itself may have sent; the eleven seconds after it must stay silent.
    Sent();
    Wait(11);
    EXPECT_THAT(Sent(), testing::IsEmpty());
}

TEST_F(Team, AYesThatCantBeGrantedIsLeftToTheTimeout) {
    Form4(kMyId, 11, 12, 13);
    Receive(13, 1, Ints(14));
    Answer("btn_ok_1/Background");
    // A team has four places, so 14 can't join. The yes sends nothing, and after ten seconds he
    // gets the 3 of a question nobody answered.
    EXPECT_THAT(Sent(), testing::IsEmpty());
    Wait(10);
    EXPECT_EQ(Sent(), Messages{Message(13, 3, Bytes(3).Write<int32_t>(14))});
}

TEST_F(Team, AYesThatCantBeGrantedYetIsToldWhyAndAskedForAgain) {
    Form4(kMyId, 11, 12, 13);
    Receive(13, 1, Ints(14));
    const auto yes = [&] {
        Told();
        Answer("btn_ok_1/Background");
        return Told();
    };
    EXPECT_EQ(yes(), Texts{"#40142"});
    // A place is free now, but the yes is held up by two other things in turn before it goes out
    // as 1.
    Receive(13, 4, Ints(13));
    Me()->m_byTraOrgIdx = 1;
    EXPECT_EQ(yes(), Texts{"#2000016"});
    Me()->m_byTraOrgIdx = 0;
    Me()->mSitHomeIdx = 5;
    EXPECT_EQ(yes(), Texts{"#1400655"});
    Me()->mSitHomeIdx = 0;
    EXPECT_EQ(yes(), Texts());
    EXPECT_EQ(Sent(), Messages{Message(13, 3, Bytes(1).Write<int32_t>(14))});
    Receive(13, 9, Ints(14));
    // The one who asked leaves the game, so the question is dropped instead of asked again.
    Receive(1, 1, Ints(14));
    EXPECT_EQ(yes(), Texts{"#90154"});
    Step(2);
    EXPECT_FALSE(Shown("se_TalkMsgFormPlus"));  // nobody is there to ask
}

TEST_F(Team, OnlyTheOwnLeaderCanOfferHisPlace) {
    Form4(11, kMyId, 12, 13);
    // 14 doesn't lead this team and is refused at once with 2; the yes to 11 goes out as 3.
    Receive(13, 15, Bytes(1).Write<int32_t>(14));
    Receive(13, 15, Bytes(1).Write<int32_t>(11));
    Answer("btn_ok_1/Background");
    EXPECT_EQ(Sent(), (Messages{Message(13, 10, Bytes(2, 2)), Message(13, 10, Bytes(3))}));
    Receive(13, 15, Bytes(1).Write<int32_t>(11));
    Receive(13, 4, Ints(11));  // the team ends
    Step(2);
    EXPECT_FALSE(Shown("se_TalkMsgFormPlus"));
}

TEST_F(Team, TheFormShowsTheMatesAndWhatOneMayDo) {
    Form4(11, 12, kMyId, 13);
    Form<CUI_GroupForm>()->Appear();
    Step();
    // The player himself is passed over: he is the third of the mates in the packet, and 13 takes
    // the third row.
    EXPECT_EQ(TextOf("Mate1/Name") + TextOf("Mate2/Name") + TextOf("Mate3/Name"), "P11P12P13");
    EXPECT_FALSE(Shown("Mate2/Btn_Expel") || Shown("Btn_Dismiss"));
    Tap("Form_Group/Btn_Leave");
    Receive(13, 4, Ints(14));  // somebody else's answer
    // The first request is still open, as the packet was about 14, so this tap sends nothing.
    Tap("Form_Group/Btn_Leave");
    // The player takes the place of 11 and 11 his: the mates are now 12, 11 and 13, and Btn_Expel
    // in Mate2 means 11.
    Receive(13, 15, Bytes(3).Write<int32_t>(kMyId, 11));
    Step();
    Tap("Mate2/Btn_Expel");
    Tap("Mate3/Btn_Lead");
    EXPECT_EQ(Sent(), (Messages{Message(13, 4, Ints(11)), Message(13, 9, Ints(11)),
                                Message(13, 10, Bytes(1).Write<int32_t>(13))}));
}

TEST_F(Team, TheMenuOffersWhatFitsAndChallengesTheLeader) {
    Receive(13, 5, Ints(11, 12));
    ReceiveFriends({12});
    const auto menu = Form<CUI_ClickPlayer>();
    menu->ShowPlayer(Me());
    EXPECT_FALSE(menu->Visible());
    menu->ShowPlayer(Player(12));
    Step(2);
    EXPECT_FALSE(Shown("Btn_Join") || Shown("Btn_Friend") || Shown("Btn_Back"));
    EXPECT_EQ(Find("Form_ClickPlayer/Background")->Get<Sprite>()->Height(), 270);
    Me()->isDoFishing = true;
    Tap("Btn_PK");
    EXPECT_EQ(Told(), Texts{"#90208"});
    Me()->isDoFishing = false;
    Tap("Btn_PK");
    EXPECT_FALSE(menu->Visible());

    menu->ShowPlayer(Player(12));
    ShowPets();
    EXPECT_FALSE(menu->Visible());  // it would lie over the window

    menu->ShowPlayer(Player(11));
    Step(2);
    Tap("Btn_Join");
    // The challenge made from the menu of 12 names 11, his leader.
    EXPECT_EQ(Sent(), (Messages{Message(11, 2, Bytes(2).Write<int32_t>(11).Write<uint16_t>(0)),
                                Message(13, 1, Ints(11))}));
    for (const int id : {13, 11, 11}) Receive(13, 3, Bytes(2).Write<int32_t>(id));
    EXPECT_EQ(Told(), Texts{"P11#40027"});  // only who was asked, and once
}

TEST_F(Team, TheMenuStaysWhenAWindowClosesAndMakesWayForOneThatComesInFront) {
    const auto window = SceneObject::Create("Window", QZ::FormRoot());
    for (const auto& opened : {SceneObject::Create("Behind", QZ::FormRoot()), window})
        UIHandle::AddOneAppearForm(opened);
    const auto menu = Form<CUI_ClickPlayer>();
    menu->ShowPlayer(Player(12));
    UIHandle::DelOneDisappearForm(window);
    Form<CUI_NewChatMsgForm>()->Appear();  // small, behind all windows
    Step(2);
    EXPECT_TRUE(menu->Visible());
    UIHandle::AddOneAppearForm(window);
    EXPECT_FALSE(menu->Visible());
}

TEST_F(Team, ACrewIsJoinedAlsoBeforeItsVehicleIsKnown) {
    for (const int id : {kMyId, 11}) Player(id)->OrgSerial = 5;
    // Nothing is loaded here about the vehicle, and the request names the player 11.
    Receive(15, 33, Bytes(1).Write<int32_t>(5, 11).Write<uint16_t>(0).Write<uint8_t>(1).Write<int32_t>(11));
    Form<CUI_ClickPlayer>()->ShowPlayer(Player(11));
    Step(2);
    Tap("Btn_AskAboard");
    EXPECT_EQ(Sent(), Messages{Message(15, 20, Ints(11))});
}

TEST_F(Team, APetLeavesOneDutyForAnother) {
    Load(DataMgrs::NpcData, {COneNpcData{.ID = 503}});
    Me()->m_cGoFightNpc = Pet(1, 501);
    Pet(3, 503);
    Me()->MountHorse(503, 3, 0);
    for (const auto& [row, order] : {std::pair{"Pet1", "/Btn_Ride"}, {"Pet3", "/Btn_Fight"}}) {
        ShowPets();
        Tap(row + std::string("/Btn_Status"));
        Tap(row + std::string(order));
        EXPECT_FALSE(Shown("Form_Group"));
    }
    // Each order makes two requests, the first pair for 501 in slot 1 and the second for 503 in
    // slot 3, so the old duty is given up along with taking the new one.
    EXPECT_EQ(Sent(), (Messages{Message(19, 2), Message(15, 11, Bytes(1).Write<int32_t>(501)),
                                Message(19, 1, Ints(503)), Message(15, 12, Bytes(3).Write<int32_t>(503))}));
}

TEST_F(Team, TellsWhyAPetGetsNoOrdersAtAStall) {
    Pet(1, 501);
    Me()->isStallPet = true;
    ShowPets();
    for (const std::string order : {"Fight", "Rest", "Ride"}) {
        Tap("Pet1/Btn_Status");
        Tap("Pet1/Btn_" + order);
    }
    EXPECT_EQ(Told(), (Texts{"#40005", "#40005", "#90063"}));
    EXPECT_EQ(Sent(), Messages{});
}

TEST_F(Team, ReleasesThePetThatWasAskedAboutOrNone) {
    Pet(1, 501);
    Pet(2, 502);
    ShowPets();
    Tap("Pet1/Btn_Release");
    Find("Pet2/Btn_Release")->Get<Button>()->onClick();  // the box covers it
    Answer("btn_ok_1/Background");
    EXPECT_EQ(Sent(), Messages{Message(15, 2, Bytes(2))}) << "of two with one name the last";
    Tap("Pet2/Btn_Release");
    Answer("btn_ok_1/Background");
    EXPECT_EQ(Sent(), Messages()) << "its place may be another one's by now";
    Tap("Pet1/Btn_Release");
    // The request carries the slot alone, so a yes to the old question would now release 503.
    Me()->DelOneFollowNpc(1);
    Pet(1, 503);
    Step(2);
    EXPECT_FALSE(Shown("se_TalkMsgFormPlus/btn_ok_1"));
}

// Whether it is busy when the player taps, or only when he says yes.
TEST_F(Team, APetThatIsBusyCantBeReleased) {
    Load(DataMgrs::NpcData, {COneNpcData{.ID = 501}, COneNpcData{.ID = 502}});
    Pet(1, 501);
    Pet(2, 502);
    ShowPets();
    // Each duty is begun and ended by packets, and its refusal must be the same text at the tap
    // and at the yes.
    const struct {
        const char* refusal;
        std::function<void()> begins, ends;
    } duties[] = {
        {"#1100032",
         [] {
             Receive(64, 10, Bytes(1).Write<int32_t>(501));
             Receive(64, 2, Bytes(1));
         },
         [] { Receive(64, 3, Bytes(1)); }},
        {"#90217", [] { Receive(25, 20, Ints(501).Write<uint8_t>(1)); },
         [] { Receive(25, 20, Ints(501).Write<uint8_t>(2)); }},
        {"#50074", [] { Receive(15, 16, Bytes(1).Write<int32_t>(kMyId, 501).Write<uint16_t>(0)); },
         [] { Receive(15, 17, Ints(kMyId)); }},
    };
    for (const auto& [refusal, begins, ends] : duties) {
        SCOPED_TRACE(refusal);
        begins();
        Told();
        Tap("Pet1/Btn_Release");
        EXPECT_EQ(Told(), Texts{refusal});
        Tap("Pet2/Btn_Release");
        Answer("btn_ok_1/Background");
        EXPECT_EQ(Sent(), Messages{Message(15, 2, Bytes(2))}) << "the other one may go";
        // No answer to the release comes here, so the pet in slot 2 is replaced by hand; a second
        // release of the same one would send nothing.
        Me()->DelOneFollowNpc(2);
        Pet(2, 502);

        ends();
        Tap("Pet1/Btn_Release");
        begins();
        Told();
        Answer("btn_ok_1/Background");
        EXPECT_EQ(Told(), Texts{refusal});
        ends();
        Sent();
    }
}

TEST_F(Team, APetThatDeliversHasNoOtherDuty) {
    Load(DataMgrs::NpcData, {COneNpcData{.ID = 501}});
    Pet(1, 501);
    Receive(25, 20, Ints(501).Write<uint8_t>(1));
    Told();
    ShowPets();
    for (const std::string order : {"Fight", "Ride"}) {
        Tap("Pet1/Btn_Status");
        Tap("Pet1/Btn_" + order);
    }
    EXPECT_EQ(Told(), (Texts{"#90217", "#90217"}));
    EXPECT_EQ(Sent(), Messages{});
}

TEST_F(Team, APetGetsOnlyANameThatIsNewAndCanBeSent) {
    gString::ProcessIllegalWords("darn");
    Pet(2, 502);
    ShowPets();
    const auto input = Find("Pet2/Input_Name")->Get<TextInput>();
    // Two of the five are refused with #90277, and only Tom is sent, without the blanks around it.
    for (const char* name : {"Pet", "  ", "😀", "darn", " Tom "}) {
        input->Focus();
        input->SetValue(name);
        input->Unfocus();  // as by a tap elsewhere
    }
    input->Focus();
    // An edit cut off by the window's closing isn't sent, and the old name comes back.
    input->SetValue("To");
    UIHandle::DisappearAllCanCloseForm();  // as a fight does
    ShowPets();
    EXPECT_EQ(Told(), (Texts{"#90277", "#90277"}));
    EXPECT_EQ(Sent(), Messages{Message(15, 6, Bytes(2).WriteBytes({"Tom"}))});
    EXPECT_EQ(input->Value(), "Pet") << "until the server agrees";

    // The field can't hold this name whole, and leaving it untouched mustn't send a shortened one.
    Me()->GetFollowNpc(2)->Name = GivenName("Snowflake");  // longer than what can be typed
    Step();
    input->Focus();
    input->Unfocus();
    input->Focus();
    // Changes while the field is in use; the name he started with mustn't go back to the server.
    Me()->GetFollowNpc(2)->Name = GivenName("Tom");
    Step();
    input->Unfocus();
    EXPECT_EQ(Sent(), Messages()) << "he has typed nothing";
    input->Focus();
    input->SetValue("Tomcat");
    // What has been typed is kept when the pet's name changes in between.
    Me()->GetFollowNpc(2)->Name = GivenName("Tim");
    Step();
    EXPECT_EQ(input->Value(), "Tomcat");
}

}  // namespace
