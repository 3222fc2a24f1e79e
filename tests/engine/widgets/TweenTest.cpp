/*
 * Drives tweens and coded movements frame by frame and compares the object's state with what the
 * elapsed time should have made of it. Each test adds a tween to the fixture's one object or
 * starts a Motion on it, lets time pass with Frames, then reads the object and the count of ends.
 * Sixty frames make a second, so a run of 0.5 s ends in the 30th frame. Resting and end values are
 * mostly compared exactly, those on the way with a tolerance.
 */
#include "engine/widgets/Motion.h"
#include "engine/widgets/Tween.h"
#include "tests/engine/input/Finger.h"

namespace {

class TweenTest : public FingerTest {
protected:
    // Tied to the stage and not to m_object, because one test destroys the object and still has to
    // notice an end that is told wrongly.
    Callback Count() {
        return Callback::Do(m_stage.Get(), [this] { ++m_ends; });
    }
    Ref<SceneObject> m_object = SceneObject::Create("Object", m_panel);
    int m_ends = 0;
};

TEST_F(TweenTest, ANewOneDoesNothing) {
    m_object->SetPosition({3, 4});
    // Adding must not apply anything: from is zero here, so a tween that wrote its value at once
    // would pull the object from (3, 4) to the origin.
    const auto tween = m_object->Add<TweenPosition>();
    Frames(3);
    EXPECT_EQ(m_object->Position(), Vec3(3, 4));
    EXPECT_EQ(tween->from, Vec3());
    EXPECT_FALSE(tween->IsPlaying());
}

TEST_F(TweenTest, EndsExactlyThenStartsTheNextLeg) {
    const auto tween = m_object->Add<TweenPosition>();
    std::vector<Vec3> ends;
    // The tween has already stopped when it tells its end, so the handler may run it again from
    // inside. The size check ends the chain: the first and the second end start another leg, the
    // third doesn't.
    tween->onFinished.Add(Callback::Do(m_object.Get(), [&] {
        EXPECT_FALSE(tween->IsPlaying());
        EXPECT_EQ(tween->Factor(), 1);
        ends.push_back(m_object->Position());
        if (ends.size() < 3) tween->Run(tween->to, tween->to + Vec3(0.1f, 0.3f), 0.5f);
    }));
    tween->Run({0, 0}, {33.3f, -0.7f}, 0.5f);
    Frames(29);
    EXPECT_TRUE(ends.empty());
    Frames(1);
    ASSERT_EQ(ends.size(), 1u);
    EXPECT_EQ(ends[0], Vec3(33.3f, -0.7f));
    Frames(60);
    ASSERT_EQ(ends.size(), 3u);
    // Added up in the same order as the handler does it, since the comparison is exact and another
    // order could round differently.
    EXPECT_EQ(ends[2], Vec3(33.3f, -0.7f) + Vec3(0.1f, 0.3f) + Vec3(0.1f, 0.3f));
    // With nowhere to go the run ends in the next frame, in spite of its 9 seconds.
    tween->Run({5, 5}, {5, 5}, 9);
    Frames(1);
    EXPECT_EQ(ends.size(), 4u);
}

TEST_F(TweenTest, ForthAndBackFromWhereItStands) {
    const auto tween = m_object->Add<TweenRotation>();
    tween->to = {0, 180, 0};
    tween->onFinished.Add(Count());
    tween->PlayForward();
    // The whole way takes one second here: 30 frames forward reach 0.5, 15 back leave 0.25 and 15
    // more reach 0. Turning round halfway means that the forward end is never told, hence a single
    // end.
    Frames(30);
    tween->PlayBackward();
    Frames(15);
    EXPECT_NEAR(tween->Factor(), 0.25, 1e-3);
    Frames(15);
    EXPECT_EQ(tween->Factor(), 0);
    EXPECT_EQ(m_ends, 1);
    tween->PlayBackward();  // is there already
    Frames(2);
    EXPECT_EQ(m_ends, 1);
    tween->Restart();
    Frames(10);
    // A stopped tween tells no end, however long one waits.
    tween->Stop();
    Frames(100);
    EXPECT_EQ(m_ends, 1);
}

TEST_F(TweenTest, RestsWhileHiddenAndIgnoresTheTimeScale) {
    m_object->Add<Panel>();
    const auto tween = m_object->Add<TweenAlpha>();
    tween->from = 0;
    tween->delay = 0.5f;
    tween->Restart();
    // The tween runs on although the world's time stands still. Its delay takes the first 30
    // frames, and the next 30 bring it to 0.5. The 60 hidden frames would finish it if they
    // counted.
    World::SetTimeScale(0);
    Frames(30);
    EXPECT_EQ(m_object->Get<Panel>()->Alpha(), 0);
    Frames(30);
    m_object->SetActive(false);
    Frames(60);
    m_object->SetActive(true);
    EXPECT_NEAR(m_object->Get<Panel>()->Alpha(), 0.5, 0.05);
    Frames(31);
    EXPECT_EQ(m_object->Get<Panel>()->Alpha(), 1);
    // Now the stopped time holds even the delay. Restart still has to write the starting value, as
    // alpha was 1 before.
    tween->realTime = false;
    tween->Restart();
    Frames(100);
    EXPECT_EQ(m_object->Get<Panel>()->Alpha(), 0);
}

TEST_F(TweenTest, EasesStartAndEndExactly) {
    const auto tween = m_object->Add<TweenScale>();
    tween->from = {0.3f, 0.3f, 1};
    for (const Ease ease :
         {Ease::Linear, Ease::EaseIn, Ease::EaseOut, Ease::EaseInOut, Ease::OutCircular, Ease::Spring}) {
        tween->ease = ease;
        tween->Rewind();
        EXPECT_EQ(m_object->Scale().x, 0.3f);
        tween->JumpTo(0.999f);
        EXPECT_NEAR(m_object->Scale().x, 1, 0.05);
        // Both ends have to be hit without a rounding error, whatever the easing does in between.
        tween->JumpTo(1);
        EXPECT_EQ(m_object->Scale().x, 1);
    }
    tween->ease = Ease::Curve;
    // The curve rises to 1 at half time and falls back to 0. Its flat tangents make it 0.5 at a
    // quarter, which gives 0.3 + 0.7 * 0.5 = 0.65, and at the end the scale is where it began.
    tween->curve = {{0, 0, 0, 0}, {0.5f, 1, 0, 0}, {1, 0, 0, 0}};
    tween->JumpTo(0.5f);
    EXPECT_EQ(m_object->Scale().x, 1);
    tween->JumpTo(0.25f);
    EXPECT_NEAR(m_object->Scale().x, 0.65, 1e-5);
    tween->JumpTo(1);
    EXPECT_EQ(m_object->Scale().x, 0.3f);
}

TEST_F(TweenTest, RepeatsWithoutAnEnd) {
    const auto tween = m_object->Add<TweenScale>();
    tween->to = {2, 2, 1};
    tween->onFinished.Add(Count());
    tween->style = TweenStyle::PingPong;
    tween->Restart();
    Frames(60);
    EXPECT_EQ(m_object->Scale().x, 2);
    Frames(60);
    EXPECT_EQ(m_object->Scale().x, 1);
    tween->style = TweenStyle::Loop;
    tween->Restart();
    // One and a half rounds: the loop has jumped back to 1 after 60 frames and is halfway to 2
    // again.
    Frames(90);
    EXPECT_NEAR(m_object->Scale().x, 1.5, 0.05);
    EXPECT_EQ(m_ends, 0);
}

// --- Movements by code

TEST_F(TweenTest, ValuesTakeTheirTimeInRealTime) {
    World::SetTimeScale(0);
    std::vector<Vec3> values;
    int starts = 0;
    // The fourth argument is a speed: the way from (0, 0) to (30, 40) is 50 long, so at 100 a
    // second it takes 0.5 s, or 30 values. They go to the callback alone and leave the object's
    // position as it is.
    Motion::Value(m_object, {0, 0}, {30, 40}, 100,
                  Action<Vec3>::Do(m_object.Get(), [&](Vec3 v) { values.push_back(v); }), Count(),
                  Callback::Do(m_object.Get(), [&] { ++starts; }));
    EXPECT_TRUE(Motion::IsMoving(m_object));
    Frames(29);
    EXPECT_EQ(m_ends, 0);
    Frames(2);
    EXPECT_EQ(m_ends, 1);
    EXPECT_EQ(starts, 1);
    EXPECT_EQ(values.size(), 30u);
    EXPECT_EQ(values.back(), Vec3(30, 40));
    EXPECT_EQ(m_object->Position(), Vec3());
    EXPECT_FALSE(Motion::IsMoving(m_object));
    World::SetTimeScale(1);
}

TEST_F(TweenTest, PathsRunAtConstantSpeed) {
    EXPECT_NEAR(Motion::PathLength({{0, 0}, {10, 0}, {20, 0}}), 20, 1e-4);
    EXPECT_EQ(Motion::PathLength({{7, 7}}), 0);
    const std::vector<Vec3> points{{0, 0}, {50, 80}, {100, 0}};
    const float length = Motion::PathLength(points);
    // The path is a curve through the points and so longer than the two straight lines between
    // them.
    EXPECT_GT(length, 2 * std::hypot(50.0f, 80.0f));
    // A speed equal to the length makes it last one second, the 60 frames measured below. Its end
    // starts another path from inside the callback, which is so fast that two more frames suffice
    // for the second end.
    Motion::Path(m_object, points, length, Callback::Do(m_object.Get(), [&] {
                     EXPECT_EQ(m_object->Position(), Vec3(100, 0));
                     if (++m_ends < 3)
                         Motion::Path(m_object, {m_object->Position(), {0, 0}, {100, 0}}, 1e9f, Count());
                 }));
    float highest = 0, fastest = 0, slowest = 1e9f;
    for (int i = 0; i < 60; ++i) {
        const Vec3 before = m_object->Position();
        Frames(1);
        const float step = (m_object->Position() - before).Length();
        fastest = std::max(fastest, step);
        slowest = std::min(slowest, step);
        highest = std::max(highest, m_object->Position().y);
    }
    EXPECT_NEAR(slowest, length / 60, length / 60 * 0.03f);
    EXPECT_NEAR(fastest, length / 60, length / 60 * 0.03f);
    EXPECT_NEAR(highest, 80, 0.5);
    Frames(2);
    EXPECT_EQ(m_ends, 2);
}

TEST_F(TweenTest, MovementsEndSilentlyWithTheirTarget) {
    Motion::Path(m_object, {{0, 0}, {10, 0}}, 20, Count());
    Frames(3);
    Motion::Stop(m_object);
    Frames(60);
    EXPECT_EQ(m_ends, 0);
    // The target is destroyed from inside the movement's own step, so the movement has to cope
    // with losing it halfway and must not tell an end.
    Motion::Value(m_object, {}, {9, 9}, 10, Action<Vec3>::Do(m_stage.Get(), [&](Vec3) { Destroy(m_object); }),
                  Count());
    Frames(60);
    EXPECT_EQ(m_ends, 0);
    EXPECT_FALSE(Motion::IsMoving(m_object));
}

TEST_F(TweenTest, ShakingNeverDrifts) {
    // At 1234.7 a float is coarse, so adding an offset and taking it off again could leave a small
    // error. The rest position has to come back exactly.
    const Vec3 rest(0.1f, 1234.7f, 3);
    m_object->SetPosition(rest);
    bool hasMoved = false;
    for (int i = 0; i < 50; ++i) {
        // Each shake lasts 6 frames and the next begins after one, while the object is still
        // displaced. Taking that place for the rest position would let it wander off over the 50
        // rounds.
        Motion::Shake(m_object, {6, 3, 0}, 0.1f);
        Frames(1);
        hasMoved |= m_object->Position() != rest;
        EXPECT_LE(std::abs(m_object->Position().x - rest.x), 6.001f);
        EXPECT_EQ(m_object->Position().z, 3);
    }
    EXPECT_TRUE(hasMoved);
    Frames(10);
    EXPECT_EQ(m_object->Position(), rest);
}

}  // namespace
