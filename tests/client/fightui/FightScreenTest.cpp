/*
 * Plays rounds through taps, pointer input and packets, and checks the commands sent, the notices
 * told and the widgets shown. The usual path is Begin, a command, then Aim at a cell, which hands
 * the turn from the player at 42 to the pet at 32; NewRound starts over with the player. Sent,
 * Commands and Told empty what they return, so a bare call to one of them clears the way for the
 * next check. The area shapes are tested without a fight, since they depend on the cells alone.
 */
#include "client/actions/CFollowNpc.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/types/gSpecialItem.h"
#include "client/base/ui/CUI_WarningMsgForm.h"
#include "client/fight/show/CFightRoleAction.h"
#include "client/fightui/SkillUser.h"
#include "client/items/TEquip.h"
#include "client/items/forms/CUI_PicnicBoxFormForFight.h"
#include "client/social/team/CUI_GroupForm.h"
#include "engine/input/Input.h"
#include "engine/input/WidgetEvents.h"
#include "tests/client/fightui/FightScreen.h"

namespace fight_screen {

TEST_F(FightScreen, AsksThePlayerAndThenThePet) {
    Begin();
    EXPECT_EQ(Chooser(), 42);
    EXPECT_FALSE(Shown("Btn_Choose"));
    Tap("Btn_Attack");
    EXPECT_EQ(Arrows(), (Numbers{22, 23}));
    Aim(23);
    EXPECT_EQ(Chooser(), 32);
    Tap("Btn_Gurd");
    // Four numbers for each command: 42 strikes 23, then 32 guards. A guard from the button
    // carries the target 0, while one from a hot key names the fighter's own cell.
    EXPECT_EQ(Commands(), (Numbers{1, 42, 23, 10001, 1, 32, 0, kGuard}));
    EXPECT_FALSE(Shown("Panel_FightChoose"));
    EXPECT_EQ(Manager<CFightManager>()->CountDownTime(), 0);

    // The last target has fallen meanwhile.
    Receive(51, 1, PacketWriter().Write<uint8_t>(2, 3, 25).Write<int32_t>(0));
    NewRound();
    Tap("Btn_Choose");
    // The player's turn is over, so the button now shows what the pet did last.
    EXPECT_EQ(Find("Btn_Choose")->Get<Sprite>()->Picture(), "Command_Guard");
    Tap("Btn_Choose");
    // The player struck 23 before, but that beast is down, so the repeated attack goes to 22.
    EXPECT_EQ(Commands(), (Numbers{1, 42, 22, 10001, 1, 32, 0, kGuard}));
}

// Once Aim(22) has passed the turn on, another tap on the same beast would be read as the pet's
// choice. For a short while it has to count as a slip, and half a second later as a real tap
// again.
TEST_F(FightScreen, ADoubleTapOnAnEnemyIsNoCommandForThePet) {
    const auto slips = [] {
        return WidgetEvents::Slips(&Screen()->GetFighter(2, 2)->FightRoleAct()->Object(), {});
    };
    Begin();
    // Lets the opening pass first, so that the slip seen below can only come from the player's
    // choice.
    Wait(0.5);
    EXPECT_FALSE(slips());
    Tap("Btn_Attack");
    Aim(22);
    EXPECT_EQ(Chooser(), 32);
    EXPECT_TRUE(slips());
    Wait(0.5);
    EXPECT_FALSE(slips());
}

TEST_F(FightScreen, ADoubleTapOnAKeyIsNoCommandForThePet) {
    Receive(40, 1, PacketWriter().Write<uint8_t>(2).Write<uint16_t>(kGuard).Write<uint8_t>(1, 1));
    Begin();
    // Both fingers are down before either is lifted, so the second release falls into the pet's
    // turn although its press began in the player's.
    for (const int finger : {0, 1}) Press("HotKey_1", finger);
    for (const int finger : {0, 1}) Release(finger);
    EXPECT_EQ(Commands(), (Numbers{1, 42, 42, kGuard}));
    Tap("HotKey_1");
    EXPECT_EQ(Commands(), (Numbers{1, 32, 32, kGuard})) << "what is meant for the pet";
}

TEST_F(FightScreen, AKeyThatWasTappedTooEarlyCountsRightAfterTheOpening) {
    for (const auto& [key, skill] : {std::pair{1, kGuard}, {2, kHeal}})
        Receive(40, 1, PacketWriter().Write<uint8_t>(2).Write<uint16_t>(skill).Write<uint8_t>(1, key));
    Begin();
    // Two guards use up both turns, so the key is pressed while nobody is choosing. Finger 0 is
    // lifted before the new round, the others after it, one by one. NewRound drops the two guards
    // from what was sent, so they don't show up in Commands().
    const auto tapThroughOpening = [&](std::string_view key, int taps) {
        for (const char* button : {"Btn_Gurd", "Btn_Gurd"}) Tap(button);
        for (int finger = 0; finger < taps; ++finger) Press(key, finger);
        Release(0);
        NewRound();
        for (int finger = 1; finger < taps; ++finger) {
            Release(finger);
            Step(2);  // at an even pace
        }
    };
    // Finger 1 is lifted after the opening and counts: kHeal marks the pet for the player to aim
    // at.
    tapThroughOpening("HotKey_2", 2);
    EXPECT_EQ(Arrows(), (Numbers{32})) << "at first it was still grey for the pet";
    Tap("Btn_CancelSkill");
    // Finger 1 makes the player guard, which passes the turn on. Finger 2 then comes too soon
    // after it to be a command for the pet.
    tapThroughOpening("HotKey_1", 3);
    EXPECT_EQ(Commands(), (Numbers{1, 42, 42, kGuard})) << "the third one is half of a double tap";
}

// The last tap lands on a bare spot after the panel has gone. In the new round the first tap on
// the button must not be taken for the second half of an earlier one.
TEST_F(FightScreen, WhoIsInAHurryTapsWhereTheCommandsWillBe) {
    Begin();
    for (const char* place : {"Btn_Gurd", "Btn_Gurd", "0,-100"}) Tap(place);
    NewRound();
    EXPECT_FALSE(WidgetEvents::Slips(Find("Btn_Gurd"), Input::Pointer()));
}

TEST_F(FightScreen, WhoHoldsATargetWhileTheWindowLosesTheMouseHasNotChosenIt) {
    Begin();
    Tap("Btn_Attack");
    // The order matters. The release that is not meant must leave the attack chosen, since the
    // second pass does not tap Btn_Attack again; a release that is meant ends the player's turn.
    for (const bool isMeant : {false, true}) {
        Input::FeedPointer(-1, Input::Phase::Began, {});
        Step();
        Screen()->HoverFightUnit(2, 3);
        Input::FeedPointer(-1, Input::Phase::Ended, {}, isMeant);
        Step(2);
        EXPECT_EQ(Commands(), isMeant ? (Numbers{1, 42, 23, 10001}) : Numbers());
    }
}

TEST_F(FightScreen, MarksAndRefusesTargetsByTheSkill) {
    Begin();
    // Each row has the arrows a skill must show and one cell it must refuse. For skill 0 the pet
    // at 32 and the fallen beast at 12 give different notices, 11 is an empty cell, kHeal leaves
    // out the healer himself, kWake wants the fallen and kGuard only oneself.
    const struct {
        uint16_t skill;
        Numbers arrows;
        int wrong;
        const char* why;
    } cases[] = {
        {0, {22, 23}, 32, "#40033"}, {0, {22, 23}, 12, "#40085"}, {kFire, {22, 23}, 11, "#60072"},
        {kHeal, {32}, 42, "#60072"}, {kWake, {12}, 22, "#60072"}, {kGuard, {42}, 32, "#60030"},
    };
    for (const auto& [skill, arrows, wrong, why] : cases) {
        ASSERT_TRUE(Screen()->SetCurrentFightChoose(skill)) << skill;
        EXPECT_EQ(Arrows(), arrows) << skill;
        Aim(wrong);
        EXPECT_THAT(Told(), ElementsAre(why)) << skill;
        // A refused target does not end the turn, so calling the skill off leaves the player
        // choosing for the next row.
        Tap("Btn_CancelSkill");
        EXPECT_THAT(Arrows(), IsEmpty());
    }
    // A skill that costs too much is refused when it is chosen, before any target is marked.
    EXPECT_FALSE(Screen()->SetCurrentFightChoose(kCostly));
    EXPECT_THAT(Told(), ElementsAre("#80123"));
    EXPECT_THAT(Commands(), IsEmpty());
}

TEST(SkillAreas, HaveTheirShapes) {
    // Columns 3 and 4, row by row, for a skill aimed at 3,2.
    const char* shapes[] = {"..#.....", "..##....", "#.#.#...", "#.###...",
                            "#.#.#.#.", ".###.#..", "######..", "########"};
    for (int area = 0; area < 8; ++area) {
        std::string shape;
        // Even i is column 3, odd i column 4, and the row grows every two steps. So i = 2 is the
        // aimed cell 3,2, and ".###.#.." hits 4,1, then 3,2 and 4,2, then 4,3.
        for (int i = 0; i < 8; ++i)
            shape += gGameRuleFunc::IsInSkillArea(area, 3, 2, 3 + i % 2, 1 + i / 2) ? '#' : '.';
        EXPECT_EQ(shape, shapes[area]) << area;
        // Column 2 belongs to the other side, which no area may reach even right next to the aimed
        // cell.
        EXPECT_FALSE(gGameRuleFunc::IsInSkillArea(area, 3, 2, 2, 2));
    }
    // Aimed at the back column, the fan must not spread forward to 3,2, although that cell is on
    // the same side.
    EXPECT_FALSE(gGameRuleFunc::IsInSkillArea(gGameRuleFunc::kFanBehind, 4, 2, 3, 2));
}

TEST_F(FightScreen, ChoosesFromTheListOfSkillsAndRemembersIt) {
    Begin();
    Tap("Btn_Skill");
    Tap("Skill19004");
    EXPECT_THAT(Told(), ElementsAre("#80123"));
    // The refused skill has left the list open, so it is closed by hand before the second try.
    Tap("Form_BattleSkill/Btn_Close");
    Tap("Btn_Skill");
    Tap("Skill19001");
    EXPECT_FALSE(Shown("Form_BattleSkill"));
    Aim(22);
    EXPECT_EQ(Commands(), (Numbers{1, 42, 22, kFire}));
    Tap("Btn_Skill");
    EXPECT_TRUE(Shown("Skill19001"));
    EXPECT_FALSE(Shown("Skill19002"));  // the pet's list

    // Long enough for the time to choose to run out while the pet's list is still open.
    Wait(31);
    EXPECT_FALSE(Shown("Form_BattleSkill"));
    NewRound();
    Tap("Btn_Auto");
    // Automatic play may command the pet as well, so only the player's target and remembered skill
    // are looked for among the numbers.
    EXPECT_THAT(Commands(), testing::IsSupersetOf({42, 22, int{kFire}}));
    Back();
    EXPECT_THAT(Told(), ElementsAre("#1709362"));
    Tap("Btn_CancelAuto");
    NewRound();
    EXPECT_EQ(Chooser(), 42);
    // The plain attack must not keep the name of the skill remembered from before.
    Tap("Btn_Attack");
    EXPECT_EQ(TextOf("Label_SkillName"), "");
}

TEST_F(FightScreen, TheListOfSkillsGoesWithTheTurnOfItsFighter) {
    Begin();
    Tap("Btn_Skill");
    // Ends the turn of 42 from outside, without a tap, so the list has to notice the change by
    // itself.
    Receive(53, 5, PacketWriter().Write<uint8_t>(4, 2));
    EXPECT_EQ(Chooser(), 32);
    EXPECT_FALSE(Shown("Form_BattleSkill"));

    NewRound();
    Tap("Btn_Skill");
    // The chooser is 42 both before and after this, so a list that closed only on a change of
    // fighter would stay open.
    NewRound();  // which came together with the end of the last one
    EXPECT_FALSE(Shown("Form_BattleSkill"));
}

TEST_F(FightScreen, TheBagMakesWayOnceDressingHasTakenTheTurn) {
    constexpr uint16_t kHat = 303;
    Load<CItemDataManager, COneItemData>(DataMgrs::ItemData, {{.Kind = 12, .ID = kHat, .FitType = 1}});
    Me()->Thing[4]->AddItem(kHat, 1, {});
    Begin();
    Tap("Btn_Item");
    Step(2);
    Tap("Form_Equipment/Items/4");
    Tap("Btn_Use");
    // Dressing sends a message of its own with the slot number instead of a fight command, yet it
    // uses up the player's turn, as the next check shows.
    EXPECT_EQ(Sent(), Messages{Message(23, 11, PacketWriter().Write<uint8_t>(4))});
    EXPECT_EQ(Chooser(), 32);
    EXPECT_FALSE(Shown("Form_Equipment"));
}

TEST_F(FightScreen, APetIsCalledInThePlayersTurn) {
    const auto pet = Me()->AddFollowNpcFIdx(1, kBeast);
    pet->Faith = 60;
    const auto call = [this] {
        Form<CUI_GroupForm>()->Appear();
        Step(2);
        Tap("Pet1/Btn_Status");
        Tap("Pet1/Btn_Fight");
    };
    Begin();
    Tap("Btn_Gurd");
    // Drops the player's guard, so that the empty result below speaks of the call alone.
    Sent();
    // It is the pet's turn now, so the call only brings a notice and sends nothing. After NewRound
    // the same taps go through.
    call();
    EXPECT_THAT(Told(), ElementsAre("#72292"));
    EXPECT_EQ(Sent(), Messages{});
    NewRound();
    call();
    EXPECT_EQ(Sent(), Messages{Message(19, 1, PacketWriter().Write<int32_t>(kBeast))});
}

TEST_F(FightScreen, SomeCostumesRenameASkillOnlyInFights) {
    constexpr int kHabit = 25939, kSkill = 11080;
    const auto pet = Me()->aryFollowNpc[1] = Record::Make<CFollowNpc>();
    Me()->m_cGoFightNpc = pet;
    pet->Equips[6]->SetID(kHabit);
    // The costume stays on while the pet's id changes. The fighter and the pet outside the fight
    // agree for 31032 and for kPet, and differ for 34069.
    const auto names = [&](int npc) {
        pet->ID = npc;
        return std::pair(SkillUser::Fighter(pet->ID).NameOf(kSkill), SkillUser::Pet(pet).NameOf(kSkill));
    };
    EXPECT_EQ(names(31032), std::pair(std::string("#1950036"), std::string("#1950036")));
    EXPECT_EQ(names(34069), std::pair(std::string("#1950036"), std::string()));
    EXPECT_EQ(names(kPet), std::pair(std::string(), std::string()));
}

TEST_F(FightScreen, RepeatsASpellByItselfWhenItHarms) {
    enum { kEnemy, kFriend, kAnybody, kOthers = 4, kMagic = 2, kCleanses = 5, kCurses = 15 };
    // The target alone settles the first two kinds of case, enemy and friend. For kAnybody the way
    // decides: kMagic harms, kCleanses does not. A skill that does not harm must give way to the
    // plain attack 10001.
    const struct {
        uint16_t skill;
        uint8_t target, way;
        bool harms;
    } cases[] = {{19101, kEnemy, 0, true},
                 {19102, kOthers, kCurses, true},
                 {19103, kAnybody, kMagic, true},
                 {19104, kAnybody, kCleanses, false},
                 {19105, kFriend, kMagic, false}};
    CMotionDataManager::Motions motions;
    for (const auto& [skill, target, way, harms] : cases) {
        Me()->SkillIDList.push_back(skill);
        Load(DataMgrs::SkillData, {COneSkillData{.ID = skill, .FightWay = way, .TargetKind = target}});
        motions[skill].WeaponKind = {0, 1, 1, 1, 1, 1};
    }
    DataMgrs::MotionData->Load(CMotionDataManager::Write(motions));
    Begin();
    Tap("Btn_Auto");
    for (const auto& [skill, target, way, harms] : cases) {
        Receive(5, 11, PacketWriter().Write<uint16_t>(skill, skill, skill));
        Sent();
        // Not NewRound, which would throw away the commands that automatic play sends right at the
        // opening.
        Receive(52, 1);
        Numbers first = Commands();
        // Keeps the player's command and cuts off the pet's. If nothing was sent, this pads with
        // zeros and the comparison fails cleanly.
        first.resize(4);
        EXPECT_EQ(first, (Numbers{1, 42, 22, harms ? skill : 10001}));
    }

    // This skill was repeated above, so the plain attack at the end can only come from its having
    // been forgotten.
    const uint16_t forgotten = cases[0].skill;
    Receive(67, 5, PacketWriter().Write<uint16_t>(1, forgotten));
    Receive(5, 11, PacketWriter().Write<uint16_t>(forgotten, forgotten, forgotten));
    Sent();
    Receive(52, 1);
    EXPECT_EQ(Commands().at(3), 10001);
}

TEST_F(FightScreen, TheButtonForOnceMoreLooksLikeWhatItDoes) {
    constexpr uint16_t kFist = 10001;
    Form<CUI_HotKeyForm>()->SetHotKey({kFist, E_HotKeyKind::HotKey_Skill}, 1);
    const auto picture = [] { return Find("Btn_Choose")->Get<Sprite>()->Picture(); };
    // Starts something, calls it off and then asks for once more, returning the picture shown
    // before the tap together with what the tap sent.
    const auto again = [&](const char* calledOff) {
        Tap(calledOff);
        Tap("Btn_CancelSkill");
        const std::string shown = picture();
        Tap("Btn_Choose");
        return std::pair(shown, Commands());
    };
    Begin();
    for (const uint16_t skill : {kFist, kFire}) {  // as automatic play chooses them
        Screen()->SetCurrentFightChoose(skill);
        Aim(22);
        NewRound();
        // Chosen as a skill, kFist must still look like the attack button.
        EXPECT_EQ(picture(), skill == kFist ? "Command_Attack" : "Command_Skill");
    }
    // A hot key that was called off changes nothing: kFire on 22 from the last round remains.
    EXPECT_EQ(again("HotKey_1"), std::pair(std::string("Command_Skill"), Numbers{1, 42, 22, kFire}));
    NewRound();
    // Btn_Attack differs from the hot key: even called off it becomes the command to repeat, with
    // the target 22 kept.
    EXPECT_EQ(again("Btn_Attack"), std::pair(std::string("Command_Attack"), Numbers{1, 42, 22, kFist}));
}

TEST_F(FightScreen, OnceMoreIsNoSkillForWhichTheWeaponHasBroken) {
    constexpr uint16_t kSword = 303, kCut = 19106;
    Load(DataMgrs::ItemData, {COneItemData{.Kind = 2, .ID = kSword}});
    Load(DataMgrs::SkillData, {COneSkillData{.ID = kCut, .FightWay = 1}});
    CMotionDataManager::Motions motions;
    motions[kCut].WeaponKind = {0, 1};  // for blades
    DataMgrs::MotionData->Load(CMotionDataManager::Write(motions));
    Me()->Equip[3]->SetID(kSword);
    Begin();
    Screen()->SetCurrentFightChoose(kCut);
    Aim(22);
    // Broken only after the skill was used, so the first choice goes through and just the
    // repetition meets the broken weapon.
    Me()->Equip[3]->Damage = CBaseThing::kBroken;
    NewRound();
    Told();
    Tap("Btn_Choose");
    EXPECT_THAT(Told(), ElementsAre("#1400335"));
    EXPECT_THAT(Commands(), IsEmpty());
    // The refusal does not cost the turn, so another command can still be chosen.
    EXPECT_TRUE(Shown("Panel_FightChoose"));
}

TEST_F(FightScreen, AnAnimalNeitherGuardsNorKnowsSkills) {
    Form<CUI_HotKeyForm>()->SetHotKey({kGuard, E_HotKeyKind::HotKey_Skill}, 1);
    Form<CUI_HotKeyForm>()->SetHotKey({kFire, E_HotKeyKind::HotKey_Skill}, 2);
    // One sign for each button in the order of the list: "+--+-" leaves only attacking and
    // grabbing.
    const auto usable = [] {
        std::string buttons;
        for (const char* name : {"Btn_Attack", "Btn_Skill", "Btn_Gurd", "Btn_Grab", "Btn_Choose"})
            buttons += Find(name)->Get<Button>()->IsEnabled() ? '+' : '-';
        return buttons;
    };
    Begin();
    // Gives Btn_Choose a guard to remember, which the animal then cannot repeat, so that button is
    // off as well.
    Tap("Btn_Gurd");
    Me()->BodyOffId = kBeast;
    NewRound();
    EXPECT_EQ(usable(), "+--+-");
    Told();
    Tap("HotKey_1");
    Tap("HotKey_2");
    EXPECT_THAT(Told(), ElementsAre("#1400130", "#1400130"));
    EXPECT_THAT(Commands(), IsEmpty());
    Me()->BodyOffId = 0;
    // One step is enough to bring the buttons back, in the middle of the round.
    Step();
    EXPECT_EQ(usable(), "+++++");
}

TEST_F(FightScreen, NoItemStaysWithAnotherCommand) {
    Begin();
    Screen()->SetCurrentUseItem(4, kDud, 0);  // its skill has no motion
    EXPECT_THAT(Told(), ElementsAre("#60046"));
    Screen()->SetCurrentUseItem(3, kTea, 0);
    // Choosing a skill must put the tea aside. Otherwise the command would be of kind 2 with kTea
    // instead of kind 1 with kFire.
    Screen()->SetCurrentFightChoose(kFire);
    Aim(22);
    EXPECT_EQ(Commands(), (Numbers{1, 42, 22, kFire}));
}

TEST_F(FightScreen, HotKeysChooseItemsAndSkills) {
    Form<CUI_HotKeyForm>()->SetHotKey({kTea, E_HotKeyKind::HotKey_Item}, 1);
    Form<CUI_HotKeyForm>()->SetHotKey({kGuard, E_HotKeyKind::HotKey_Skill}, 2);
    Begin();
    Tap("Btn_Skill");
    // The list of skills is still open here, and choosing an item by its key must close it.
    Tap("HotKey_1");
    EXPECT_FALSE(Shown("Form_BattleSkill"));
    Aim(32);
    Tap("HotKey_2");
    // Kind 2 is the use of an item: the player gives the tea to the pet, then the pet guards
    // itself.
    EXPECT_EQ(Commands(), (Numbers{2, 42, 32, kTea, 1, 32, 32, kGuard}));

    // After this packet items are forbidden for the fight, from the hot key as well as from the
    // bag button.
    Receive(11, 10, PacketWriter().Write<uint8_t>(12));
    NewRound();
    Told();
    Tap("HotKey_1");
    Tap("Btn_Item");
    EXPECT_THAT(Told(), ElementsAre("#1709363", "#1709363"));
    EXPECT_TRUE(Shown("Forbid_Item"));
    EXPECT_THAT(Arrows(), IsEmpty());
}

TEST_F(FightScreen, TheLastPieceOfAnItemIsForOneFighter) {
    constexpr uint16_t kBox = gSpecialIDConst::PicnicBoxID;
    Load<CItemDataManager, COneItemData>(DataMgrs::ItemData,
                                         {{.ID = kTea, .Attribute = {25}, .FitType = 8}, {.ID = kBox}});
    Me()->Thing[3]->SetQuant(1);
    Me()->Thing[5]->AddItem(kBox, 1, {});
    // Has to name the slot in which the box was put just above.
    Me()->m_iPicnicBoxItemIdx = 5;
    Me()->PicnicBoxSpace[1]->AddItem(kTea, 1, {});
    Form<CUI_HotKeyForm>()->SetHotKey({kTea, E_HotKeyKind::HotKey_Item}, 1);
    Begin();
    // Two ways to the tea, one from the bag and one from the picnic box, and each has a single
    // piece to give.
    const std::function<void()> ways[] = {
        [&] { Tap("HotKey_1"); },
        [&] {
            Form<CUI_PicnicBoxFormForFight>()->Appear();
            for (const char* place : {"parent_Storages/1", "PopInfo/Btn_Use"}) Tap(place);
        },
    };
    for (const auto& use : ways) {
        // Frees the piece that the player claimed in the pass before, since the round ended
        // without its being used.
        NewRound();
        use();
        // Claims the only piece for the player, so the pet's try right after must be refused
        // without marking anybody.
        Aim(42);
        Told();
        use();
        EXPECT_THAT(Told(), ElementsAre("#72289"));
        EXPECT_THAT(Arrows(), IsEmpty());
    }
    NewRound();  // nobody has used it
    // Three pieces over two slots are now enough for both fighters.
    Me()->Thing[4]->AddItem(kTea, 2, {});
    for (const int target : {42, 32}) {
        Tap("HotKey_1");
        Aim(target);
    }
    EXPECT_EQ(Commands(), (Numbers{2, 42, 42, kTea, 2, 32, 32, kTea}));
}

TEST_F(FightScreen, AnItemMayBeMovedInTheBagBeforeItsTargetIsTapped) {
    Begin();
    Screen()->SetCurrentUseItem(3, kTea, 0);
    Me()->MoveItem(3, 2, 8);
    Aim(42);
    // Commands() does not decode the slot, which is byte 10 of the message, so the raw bytes are
    // read. It must be the new slot 8, not the 3 that was chosen.
    EXPECT_EQ(Sent().at(0).at(10), 8);
    Screen()->SetCurrentUseItem(8, kTea, 0);
    // The tea is gone between choosing and aiming. Nothing may be sent then, and the commands come
    // back so the turn is not lost.
    Me()->Thing[8]->Clear();
    Aim(42);
    EXPECT_EQ(Sent(), Messages{});
    EXPECT_TRUE(Shown("Panel_FightChoose"));
}

TEST_F(FightScreen, TheBackKeyAsksForTheFightBeforeAnyQuestion) {
    Begin();
    Form<CUI_WarningMsgForm>()->showMsg(Callback::Do(Me().Get(), [] {}), Callback::Do(Me().Get(), [] {}),
                                        "Buy it?");
    // Another question is already open. Back must put the one about leaving the fight in its place
    // and not merely close it.
    Back();
    EXPECT_EQ(TextOf("Lab_Msg"), "#1200256");
}

TEST_F(FightScreen, TheBackKeyLeadsBackToTheCommands) {
    Begin();
    for (const char* command : {"Btn_Skill", "Btn_Item", "Btn_Attack"}) {
        Tap(command);
        EXPECT_EQ(Shown("Panel_FightChoose"), Shown("Form_Equipment"));  // only the bag lies over them
        Back();
        EXPECT_TRUE(Shown("Panel_FightChoose"));
        // Back undoes one level only: it closes what the command opened and does not yet ask about
        // leaving.
        EXPECT_FALSE(Shown("Form_BattleSkill") || Shown("Form_Equipment") || Shown("Form_WarningMsg"));
    }
}

TEST_F(FightScreen, WhereNobodyCanLeaveTheWizardIsRefusedWithoutAWord) {
    constexpr uint16_t kWizard = 34166;
    Load<CItemDataManager, COneItemData>(DataMgrs::ItemData, {{.ID = kWizard}});
    Me()->Thing[5]->AddItem(kWizard, 1, {});
    Begin();
    // A list of one entry that puts another player on the beasts' side.
    Receive(11, 250, PacketText(PacketWriter().Write<uint8_t>(50, 0, 1)) + Fighter(2, 99, 0, 13, 80, 2));
    Load<CSceneDataManager, COneSceneData>(DataMgrs::SceneData, {{.ID = 101, .LimitType = 4}, {.ID = 102}});
    // The same use in two scenes: the one with LimitType 4 must stay silent, the other must give
    // the notice.
    for (const uint16_t scene : {101, 102}) {
        Me()->SetSceneNum(scene);
        Form<CUI_HotKeyForm>()->Use.UseHotKey({kWizard, E_HotKeyKind::HotKey_Item}, true);
        EXPECT_EQ(Told(), scene == 101 ? std::vector<std::string>{} : std::vector<std::string>{"#1300115"});
    }
}

TEST_F(FightScreen, TheQuestionToFleeEndsWithTheRound) {
    Begin();
    Back();
    EXPECT_EQ(TextOf("Lab_Msg"), "#1200256");
    // Back opens the question, closes it and opens it again, so it is up when the time runs out
    // below.
    Back();
    EXPECT_FALSE(Shown("Form_WarningMsg"));
    Back();
    EXPECT_TRUE(Shown("Form_WarningMsg"));
    Wait(31);
    EXPECT_FALSE(Shown("Form_WarningMsg"));
    // The time has run out, so neither this target nor the question may come through; Back gives
    // just a notice.
    Aim(22);
    Back();
    EXPECT_THAT(Told(), ElementsAre("#40328"));
    NewRound();
    Tap("Btn_Escape");
    Tap("Btn_Confirm");
    // Fleeing needs no target, hence the 0.
    EXPECT_EQ(Commands(), (Numbers{1, 42, 0, 60041}));
    Receive(53, 5, PacketWriter().Write<uint8_t>(3, 2));  // the pet comes along
    EXPECT_FALSE(Shown("Panel_FightChoose"));
}

TEST_F(FightScreen, PanelsFollowTheFightersAndTheSealedAreSkipped) {
    Begin();
    const auto fill = [](const char* path) { return Find(path)->Get<Sprite>()->Fill(); };
    EXPECT_EQ(TextOf("PlayerStaus/HP"), "80/100");
    // Here the fill is the plain share of life. On the bar checked further down half of the life
    // fills 0.65, so the two scales must not be mixed up.
    EXPECT_FLOAT_EQ(fill("FightStatus/Bar_Hp"), 0.8f);  // of the pet, which came before its master
    Receive(51, 1, PacketWriter().Write<uint8_t>(4, 2, 25).Write<int32_t>(50));
    Receive(53, 1, PacketWriter().Write<uint8_t>(4, 2, 1).Write<uint16_t>(kSeal));
    NewRound();
    EXPECT_EQ(TextOf("PlayerStaus/HP"), "50/100");
    EXPECT_FLOAT_EQ(fill("FightStatus/Sprite/Hp"), 0.65f);
    EXPECT_TRUE(Shown("StatusIcon/19005"));
    // The sealed player is passed over and the round opens with the pet.
    EXPECT_EQ(Chooser(), 32);
    // The skill 0 takes the state away, and its icon is removed, not just hidden.
    Receive(53, 1, PacketWriter().Write<uint8_t>(4, 2, 1).Write<uint16_t>(0));
    EXPECT_FALSE(Find("StatusIcon/19005"));
}

TEST_F(FightScreen, TenStatesEndBeforeTheNextPanel) {
    constexpr float kNextFace = 225, kHalfAnIcon = 12;
    Begin();
    for (uint16_t skill = 19201; skill <= 19210; ++skill) {
        Load(DataMgrs::SkillData, {COneSkillData{.ID = skill, .GId = 1}});
        for (const bool ofPet : {false, true})
            CFightStatusUI::Instance()->SetStatusIcon(kMyId, skill, /*remove=*/false, ofPet);
    }
    Step(2);
    const auto panel = Find("FightStatus");
    for (const char* row : {"StatusIcon", "FNpcStatus/StatusIcon"}) {
        float end = 0;
        // Positions are brought into the panel's own coordinates, so both rows can be measured
        // against the same limit although they hang under different parents.
        for (const auto& icon : panel->Child(row)->Children())
            end = std::max(end, panel->FromWorld(icon->WorldPosition().XY()).x + kHalfAnIcon);
        // The lower bound catches icons that lie on top of each other, which would pass the upper
        // one easily.
        EXPECT_THAT(end, testing::AllOf(testing::Gt(180), testing::Le(kNextFace))) << row;
    }
}

TEST_F(FightScreen, StatesMayFollowTheListAtOnceAndMoveWithTheFighter) {
    const auto seal = [](int row, uint16_t skill) {
        Receive(53, 1, PacketWriter().Write<uint8_t>(4, row, 1).Write<uint16_t>(skill));
    };
    // Not Begin, so that the seal arrives right behind the list and before the first round.
    ReceiveList();
    seal(2, kSeal);
    NewRound();
    EXPECT_EQ(Chooser(), 32);
    // Moves the player from 42 to 41. The seal has to go along, so the round still opens with the
    // pet, and it is lifted at row 1 afterwards.
    Receive(53, 7, PacketWriter().Write<uint8_t>(4, 2, 4, 1));
    NewRound();
    EXPECT_EQ(Chooser(), 32);
    EXPECT_TRUE(Shown("StatusIcon/19005"));
    seal(1, 0);
    EXPECT_FALSE(Find("StatusIcon/19005"));
    NewRound();
    EXPECT_EQ(Chooser(), 41);
    const auto commands = [] { return Find("Panel_FightChoose")->Position(); };
    const Vec3 before = commands();
    Receive(53, 7, PacketWriter().Write<uint8_t>(4, 1, 4, 3));
    // The fighter moves in the middle of his turn, and the commands must shift by exactly the
    // distance between the two cells.
    EXPECT_EQ(commands() - before, CFightUnit::PlaceOf({4, 3}) - CFightUnit::PlaceOf({4, 1}));
}

TEST_F(FightScreen, OnlyThePanelOfWhoHasLeftGoes) {
    constexpr int kFriend = 20;
    const auto leave = [](int cell) { Receive(11, 1, PacketWriter().Write<uint8_t>(cell / 10, cell % 10)); };
    const auto life = [](int cell, int life) {
        Receive(51, 1, PacketWriter().Write<uint8_t>(cell / 10, cell % 10, 25).Write<int32_t>(life));
    };
    const auto pets = [] {
        return std::pair(Shown("FightStatus/FNpcStatus"), Shown("FightStatus1/FNpcStatus"));
    };
    const auto known = Manager<CHumManage>()->FightNPC[kFriend] = Record::Make<CBasePlayer>();
    known->SetID(kFriend);
    Begin();
    Join(Fighter(2, kFriend, 0, 41));
    Join(Fighter(4, kPet, kFriend, 31));
    // A beast with the same id as both pets. When it leaves, neither pet's panel may go, so the id
    // alone cannot decide.
    Join(Fighter(3, kPet, 0, 21));
    EXPECT_EQ(pets(), std::pair(true, true));
    leave(21);
    EXPECT_EQ(pets(), std::pair(true, true));
    leave(32);
    EXPECT_EQ(pets(), std::pair(false, true));

    // The friend falls and leaves. A beast joining next must not bring his panel back.
    life(41, 0);
    leave(41);
    Join(Fighter(3, kBeast, 0, 21));
    EXPECT_FALSE(Find("FightStatus1") || Find("FightStatus2"));
    Join(Fighter(2, kFriend, 0, 43));
    life(43, 50);
    Step();
    // On his return to another cell his panel is FightStatus2, and it must follow his life like
    // the first one.
    EXPECT_FLOAT_EQ(Find("FightStatus2/Sprite/Hp")->Get<Sprite>()->Fill(), 0.65f);
}

TEST_F(FightScreen, WhoWatchesCanOnlyLeave) {
    Receive(40, 1, PacketWriter().Write<uint8_t>(2).Write<uint16_t>(kGuard).Write<uint8_t>(1, 1));
    Begin(/*style=*/4);
    for (const char* part : {"Panel_FightChoose", "Label_CountDown", "Btn_up"})
        EXPECT_FALSE(Shown(part)) << part;
    Back();
    EXPECT_THAT(Told(), ElementsAre("#1709360"));
    // Two fingers at once are a double tap, which must bring the notice once and not twice.
    for (const int finger : {0, 1}) Press("HotKey_1", finger);
    for (const int finger : {0, 1}) Release(finger);
    EXPECT_THAT(Told(), ElementsAre("#1709360")) << "a double tap";
    Tap("Btn_ExitGuest");
    EXPECT_EQ(Sent(), Messages{Message(11, 1, {"\3"})});
}

TEST_F(FightScreen, AReplayKeepsThePaceAndTakesNoCommands) {
    const auto replays = Manager<CFightReviewManage>();
    // Has to come before the fight for it to be recorded.
    Receive(11, 253);
    Begin();
    // Puts two seconds between the opening and the loss of life, which the replay has to keep.
    Wait(2);
    Receive(51, 1, PacketWriter().Write<uint8_t>(4, 2, 25).Write<int32_t>(7));
    Manager<CFightManager>()->Return();
    Step(2);
    Sent();

    ASSERT_TRUE(replays->DoPlayFightReview(1));
    EXPECT_EQ(Sent(), Messages{Message(11, 252, {"\1"})});
    // Less than the two seconds recorded, so the life is still 80. The further second below makes
    // 2.5 and the 7 must be there.
    Wait(1.5);
    Aim(22);
    EXPECT_FALSE(Shown("Panel_FightChoose"));
    EXPECT_EQ(TextOf("PlayerStaus/HP"), "80/100");
    Back();
    EXPECT_THAT(Told(), ElementsAre("#1709361"));
    Wait(1);
    EXPECT_EQ(TextOf("PlayerStaus/HP"), "7/100");
    Tap("FightReview_Parent/Btn_Close_s");
    // The length is given because a literal "\0" would make an empty string instead of one zero
    // byte.
    EXPECT_EQ(Sent(), Messages{Message(11, 252, {std::string(1, '\0')})});
    EXPECT_FALSE(Screen());
    // Closing the replay leaves the recording in place.
    EXPECT_EQ(replays->GetCount(), 1);
}

}  // namespace fight_screen
