/*
 * Drives a Joystick by finger and by code, and checks its axis, its thumb and its events. Each
 * event adds one letter to m_story: s for the start, m for a move, h for a frame in which it is
 * held, e for the end.
 */
#include "engine/widgets/Joystick.h"
#include "tests/engine/input/Finger.h"

namespace {

class JoystickTest : public FingerTest {
protected:
    JoystickTest() {
        Box("Thumb", {}, {20, 20}, m_object);
        m_stick = m_object->Add<Joystick>();
        const auto tell = [this](char what) {
            return Action<Ref<Joystick>>::Do(m_object.Get(),
                                             [this, what](Ref<Joystick>) { m_story += what; });
        };
        m_stick->onMoveStart.Add(tell('s'));
        m_stick->onMove.Add(tell('m'));
        m_stick->onHolding.Add(tell('h'));
        m_stick->onMoveEnd.Add(tell('e'));
    }
    std::string Told() { return std::exchange(m_story, {}); }

    Ref<SceneObject> m_object = Box("WidgetStick", {-200, 0}, {100, 100});
    Ref<Joystick> m_stick;
    std::string m_story;
};

TEST_F(JoystickTest, AFingerPushesIt) {
    Press({-200, 0});
    EXPECT_TRUE(m_stick->IsHeld());
    EXPECT_EQ(Told(), "");
    MoveTo({-175, 0});
    // The stick is 100 wide, so 25 from its centre is half of the way to the edge. Further out the
    // axis stops at 1, as the finger at 500 shows.
    EXPECT_NEAR(m_stick->Axis().x, 0.5, 1e-5);
    EXPECT_NEAR(m_object->Child("Thumb")->Position().x, 25, 1e-3);
    Frames(2);
    MoveTo({-200, 500});
    EXPECT_NEAR(m_stick->Axis().y, 1, 1e-5);
    Release({-200, 500});
    // The first move gives "smh", two idle frames "hh", the second move "mh" and the release "e".
    EXPECT_EQ(Told(), "smhhhmhe");
    EXPECT_EQ(m_object->Child("Thumb")->Position(), Vec3());
    EXPECT_FALSE(m_stick->IsHeld());
}

TEST_F(JoystickTest, ComesUpUnderAFingerThatIsDownElsewhere) {
    m_stick->SetHeld(true);
    EXPECT_FALSE(m_stick->IsHeld());  // there is none
    Press({100, 100});
    // The stick is put under the resting finger first, so the 50 upwards count from its centre and
    // give a full push.
    m_stick->SetWorldPosition(Input::PointerWorld());
    m_stick->SetHeld(true);
    MoveTo({100, 150});
    EXPECT_NEAR(m_stick->Axis().y, 1, 1e-5);
    m_object->SetActive(false);
    // Switching the object off ends the hold at once, without a frame, and sets the axis back to
    // zero.
    EXPECT_EQ(Told(), "smhe");
    EXPECT_EQ(m_stick->Axis(), Vec2());
}

}  // namespace
