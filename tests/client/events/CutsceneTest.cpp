// The script of a cut-scene byte by byte, and that nothing about it locks the player in.
#include "client/base/app/Managers.h"
#include "client/base/data/events/CutsceneScript.h"
#include "client/base/resources/COneDownloadRec.h"
#include "client/base/ui/CLoadingAnimManager.h"
#include "client/chars/Cplayer.h"
#include "client/events/cutscene/CMovieObjDataManager.h"
#include "client/events/cutscene/MovieStage.h"
#include "tests/client/fixtures/GameTest.h"

namespace {

// Filler for bytes that the tests do not compare. Being nonzero, it shows up in a neighbouring
// field if the reader is off by a few bytes.
PacketText Gap(size_t bytes) { return {std::string(bytes, '\x7f')}; }
// A length byte and 13 characters, 14 bytes in all; the x characters must not turn up in the name
// that is read. The text may have at most 13 characters, since the subtraction is unsigned.
PacketText Name(const std::string& text) {
    return {char(text.size()) + text + std::string(13 - text.size(), 'x')};
}

std::vector<uint8_t> File(const std::string& picture = "S12R") {
    PacketWriter out;
    // With x = 12 this reads back as place {12, 20}, direction 255, speed 5, state 8, RI 2 and
    // music 31, and the single byte 1 makes the music loop.
    const auto rolePoint = [&](int x) {
        out.Write<int32_t>(255, x, 20).WriteBytes(Gap(1)).Write<int32_t>(5, 8, /*ride*/ 9, 2, 9, 31);
        out.Write<uint8_t>(1).WriteBytes(Gap(7));
    };
    // Points of pictures and of the background are laid out differently from those of roles: the
    // place comes first, no direction precedes it, and 6 and 32 come back as RI and MusicNo.
    const auto groundPoint = [&](int x) {
        out.Write<int32_t>(x, 40).WriteBytes(Gap(1)).Write<int32_t>(3, 6, 32).Write<uint8_t>(0).WriteBytes(
            Gap(11));
    };
    out.WriteBytes(Gap(1)).Write<int32_t>(2, 1, 1, 3, 1, 1);
    out.Write<int32_t>(0, 0, 0, 6), rolePoint(10);
    // ID 11001, start point 1 and direction 2, followed by two points. The -7 behind the points is
    // DexY, so it is found only if the points were read with the right length.
    out.Write<int32_t>(11001, 1, 1, 2), rolePoint(11), rolePoint(12), out.Write<int32_t>(-7);
    // After the name, the last four numbers before the point are h 2, w 3, fq 100 and LoopTime -1;
    // DexY, here 50, follows the point as it does for roles.
    out.WriteBytes(Name(picture)).Write<int32_t>(0, 0, 9, 9, 2, 3, 100, -1), groundPoint(30),
        out.Write<int32_t>(50);
    out.WriteBytes(Name("xMap1234567")).Write<int32_t>(0, 0), groundPoint(31);
    // The times of both points stand together, 0 and 700, ahead of the effects and colours, which
    // then follow point by point.
    out.Write<int32_t>(0, 700);
    for (const int effect : {0, 9})
        out.Write<uint8_t>(effect, 1, 2).Write<int32_t>(4).Write<uint8_t>(5, 6, 7, 8);
    // The last four numbers are the talk: NID 65535, TID 77, a 1 and the time 300. The 9s before
    // them belong to nothing that is compared.
    out.Write<int32_t>(9, 9, 9, 9, 65535, 77, 1, 300);
    const PacketText text = out;
    return {text.bytes.begin(), text.bytes.end()};
}

TEST(CutsceneScript, IsReadFieldByField) {
    const CutsceneScript script = CutsceneScript::Read(File());
    EXPECT_EQ(script.pactor.value().direction, 6);
    const CTft_Role& npc = script.nactor.at(0);
    const RRole_Tcoordinates& next = npc.desXY.at(1);
    EXPECT_EQ(std::tuple(npc.ID, npc.start_point, npc.direction, npc.DexY), std::tuple(11001, 1, 2, -7));
    EXPECT_EQ(std::tuple(next.at, next.direction, next.Move_speed, next.Move_state, next.RI, next.MusicNo,
                         next.MusicLoop),
              std::tuple(TPoint{12, 20}, 255, 5, 8, 2, 31, true));
    const CTft_Picture& light = script.pic.at(0);
    EXPECT_EQ(std::tuple(light.Name, light.h, light.w, light.fq, light.LoopTime, light.DexY, light.At(0).RI,
                         light.At(0).MusicNo),
              std::tuple("S12R", 2, 3, 100, -1, 50, 6, 32));
    // Of "xMap1234567" the reader keeps the kind, Map, and just five digits, 12345.
    EXPECT_EQ(script.bg.value().Shows(), std::pair(CTft_Ground::Map, std::string("12345")));
    const CutscenePoint& point = script.points.at(1);
    EXPECT_EQ(std::tuple(point.time, point.Eff1, point.Eff3, point.Eff4, point.ColorA, point.ColorB),
              std::tuple(700, 9, 2, 4, 5, 8));
    ASSERT_EQ(script.talk.size(), 1u);
    EXPECT_EQ(std::tuple(script.talk[0].NID, script.talk[0].TID, script.talk[0].time),
              std::tuple(65535, 77, 300));
}

TEST(CutsceneScript, WhatItsEndLacksIsZero) {
    const std::vector<uint8_t> file = File();
    // Four numbers of four bytes, the whole talk. The count at the head of the file still promises
    // one, so the talk exists but is filled with zeros.
    constexpr size_t kTalk = 16;
    const CutsceneScript silent = CutsceneScript::Read(std::span(file).first(file.size() - kTalk));
    EXPECT_EQ(std::tuple(silent.points.at(1).time, silent.talk.at(0).NID), std::tuple(700, 0));

    // Cuts the file at every length. A cut file must either be refused or give the same script as
    // a file of full length whose bytes are zero from the cut on; comparing what Write returns
    // covers the whole script at once.
    for (size_t end = 0; end < file.size(); ++end) {
        std::vector<uint8_t> filled = file;
        std::fill(filled.begin() + end, filled.end(), 0);
        try {
            const auto script = CutsceneScript::Read(std::span(file).first(end));
            EXPECT_EQ(script.Write(), CutsceneScript::Read(filled).Write()) << end;
        } catch (const std::out_of_range&) {  // within a number, or before a name that it needs
        }
    }
}

TEST(CutsceneScript, DamageAnywhereIsAnErrorOrAnotherScript) {
    const std::vector<uint8_t> file = File();
    for (size_t at = 0; at < file.size(); ++at) {
        for (const uint8_t wrong : {0x00, 0x7f, 0xff}) {
            auto changed = file;
            changed[at] = wrong;
            try {
                // A script that can be read has at least one point, so a damaged count must end in
                // out_of_range rather than in an empty list.
                EXPECT_FALSE(CutsceneScript::Read(changed).points.empty());
            } catch (const std::out_of_range&) {
            }
        }
    }
    // Names with a slash or backslash are refused, and so is the short "E1", with the same
    // exception as a damaged file.
    for (const char* name : {"S../x", "Sa\\b", "E1"})
        EXPECT_THROW(CutsceneScript::Read(File(name)), std::out_of_range);
}

TEST(CutsceneScript, MoversNeverPassTheirGoalAndAlwaysReachIt) {
    StageMover mover{.goal = {100, 50}, .Move_speed = 3};
    mover.GetPosition(0.1);
    // {8, 4} is about 9 long and lies on the line to {100, 50}, rounded to whole numbers: at speed
    // 3 that is roughly 90 a second.
    EXPECT_EQ(mover.at, (TPoint{8, 4}));
    // A time far beyond what the way needs must end exactly at the goal, and the result true
    // reports the arrival.
    EXPECT_TRUE(mover.GetPosition(100));

    StageMover snail{.goal = {3, 0}, .Move_speed = 1};
    // The time passed in grows from frame to frame. At speed 1 the first frames cover less than a
    // whole unit, and rounding must not swallow that progress, or the goal would never be reached.
    for (int frame = 1; frame < 300; ++frame) snail.GetPosition(frame / 60.0);
    EXPECT_EQ(snail.at, snail.goal);
}

using CutscenePlayer = GameTest;

TEST_F(CutscenePlayer, PlaysBathersStrangersAndTalksOneAfterTheOther) {
    Me()->Sex = 1;
    CutsceneScript script{.bg = CTft_Ground{{0, {{{{100, 100}}}}}, "G101"}, .points = {{}, {}}};
    // The list mixes ids from 99901 upwards, one of them twice, with ordinary ones such as 70000
    // and 5. Each role gets two points, as many as the script has.
    for (const int id : {99901, 99902, 99903, 99904, 99901, 70000, 99905, 99909, 99912, 99913, 5})
        script.nactor.push_back({{0, {{}, {}}}, id});
    // The second line has a speaker who is not among the roles. It must be passed over without
    // stopping the stage, which is why two talks are counted below and not three.
    script.talk = {{65535, 1, 1}, {/*nobody*/ 99915, 1, 1}, {99914, 1, 1}};
    const auto stage = QZ::InstanceGameObject("Movie_Map", QZ::GameRootObj())->Add<MovieStage>();
    stage->ReadMovie(script);
    int talks = 0, frames = 0;
    // The limit of 100 frames turns a stage that waits forever into a failed test. A line holds
    // the stage, so it is tapped away as soon as it shows.
    for (; frames < 100 && stage->Play(); ++frames) {
        Step();
        if (Shown("se_TalkMsgFormPlus")) ++talks, Tap("se_TalkMsgFormPlus");
    }
    EXPECT_LT(frames, 100);
    EXPECT_EQ(talks, 2);
    EXPECT_EQ(QZ::CameraObj()->Position().XY(), (Vec2{400, -300}));
    EXPECT_EQ(Find("Movie_BathPic")->ChildCount(), 2);  // the model, and the one player that there is
}

TEST_F(CutscenePlayer, PicturesKeepTheirRoundsWhileALineIsNew) {
    CTft_Picture feeling{{0, {{}, {}, {}}}, "E001"};
    feeling.w = 2, feeling.fq = 100, feeling.LoopTime = 2;
    CutsceneScript script{.bg = CTft_Ground{{0, {{{{100, 100}}}}}, "G101"}, .points = {{}, {}, {}}};
    script.pic = {feeling};
    // Nobody taps this line, so it is still open after 120 frames, and the picture must not have
    // vanished meanwhile although its LoopTime is 2.
    script.talk = {{65535, 1, 1, 3000}};
    const auto stage = QZ::InstanceGameObject("Movie_Map", QZ::GameRootObj())->Add<MovieStage>();
    stage->ReadMovie(script);
    for (int frame = 0; frame < 120; ++frame, Step()) stage->Play();
    EXPECT_TRUE(Shown("se_TalkMsgFormPlus"));
    EXPECT_TRUE(Shown("E001/pic"));
}

TEST_F(CutscenePlayer, TheLineThatAFightInterruptsComesAgain) {
    const auto stage = QZ::InstanceGameObject("Movie_Map", QZ::GameRootObj())->Add<MovieStage>();
    stage->ReadMovie({.points = {{}, {}}, .talk = {{65535, 1, 1}}});
    // Plays five frames before looking, since the line needs some frames to open.
    const auto talks = [&] {
        for (int frame = 0; frame < 5; ++frame, Step()) stage->Play();
        return Shown("se_TalkMsgFormPlus");
    };
    EXPECT_TRUE(talks());
    Me()->SetWar_Style(E_WarType::War_Server);
    // The stage is not played here: the fight alone takes the box away. The script has a single
    // line, so if it counted as said, the second call of talks would find nothing.
    Step();
    EXPECT_FALSE(Shown("se_TalkMsgFormPlus"));
    Me()->SetWar_Style(E_WarType::War_None);
    EXPECT_TRUE(talks());
}

TEST_F(CutscenePlayer, HoldsTheEventUntilItsScriptFailsOrItIsReset) {
    // Starts movie 15 with an event result of type 5. Nothing may be sent yet, because the go-on
    // message would let the server continue while the movie runs.
    const auto play = [&] {
        Receive(
            20, 1,
            PacketWriter().Write<uint8_t>(0, 0, 0, 0, /*type*/ 5, 0, 0, 0, /*style*/ 1).Write<int32_t>(15));
        Step(3);
        EXPECT_TRUE(CMovieObjDataManager::IsMoviePlaying());
        EXPECT_EQ(Sent(), Messages{});
    };
    // However the movie ends, exactly one go-on is sent and the manager no longer keeps the
    // loading animation up. A missing release would leave the player behind it.
    const auto goesOn = [&] {
        Step(3);
        EXPECT_EQ(Sent(), Messages{Message(20, 6)});
        EXPECT_FALSE(
            Manager<CLoadingAnimManager>()->IsNeededBy(Ref<Tracked>(Manager<CMovieObjDataManager>())));
    };
    play();
    // Stands for the end of the download of 15.sty, with a record that was given a name and no
    // content, so there is no script to read.
    Manager<CMovieObjDataManager>()->AfterDownloadReadSty(
        *Record::Make<COneDownloadRec>(rOneDownloadInfo{"15.sty"}));
    goesOn();
    play();
    Receive(20, 48);
    goesOn();
    play();
    // Logging out drops the movie as well, so it is not carried into the next login.
    LogOut();
    EXPECT_FALSE(CMovieObjDataManager::IsMoviePlaying());
}

}  // namespace
