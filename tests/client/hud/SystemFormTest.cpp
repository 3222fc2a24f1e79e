/*
 * Drives the system form as a player would, by taps and typing, and compares the messages that go
 * out and the notes he is told. Receive plays the server, so a test decides when an answer comes,
 * or that none does. Reading Sent also empties it, so each check sees only what happened since the
 * one before.
 */
#include "client/base/app/CSystemFlagManager.h"
#include "client/base/net/PendingRequest.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"
#include "client/hud/system/CUI_SystemForm.h"
#include "client/items/CThing.h"
#include "engine/input/WidgetEvents.h"
#include "engine/widgets/TextInput.h"
#include "tests/client/fixtures/GameTest.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class SystemForm : public GameTest {
protected:
    SystemForm() { Open(); }
    void Open() {
        Form<CUI_SystemForm>()->Appear();
        Step();
        // Drops whatever opening the form has sent, so that tests see only their own messages.
        Sent();
    }
    void Taps(std::initializer_list<const char*> places) {
        for (const char* place : places) {
            Tap(place);
            // A tap can open the window that holds the next button, so each one gets a step before
            // the next is looked for.
            Step();
        }
    }
    static std::string Picture(const char* button) { return Find(button)->Get<Button>()->NormalPicture(); }
    static std::string Typed(const char* input) { return Find(input)->Get<TextInput>()->Value(); }
};

TEST_F(SystemForm, SwitchesFollowWhoeverChangesThem) {
    Tap("Btn_TradeItem");
    EXPECT_THAT(Sent(), IsEmpty());  // the server has yet to tell how it stands
    Receive(33, 2, PacketWriter().Write<uint8_t>(1, 1, 2, 1));
    EXPECT_EQ(Picture("Btn_TradeItem"), "Btn_Off_1-01");
    Tap("Btn_TradeItem");
    // This switch is changed through the manager and not by a tap, yet its button has to follow.
    // Neither picture waits for an answer.
    Manager<CSystemFlagManager>()->SwitchFlag(gGameSysConst::C_SystemFlag_PK);
    EXPECT_THAT(Sent(), ElementsAre(Message(33, 4, {"\1"}), Message(33, 1, {"\2"})));
    EXPECT_EQ(std::pair(Picture("Btn_TradeItem"), Picture("Btn_PK")),
              std::pair(std::string("Btn_On_1-01"), std::string("Btn_Off_5-02")));
}

TEST_F(SystemForm, LeadsBackToTheInnWhoHasOne) {
    Me()->isDoFishing = true;
    Tap("Btn_Return");
    Me()->isDoFishing = false;
    Taps({"Btn_Return", "Selection 2"});
    EXPECT_THAT(Told(), ElementsAre("#90233", "#1200183"));

    Receive(5, 21, {"\1"});
    Open();
    // The first question is closed and the second confirmed, so just one message may go out.
    Taps({"Btn_Return", "Selection 2", "Btn_Close_1", "Btn_Return", "Selection 2", "btn_ok_1"});
    EXPECT_EQ(Sent(), Messages{Message(5, 17, {"\2"})});
}

TEST_F(SystemForm, ShowsTheWayToTheNextVipLevel) {
    // The server sends the limits at each login. They have to replace the old ones, or level 3
    // would find a fourth limit, 10.
    for (int login = 0; login < 2; ++login) Receive(1, 32, PacketWriter().Write<int32_t>(1000, 10, 30, 60));
    Tap("Btn_VIP");
    const struct {
        int level, used;
        // The limits 10, 30 and 60 are totals, but the label counts from the last one reached: 25
        // used at level 1 gives 25 - 10 = 15 of 30 - 10 = 20. The top level keeps the last stage,
        // 70 - 30 = 40 of 30.
        const char* shown;
    } cases[] = {{0, 4, "4/10"}, {1, 25, "15/20"}, {3, 70, "40/30"}, {2, 0, "0/10"}};
    for (const auto& [level, used, shown] : cases) {
        Receive(35, 16,
                PacketWriter().Write<int32_t>(kMyId, used, level).Write<double>(45000.5).Write<uint8_t>(2));
        Step();
        EXPECT_EQ(TextOf("Label_Item"), shown);
    }
    // The date received, 45000.5, plus 365 days.
    EXPECT_EQ(Me()->VIPLevelTimeCountdown, 45365.5);

    Taps({"Btn_Useitem", "Btn_Reward"});
    EXPECT_THAT(Told(), ElementsAre("#2000108", "#2000112"));
    Receive(35, 12, PacketWriter().Write<int32_t>(kMyId).Write<uint8_t>(3));
    Taps({"Btn_Reward", "Btn_Reward", "Btn_VIPAni"});
    EXPECT_THAT(Sent(), ElementsAre(Message(23, 184), Message(92, 0, {"\1"})));
}

