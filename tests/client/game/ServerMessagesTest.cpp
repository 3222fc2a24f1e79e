// What the server says for as long as somebody is logged in.
#include <gtest/gtest.h>

#include "client/base/app/CSystemFlagManager.h"
#include "client/base/app/ServerSettings.h"
#include "client/base/app/TradeRules.h"
#include "client/base/net/IncomingMessages.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/OleDate.h"
#include "client/chars/CHumManage.h"
#include "client/chars/COtherPlayer.h"
#include "client/chars/Cplayer.h"
#include "client/hud/CGM_Func.h"
#include "engine/core/World.h"
#include "engine/resource/Settings.h"
#include "engine/text/Label.h"
#include "engine/text/TextList.h"
#include "tests/client/fixtures/GameTest.h"

namespace {

using namespace gGameSysConst;

using ServerMessages = GameTest;

TEST_F(ServerMessages, SwitchFunctionsOff) {
    using enum E_FunctionSwitch;
    const auto settings = Manager<ServerSettings>();
    EXPECT_TRUE(settings->CheckFunctionSwitch(Vender));
    EXPECT_FALSE(settings->UseCooperatePage());
    Receive(1, 24, PacketWriter().Write<uint8_t>(7, 1, 0, 1, 1, 1, 0));
    EXPECT_TRUE(settings->CheckFunctionSwitch(Vender));
    EXPECT_FALSE(settings->CheckFunctionSwitch(Shelf));
    EXPECT_FALSE(settings->UseCooperatePage());
    EXPECT_TRUE(settings->CheckFunctionSwitch(TradeGold));  // of which it said nothing
    // The single zero switches Shelf back on, so an "off" does not outlast the next message.
    // UseCooperatePage is true from here on, although it was false before the first message too.
    Receive(1, 24, PacketWriter().Write<uint8_t>(0));
    EXPECT_TRUE(settings->CheckFunctionSwitch(Shelf));
    EXPECT_TRUE(settings->UseCooperatePage());
}

// A null zone takes TZ out of the environment instead of leaving it empty. The C library reads the
// variable again at tzset, so the change counts from that call on.
void SetZone(const char* zone) {
    zone ? setenv("TZ", zone, 1) : unsetenv("TZ");
    tzset();
}

TEST_F(ServerMessages, TellATimeThatTheLocalClockDoesNotChange) {
    const auto server = Manager<ServerSettings>();
    constexpr double kHour = 1 / 24.0, kMinute = kHour / 60;
    // This has to be a copy, because the text behind getenv may change or vanish with the next
    // setenv.
    const std::string zone = std::getenv("TZ") ? std::getenv("TZ") : "";
    SetZone("Home0");
    // The whole part of the time counts days and the rest is a part of a day, so 45000.5 is noon.
    Receive(23, 140, PacketWriter().Write<uint8_t>(3).Write<double>(45000.5));
    const double before = OleDate::Now();
    // POSIX zones count westwards, so Summer-1 is one hour east of UTC and the local clock jumps
    // ahead by 1/24 of a day. ServerTime must still say 45000.5, give or take the minute allowed
    // for the run of the test.
    SetZone("Summer-1");
    EXPECT_NEAR(OleDate::Now() - before, kHour, kMinute);
    EXPECT_NEAR(server->ServerTime(), 45000.5, kMinute);
    // Without its eight bytes of time the message puts the server's clock back on the local one,
    // instead of keeping the 45000.5 from before.
    Receive(23, 140, PacketWriter().Write<uint8_t>(3));  // cut short
    EXPECT_NEAR(server->ServerTime(), OleDate::Now(), kMinute);
    SetZone(zone.empty() ? nullptr : zone.c_str());
}

TEST_F(ServerMessages, EndTheBathInAHotSpring) {
    Me()->isDoBathSpring = true;
    // The client ends the bath on its own side and answers with a message that has no fields.
    Receive(121, 1);
    EXPECT_FALSE(Me()->isDoBathSpring);
    EXPECT_EQ(Sent(), Messages{Message(23, 52)});
}

TEST_F(ServerMessages, LimitTrade) {
    const auto rules = Manager<TradeRules>();
    // 10 and 20 are found as income and expenditure under Interchangeable, while SellToNpc there
    // stays at 0. The 4 and the 5 belong to the two rules with getters of their own.
    Receive(1, 25, PacketWriter().Write<uint8_t>(2).Write<uint32_t>(10, 20, 3, 4, 5));
    EXPECT_EQ(rules->GetTradeRuleData(E_TradeRuleKind::Interchangeable).Income, 10u);
    EXPECT_EQ(rules->GetTradeRuleData(E_TradeRuleKind::Interchangeable).Expenditure, 20u);
    EXPECT_EQ(rules->GetTradeRuleData(E_TradeRuleKind::SellToNpc).Income, 0u);
    EXPECT_EQ(rules->InterchangeableTradeRule().Expenditure, 4u);
    EXPECT_EQ(rules->SellToNpcTradeRule(), 5u);
    Receive(1, 27, PacketWriter().Write<uint32_t>(7, 8));
    EXPECT_EQ(rules->InterchangeableTradeRule().Income, 7u);

    rules->SetRemainSellValue(100);
    // What remains is the argument less the value set before: 150 - 100 = 50. For 30 the unsigned
    // difference would wrap round to a huge number, so the result stops at 0.
    EXPECT_EQ(rules->GetRemainSellValue(150), 50u);
    EXPECT_EQ(rules->GetRemainSellValue(30), 0u);
}

TEST_F(ServerMessages, SetSwitchesThatThePlayerSetsToo) {
    const auto flags = Manager<CSystemFlagManager>();
    // Before the server has told the states there is nothing to turn round, so the status stays 0.
    // The list of sent messages below also shows that this call sent none.
    flags->SwitchFlag(C_SystemFlag_Trade);  // not known yet
    EXPECT_EQ(flags->GetSwitchFlagStatus(C_SystemFlag_Trade), 0);
    Receive(33, 2, PacketWriter().Write<uint8_t>(1, 2, 1, 2, 0));
    EXPECT_TRUE(flags->IsOn(C_SystemFlag_PK));
    EXPECT_FALSE(flags->IsOn(C_SystemFlag_JoinFight));
    flags->SwitchFlag(C_SystemFlag_Trade);
    flags->SwitchFlag(C_SystemFlag_Team);
    // \x21 is 33, the kind of message that brought the states. Trade was on (1) and asks for 2,
    // team was off (2) and asks for 1.
    EXPECT_EQ(Sent(), (std::vector<std::string>{"\x21\4\2", "\x21\5\1"}));
}

TEST_F(ServerMessages, LeaveThePlayersOwnSwitchesAlone) {
    // Settings left by an earlier test would hide the defaults that are checked next.
    Settings::Remove("QZAudioBGMFlag");
    Settings::Remove("SaveCampActiveStatus7");
    const auto flags = Manager<CSystemFlagManager>();
    EXPECT_TRUE(flags->IsOn(C_SystemFlag_BGM));
    EXPECT_FALSE(flags->IsOn(C_SystemFlag_OthersName));
    // This flag is kept for each number given at login: it is switched off for 7, and 8 still
    // finds it on.
    flags->OnLoginLoadCampActiveStatus(7);
    flags->SwitchFlag(C_SystemFlag_BGM);
    flags->SwitchFlag(C_SystemFlag_CampActiveStatus);
    flags->OnLoginLoadCampActiveStatus(8);
    EXPECT_TRUE(flags->IsOn(C_SystemFlag_CampActiveStatus));

    // A second manager stands for the next start of the client. It has no state in memory to go
    // by, so the two flags that are off must come from the settings.
    const auto nextTime = SceneObject::Create("Next")->Add<CSystemFlagManager>();
    EXPECT_FALSE(nextTime->IsOn(C_SystemFlag_BGM));
    nextTime->OnLoginLoadCampActiveStatus(7);
    EXPECT_FALSE(nextTime->IsOn(C_SystemFlag_CampActiveStatus));
}

TEST_F(ServerMessages, AnswerAGameMaster) {
    const auto people = Manager<CHumManage>();
    people->OtherPlayers[9] = Record::Make<COtherPlayer>();
    people->OtherPlayers[9]->Name = GivenName("Bo");
    // The message comes before any CGM_Func exists and has to pass without harm.
    Receive(16, 3, {});  // nobody listens

    const auto console = SceneObject::Create("Console");
    const auto label = console->Add<Label>();
    const auto lines = console->Add<TextList>();
    console->Add<CGM_Func>();
    // Numbers run straight into the text codes. In kind 12, #490233 is #49023 followed by 3, which
    // is 180 / 60, and #491552 is #49155 followed by the 2.
    const struct {
        int kind;
        PacketText fields;
        std::string line;
    } kCases[] = {
        {3, PacketWriter().Write<int32_t>(7).Write<uint8_t>(1).Write<int32_t>(9), "#49035#78010Bo#78011"},
        {3, PacketWriter().Write<int32_t>(8).Write<uint8_t>(1).Write<int32_t>(9), "#72466"},
        {6, PacketWriter().WriteText({"Bo"}), "#49039Bo(#903540#90355)"},
        {9, PacketWriter().Write<uint8_t>(0, 15), "#60089"},
        {12, PacketWriter().WriteText({"Bo"}).Write<int32_t>(1).Write<uint8_t>(2).Write<int32_t>(180),
         "#49022Bo GM:1, #491552, #490233#49024"},
        {22, PacketWriter().Write<int32_t>(5).Write<uint16_t>(0), "ID:5,#49151"},
        {23, PacketWriter().Write<uint8_t>(2).Write<int32_t>(5).Write<uint8_t>(61), "#724485)]--#72445"},
        {23, PacketWriter().Write<uint8_t>(2).Write<int32_t>(5).Write<uint8_t>(1), "#724485)]--"},
    };
    for (const auto& [kind, fields, line] : kCases) {
        // Each case starts from an empty list, or the lines of the one before would stand in the
        // label too.
        lines->Clear();
        Receive(16, kind, fields);
        Step();
        EXPECT_EQ(label->Text(), line) << kind;
    }
}

}  // namespace
