/*
 * Plays whole fights through server messages and checks what the game shows, sends and remembers
 * before, during and after them. FightFlow covers opening, changes among the fighters and the ways
 * to end, above all that the map comes back as it was: its music, windows, questions and figures.
 * FightCommand covers the other direction, what the client sends for a chosen attack, skill or
 * item. Most tests call Begin, send message 11, 1 for a fighter who leaves, and let time pass,
 * because an ending waits for the last action, though for no more than three seconds.
 */
#include <random>

#include "client/actions/CEffectManager.h"
#include "client/actions/CFollowNpc.h"
#include "client/actions/CRoleAction.h"
#include "client/base/app/CAudioManager.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/CTalkDataManager.h"
#include "client/base/resources/CAtlasManager.h"
#include "client/base/resources/COneDownloadRec.h"
#include "client/base/resources/CStreamManager.h"
#include "client/base/rules/PictureRules.h"
#include "client/base/ui/Question.h"
#include "client/chars/CHumManage.h"
#include "client/fight/show/CFightRoleAction.h"
#include "client/fightui/CFightUI.h"
#include "client/hud/CMainForm.h"
#include "client/hud/CShortMsgForm.h"
#include "client/hud/CUI_HotKeyForm.h"
#include "client/hud/TSe_TalkMsgFormPlus.h"
#include "client/items/TEquip.h"
#include "engine/core/World.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Screen.h"
#include "engine/resource/Resources.h"
#include "tests/client/fight/Field.h"
#include "tests/engine/PngFile.h"
#include "tests/engine/ZipFile.h"

using namespace gSkillConst;