TEST_F(SystemForm, OffersTheTitlesOfNow) {
    Taps({"Btn_ShowTitle", "ChangeTitle/Btn_X"});
    // Titles are single bytes, and 0xC8 is 200, above what a signed char holds. The window was
    // opened once before they came, so it must read them anew.
    Receive(10, 5, PacketWriter().WriteText({"\xC8\3"}));
    Taps({"Btn_ShowTitle", "ChangeTitle/02"});
    EXPECT_EQ(Sent(), Messages{Message(10, 4, {"\xC8"})});
    EXPECT_FALSE(Shown("Form_System"));
}

TEST_F(SystemForm, DeletesOnlyWithAPasswordAndForgetsIt) {
    const auto enter = [&](const char* first, const char* second) {
        Type("Password_Input1", first);
        Type("Password_Input2", second);
        Taps({"Password_Input/Btn_Confirm"});
    };
    Taps({"Btn_Deleteaccount", "Password_Input/Btn_Confirm"});
    enter("secret", "secreT");
    enter("12345678901", "12345678901");
    EXPECT_THAT(Told(), ElementsAre("#20421", "#1500104", "#20426"));

    // Type adds to what an input holds, so this try can succeed only if a refusal has emptied both
    // inputs.
    enter("secret", "secret");
    Back();
    Open();
    EXPECT_FALSE(Shown("Deleteaccount"));
    Taps({"Btn_Deleteaccount"});
    EXPECT_EQ(Typed("Password_Input1"), "");
    enter("secret", "secret");
    Tap("Deleteaccount/Btn_Confirm");
    // The password goes out behind its length, 6.
    EXPECT_EQ(Sent(), Messages{Message(35, 6, {"\6secret"})});
}

TEST_F(SystemForm, ADoubleTapUsesOneVipItem) {
    constexpr uint16_t kBadge = 5;
    Me()->VIPItemID = kBadge;
    Me()->Thing[1]->AddItem(kBadge, 12, {});
    Tap("Btn_VIP");
    Sent();
    // Both fingers are down before either is lifted, and that counts as one use. The ten taps that
    // follow come one after another, and each of them counts.
    for (const int finger : {0, 1}) Press("Btn_Useitem", finger);
    for (const int finger : {0, 1}) Release(finger);
    EXPECT_EQ(Sent().size(), 1u);
    for (int i = 0; i < 10; ++i) Tap("Btn_Useitem");
    EXPECT_EQ(Sent().size(), 10u);
    Me()->VIPLevel = 1;
    Tap("Btn_Reward");
    const auto isTooSoon = [] { return WidgetEvents::IsTooSoon(Find("Btn_Useitem"), {}); };
    EXPECT_FALSE(isTooSoon()) << "there is nothing new to read yet";
    // Giving up on an answer must not hold back taps the way an answer does.
    Wait(PendingRequest::kPatience + 0.1);
    EXPECT_FALSE(isTooSoon()) << "nor does silence bring anything";
}

TEST_F(SystemForm, ADoubleTapRedeemsAGiftCodeOnce) {
    Tap("Btn_SerialExchange");
    Type("SerialExchange/Input", "WELCOME");
    Taps({"SerialExchange/Btn_OK", "SerialExchange/Btn_OK"});
    EXPECT_THAT(Sent(), ElementsAre(Message(1, 4, {"WELCOME"}))) << "the answer is still to come";
    Type("SerialExchange/Input", "2");
    // The answer comes while he is typing, so it must not clear the input. It does hold back the
    // button for a moment, since a tap already on its way was meant for what stood there before.
    Receive(35, 5, PacketWriter().Write<uint8_t>(9));
    EXPECT_EQ(TextOf("SerialExchange/Input"), "WELCOME2") << "he is typing the next one";
    EXPECT_TRUE(WidgetEvents::IsTooSoon(Find("SerialExchange/Btn_OK"), {}))
        << "it was quicker than the finger";
}

}  // namespace
