/*
 * Plays packets of family 186 into the cooperative fights and checks joining, forming and leaving
 * teams, the price of events, the mark over the waiting player's head and the reward chest. The
 * fixture opens the page and checks its first requests, which also empties the record of sent
 * messages. List replaces the teams on offer and Members reports who is in one, and both let two
 * frames pass so that the form has caught up before the next tap.
 */
#include "client/actions/CRoleAction.h"
#include "client/base/types/gRoleConst.h"
#include "client/chars/Cplayer.h"
#include "client/pvp/cooperate/CCooperateFightManager.h"
#include "client/pvp/hub/CUI_DuplicationForm.h"
#include "engine/input/WidgetEvents.h"
#include "engine/resource/Resources.h"
#include "tests/client/fixtures/GameTest.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Number of the mission whose count tells how often the event has been fought.
constexpr int kMark = 50;

PacketWriter Bytes(auto... values) { return PacketWriter().Write<uint8_t>(values...); }
PacketWriter Word(int value) { return PacketWriter().Write<uint16_t>(value); }

class Cooperate : public GameTest {
protected:
    Cooperate() {
        Receive(1, 24, Bytes(1));
        Receive(186, 11, Bytes(3, 0, 0, 1));  // opens the page
        Step(2);
        EXPECT_THAT(Sent(), ElementsAre(Message(85, 1), Message(186, 14), Message(186, 9, Word(1))));
    }
    void List(int npc, std::vector<int> teams) {
        PacketWriter out = PacketWriter().Write<uint16_t>(1, 1, 5).Write<uint8_t>(teams.size());
        // An npc of 0 makes an ordinary fight of kind 1, any other number an event of kind 2.
        // Player 99 leads every team, so the rows differ only by team number.
        for (const int team : teams)
            out.Write<uint8_t>(npc ? 2 : 1, npc).Write<int32_t>(team).Write<uint8_t>(3, 1).Write<int32_t>(99);
        Receive(186, 9, out);
        Step(2);
    }
    void Members(int team, bool joined, std::vector<int> ids) {
        PacketWriter out = PacketWriter().Write<int32_t>(team).Write<uint8_t>(ids.size(), 0, int{joined});
        for (const int id : ids) out.Write<int32_t>(id).Write<uint8_t>(0).Write<int32_t>(5, 10, 1, 2);
        Receive(186, 3, out);
        Step(2);
    }
};

TEST_F(Cooperate, AConfirmedJoinIsForTheChosenTeamOrNone) {
    Receive(186, 11, Bytes(3, 3, 0, 0));  // no reward is left, so it asks
    List(0, {11, 12});
    Tap("TeamList/Team2/Btn_Join");
    // Team 12 moves from the second row to the first while the question is open. The confirmation
    // must still join 12, not 13, which has taken its row.
    List(0, {12, 13});
    Tap("Form_WarningMsg/Btn_Confirm");
    EXPECT_EQ(Sent(), Messages{Message(186, 4, Word(12))});
    Tap("TeamList/Team2/Btn_Join");
    // Team 13 was chosen this time and is gone, so the question closes and nothing is sent.
    List(0, {12, 14});
    EXPECT_FALSE(Shown("Form_WarningMsg"));
    EXPECT_THAT(Sent(), IsEmpty());
}

// Their leaders are elsewhere, and look alike.
TEST_F(Cooperate, ADoubleTapJoinsOneTeam) {
    List(0, {11, 12});
    // Lets the list settle, so that the slip below can only come from the change of teams.
    Wait(0.5);
    const auto slips = [] { return WidgetEvents::Slips(Find("TeamList/Team1/Btn_Join"), {}); };
    EXPECT_FALSE(slips());
    List(0, {12});
    EXPECT_TRUE(slips()) << "the next one has come under the finger";
}

TEST_F(Cooperate, AnEventCostsMoreWithEachFight) {
    // The closing 1, 2, 1 are the steps of the price: one fight is free, two cost something and
    // one costs diamonds. After those four no more are allowed.
    Receive(186, 14, Bytes(1, 9).Write<uint16_t>(0, kMark).Write<uint8_t>(1, 2, 1));
    List(9, {11});
    for (int i = 0; i < 2; ++i) Tap("TeamList/Team1/Btn_Join");
    EXPECT_EQ(Sent(), Messages{Message(186, 4, Word(11))});
    const struct {
        const char *button, *question, *refusal;
    } kLater[] = {{"Btn_challenge", "#1400408", "#1400398"},
                  {"Btn_challenge", "#1400408", "#1400398"},
                  {"Btn_Usediamond", "#1400402", "#1400403"},
                  {"Btn_Usediamond", nullptr, "#1400396"}};
    // Each round adds one fight before it taps. Counts 1 and 2 ask the ordinary price, 3 asks for
    // diamonds, and 4 is refused without a question, hence the null. The confirmed ones are
    // refused as well, so nothing is sent.
    for (const auto& [button, question, refusal] : kLater) {
        Me()->AddMission(kMark, 1);
        Step(2);
        Tap(std::string("TeamList/Team1/") + button);
        if (question) {
            EXPECT_EQ(TextOf("Form_WarningMsg/Lab_Msg"), question);
            Tap("Form_WarningMsg/Btn_Confirm");
        }
        EXPECT_THAT(Told(), ElementsAre(refusal));
    }
    Tap("Btn_NewTeam");
    EXPECT_EQ(TextOf("EventFight1/Label_count"), "2/2");
    EXPECT_THAT(Sent(), IsEmpty());
}