namespace {

class FightFlow : public Field {
protected:
    // The bundle is among the downloads before the fight begins, under the name made from the
    // scene's ID, so nothing has to be fetched. 59051 is the scene a fight takes when no other was
    // set.
    void BeginOnField(const std::vector<std::pair<std::string, std::string>>& files) {
        constexpr uint16_t kForest = 59051;
        Load(DataMgrs::SceneData, {COneSceneData{.ID = kForest}});
        const std::string name = fmt::format("FightBG_{}", kForest), zip = MakeZip(files);
        Manager<CStreamManager>()->AddDownloadedStream(name, Bundle::Open({zip.begin(), zip.end()}, name),
                                                       E_DownloadType::SingleTemplate);
        Begin();
    }
    // An ended fight has closed its field, lowered the flag and forgotten its fighters. The main
    // camera is alone again and clears the picture itself.
    void ExpectOver() {
        EXPECT_FALSE(Fight()->IsOpen());
        EXPECT_FALSE(QZ::IsFighting());
        EXPECT_FALSE(Fight()->GetFighterInfo(kBeast.Col, kBeast.Row));
        EXPECT_TRUE(QZ::MainCamera()->Clears());
        EXPECT_EQ(Camera::InOrder().size(), 1u);
    }
};

TEST_F(FightFlow, TheListOfFightersOpensTheField) {
    Begin();
    EXPECT_EQ(Fight()->PlayerWarType(), E_WarType::War_Server);
    EXPECT_EQ(Fight()->CurrentSceneID(), 59051);
    const COneFighterInfo& pet = *Fight()->GetFighterInfo(3, 2);
    // The index of 1 comes from the record, which sets it for a fighter with a master.
    EXPECT_EQ(std::tuple(pet.PID, pet.NPCIdx, pet.MasterID, pet.MaxHP, pet.MaxSP, pet.HP, pet.SP),
              std::tuple(kCat, 1, kMyId, 300, 50, 200, 40));
    EXPECT_EQ(std::tuple(pet.LV, pet.Element, pet.Degree, int(pet.Job), pet.m_bySex, pet.m_byHeadStyle,
                         pet.Name.Typed(), pet.Equip[6]),
              std::tuple(9, 3, 1, 2, 2, 5, "Name", 6));
    EXPECT_EQ(Unit(kPet)->StartPos(), Vec3(180, -66.5f, -4));
    EXPECT_EQ(Unit(kBeast)->StartPos(), Vec3(-155, -20, -2));

    // A second list adds those for whom there is room.
    Receive(11, 250, List({Fighter(3, kCat, kBeast), Fighter(3, kCat, {1, 4}), Fighter(3, kCat, {0, 21})}));
    EXPECT_EQ(Unit(kBeast)->NPCID(), kJelly);
    EXPECT_EQ(Unit({1, 4})->StartPos(), Vec3(-300, -159.5f, -8));
}

TEST_F(FightFlow, DoesntWaitForAFieldThatNobodyFetches) {
    // The bundle is there but has no layout in it. No picture will ever come from it, so the
    // screen mustn't keep waiting for one.
    BeginOnField({{"Text.txt", ""}});
    EXPECT_FALSE(Screen::AwaitsMore());
}

TEST_F(FightFlow, TheFieldReachesTheSidesOfWideWindows) {
    BeginOnField({{"FightBG_59051.xml", "<object><texture name='Layer1' size='1560,400'/></object>"}});
    Quads quads;
    World::Find("FightBG_59051")->Child("Layer1")->Get<Widget>()->Draw(quads);
    const auto [left, right] = std::ranges::minmax(quads.vertices, {}, [](auto& v) { return v.place.x; });
    // Half the window is 800 and the camera moves up to 240 further, so 1040 must be covered on
    // either side. That makes 2080 in all, more than the 1560 the layer itself measures.
    constexpr float kHalf = 1600 / 2, kCameraGoes = 240;  // 32:9
    EXPECT_LE(left.place.x, -kHalf - kCameraGoes);
    EXPECT_GE(right.place.x, kHalf + kCameraGoes);
}

TEST_F(FightFlow, StopsOnlyWhoWalks) {
    Me()->SetRole(SceneObject::Create("Figure")->Add<CRoleAction>());
    Me()->SetPose_Kind(E_Pose::Sit);  // on a sofa, for instance
    Begin();
    EXPECT_EQ(Me()->Pose_Kind(), E_Pose::Sit);
    Me()->Role()->WalkTo_MapPt(900, 900);
    // The same player now walks, and the fight stops him and lets him stand. Before, he was
    // sitting and kept his pose.
    Begin();
    EXPECT_FALSE(Me()->Role()->IsWalking());
    EXPECT_EQ(Me()->Pose_Kind(), E_Pose::Stand);
}

TEST_F(FightFlow, AHelpersLineGoesByItselfOrWithTheFight) {
    const auto box = Form<TSe_TalkMsgFormPlus>();
    // Shown before the fight, so it has to make way for it and come back afterwards.
    box->showMsg(Callback(), "An invitation", nullptr, false);
    Begin();
    const auto help = [&] {
        Receive(53, 6, PacketWriter().Write<uint8_t>(0).Write<int32_t>(12004, kMyId).Write<uint8_t>(3));
    };
    help();
    // A helper's line lasts three seconds: it is there after 2.9 and gone after 3.1.
    Wait(2.9);
    EXPECT_EQ(TextOf("se_TalkMsgFormPlus/MsgText"), "#60029");
    Wait(0.2);
    EXPECT_FALSE(box->Visible()) << "what was said on the map waits for the end of the fight";

    // This time the fight ends while the line is still up. The line goes with it, and the
    // invitation is back and stays until it is tapped.
    help();
    Receive(11, 1, At(kMe));
    Wait(5);
    EXPECT_FALSE(Fight()->IsOpen());
    EXPECT_EQ(TextOf("se_TalkMsgFormPlus/MsgText"), "An invitation");
    box->OnClickScreenToContinue();
    EXPECT_FALSE(box->Visible());
}

TEST_F(FightFlow, WhatOneHasLeftUnansweredWaitsBehindTheNext) {
    LoadMotions({{C_Skill_Esc, Flinch()}});
    const Ref<TSe_TalkMsgFormPlus> boxes[] = {Form<TSe_TalkMsgFormPlus>(), Form<CShortMsgForm>()};
    const auto shown = [&] { return std::ranges::count_if(boxes, &CBaseForm::Visible); };
    // Without a pause the next fight begins while the last one is still ending; after five seconds
    // that one is long over. The boxes must give way and return in both cases.
    for (const double pause : {0, 5}) {
        Begin();
        for (const auto& box : boxes) box->showMsg(Callback(), "Will you lead?", nullptr, false);
        Receive(11, 1, At(kMe));
        Step();
        EXPECT_EQ(shown(), 2);
        Wait(pause);
        Begin();
        EXPECT_EQ(shown(), 0) << "after " << pause << " s";
        Receive(11, 1, At(kMe));
        Wait(5);
        EXPECT_EQ(shown(), 2);
    }
}

TEST_F(FightFlow, EndsWithTheLastActionAndTellsWhatWasGained) {
    // With a motion for the escape the fight has a last action to wait for, so its end can be told
    // from the arrival of the message.
    LoadMotions({{C_Skill_Esc, Flinch()}});
    // The fight compares what it finds at its end with what it found at its start: experience goes
    // from 10 to 11 and the pet's faith from 60 to 58, and each change gets its line.
    Me()->Exp = 10;
    const auto pet = Me()->AddFollowNpc(kCat);
    pet->Name = GivenName("Cat");
    pet->Faith = 60;
    Begin();
    Me()->Exp = 11;
    pet->Faith = 58;
    Told();
    Receive(11, 1, At(kMe));
    // The escape is still being played, so the field has to stay open.
    Step(5);
    EXPECT_TRUE(Fight()->IsOpen());
    Wait(0.5);
    ExpectOver();
    // Exactly one message reports the end.
    EXPECT_EQ(Sent(), Messages{Message(11, 252, PacketWriter().Write<uint8_t>(0))});
    std::vector<std::string> lines;
    // The lines come out one after another, so they are gathered over a hundred frames and their
    // order is compared as well.
    for (int i = 0; i < 100; ++i, Step()) std::ranges::copy(Told(), std::back_inserter(lines));
    EXPECT_THAT(lines, testing::ElementsAre("Me#500371", testing::StartsWith("Me#50038"), "Cat#500652"));
}

// So that it leaves some memory for pictures to all others.
TEST_F(FightFlow, TheCrowdOnTheMapIsOneAlsoAfterwards) {
    const auto figure = [](Ref<SceneObject> parent) {
        return Resources::Make("Prefabs/Role", parent)->Get<CRoleAction>();
    };
    // One figure under the map and one under the windows, both made before the fight, since only
    // the first should change with it.
    const auto onTheMap = figure(SceneObject::Create("Map", QZ::GameRootObj())),
               inAWindow = figure(SceneObject::Create("Window", QZ::FormRoot()));
    LoadMotions({{C_Skill_Esc, Flinch()}});
    Begin();
    EXPECT_TRUE(World::Find("FightRole")->Get<Panel>()->StandsOut());
    Receive(11, 1, At(kMe));
    Wait(1);
    ExpectOver();
    // Only the figure on the map goes back to the common drawing; one in a window stands out with
    // or without a fight.
    EXPECT_FALSE(onTheMap->MyPanel()->StandsOut());
    EXPECT_TRUE(inAWindow->MyPanel()->StandsOut());
}

TEST_F(FightFlow, OnlyACooperativeOneEndsTheWaitForIt) {
    // 11, 10 sets the kind of the coming fight. Both rounds get the same messages otherwise, so
    // only the kind can decide whether 300 is cleared.
    for (const auto field : {E_FWSType::FWS_Normal, E_FWSType::FWS_CooperatePKNpc}) {
        Me()->m_iCooperateFightIdx = 300;
        Receive(11, 10, PacketWriter().Write<uint8_t>(field));
        Begin();
        Receive(11, 1, At(kMe));
        EXPECT_EQ(Me()->m_iCooperateFightIdx, field == E_FWSType::FWS_Normal ? 300 : 0);
        // Lets this fight end completely before the next round sets the index again.
        Wait(5);
    }
}

TEST_F(FightFlow, AnswersTheQuestionsOfTheMapWithNo) {
    // Each answer adds its letter, so "n" shows that the question was answered once and not with
    // yes.
    std::string answers;
    const auto answer = [&](char which) {
        return Callback::Do(Me().Get(), [&answers, which] { answers += which; });
    };
    Ask("Shall we go there?", {}, answer('y'), answer('n'));
    Begin();
    EXPECT_FALSE(Shown("Form_WarningMsg"));
    EXPECT_EQ(answers, "n");
}

TEST_F(FightFlow, WakesWhoSleepsAtTheInn) {
    Manager<CEffectManager>()->PlaySleepEffect();
    // Gives the night time to appear, so that its absence later is the work of the fight.
    Wait(1);
    EXPECT_TRUE(Shown("Inn_Night"));
    Begin();
    EXPECT_FALSE(Shown("Inn_Night"));
}

TEST_F(FightFlow, CoversTheTownUntilTheFieldHasGone) {
    LoadMotions({{C_Skill_Esc, Flinch()}});
    ShowMainScreen();
    Form<CUI_HotKeyForm>()->Appear();
    const auto town = SceneObject::Create("Town", QZ::GameRootObj());
    CMainForm::Instance()->InTown();
    // Five things in a fixed order: status, background button, the town's top line, the town's
    // picture and the hot keys. The last is the counterpart of the others, as it appears only in
    // the fight.
    const auto shown = [&] {
        Step(2);
        // The town is made invisible through its panel and not switched off, so a town without a
        // panel counts as visible.
        const auto panel = town->Get<Panel>();
        return std::array{Shown("UI_Main/Status"), Shown("UI_Main/Btn_BackGround_1"),
                          Shown("TownPanel/TopInfo"), !panel || panel->Alpha() > 0, Shown("HotKey_1")};
    };
    EXPECT_EQ(shown(), (std::array{true, false, true, true, false}));
    Begin();
    EXPECT_EQ(shown(), (std::array{false, false, false, false, true}));
    // The escape has begun but the field is still there. Nothing of the town may show until it has
    // gone.
    Receive(11, 1, At(kMe));
    EXPECT_EQ(shown(), (std::array{false, false, false, false, true}));
    Wait(1);
    EXPECT_EQ(shown(), (std::array{true, false, true, true, false}));
}

TEST_F(FightFlow, TheMusicOfTheMapComesBackAlsoWhenItWasStillOnItsWay) {
    // Nothing has delivered this track, so the fight must remember the one that was asked for and
    // not the one that sounds.
    QZ::PlayBGM("BGM0002");
    Begin();
    EXPECT_EQ(Manager<CAudioManager>()->CurrentBGM(), "BGM0014");
    Fight()->Return();
    EXPECT_EQ(Manager<CAudioManager>()->CurrentBGM(), "BGM0002");
}

TEST_F(FightFlow, ThatOfTheNextMapStaysWhenTheFieldGoesWithTheLastOne) {
    QZ::PlayBGM("BGM0002");
    Begin();
    // The field goes without Return, as it does together with its map. The next map's music is
    // asked for before the step in which the fight notices, and bringing back BGM0002 would then
    // replace it.
    Destroy(World::Find("FightUI"));
    QZ::PlayBGM("BGM0003");
    Step();
    ExpectOver();
    EXPECT_EQ(Manager<CAudioManager>()->CurrentBGM(), "BGM0003");
}

TEST_F(FightFlow, MusicThatCantBeHadIsNotWhatComesBack) {
    const auto audio = Manager<CAudioManager>();
    QZ::PlayBGM("BGM0002");
    // A track that failed mustn't remain the current one, or the next fight would remember it as
    // the one to bring back.
    audio->BGMDownloadFail(*Record::Make<COneDownloadRec>(rOneDownloadInfo{"BGM0002"}));
    EXPECT_EQ(audio->CurrentBGM(), "");
}

// A stranger's challenge, for instance.
TEST_F(FightFlow, AnEventThatItCrossesGoesOnAfterIt) {
    LoadMotions({{C_Skill_Esc, Flinch()}});
    Load(DataMgrs::TalkData, {COneTalkData{1, TableText("hello")}});
    // What the client sends when an event may go on. Sent too early, it would let the event run
    // during the fight; sent twice, it would skip a part.
    const std::string goOn = Message(20, 6);
    const auto money = [] { Receive(29, 5); };
    const auto talk = [] {
        Receive(20, 1,
                PacketWriter()
                    .Write<uint8_t>(0, 0, 0, 0, /*type*/ 1, /*the player*/ 7, 0, 0, 0)
                    .Write<int32_t>(0)
                    .Write<uint16_t>(1));
    };
    // The plus turns each lambda into a plain function pointer, so that both pairs have the same
    // type.
    for (const auto& [shows, opens] : {std::pair{"Form_MoneyBank", +money}, {"se_TalkMsgFormPlus", +talk}}) {
        Receive(20, 61);
        opens();
        Step(2);
        ASSERT_TRUE(Shown(shows)) << shows;
        // Sent directly and not through Begin, because Begin throws away what was sent, and here
        // it matters that nothing has told the event to go on.
        Receive(11, 250, List({Fighter(2, kMyId, kMe), Fighter(3, kJelly, kBeast)}));
        Step(2);
        EXPECT_FALSE(Shown(shows));
        EXPECT_THAT(Sent(), testing::Not(testing::Contains(goOn))) << shows;
        Receive(11, 1, At(kMe));
        Wait(1);
        ExpectOver();
        // A window that has come back is tapped to finish it. Either way the event goes on exactly
        // once.
        if (Shown(shows)) Tap(shows), Step(2);
        EXPECT_THAT(Sent(), testing::Contains(goOn).Times(1)) << shows;
    }
}

TEST_F(FightFlow, EndsAfterThreeSecondsHoweverLongAnActionIs) {
    Motion endless = Flinch();
    // Far beyond the three seconds, so that only the limit can end this fight.
    endless.Steps[0].MotionInterval = 1'000'000;
    LoadMotions({{C_Skill_Esc, endless}});
    Begin();
    Receive(11, 1, At(kMe));
    Wait(2.9);
    EXPECT_TRUE(Fight()->IsOpen());
    Wait(0.2);
    ExpectOver();
}

TEST_F(FightFlow, EndsWithoutAScreen) {
    // Without a root under its usual name the field finds no place and doesn't open. The fight
    // still counts as running and knows its fighters, so it also has to end in the usual way.
    QZ::FormRoot()->SetName("Elsewhere");
    Begin();
    EXPECT_FALSE(Fight()->IsOpen());
    EXPECT_TRUE(QZ::IsFighting());
    EXPECT_EQ(Life(kMe), 200);
    Receive(11, 1, At(kMe));
    Wait(3.1);
    ExpectOver();
}

TEST_F(FightFlow, EndsWhenTheOwnRecordWasCutOff) {
    // The own record stands last, so the missing byte spoils only that one and the beast before it
    // is still placed.
    PacketText list = List({Fighter(3, kJelly, kBeast), Fighter(2, kMyId, kMe)});
    list.bytes.pop_back();
    Receive(11, 250, list);
    Step();
    EXPECT_TRUE(Unit(kBeast));
    EXPECT_FALSE(Unit(kMe));
    // The player has no cell, so he is named by his ID. As there is no action to wait for, one
    // step is enough.
    Receive(11, 0, PacketWriter().Write<int32_t>(kMyId).Write<uint16_t>(0));
    Step();
    ExpectOver();
}

TEST_F(FightFlow, ALogoutInMidRoundLeavesNothingBehind) {
    LoadMotions({{C_Skill_Hand, Blow()}, {kFlinch, Flinch()}});
    // Without a value to compare with, a line about lost experience could not appear; after the
    // logout there must be none.
    Me()->Exp = 5000;
    // Puts a skill into the memory that has to be empty again after the logout.
    Receive(5, 11, PacketWriter().Write<uint16_t>(13001, 0, 0));
    Begin();
    Receive(50, 1, Action(kMe, C_Skill_Hand, {Target(kBeast, kHp, -5)}));
    // Far enough for the blow to be under way when the account goes.
    Step(10);
    LogOut();
    Wait(1);
    ExpectOver();
    EXPECT_EQ(Fight()->GetMemSkill(1), 0);
    EXPECT_THAT(Told(), testing::IsEmpty());
}

TEST_F(FightFlow, TheNextFightMayBeginWhileTheLastOneEnds) {
    LoadMotions({{C_Skill_Esc, Flinch()}});
    Begin();
    Receive(11, 1, At(kMe));
    // The new fight is announced and begins while the old escape is still being played.
    Receive(11, 10, PacketWriter().Write<uint8_t>(18));
    Begin();
    // Longer than the three seconds that the old ending may take, so it would have closed the new
    // fight by now if it still counted.
    Wait(4);
    EXPECT_TRUE(Unit(kMe) && !Unit(kMe)->IsFlee());
    EXPECT_EQ(Fight()->FFWarType(), E_FWSType::FWS_WorldBossFight);
}

TEST_F(FightFlow, FightersChangePlacesAndAreReplaced) {
    LoadMotions({{C_Skill_Esc, Flinch()}});
    Begin();
    // These amounts are set, not added. The beast gets 7, and 999 is cut to the other's maximum of
    // 300.
    Receive(51, 1,
            At(kBeast)
                .Write<uint8_t>(kHp)
                .Write<int32_t>(7)
                .WriteBytes(At(kOther))
                .Write<uint8_t>(kHp)
                .Write<int32_t>(999));
    // The two change places and take their life along, so the 7 is now found in kOther.
    Receive(53, 7, At(kBeast).WriteBytes(At(kOther)));
    EXPECT_EQ(std::pair(Life(kBeast), Life(kOther)), std::pair(300, 7));
    // {5, 1} is no cell to change with, so nobody moves.
    Receive(53, 7, At(kOther).WriteBytes(At({5, 1})));
    EXPECT_EQ(Life(kOther), 7);

    const auto leaving = Unit(kPet);
    Receive(11, 5, PacketWriter().Write<uint8_t>(1, 0).WriteBytes(Fighter(4, kJelly, kPet, kMyId)));
    EXPECT_TRUE(leaving->IsFlee());
    // The newcomer starts off to the side while the old pet is still leaving, and has walked to
    // his place a second later.
    EXPECT_EQ(Unit(kPet)->RoleContainer()->Position().XY(), (Vec2{282, -150}));
    Wait(1);
    EXPECT_FALSE(leaving->UnitObj());
    EXPECT_EQ(Unit(kPet)->NPCID(), kJelly);
    EXPECT_EQ(Unit(kPet)->RoleContainer()->Position(), Unit(kPet)->StartPos());

    // Who has fallen lies there until somebody takes his place.
    const auto fallen = Unit(kOther);
    Receive(51, 1, At(kOther).Write<uint8_t>(kHp).Write<int32_t>(0));
    Receive(11, 1, At(kOther));
    Wait(1);
    // The cell is free for others, but the body remains where it fell.
    EXPECT_TRUE(fallen->UnitObj() && !Unit(kOther));
    Receive(11, 5, PacketWriter().Write<uint8_t>(1, 0).WriteBytes(Fighter(3, kJelly, kOther)));
    EXPECT_FALSE(fallen->UnitObj());
    // Here nobody is walking away, so the newcomer stands in his place at once and the body goes
    // in the same moment.
    EXPECT_EQ(Unit(kOther)->RoleContainer()->Position(), Unit(kOther)->StartPos());
}

TEST_F(FightFlow, WhoHasJustBeenBeatenDoesNotRunAway) {
    LoadMotions({{C_Skill_Hand, Blow()}, {kFlinch, Flinch()}, {C_Skill_Esc, Flinch()}});
    Begin();
    const auto beaten = Unit(kBeast);
    Receive(50, 1, Action(kMe, C_Skill_Hand, {Target(kBeast, kHp, -250)}));
    // Stops in the very frame in which the blow takes the life, 200 - 250 being cut to 0, so that
    // the order to leave arrives while the beaten one still flinches.
    for (int frame = 0; frame < 100 && Life(kBeast) > 0; ++frame) Step();
    EXPECT_EQ(beaten->CurrentSkillID(), kFlinch);
    Receive(11, 1, At(kBeast));
    Play();
    // Dead and still lying there: the escape mustn't replace the fall.
    EXPECT_TRUE(beaten->IsDead() && beaten->UnitObj());
}

TEST_F(FightFlow, EndsForWhoHasEscapedByCommand) {
    LoadMotions({{C_Skill_Esc, Flinch()}});
    Begin();
    // Here the escape is an action of the round and not message 11, 1, so the unit is gone before
    // the fight has been told to end.
    Receive(50, 1, Action(kMe, C_Skill_Esc, {Target(kBeast, kHp, 0)}));
    Play();
    EXPECT_FALSE(Unit(kMe));
    // The cell is empty by now, but it was the player's last one, so this still ends the fight.
    Receive(11, 1, At(kMe));
    Wait(3.1);
    ExpectOver();
}

// Somebody was called to where he had stood.
TEST_F(FightFlow, EndsForWhoHasLostHisCellOnlyWhenHeIsNamed) {
    LoadMotions({{C_Skill_Esc, Flinch()}});
    Begin();
    Receive(11, 5, PacketWriter().Write<uint8_t>(1, 0).WriteBytes(Fighter(3, kJelly, kMe)));
    // The message gives only a cell, and that now belongs to the newcomer. He leaves, and the
    // player's fight goes on.
    Receive(11, 1, At(kMe));
    // Past the three-second limit, so an ending under way would have shown by now.
    Wait(3.1);
    EXPECT_TRUE(QZ::IsFighting());
    Receive(11, 0, PacketWriter().Write<int32_t>(kMyId).Write<uint16_t>(0));
    Wait(3.1);
    ExpectOver();
}

TEST_F(FightFlow, KnowsTheLooksOfStrangersForOneFight) {
    PacketWriter looks;
    looks.Write<int32_t>(99)
        .Write<uint8_t>(20, 3, 0, 4, 0)
        .Write<int32_t>(444444444, 444444444)
        .Write<uint8_t>(2);
    looks.WriteText({"Far"}).Write<uint8_t>(9);  // more pieces than there are slots
    // Piece number n is 100 + n, so slot 6 has to hold 106. All nine must be read, even those
    // without a slot, for the pet behind them to be found.
    for (int slot = 0; slot < 9; ++slot) looks.Write<uint16_t>(100 + slot, 0);
    // One pet at cell 2,2 with weapon 555. It is a cat by its ID but looks like a jelly, and
    // ModelingID gives the look.
    looks.Write<uint8_t>(1, 2, 2).Write<uint16_t>(555, kCat).WriteText({"Tom"}).Write<uint16_t>(kJelly);
    Receive(11, 13, looks);
    Begin();
    const auto stranger = Manager<CHumManage>()->FindFightNPC(99);
    ASSERT_TRUE(stranger);
    EXPECT_EQ(std::tuple(stranger->Name.Typed(), stranger->Sex, stranger->Equip[6]->ID()),
              std::tuple("Far", 3, 106));
    EXPECT_EQ(std::pair(stranger->m_cGoFightNpc->Name.Typed(), stranger->m_cGoFightNpc->ModelingID()),
              std::pair(std::string("Tom"), uint16_t{kJelly}));
    EXPECT_EQ(Fight()->GetFNPCFighterWeapon(2, 2), 555);
    // The reference turns false once its object is gone, which shows that strangers are forgotten
    // together with the fight.
    Fight()->Return();
    Step();
    EXPECT_FALSE(stranger);
}

TEST_F(FightFlow, GivesBackTheClothesThatStrangersWore) {
    constexpr int kHat = 5, kPicture = 2105;
    Load(DataMgrs::ItemData, {COneItemData{.ID = kHat, .GirlGID = kPicture, .FitType = 1}});
    Receive(11, 10, PacketWriter().Write<uint8_t>(E_FWSType::FWS_SerWorldPK));
    // Each record wears items 1 to 6, so both strangers have the hat, number 5, and their sex of 2
    // selects the girl's picture. They therefore share one atlas.
    Receive(11, 250, List({Fighter(2, kMyId, kMe), Fighter(2, 98, kBeast), Fighter(2, 99, kOther)}));
    const std::string colors = DataMgrs::ItemData->GetEquipColorTable(kHat, 2),
                      file =
                          "Atlas_Role_" + gGameRuleFunc::CombineNumAndColorToFileName(kPicture, colors).Name,
                      zip =
                          MakeZip({{file + ".xml", "<atlas picture=\"1.png\"/>"}, {"1.png", MakePng(4, 4)}});
    const auto atlas = [&] { return CAtlasManager::Current()->GetAtlas_Equip(kPicture, colors); };
    EXPECT_FALSE(atlas());
    // The file arrives when the figures already stand on the field, so it is the notice below that
    // has to dress them.
    Manager<CStreamManager>()->AddDownloadedStream(file, Bundle::Open({zip.begin(), zip.end()}, "late"),
                                                   E_DownloadType::SingleTemplate);
    CBaseRoleAction::OnCompleteDownloadAtlas(*Record::Make<COneDownloadRec>(rOneDownloadInfo{file}));
    const auto worn = Unit(kOther)->FightRoleAct()->RoleSprite(E_PlayerShowPart::Equip_Head);
    EXPECT_TRUE(worn->GetAtlas());
    // One wearer leaves while the other still needs the picture.
    Unit(kBeast)->Clear();
    EXPECT_TRUE(worn->GetAtlas()) << "who goes takes the other's hat along";
    // With the last wearer gone the atlas has to be released, or each fight would leave some
    // memory behind.
    Fight()->Return();
    EXPECT_FALSE(atlas());
}

TEST_F(FightFlow, SurvivesAnyMessage) {
    LoadMotions({{C_Skill_Hand, Blow()}, {kFlinch, Flinch()}, {C_Skill_Esc, Flinch()}});
    // 50, 1 is listed three times so that it is drawn more often than its neighbours.
    const std::pair<int, std::vector<int>> kinds[] = {{11, {0, 1, 4, 5, 10, 11, 12, 13, 250, 251, 252}},
                                                      {50, {1, 1, 1, 3, 4}},
                                                      {51, {1}},
                                                      {52, {1, 2, 3}},
                                                      {53, {1, 3, 5, 6, 7}}};
    // A fixed seed gives the same messages in each run, so a failure can be repeated.
    std::minstd_rand random(5);
    const Logged logged;
    for (int round = 0; round < 30; ++round) {
        Begin();
        for (int i = 0; i < 60; ++i, Step()) {
            const auto& [type, of] = kinds[random() % std::size(kinds)];
            // Odd rounds start from a proper action, even ones from nothing.
            PacketText fields =
                i % 2 ? Action(kMe, C_Skill_Hand, {Target(kBeast, kHp, -9), Target(kPet, 222, 1)})
                      : PacketText();
            // Cuts the message or fills it up with zeros, to a length from 0 to 69.
            fields.bytes.resize(random() % 70);
            // Noise replaces every byte of an even message but only about one in twelve of a
            // proper one, which thus gets further into the reading. Seven of eight noise bytes lie
            // between 0 and 5, where they often name real cells and small counts.
            for (char& byte : fields.bytes)
                if (i % 2 == 0 || random() % 12 == 0)
                    byte = static_cast<char>(random() % 8 ? random() % 6 : random());
            Receive(i % 2 ? 50 : type, i % 2 ? 1 : of[random() % of.size()], fields);
        }
        // The fight is broken off in whatever state the noise has left it, and must still clear up
        // within one step.
        Fight()->Return();
        Step();
        ExpectOver();
    }
    // Nothing has thrown.
    EXPECT_THAT(logged.lines, testing::Each(testing::EndsWith("is no colour code")));
}

// --- Commands

class FightCommand : public Field {
protected:
    // The command is the same but for two bytes of chance.
    void ExpectSent(FightCell actor, int skill, int slot = 0) {
        const Messages sent = Sent();
        ASSERT_EQ(sent.size(), 1u);
        const std::string wanted = Message(50, 1, At(actor).WriteBytes(At(kBeast)).Write<uint16_t>(skill));
        EXPECT_THAT(sent[0], testing::StartsWith(wanted));
        // Cutting off as many characters as an empty message has leaves the slot byte in the form
        // in which it is sent.
        const std::string end =
            Message(50, 1, PacketWriter().Write<uint8_t>(slot)).substr(Message(50, 1).size());
        EXPECT_THAT(sent[0], testing::EndsWith(end));
    }
    // The target is the same in each command, so ExpectSent can look for kBeast without being
    // told.
    void Send(FightCell actor, uint16_t skill) {
        Fight()->SendAttack(actor.Col, actor.Row, kBeast.Col, kBeast.Row, skill);
    }
};

TEST_F(FightCommand, ThePlainAttackIsThatOfTheWeaponOrTheBody) {
    Load(DataMgrs::ItemData, {COneItemData{.Kind = 2, .ID = 5}});
    Me()->AddFollowNpc(kCat);
    Me()->Equip[3]->SetID(5);
    Begin();
    Send(kMe, 0);
    ExpectSent(kMe, C_Skill_Sword);
    // A weapon with this much damage no longer counts, so the bare hand takes its place.
    Me()->Equip[3]->Damage = 250;
    Send(kMe, 0);
    ExpectSent(kMe, C_Skill_Hand);
    Send(kPet, 0);  // who has been there from the start
    ExpectSent(kPet, C_Skill_Monster_4);
    // In the cat's body he strikes as the cat does, whatever he has in his hand.
    Me()->BodyOffId = kCat;
    Send(kMe, 0);
    ExpectSent(kMe, C_Skill_Monster_4);
    // He hasn't learnt this one, so a 0 goes out in its place, while the catch below needs no
    // learning.
    Send(kMe, 13001);
    ExpectSent(kMe, 0);
    Send(kMe, C_Skill_Catch);
    ExpectSent(kMe, C_Skill_Catch);
    // Nobody stands in that cell, so no command may go out.
    Send({1, 1}, 0);
    EXPECT_THAT(Sent(), testing::IsEmpty());
}

TEST_F(FightCommand, NamesTheItemThatASkillUsesUp) {
    Load(DataMgrs::ItemData, {COneItemData{.ID = 33058}, COneItemData{.ID = 33041}});
    Me()->Thing[4]->AddItem(33058, 1, {});
    Me()->Thing[9]->AddItem(33041, 1, {});
    Begin();
    // The first item in the bag is the wrong one; the command has to name slot 9, where the right
    // one lies.
    Send(kMe, C_Skill_Weaz);
    ExpectSent(kMe, C_Skill_Weaz, 9);
    // Neither item fits this skill, so it gets the number of a text that tells what is missing.
    EXPECT_EQ(CFightManager::MissingSkillItemText(C_Skill_KiFel), 1200167);
}

TEST_F(FightCommand, LeavesSkillItemsThatAreForSale) {
    Load(DataMgrs::ItemData, {COneItemData{.ID = 33041}});
    Me()->Thing[4]->AddItem(33041, 1, {});
    Me()->Thing[4]->isStallInHome = true;  // on a shelf of the house
    // The only fitting item can't be used up, so it counts as missing.
    EXPECT_EQ(CFightManager::MissingSkillItemText(C_Skill_Weaz), 1200165);
    Me()->Thing[9]->AddItem(33041, 1, {});
    Begin();
    // With a second one in slot 9 the skill works, and slot 4 is passed over although it comes
    // first.
    Send(kMe, C_Skill_Weaz);
    ExpectSent(kMe, C_Skill_Weaz, 9);
}

TEST_F(FightCommand, RemembersTheLastThreeSkills) {
    Load(DataMgrs::SkillData, {COneSkillData{.ID = 1, .ReduceSP = 40, .FightWay = 2},
                               COneSkillData{.ID = 2, .ReduceSP = 41, .FightWay = 1}});
    Me()->SkillIDList = {1, 2, 3, 4, C_Skill_Def};
    Begin();
    const auto after = [&](std::vector<uint16_t> skills) {
        for (const uint16_t skill : skills) Send(kMe, skill);
        return std::array<int, 3>{Fight()->GetMemSkill(1), Fight()->GetMemSkill(2), Fight()->GetMemSkill(3)};
    };
    // The newest stands first. Sending 2 twice leaves one entry, defence is known but not
    // remembered, and 5 isn't known at all.
    EXPECT_EQ(after({1, 2, 2, C_Skill_Def, 5}), (std::array{2, 1, 0}));
    // The record gives 40 spirit: skill 1 costs just that, skill 2 costs 41.
    EXPECT_EQ(Fight()->GetAutoSkill(kMe.Col, kMe.Row), 1);  // the other one costs too much
    // After 3 the memory is 3, 2, 1. Sending 2 again moves it to the front and drops nothing.
    EXPECT_EQ(after({3, 2}), (std::array{2, 3, 1}));
    // A fourth skill pushes out the oldest, 1.
    EXPECT_EQ(after({4}), (std::array{4, 2, 3}));
    Me()->SkillIDList = {FirstSkill};  // each look has its own
    // MT_FirstSkill is accepted and remembered under its own number although the list names
    // FirstSkill.
    EXPECT_EQ(after({MT_FirstSkill}), (std::array<int, 3>{MT_FirstSkill, 4, 2}));
}

TEST_F(FightCommand, SaysWhyAnItemCantBeUsed) {
    Load(DataMgrs::ItemData,
         {COneItemData{.ID = 1, .Attribute = {25}, .FitType = 8}, COneItemData{.ID = 2, .FitType = 8},
          COneItemData{.ID = 3}, COneItemData{.Kind = 24, .ID = 4},
          COneItemData{.ID = 5, .SpecialAbility = 127}});
    Begin();
    Receive(52, 1);
    // Each item is refused for its own reason, and the step lets the text come out before the next
    // one is tried.
    for (const auto& [item, text] : {std::pair(2, "#60045"), {3, "#1500073"}, {4, "#60045"}, {5, "#72106"}}) {
        Fight()->SetConItem(item, 6);
        Step();
        EXPECT_THAT(Told(), testing::ElementsAre(text)) << item;
    }
    // A refusal must not leave a choice behind that would go out with a later command.
    EXPECT_EQ(Unit(kMe)->ChooseItemId, 0);
    // It differs from item 2 only in its attribute 25, the one for life, and that makes it usable.
    // The slot is kept along with the item.
    Fight()->SetConItem(1, 6);
    EXPECT_EQ(std::pair(Unit(kMe)->ChooseItemId, Unit(kMe)->ChooseItemIdx), std::pair(1, 6));
}

}  // namespace
