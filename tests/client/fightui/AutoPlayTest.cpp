/*
 * Tests automatic play: the text that stores its settings, the commands its rules give in a fight,
 * what it throws away, eats and walks between fights, and the forms that edit it. The fixture
 * loads item rows, gives the player a fighting pet and then loads the settings, which tests change
 * in place through Set(). Start ticks boxes, starts the work and empties the list of sent
 * messages, so a later Sent() shows only what the work did by itself. A logout is followed by
 * Load, which brings the stored settings back.
 */
#include "client/actions/CFollowNpc.h"
#include "client/base/app/CSystemFlagManager.h"
#include "client/fightui/autoplay/CAutoPlayManager.h"
#include "client/fightui/autoplay/CUI_AutoPlayForm.h"
#include "client/fightui/autoplay/RuleSlots.h"
#include "client/game/GameSteps.h"
#include "client/items/CThingManage.h"
#include "client/items/TEquip.h"
#include "engine/input/Input.h"
#include "tests/client/fightui/FightScreen.h"

namespace fight_screen {

using enum E_AutoFlags;
constexpr E_IDKind Item = E_IDKind::Item, SKill = E_IDKind::SKill;
using Kind = E_AdvSettingKind;

constexpr uint16_t kRice = 311, kJunk = 312, kBound = 313, kTool = 314, kGem = 315, kAttack = 10001;
// One untouched set of rules in its stored form; the full text holds four of them in a row.
const std::string kFreshRules =
    "False,0,0,1,0,0,1,False,0,0,1,0,0,1,0,0,1,False,1,0,0,0,1,1,0,0,0,1,False,1,0,0,0,1,False,0,0,1,";

// --- The stored text

TEST(AutoPlayText, HasItsLayout) {
    std::string fresh =
        "3,False,False,False,False,False,False,False,False,False,False,False,1,50,50,50,50,50,False,0,0,";
    // After the four sets come twelve item numbers: two, then five for m_ThrowIDList and five for
    // m_DisposeIDList.
    for (int set = 0; set < 4; ++set) fresh += kFreshRules;
    EXPECT_EQ(AutoPlaySettings().CombineAllToSaveStr(), fresh + "0,0,0,0,0,0,0,0,0,0,0,0,");

    // Nearly each field has a number of its own, so two fields read in the wrong order show up.
    const std::string rules =
        "True,2,11,1,2,12,2,True,1,13,3,2,14,1,2,15,2,True,2,500,1,16,1,3,60,2,17,2,True,0,900,2,18,3,True,1,"
        "19,1,";
    // Version 2 has fewer flags and only two sets of rules. Reading accepts odd case and blanks
    // around TRUE, turns 60 and 0 into 50 and 300 into 0, and fills the missing sets with fresh
    // ones. Writing then gives version 3.
    const std::string older = "2,True,false, TRUE ,1,False,False,False,True,60,0,10,20,30,40,True,300,4," +
                              kFreshRules + rules + "21,22,31,32,33,34,35,41,42,43,44,45";
    const auto read = AutoPlaySettings::ReadFromSave(older);
    EXPECT_EQ(read.CombineAllToSaveStr(),
              "3,True,False,True,False,False,False,True,True,False,False,False,50,50,10,20,30,40,True,0,4," +
                  kFreshRules + rules + kFreshRules + kFreshRules + "21,22,31,32,33,34,35,41,42,43,44,45,");
    // The second stored set belongs to index 2, so the sets start at index 1 and not at 0.
    const rAdvSettingInfo& pets = read.m_AdvSettingInfoList[2];
    EXPECT_EQ(pets.IDList_Round[0], (rAutoPlaySkillInfo{Item, 13, E_ToWho::FollowNpc}));
    EXPECT_EQ(
        (Numbers{pets.HPValue, pets.ID_LessThanHP.ID, pets.SPValue, pets.HPValue_Enemy, pets.ID_OnDie.ID,
                 read.m_ThrowIDList[0], read.m_DisposeIDList[4], read.m_iFNpcDieLimit}),
        (Numbers{500, 16, 60, 900, 19, 31, 45, 4}));
}

TEST(AutoPlayText, KeepsWhatCanBeRead) {
    AutoPlaySettings set;
    set.Flag(AutoDispose) = true;
    set.m_DisposeIDList[0] = 33001;
    const std::string text = set.CombineAllToSaveStr();
    // Fields behind the known ones are ignored, and so is a higher version number in the next
    // check. Text from a later layout keeps its known part.
    EXPECT_EQ(AutoPlaySettings::ReadFromSave(text + "7,True,x,"), set);
    EXPECT_EQ(AutoPlaySettings::ReadFromSave("4" + text.substr(1) + "7,"), set);
    set.m_DisposeIDList[0] = 0;  // and never 330
    // Tries each cut from just behind the ticked flag up to 33001 without its comma. A number
    // counts only when its comma is there, so a cut can't turn 33001 into another item.
    for (size_t length = text.find("True,") + 5; length <= text.find("33001,") + 5; ++length)
        ASSERT_EQ(AutoPlaySettings::ReadFromSave(text.substr(0, length)), set) << length;
}

// --- At work

class AutoPlay : public FightScreen {
protected:
    void SetUp() override {
        FightScreen::SetUp();
        Load<CItemDataManager, COneItemData>(DataMgrs::ItemData,
                                             {{.ID = kTea, .Attribute = {26}, .Value = {140}, .FitType = 8},
                                              {.ID = kRice, .Attribute = {25}, .Value = {160}, .FitType = 8},
                                              {.ID = kJunk},
                                              {.ID = kBound, .Restrict = 0x10},
                                              {.ID = kTool, .SpecialAbility = 105},
                                              {.ID = kGem, .Price = 2'000'000'000}});
        // The pet has to be chosen before Load and before a fight begins, since half of the rules
        // are for it.
        Me()->SetGoFightNpc(Me()->AddFollowNpc(kPet)->ID);
        Play()->Load();
    }
    static Ref<CAutoPlayManager> Play() { return Manager<CAutoPlayManager>(); }
    static AutoPlaySettings& Set() { return Play()->settings; }
    static void Put(int slot, uint16_t item) { Me()->Thing[slot]->AddItem(item, 1, {}); }
    // Adds to the boxes already ticked and clears none. An empty list simply starts again with the
    // present settings.
    void Start(std::initializer_list<E_AutoFlags> flags) {
        for (const E_AutoFlags flag : flags) Set().Flag(flag) = true;
        Play()->DoStartWork();
        Sent();
    }
    // Each number becomes one byte, so wider values must be written low byte first, as in 0x34,
    // 0x12 for 0x1234.
    static std::string Bytes(int type, int kind, std::initializer_list<int> bytes) {
        PacketWriter out;
        for (const int byte : bytes) out.Write<uint8_t>(byte);
        return Message(type, kind, out);
    }
    // The commands of a round, by the player's rules.
    Numbers Round(const rAdvSettingInfo& rules) {
        Play()->SetAdvSettingInfo(Kind::Player, rules);
        Sent();
        Receive(52, 1);
        // Four numbers make one command: 1 for a skill or 2 for an item, the actor's cell, the
        // target's cell, and what is used. Only the player's four are kept.
        Numbers commands = Commands();
        EXPECT_EQ(commands.size(), 8u) << "one for the player, and one for the pet";
        commands.resize(4);
        return commands;
    }
};

TEST_F(AutoPlay, FollowsTheFirstRuleThatCanAct) {
    Put(5, kRice);
    Start({Fight});
    Begin();
    // Cells are sent as column and row but read back as one number: 3, 2 is 32, the pet's cell,
    // which now has 20 life. The next line leaves an enemy with 10.
    Receive(51, 1, PacketWriter().Write<uint8_t>(3, 2, 25).Write<int32_t>(20));
    Receive(51, 1, PacketWriter().Write<uint8_t>(2, 3, 25).Write<int32_t>(10));
    // The plain attack that follows when no rule can act: the player in 42 strikes cell 22.
    const Numbers strikes{1, 42, 22, kAttack};
    const auto whenHurt = [](E_SideType whose, uint16_t below, rAutoPlaySkillInfo deed) {
        return rAdvSettingInfo{
            .UseOnWhenHPSP = true, .ESideType_LessThanHP = whose, .HPValue = below, .ID_LessThanHP = deed};
    };
    // Sets a rule for the own side and one for the enemy. When both hold, the enemy's goes first;
    // when it fails, healing the pet in 32 is next.
    const auto whenEnemy = [&](E_CompareKind compare, uint16_t bound) {
        auto rules = whenHurt(E_SideType::My, 99, {SKill, kHeal});
        rules.UseOnWhenHPSP_Enemy = true, rules.ECompareKind_HP_Enemy = compare, rules.HPValue_Enemy = bound;
        rules.ID_LessThanHP_Enemy = {SKill, kFire};
        return rules;
    };
    // Limits are strict: with 20 life left, 21 sets the rule off and 20 doesn't. A rule whose
    // skill isn't learned, whose item isn't in the bag or whose target doesn't suit is passed
    // over, and the plain attack follows. In the ordered list, the second skill is used where the
    // first can't be.
    const std::pair<rAdvSettingInfo, Numbers> cases[] = {
        {{}, strikes},
        {whenHurt(E_SideType::My, 21, {SKill, kHeal}), {1, 42, 32, kHeal}},
        {whenHurt(E_SideType::My, 20, {SKill, kHeal}), strikes},
        {whenHurt(E_SideType::Player, 81, {SKill, kHeal}), strikes},  // not for oneself
        {whenHurt(E_SideType::Player, 81, {Item, kRice}), {2, 42, 42, kRice}},
        {whenHurt(E_SideType::FollowNpc, 21, {SKill, kGuard}), {1, 42, 42, kGuard}},
        {whenHurt(E_SideType::My, 21, {SKill, kFire}), {1, 42, 22, kFire}},
        {whenHurt(E_SideType::My, 21, {Item, kGem}), strikes},    // not in the bag
        {whenHurt(E_SideType::My, 21, {SKill, kSeal}), strikes},  // not learned
        {whenEnemy(E_CompareKind::LessThan, 11), {1, 42, 22, kFire}},
        {whenEnemy(E_CompareKind::MoreThan, 80), {1, 42, 32, kHeal}},
        {{.UseOnWhenHPSP = true, .SPValue = 31, .ID_LessThanSP = {Item, kTea}}, {2, 42, 42, kTea}},
        {{.UseAssignSkill = true, .IDList_Order = {{{SKill, kCostly}, {SKill, kFire, E_ToWho::Player}}}},
         {1, 42, 22, kFire}},
        {{.UseOnDie = true, .ID_OnDie = {SKill, kWake}}, strikes},
    };
    for (const auto& [rules, command] : cases) EXPECT_EQ(Round(rules), command) << &rules - &cases[0].first;

    // The empty place between the two costs no round: fire, then heal on the pet, then the plain
    // attack. Setting the same rules again before each round doesn't restart the list.
    const rAdvSettingInfo opening{.UseOnRound = true,
                                  .IDList_Round = {{{SKill, kFire}, {}, {SKill, kHeal, E_ToWho::FollowNpc}}}};
    for (const Numbers& command : {Numbers{1, 42, 22, kFire}, {1, 42, 32, kHeal}, strikes})
        EXPECT_EQ(Round(opening), command);
}

TEST_F(AutoPlay, CountsNobodyWhoHasLeft) {
    Start({Fight});
    Begin();
    Join(Fighter(4, kBeast, 20, 31, /*hp=*/15));
    Join(Fighter(3, kBeast, 0, 21, /*hp=*/5));
    // Both leave with less life than the others. If they still counted, the 5 would set off the
    // enemy rule below 11 and the 15 would draw the healing to cell 31. It goes to the pet with 30
    // in cell 32 instead.
    for (const int col : {3, 2}) Receive(11, 1, PacketWriter().Write<uint8_t>(col, 1));
    Receive(51, 1, PacketWriter().Write<uint8_t>(3, 2, 25).Write<int32_t>(30));
    EXPECT_EQ(Round({.UseOnWhenHPSP = true,
                     .ESideType_LessThanHP = E_SideType::My,
                     .HPValue = 60,
                     .ID_LessThanHP = {SKill, kHeal},
                     .UseOnWhenHPSP_Enemy = true,
                     .ECompareKind_HP_Enemy = E_CompareKind::LessThan,
                     .HPValue_Enemy = 11,
                     .ID_LessThanHP_Enemy = {SKill, kFire}}),
              (Numbers{1, 42, 32, kHeal}));
}

TEST_F(AutoPlay, NeverWaitsForATargetThatIsRefused) {
    Put(5, kRice);
    Start({Fight});
    Begin();
    // The pet has fallen. Its life is below the limit of 50, but rice can't be used on it, so the
    // player attacks at once; the pet itself gives no command.
    Receive(51, 1, PacketWriter().Write<uint8_t>(3, 2, 25).Write<int32_t>(0));
    rAdvSettingInfo rules{.UseOnWhenHPSP = true,
                          .ESideType_LessThanHP = E_SideType::FollowNpc,
                          .HPValue = 50,
                          .ID_LessThanHP = {Item, kRice}};
    Play()->SetAdvSettingInfo(Kind::Player, rules);
    Receive(52, 1);
    EXPECT_EQ(Commands(), (Numbers{1, 42, 22, kAttack}));
    rules.UseOnDie = true, rules.ID_OnDie = {SKill, kWake};
    // Storing a set also puts it in force, so this round follows Player_2 instead of Player.
    Play()->SetAdvSettingInfo(Kind::Player_2, rules);
    Receive(52, 1);
    EXPECT_EQ(Commands(), (Numbers{1, 42, 32, kWake}));
}

TEST_F(AutoPlay, GetsRidOnlyOfWhatIsListedAndFree) {
    for (const auto& [slot, item] :
         {std::pair{6, kJunk}, {7, kJunk}, {8, kBound}, {9, kGem}, {10, kTool}, {11, kRice}})
        Put(slot, item);
    // Slot 7 is in use elsewhere. Its item is listed, but must stay as long as the lock is held.
    SlotLock held(gLockConst::SelectedKind_Reinforce);
    held.Take(7);
    Set().m_ThrowIDList = {kJunk, kBound, kGem};
    Set().m_DisposeIDList = {kJunk, kTool, kTea};
    Start({AutoThrow, AutoDispose});
    Step(3);
    // Slot 6 is sold. The bound item in slot 8 can't be, so it goes by the other message, as do
    // the two teas from slot 3. The gem and the tool stay although they are listed, and the rice
    // isn't listed.
    EXPECT_EQ(Sent(), (Messages{Bytes(27, 3, {6}), Bytes(23, 124, {8, 1, 2}), Bytes(23, 124, {3, 2, 2})}));
}

TEST_F(AutoPlay, KeepsWhatIsThePlayersOwnOfAListedKind) {
    constexpr uint16_t kSword = 316, kParcel = 34194, kRaft = 317;
    Load<CItemDataManager, COneItemData>(
        DataMgrs::ItemData,
        {{.Kind = 2, .ID = kSword, .FitType = 3}, {.ID = kParcel, .FitType = 9}, {.Kind = 39, .ID = kRaft}});
    // These go into slots 20 to 23. Each has something that a fresh item of its kind lacks, and
    // that alone must keep it.
    const std::pair<uint16_t, ThingState> own[] = {{kSword, {.BeatLv = 1}},
                                                   {kParcel, {.GetItemID = kGem}},
                                                   {kRaft, {.Element = 4}},
                                                   {kRaft, {.ElementValue = 2}}};
    int slot = 20;
    for (const auto& [item, state] : own) Me()->Thing[slot++]->AddItem(item, 1, state);
    // One that breaks in a fight, is repaired and then taken off is still forged.
    Me()->FitEquip(kSword, {.BeatLv = 9}, /*bShowAtt=*/false);
    // Follows the forged sword through breaking in a fight, repair and removal into slot 24. It
    // has to carry its forging all the way, or it would pass for a plain one.
    Me()->SetWar_Style(E_WarType::War_Server);
    Receive(23, 35, PacketWriter().Write<uint8_t>(0).Write<uint16_t>(kSword));
    Me()->SetWar_Style(E_WarType::War_None);
    Receive(23, 140, PacketWriter().Write<uint8_t>(4, 3, 0, 0));
    Receive(23, 16, PacketWriter().Write<uint8_t>(3, slot++));
    for (const uint16_t item : {kSword, kParcel, kRaft}) Put(slot++, item);
    Set().m_ThrowIDList = {kSword};
    Set().m_DisposeIDList = {kParcel, kRaft};
    Start({AutoThrow, AutoDispose});
    Step(3);
    // Only the plain items in slots 25, 26 and 27 go; the five with a history in 20 to 24 stay.
    EXPECT_EQ(Sent(), (Messages{Bytes(27, 3, {25}), Bytes(23, 124, {26, 1, 2}), Bytes(23, 124, {27, 1, 2})}));
}

TEST_F(AutoPlay, EatsUntilNothingHelpsAndThenGoesHomeOnce) {
    Put(5, kRice);
    // Half of 1999 is 999 in whole numbers, and eating starts only below that. Nothing happens at
    // 999; 998 brings the first bite.
    Me()->SetMaxHp(1999), Me()->Hp = 999;
    Set().m_byCheckPercentAry = {0, 50, 0, 0, 0};
    // The bounds may stand in either order: 30 and 4 cover slot 5, where the rice is.
    Set().m_iEatGridStart = 30, Set().m_iEatGridEnd = 4;
    Start({EndFightEat, NoneFoodLeave});
    Step(2);
    EXPECT_THAT(Sent(), IsEmpty());
    Me()->Hp = 998;
    Step();
    // A change of SP says nothing about the rice, so it must not bring a second bite.
    Me()->SetAttr(E_AttrKind::Sp, 1, 0);  // which is no answer
    Wait(1);
    EXPECT_THAT(Sent(), ElementsAre(testing::StartsWith(Bytes(23, 15, {5, 1, 0}))));
    Me()->m_TeamStatus = E_TeamStatus::Member, Me()->Team.LeaderID = 9;
    Wait(14);  // the line may have stalled
    EXPECT_THAT(Sent(), IsEmpty());
    Wait(5);
    // The unanswered bite is given up only after a long wait. Then the message with the leader's
    // number, 9 in four bytes, goes out first and the way home second, each of them once.
    EXPECT_EQ(Sent(), (Messages{Bytes(13, 4, {9, 0, 0, 0}), Message(5, 8)}));
}

TEST_F(AutoPlay, WhatComesRightBehindABiteIsNoAnswerToIt) {
    Put(5, kRice);
    Me()->SetMaxHp(100), Me()->Hp = 1;
    Set().m_byCheckPercentAry = {0, 50, 0, 0, 0};
    Start({EndFightEat, NoneFoodLeave});
    Step();
    // Keeps the work from running in the frame in which the SP message arrives. It sees the change
    // only afterwards and still must not take it for the answer.
    Play()->SetEnabled(false);  // the message comes before its next frame
    Step();
    BreakSilence();
    Me()->SetAttr(E_AttrKind::Sp, 1, 0);
    Play()->SetEnabled(true);
    Sent();
    Wait(1);
    EXPECT_THAT(Sent(), IsEmpty());
}

TEST_F(AutoPlay, FoodThatIsBeingSwappedInTheBagIsNotMissing) {
    Put(5, kRice), Put(6, kJunk);
    Me()->SetMaxHp(100), Me()->Hp = 1;
    Set().m_byCheckPercentAry = {0, 50, 0, 0, 0};
    Start({EndFightEat, NoneFoodLeave});
    CThingManage::SedMoveItem(5, 1, 6, /*findNearPlace=*/false);
    Sent();
    Step(2);
    // While the swap is unanswered the rice can neither be eaten nor counted as gone; counting it
    // as gone would send the player home.
    EXPECT_THAT(Sent(), IsEmpty());
    // The refusal leaves the rice in slot 5, and eating goes on from there.
    Receive(23, 25);  // refused
    Step();
    EXPECT_THAT(Sent(), ElementsAre(testing::StartsWith(Bytes(23, 15, {5, 1, 0}))));
}

TEST_F(AutoPlay, WhatAPetDoesntEatIsStillFoodForThePlayer) {
    Put(5, kRice);
    Me()->m_cGoFightNpc->m_iMaxHP = 100, Me()->m_cGoFightNpc->HP = 1;
    // Now the pet has a limit too, the fourth value, next to the player's in the second.
    Set().m_byCheckPercentAry = {0, 50, 0, 50, 0};
    Start({EndFightEat, NoneFoodLeave});
    Wait(15);  // it isn't for pets
    EXPECT_THAT(Sent(), IsEmpty());
    Me()->SetMaxHp(100), Me()->Hp = 1;
    // The rice was of no use to the pet, but that must not strike it off for the player.
    Step(2);
    EXPECT_THAT(Sent(), ElementsAre(testing::StartsWith(Bytes(23, 15, {5, 1, 0}))));
}

TEST_F(AutoPlay, TheRangeOfSlotsCanBeTyped) {
    Set().Flag(EndFightEat) = true;
    Form<CUI_AutoPlayForm>()->Appear();
    Step(2);
    Tap("Lab_EatStart");
    // Removes the 1 that a fresh range starts with, so that the typed 30 isn't added to it.
    for (const bool down : {true, false}) Input::FeedKey({Input::Key::Backspace, down, false, false});
    Step();
    Type("Lab_EatStart", "30");
    Type("Lab_EatEnd", "99");  // more than there are
    Tap("Btn_Done");
    EXPECT_EQ((Numbers{Set().m_iEatGridStart, Set().m_iEatGridEnd}), (Numbers{30, 50}));
    EXPECT_THAT(Told(), ElementsAre("#1709331")) << "it looks for no enemies";
}

TEST_F(AutoPlay, CanBeStoppedWhileRoundsAndFightsGoBy) {
    Start({Fight, Walk});
    Form<CUI_AutoPlayForm>()->Appear();
    Step(2);
    // Closing the other windows must leave this form open, as its button is the way to stop the
    // work.
    UIHandle::DisappearAllCanCloseForm();
    Tap("Btn_Stop");
    EXPECT_FALSE(CAutoPlayManager::Works());
    EXPECT_FALSE(Shown("Form_AutoPlay"));

    Start({Fight});
    Form<CUI_AutoPlayForm>()->Appear();
    GameSteps::BeforeScene();  // what it shows goes with the map
    EXPECT_FALSE(Form<CUI_AutoPlayForm>()->Visible());
}

TEST_F(AutoPlay, AsksWhoHasForgottenToWalk) {
    for (const char* answer : {"Btn_Confirm", "Btn_Cancel"}) {
        Start({Fight, Walk});
        Form<CUI_AutoPlayForm>()->Appear();
        Step(2);
        Tap("Btn_Stop");  // which unticks the walking
        Form<CUI_AutoPlayForm>()->Appear();
        Step(2);
        Tap("Btn_Done");
        // The question holds up the start. Either answer then starts the work, but only Confirm
        // adds the walking.
        EXPECT_FALSE(CAutoPlayManager::Works());
        Tap(std::string("Form_WarningMsg/") + answer);
        EXPECT_TRUE(CAutoPlayManager::Works());
        EXPECT_EQ(CAutoPlayManager::Works(Walk), answer == std::string("Btn_Confirm"));
    }
}

TEST_F(AutoPlay, NeverStartsToDoNothing) {
    Form<CUI_AutoPlayForm>()->Appear();
    Step(2);
    // Cancel comes first because it starts nothing and leaves the form open for the second try.
    // Confirm then starts both fighting and walking.
    for (const char* answer : {"Btn_Cancel", "Btn_Confirm"}) {
        Tap("Btn_Done");
        EXPECT_EQ(TextOf("Lab_Msg"), "#1709330");
        EXPECT_FALSE(CAutoPlayManager::Works());
        Tap(std::string("Form_WarningMsg/") + answer);
    }
    EXPECT_TRUE(CAutoPlayManager::Works(Fight) && CAutoPlayManager::Works(Walk));
    // The server can end the work as well, and the player is told.
    Receive(23, 79);
    EXPECT_THAT(Told(), ElementsAre("#1709335"));

    Start({Fight});
    Form<CUI_AutoPlayForm>()->Appear();
    // Trading begins after the form was opened, so the button has to check again and not rely on
    // what held then.
    Me()->isVender = true;  // meanwhile
    Step(2);
    Sent();
    Tap("Btn_Done");
    EXPECT_THAT(Sent(), IsEmpty());
}

TEST_F(AutoPlay, AQuestionWithoutAnAnswerStartsNothing) {
    // Fighting without walking is what raises the question. If the form closes or a fight begins
    // first, the question must go as well, or a late answer could start the work.
    Set().Flag(Fight) = true;
    const std::function<void()> ends[] = {[] { Form<CUI_AutoPlayForm>()->Disappear(); }, [&] { Begin(); }};
    for (const auto& end : ends) {
        Form<CUI_AutoPlayForm>()->Appear();
        Step(2);
        Tap("Btn_Done");
        ASSERT_TRUE(Shown("Form_WarningMsg"));
        end();
        Step(2);
        EXPECT_FALSE(Shown("Form_WarningMsg"));
        EXPECT_FALSE(CAutoPlayManager::Works());
    }
}

TEST_F(AutoPlay, TellsWhoWantsToFleeHowItStops) {
    Start({Fight});
    Begin();
    Told();
    Back();
    EXPECT_THAT(Told(), ElementsAre("#1709370"));
}

TEST_F(AutoPlay, PutsTheSwitchForChallengesBackHoweverItEnds) {
    const auto open = [] { return Manager<CSystemFlagManager>()->IsOn(gGameSysConst::C_SystemFlag_PK); };
    // Plays the server's word on the switch: 1 leaves it open and 2 closed.
    const auto server = [](int pk) { Receive(33, 2, PacketWriter().Write<uint8_t>(pk, 1, 1, 1, 1)); };
    // Four ways in which walking ends: stopped by hand, stopped by the server, started anew
    // without walking, and logged out. In the last one the server still reports it closed at the
    // next login.
    const std::function<void()> ends[] = {[] { Play()->DoStopWork(false); }, [] { Receive(23, 79); },
                                          [&] { Start({}), Set().Flag(Walk) = false, Start({}); },
                                          [&] { LogOut(), Play()->Load(), server(2); }};
    for (const auto& end : ends) {
        server(1);
        Start({Walk});
        server(2);
        EXPECT_FALSE(open());
        end();
        EXPECT_TRUE(open());
    }
    // A switch that was already closed before the start must stay closed afterwards; only the
    // work's own change is undone.
    server(2);  // closed by the player
    Start({Walk});
    Play()->DoStopWork(false);
    EXPECT_FALSE(open());
}

TEST_F(AutoPlay, WalksOnAfterALostLineUnlessItHadEndedBefore) {
    for (const bool moved : {false, true}) {
        Start({Fight, Walk, Relogin});
        // Entering a map ends the walking before the line is lost. Fighting is taken up again
        // later, walking isn't.
        if (moved) Play()->EnterMap();
        for (int i = 0; i < 2; ++i) {  // the line may break again before it has begun
            LogOut();
            Play()->Load();
            Play()->DelayDoStartAutoPlayWork();
        }
        // The start after a new login is delayed, so the work can't be checked at once.
        Wait(1.5);
        EXPECT_TRUE(CAutoPlayManager::Works(Fight));
        EXPECT_EQ(CAutoPlayManager::Works(Walk), !moved);
        LogOut();
        Play()->Load();
        EXPECT_TRUE(Set().IsOn(Walk)) << "the box stays ticked for the next start";
    }
}

TEST_F(AutoPlay, SettingsBelongToTheirCharacter) {
    // Changes one value and also makes Pet_2 the set in force; both must be stored for this
    // character.
    Play()->SetAdvSettingInfo(Kind::Pet_2, {.HPValue = 5});
    Set().m_RepairTools = {0x1234, 0};
    Set().Flag(AutoRepair) = Set().Flag(Relogin) = true;
    Sent();
    Play()->DoStartWork();
    EXPECT_EQ(Sent(), Messages{Bytes(23, 78, {0, 0, 1, 2, 0x34, 0x12, 0, 0})});
    const AutoPlaySettings mine = Set();
    LogOut();
    Play()->Load();
    EXPECT_EQ(Set(), mine);
    EXPECT_EQ(Play()->RulesInForce(true), Kind::Pet_2);
    LogOut();
    // Another character begins with fresh settings and the first set, and the mark for logging in
    // again is gone too.
    Me()->SetID(kMyId + 1);
    Play()->Load();
    EXPECT_EQ(Set(), AutoPlaySettings());
    EXPECT_EQ(Play()->RulesInForce(true), Kind::Pet);
    EXPECT_FALSE(Play()->m_bIsRelogin);
    LogOut();
    Play()->Load();
    EXPECT_EQ(Play()->RulesInForce(true), Kind::Pet_2);
}

TEST_F(AutoPlay, HearsOfRepairs) {
    const auto weapon = Me()->m_cGoFightNpc->Equips[3];
    weapon->SetID(kJunk), weapon->Damage = 200;
    // The bytes are a fixed 4, the place, the new damage and the owner, where 1 is the pet. An
    // unknown owner and a place out of range are passed over, and only the third packet changes
    // the weapon.
    for (const auto& [place, owner] : {std::pair{3, 9}, {200, 0}, {3, 1}})
        Receive(23, 140, PacketWriter().Write<uint8_t>(4, place, 7, owner));
    EXPECT_EQ(weapon->Damage, 7);
}

// --- The editor

TEST_F(AutoPlay, TheEditorKeepsEditsWithTheSetTheyCameFrom) {
    Form<CUI_AutoPlayForm>()->Appear();
    Step(2);
    Tap("Btn_AdvanceSetting");
    Tap("Tog_Setup2");
    Tap("Tog_FNpc");
    Tap("CBox_SetRound");
    Tap("Spr_RoundDo_2");
    Tap("Spr_Defense");
    Tap("_AdvDoForm/Btn_Confirm");
    // Closes without confirming, so opening again asks what to do with the edit. Confirming has to
    // store it with the second set of the pet, although a fight has begun meanwhile.
    Tap("_AdvanceForm/Btn_Close_s");
    Tap("Btn_AdvanceSetting");
    EXPECT_EQ(TextOf("Lab_Msg"), "#1400332");
    Me()->SetWar_Style(E_WarType::War_Event);
    Step(2);
    Tap("Form_WarningMsg/Btn_Confirm");  // a fight that has begun leaves it open
    AutoPlaySettings expected;
    // Index 4 is Pet_2. The edit was made in the second place of the round, so the first stays
    // empty, and the guard aims at the pet by itself.
    expected.m_AdvSettingInfoList[4] = {.UseOnRound = true,
                                        .IDList_Round = {{{}, {SKill, kGuard, E_ToWho::FollowNpc}}}};
    EXPECT_EQ(Set(), expected);
}

TEST_F(AutoPlay, ItemsArePickedOutOfTheBag) {
    Put(5, kRice), Put(6, kJunk), Put(7, kBound), Put(9, kBound);
    Me()->Thing[9]->isUseBone = true;
    Form<CUI_AutoPlayForm>()->Appear();
    Step(2);
    Tap("CBox_AutoDiscard");
    Step(2);
    const auto bagged = [](int slot) { return "Discard_Panel/Items/" + std::to_string(slot); };
    const auto listed = [](int place) { return "Discard_Panel/ThrowItem" + std::to_string(place); };
    Drag(bagged(6), listed(2));
    Drag(bagged(6), listed(4));  // and no longer in the second
    Drag(bagged(7), listed(4));  // can't be sold
    Drag(bagged(5), listed(1));
    // Dropping one place on another swaps them: rice goes to the fourth and junk to the first.
    // Dragging the rice back to the bag then leaves only junk. If the drop replaced instead, the
    // list would end up empty.
    Drag(listed(1), listed(4));
    Drag(listed(4), bagged(9));
    Tap("Discard_Panel/exit_form");

    for (const char* place : {"Btn_AdvanceSetting", "Spr_WhenHpLess", "Spr_UseItem"}) Tap(place);
    Step(2);
    Tap("Form_Equipment/Items/5");
    Tap("_AdvanceForm/Btn_Confirm");
    Tap("Btn_Done");
    EXPECT_EQ(Set().m_ThrowIDList, AutoPlaySettings::ItemList{kJunk});
    EXPECT_EQ(Play()->GetAdvSettingInfo(Kind::Player).ID_LessThanHP, (rAutoPlaySkillInfo{Item, kRice}));
}

TEST_F(AutoPlay, EachSlotTakesWhatSuitsIt) {
    // Asks five kinds of slot for their objection to one choice; 0 means accepted and other
    // numbers name the text of the refusal.
    const auto refusals = [](E_IDKind kind, uint16_t id) {
        Numbers texts;  // every round, opening, own life, the enemy's life, after a fall
        for (const int slot : {0, 2, 5, 7, 8}) texts.push_back(RuleSlot::All()[slot].WhyNot(kind, id));
        return texts;
    };
    EXPECT_EQ(refusals(SKill, kFire), (Numbers{0, 0, 0, 0, 0}));
    EXPECT_EQ(refusals(SKill, kHeal), (Numbers{72150, 0, 0, 0, 72148}));
    EXPECT_EQ(refusals(SKill, kWake), (Numbers{0, 72148, 72148, 72148, 0}));
    EXPECT_EQ(refusals(Item, kRice), (Numbers{72148, 0, 0, 72148, 72148}));
    EXPECT_EQ(refusals(Item, kJunk), Numbers(5, 72148));
    // In a pet's opening rounds, healing aims at the player unless told otherwise.
    EXPECT_EQ(RuleSlot::All()[2].PresetTarget({SKill, kHeal}, /*ofPet=*/true), E_ToWho::Player);
    EXPECT_FALSE(RuleSlot::CheckCanSetTarget({Item, kRice}, false));
    EXPECT_FALSE(RuleSlot::CheckCanSetCompareKind(E_SideType::Player, {SKill, kHeal}, false));
}

}  // namespace fight_screen
