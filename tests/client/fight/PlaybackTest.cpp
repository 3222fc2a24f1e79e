/*
 * Feeds packets to a running fight, steps it frame by frame and checks what is then shown: life,
 * places, numbers, lights and statuses. The first fixture takes its motion from the test and
 * starts the fight in Begin; the second loads skill rows and one motion in its constructor and
 * starts the fight there. Life, labels, sprites and positions are read back from the fighter in a
 * given cell, so a cell is the key to most checks. Skill rows and motions have to be loaded before
 * the action packet that uses them.
 */
#include "client/base/data/CFightLightData.h"
#include "client/base/resources/CDownloadManager.h"
#include "client/fight/COnceAttackMng.h"
#include "client/fight/show/CFightLight.h"
#include "client/fight/show/CFightRoleAction.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "tests/client/fight/Field.h"

using namespace gSkillConst;
using testing::ElementsAre;

namespace {

class Playback : public Field {
protected:
    static constexpr uint16_t kSkill = 13001;

    // Hides Field::Begin and loads motions before calling it. The given motion serves both the
    // plain skill and the catch, while flinching and countering share another. A test that needs
    // other motions calls LoadMotions and Field::Begin itself.
    void Begin(const Motion& motion) {
        LoadMotions(
            {{kSkill, motion}, {C_Skill_Catch, motion}, {kFlinch, Flinch()}, {C_Skill_CounterAtt, Flinch()}});
        Field::Begin();
    }
    // The lives that a fighter has until all actions have ended.
    std::vector<int> Lives(FightCell cell) {
        // The list opens with the life at the moment of the call, so three changes give four
        // values. Two changes within one frame would show as one.
        std::vector lives{Life(cell)};
        // The limit of 600 frames lets a test fail on its values instead of hanging when an action
        // doesn't end.
        for (int frame = 0; frame < 600 && Fight()->SkillCount() > 0; ++frame) {
            Step();
            if (Life(cell) != lives.back()) lives.push_back(Life(cell));
        }
        return lives;
    }
    // Only labels named DynamicNum count, in the order in which GetAllBelow finds them, so
    // ElementsAre also pins that order.
    static std::vector<std::string> Numbers(FightCell cell) {
        std::vector<std::string> texts;
        for (const auto& label : Unit(cell)->UnitObj()->GetAllBelow<Label>(false))
            if (label->Object().Name() == "DynamicNum") texts.push_back(StripMarks(label->Text()));
        return texts;
    }
    static Vec3 Place(FightCell cell) { return Unit(cell)->RoleContainer()->Position(); }
};

TEST_F(Playback, LeapsToTheTargetHitsAndComesBack) {
    Load(DataMgrs::SkillData, {COneSkillData{.ID = kSkill, .ReduceSP = 45}});
    Begin(Blow());
    Receive(50, 1, Action(kMe, kSkill, {Target(kBeast, kHp, -250), Target(kOther, kHp, -20, /*dodges*/ 2)}));
    // No frame is stepped between the packet and this check, so the cost can't wait until the blow
    // lands.
    EXPECT_EQ(Fight()->GetFighterAttr(kMe.Col, kMe.Row, E_AttrKind::Sp), 0);
    // Stops in the very frame in which life leaves its starting 200; the places and numbers below
    // are those of the hit.
    for (int frame = 0; frame < 100 && Life(kBeast) == 200; ++frame) Step();
    EXPECT_EQ(Place(kMe), Vec3(-105, -20, -3));
    // The number shows the whole 250, though the target had only 200 to lose.
    EXPECT_THAT(Numbers(kBeast), ElementsAre("250"));
    EXPECT_THAT(Numbers(kOther), ElementsAre("#1700002", "20"));
    Step(5);
    // At rest this fighter stands at -155, as the Statuses tests show, so the hit has pushed it 10
    // aside.
    EXPECT_EQ(Place(kBeast).x, -165);
    EXPECT_FALSE(Unit(kBeast)->IsDead());  // not before it has flinched
    Play();
    EXPECT_TRUE(Unit(kBeast)->IsDead());
    EXPECT_EQ(Place(kMe), Unit(kMe)->StartPos());
    Wait(1);
    EXPECT_THAT(Numbers(kBeast), ElementsAre());
    // Death isn't final: a later life value above zero puts the fighter back among the living.
    Receive(51, 1, At(kBeast).Write<uint8_t>(kHp).Write<int32_t>(1));
    EXPECT_FALSE(Unit(kBeast)->IsDead());
}

TEST_F(Playback, ShowsTheDamageInItsParts) {
    // Each case pairs the portions of a blow with the lives expected from a loss of 101. The
    // second number of a portion is a percentage, cut to a whole number: 30% of 101 is 30, so the
    // first case runs 200, 170, 140. The last portion takes what is left, here 41 and not 40,
    // which gives 99. With 101 a lost remainder shows up; with 100 it would not.
    const std::pair<std::vector<Motion::Blood>, std::vector<int>> cases[] = {
        {{{1, 30}, {2, 30}, {3, 40}}, {200, 170, 140, 99}},
        {{{400, 30}, {500, 30}}, {200, 170, 99}},  // the last one takes the rest, and only once
        {{{0, 60}}, {200, 140, 99}},               // or the end does
        {{}, {200, 99}},
    };
    CMotionDataManager::Motions motions{{kFlinch, Flinch()}};
    // The cases get skill numbers from 1 in their order. The loop below counts the same way, so
    // both must walk the list alike.
    for (uint16_t skill = 1; const auto& [bloods, lives] : cases) (motions[skill++] = Blow()).Bloods = bloods;
    LoadMotions(motions);
    Field::Begin();
    for (uint16_t skill = 1; const auto& [bloods, lives] : cases) {
        // Without this the second case would start from the 99 that the first one left.
        Fight()->SetFighterAttr(kBeast.Col, kBeast.Row, E_AttrKind::Hp, 200, 0);
        Receive(50, 1, Action(kMe, skill++, {Target(kBeast, kHp, -101)}));
        EXPECT_EQ(Lives(kBeast), lives);
    }
}

TEST_F(Playback, NoNumberIsLostWhenActionsOverlapOrAreCutShort) {
    Begin(Blow());
    // Two fighters strike each other within one packet, so their actions overlap.
    PacketText both = Action(kMe, kSkill, {Target(kBeast, kHp, -1)});
    both += Action(kBeast, kSkill, {Target(kMe, kHp, -2)});
    Receive(50, 1, both);
    Play();
    Receive(50, 1, Action(kMe, kSkill, {Target(kBeast, kHp, -10)}));
    Receive(50, 1, Action(kMe, kSkill, {Target(kBeast, kHp, -20)}));
    Step(3);
    // Arrives while the last two actions are still pending. It must end them at once and still
    // book their losses: 200 - 1 - 10 - 20 leaves 169, and 200 - 2 leaves 198.
    Receive(52, 1);
    EXPECT_EQ(Fight()->SkillCount(), 0);
    EXPECT_EQ(std::pair(Life(kBeast), Life(kMe)), std::pair(169, 198));
    // The attacker was cut off on his way, yet has to be back in his own place soon after.
    Step(30);
    EXPECT_EQ(Place(kMe), Unit(kMe)->StartPos());
}

TEST_F(Playback, PassesOverWhatItCantShow) {
    Begin(Blow());
    PacketText list = Action({1, 1}, kSkill, {Target(kBeast, kHp, -1)});  // nobody
    list += Action({9, 9}, kSkill, {Target(kBeast, kHp, -2)});
    list += Action(kMe, kSkill, {});
    // An action without a motion still counts. The target in a cell without a fighter is skipped,
    // the 8 are taken, and a loss of 99 SP stops at 0.
    list += Action(kPet, 4711,
                   {Target({0, 21}, kHp, -4), Target(kBeast, kHp, -8), Target(kPet, kSp, -99)});  // no motion
    list += Action(kMe, kSkill, {Target(kBeast, kHp, -16)});
    // Cuts the last action short by one byte, so that one is dropped as a whole. Of the losses 1,
    // 2, 8 and 16 only the 8 reaches the beast, hence 192.
    list.bytes.pop_back();
    Receive(50, 1, list);
    EXPECT_EQ(Fight()->SkillCount(), 1);
    Step();
    EXPECT_EQ(Fight()->SkillCount(), 0);
    EXPECT_EQ(Life(kBeast), 192);
    EXPECT_EQ(Fight()->GetFighterAttr(kPet.Col, kPet.Row, E_AttrKind::Sp), 0);
}

TEST_F(Playback, CountersDrainsAndCatches) {
    Begin(Blow());
    // The counterblow of 30 and the 5 given back arrive ahead of the action they belong to. They
    // are held until it plays, which yields 200, 170, 175 in that order.
    Receive(50, 4, PacketWriter().Write<uint8_t>(0).WriteBytes(At(kMe)).Write<int32_t>(30));
    Receive(50, 3,
            At(kMe).WriteBytes(At(kMe)).Write<uint16_t>(0).Write<uint8_t>(0, kHp, 0).Write<int32_t>(5));
    Receive(50, 1, Action(kMe, kSkill, {Target(kBeast, kHp, -1)}));
    EXPECT_EQ(Unit(kBeast)->CurrentSkillID(), C_Skill_CounterAtt);
    EXPECT_THAT(Lives(kMe), ElementsAre(200, 170, 175));

    Receive(50, 1, Action(kMe, C_Skill_Catch, {Target(kOther, 0, 0)}));
    Play();
    // A caught fighter loses both his figure and his record, not just the figure.
    EXPECT_FALSE(Unit(kOther) || Fight()->GetFighterInfo(kOther.Col, kOther.Row));
}

TEST_F(Playback, HoldsAreShortenedToFit) {
    Motion slow = Flinch();
    slow.Steps = {{.MotionInterval = 2500}};
    slow.UseTime = 3000;
    Load(DataMgrs::SkillData, {COneSkillData{.ID = kSkill, .TargetKind = 3}});
    Begin(slow);
    Receive(50, 1, Action(kMe, kSkill, {Target(kMe, 0, 0)}));
    // In whole numbers this is 116 frames. At 16 to a frame, the full interval of 2500 would last
    // about 156, but the action has to be over by frame 121.
    Step(1875 / 16 - 1);
    EXPECT_EQ(Fight()->SkillCount(), 1);
    Step(5);
    EXPECT_EQ(Fight()->SkillCount(), 0);
}

TEST_F(Playback, TheFallenWhoAreKnockedOutFade) {
    Begin(Blow());
    // The knock-out is told before the death and has to be remembered until life reaches 0.
    Receive(53, 3, At(kBeast));
    Receive(51, 1, At(kBeast).Write<uint8_t>(kHp).Write<int32_t>(0));
    // Still there after 43 frames and gone with the next, so the test pins the length of the fade
    // to a frame.
    Step(43);
    EXPECT_TRUE(Unit(kBeast)->UnitObj()->IsActive());
    Step();
    EXPECT_FALSE(Unit(kBeast)->UnitObj()->IsActive());
}

TEST_F(Playback, GreatBeastsHaveUpToThreeBars) {
    // The row must be there before the fighter list names NPC 5. The fight is opened with that
    // list directly instead of with Begin.
    Load(DataMgrs::NpcData, {COneNpcData{.ID = 5, .HPTub = 200}});
    Receive(11, 250, List({Fighter(3, 5, kBeast)}));
    Step();
    Receive(51, 1, At(kBeast).Write<uint8_t>(kHp).Write<int32_t>(150));
    std::vector<float> fills;
    for (const auto& bar : Unit(kBeast)->UnitObj()->GetAllBelow<Sprite>())
        if (bar->Kind() == SpriteKind::Filled) fills.push_back(bar->Fill());
    // 150 life fills one and a half bars, so one bar stands for 100 here; the third stays empty.
    EXPECT_THAT(fills, ElementsAre(1, 0.5f, 0));
}

TEST_F(Playback, LightsPlayTheirFramesWhereTheTargetStands) {
    Motion motion = Blow();
    motion.Steps[2].MotionInterval = 900;
    const Motion::Light light{.LightID = 12,
                              .LightPath = {{570, -30}},
                              .LightTotal = 3,
                              .LightStart = 1,
                              .LightEnded = 3,
                              .LightWaite = 2,
                              .LightShowKind = E_LightShowKind::Repeat,
                              .LightPlayOlder = 2,
                              .LightPositionKind = E_LightPicDirKind::Left};
    motion.Lights.assign(12, light);  // more than there is room for, and without an interval
    Load(DataMgrs::SkillData, {COneSkillData{.ID = kSkill}});
    Begin(motion);
    Receive(50, 1, Action(kMe, kSkill, {Target(kBeast, kHp, -1)}));
    // Twelve lights are asked for, but the names stop at 10: those beyond the room are left out
    // and the others still play.
    const auto shown = Unit(kMe)->UnitObj()->Find("SkillLight_10");
    EXPECT_FALSE(Unit(kMe)->UnitObj()->Find("SkillLight_11"));
    std::vector<std::string> frames;
    // Looks before it steps, so the state right after the packet is the first sample. Each frame
    // adds at most one entry, and a picture that stayed for two frames would appear twice.
    for (int frame = 0; frame < 80; ++frame, Step())
        if (shown->IsActive()) frames.push_back(shown->Get<Sprite>()->Picture());
    EXPECT_THAT(frames, ElementsAre("", "S12L-01", "S12L-02", "S12L-03", "S12L-01", "S12L-02", "S12L-03"));
    // The light hangs below the attacker's object, yet its x is the -155 at which the target
    // rests.
    EXPECT_EQ(shown->Position(), Vec3(-155, 10));
    EXPECT_EQ(shown->Rotation().y, 180);
}

TEST_F(Playback, ALightThatFailedIsAskedForAgain) {
    Motion motion = Blow();
    motion.Lights = {{.LightID = 12, .LightPath = {{}}, .LightPositionKind = E_LightPicDirKind::Front}};
    Begin(motion);
    for (int use = 0; use < 2; ++use) {
        Receive(50, 1, Action(kMe, kSkill, {Target(kBeast, kHp, -1)}));
        // Cancelling succeeds only if the download was asked for. The second pass therefore proves
        // that a failure is forgotten and the next use asks again.
        EXPECT_TRUE(QZ::CancelDownload("Atlas_Light_S12F")) << use;
        CFightLight::OnFailDownloadDo("Atlas_Light_S12F");
        Play();
    }
}

TEST_F(Playback, LightsOfAnIdleFighterKeepTimeAndComeAgain) {
    Motion loop = Flinch();
    loop.Lights = {{.LightID = 7,
                    .LightPath = {{}, {100, 0}},
                    .LightSpeed = 1,
                    .LightWaite = 150,
                    .LightMoveKind = E_LightMoveKind::Curve,
                    .LightCurveHeight = 1}};
    loop.Steps[0].MotionInterval = 400;
    // StatusId names the motion that a status plays on its bearer; here the skill points to
    // itself.
    Load(DataMgrs::SkillData,
         {COneSkillData{.ID = kSkill, .HitStatus = 1, .StatusId = kSkill, .Duration = 1}});
    Begin(loop);
    Receive(53, 1, At(kBeast).Write<uint8_t>(1).Write<uint16_t>(kSkill).Write<uint8_t>(0));
    std::string seen;
    for (int frame = 0; frame < 120; ++frame, Step()) {
        const char now = Unit(kBeast)->UnitObj()->Find("StatusLight_01")->IsActive() ? '#' : '.';
        // Notes only changes, so the lengths don't matter. The pattern asks for a dark wait before
        // the light and the same again in the next round of the motion.
        if (seen.empty() || seen.back() != now) seen += now;
    }
    EXPECT_THAT(seen, testing::StartsWith(".#.#"));
}

// --- Statuses

class Statuses : public Field {
protected:
    // The last value is the number of a motion and not of a skill that gets cast; kIce reaches it
    // through StatusId.
    enum Skill : uint16_t {
        kIce = 1,
        kSleep,
        kPoison,
        kGrow,
        kShrink,
        kCleanse,
        kHide,
        kRegrow,
        kFrozen = 100
    };
    Statuses() {
        Load(DataMgrs::SkillData,
             {COneSkillData{.ID = kIce, .HitStatus = 1, .StatusId = kFrozen, .Duration = 1, .Discolor = 6},
              COneSkillData{.Kind = 1, .ID = kSleep, .HitStatus = 6},
              COneSkillData{.ID = kPoison, .HitStatus = 171, .Discolor = 2},
              COneSkillData{.ID = kGrow, .HitStatus = 55}, COneSkillData{.ID = kShrink, .HitStatus = 172},
              COneSkillData{.ID = kCleanse, .FightWay = 5, .HitStatus = 80},
              COneSkillData{.ID = kHide, .HitStatus = 53}, COneSkillData{.ID = kRegrow, .HitStatus = 58},
              COneSkillData{.ID = C_Skill_KiFel, .HitStatus = 2}});
        Motion frozen = Flinch();
        frozen.Lights = {{.LightID = 7, .LightPath = {{}}, .LightShowKind = E_LightShowKind::Stop}};
        LoadMotions({{kFrozen, frozen}});
        Begin();
    }
    // Strikes two fighters with the same skill, the beast first. The dispel test relies on that
    // order.
    void Cast(uint16_t skill, E_AttrKind kind, int value = 0) {
        Receive(50, 1,
                Action(kMe, skill, {Target(kBeast, int(kind), value), Target(kOther, int(kind), value)}));
        Step(3);
    }
    // Speaks for the server about the beast alone. Skill 0 ends the status of that kind, or of
    // that place for kind 5.
    void Tell(int kind, uint16_t skill, int place = 0) {
        Receive(53, 1, At(kBeast).Write<uint8_t>(kind).Write<uint16_t>(skill).Write<uint8_t>(place));
        Step();
    }
    static const std::vector<uint16_t>& States(FightCell cell = kBeast) {
        return Unit(cell)->Statuses.StateSkillID();
    }
    static Color Tint() { return Unit(kBeast)->FightRoleAct()->RoleSprite()->GetColor(); }
    static bool Glows() {
        const auto light = Unit(kBeast)->UnitObj()->Find("StatusLight_01");
        return light && light->IsActive();
    }
};

TEST_F(Statuses, ShowUntilTheServerEndsThem) {
    Cast(kIce, E_AttrKind::Seal);
    Cast(kPoison, E_AttrKind::Faint);
    EXPECT_EQ(std::pair(Unit(kBeast)->SealStatus(), Unit(kBeast)->FaintStatus()),
              std::pair(uint8_t{1}, uint8_t{171}));
    // Ice and poison each bring a colour, and the earlier ice wins. The poison's green appears
    // only once the ice has ended.
    EXPECT_EQ(Tint(), (Color{0, 1, 1}));
    EXPECT_TRUE(Glows());
    // The frozen fighter is held in the pushed position of its flinch and returns to -155 when the
    // ice ends.
    EXPECT_EQ(Unit(kBeast)->RoleContainer()->Position().x, -165);
    Tell(1, 0);
    EXPECT_THAT(States(), ElementsAre(kPoison));
    EXPECT_EQ(Tint(), (Color{0, 1, 0}));
    EXPECT_FALSE(Glows());
    EXPECT_EQ(Unit(kBeast)->RoleContainer()->Position().x, -155);
    // Neither place 11 nor kind 9 leads to a status, even with a skill that has a row.
    Tell(5, kHide, 11);
    Tell(9, kHide);
    EXPECT_THAT(States(), ElementsAre(kPoison));
}

TEST_F(Statuses, EndTheirLightsWithTheFighter) {
    Cast(kIce, E_AttrKind::Seal);
    Receive(51, 1, At(kBeast).Write<uint8_t>(kHp).Write<int32_t>(0));
    EXPECT_FALSE(Glows());
}

TEST_F(Statuses, OnlySomeSkillsTakeTheOldOneAway) {
    Tell(1, kIce);
    Tell(1, kSleep);
    EXPECT_THAT(States(), ElementsAre(kIce, kSleep));
    // Takes the place of kSleep but leaves kIce, so a new status replaces some of the old ones and
    // not the whole list.
    Tell(1, C_Skill_KiFel);
    EXPECT_THAT(States(), ElementsAre(kIce, C_Skill_KiFel));
}

TEST_F(Statuses, GrowingAndShrinkingUndoEachOther) {
    const auto size = [] { return Unit(kBeast)->FightRoleAct()->FShowContainer()->Scale().x; };
    Cast(kShrink, E_AttrKind::Faint);
    EXPECT_EQ(size(), 0.6f);
    // Growing on top of shrinking cancels both: size 1 and no status left. Only the second kGrow
    // enlarges, to 1.5.
    Tell(5, kGrow, 7);
    EXPECT_EQ(size(), 1);
    EXPECT_THAT(States(), ElementsAre());
    Tell(5, kGrow, 7);
    EXPECT_EQ(size(), 1.5f);
    Tell(5, 0, 7);
    Cast(kHide, E_AttrKind::AttUp);
    EXPECT_EQ(std::pair(size(), Unit(kBeast)->UnitObj()->Get<Panel>()->Alpha()), std::pair(1.f, 0.5f));
}

TEST_F(Statuses, ADispelFreesItsFirstTargetOfAllThatDoesntLast) {
    Cast(kSleep, E_AttrKind::Seal);
    Cast(kPoison, E_AttrKind::Faint);
    Cast(kRegrow, E_AttrKind::HealUp, 12);
    EXPECT_EQ(Life(kBeast), 212);
    // Removes kPoison and its tint from the first target only. kSleep and kRegrow withstand it,
    // and the second target keeps all three.
    Cast(kCleanse, E_AttrKind::None);
    EXPECT_THAT(States(), ElementsAre(kSleep, kRegrow));
    EXPECT_EQ(Tint(), Color());
    EXPECT_THAT(States(kOther), ElementsAre(kSleep, kPoison, kRegrow));
}

}  // namespace