TEST_F(Cooperate, ATeamIsFormedAndLeft) {
    Tap("Btn_NewTeam");
    Step(2);
    Tap("NormalFight/Btn_Join");
    Tap("Btn_More");
    for (int i = 0; i < 2; ++i) Tap("Btn_CreateTeam");
    // Six entries come, but a team has four seats and the others are dropped. The two zeros are
    // empty seats.
    Members(300, true, {99, kMyId, 0, 0, 98, 97});
    // This is another team, which the player hasn't joined, so it must not replace the own one.
    Members(301, false, {1, 2});
    EXPECT_EQ(Manager<CCooperateFightManager>()->CooperateFightersInfo().size(), 4u);
    EXPECT_EQ(TextOf("Seat1/Label_WaitMsg"), "#1400379");
    Tap("Seat2/Btn_confirm");
    // Only the packet for the own team, 300, is followed by a message 8; the one for 301 is passed
    // over.
    for (const int team : {301, 300}) Receive(186, 6, PacketWriter().Write<int32_t>(team));
    EXPECT_THAT(Sent(),
                ElementsAre(Message(186, 1, Bytes(3, 1, 0)), Message(186, 7, Word(300).Write<uint8_t>(1)),
                            Message(186, 8, Word(300))));
    Receive(186, 13);
    Step(2);
    EXPECT_FALSE(Shown("NewTeam"));

    Told();
    Receive(186, 2, Bytes(6).Write<int32_t>(99).WriteText({"Ann"}));
    EXPECT_THAT(Told(), ElementsAre("#1400394"));
    EXPECT_FALSE(Shown("Form_Activity"));
}

TEST_F(Cooperate, WhoWaitsIsMarkedOnEachMapUntilTheTeamOrItsFightEnds) {
    const auto isMarked = [] {
        return bool(Me()->Role()->GetLabelOnHead(gRoleConst::C_CooperateFightLabelName));
    };
    // Gives the player a new figure, as a change of map does. A label on the old figure is lost
    // with it, so the mark has to be put on again.
    const auto arrive = [] {
        Me()->SetRole(Resources::Make("Prefabs/Role", QZ::GameRootObj())->Get<CRoleAction>());
        Me()->ShowFigure();
    };
    arrive();
    // The two rounds end the wait in different ways, first by the team's end and then by the
    // fight. The check at the top of the second round sees that the first removed the mark.
    for (const bool fights : {false, true}) {
        EXPECT_FALSE(isMarked());
        Members(300, true, {kMyId});
        EXPECT_TRUE(isMarked());
        arrive();
        EXPECT_TRUE(isMarked());
        fights ? Me()->ClearCooperateInfo() : Receive(186, 13);
        Step();
    }
    EXPECT_FALSE(isMarked());
}

TEST_F(Cooperate, ANewChestOutlastsTheOpenedOne) {
    Receive(186, 11, Bytes(3, 1, 1, 0));
    Step(2);
    Tap("ChestEffect/Btn_GetTreasure");
    EXPECT_EQ(Sent(), Messages{Message(186, 10)});
    Receive(186, 11, Bytes(3, 1, 2, 0));
    // The opened chest stays on screen for a while before it is hidden. A new one arrives a second
    // later, and the old timer must not hide it: three seconds on, it can still be tapped.
    Receive(186, 10, Bytes(1).Write<uint16_t>(5).Write<uint8_t>(2));
    Wait(1);
    Receive(186, 11, Bytes(3, 2, 1, 0));
    Wait(3);
    Tap("ChestEffect/Btn_GetTreasure");
    Receive(186, 11, Bytes(3, 2, 2, 0));
    // No new chest follows this time, so a little over two seconds after opening it is gone.
    Wait(2.1);
    EXPECT_FALSE(Shown("ChestEffect"));
}

}  // namespace
