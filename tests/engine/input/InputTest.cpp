/*
 * Plays taps, drags, hovers and keys on boxes and checks which object gets them, what it is told
 * and in which order. Listen lets an object write its events into m_story, and Told takes them
 * out, so a comparison sees only what came since the last one. Many tests turn on time counted in
 * frames: a tap that follows another quickly may be dropped when what lies under the finger has
 * changed, and Frames passes the time after which it counts again.
 */
#include "engine/input/Collider.h"
#include "engine/input/EventTrigger.h"
#include "engine/input/Input.h"
#include "engine/input/WidgetEvents.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/DragItem.h"
#include "engine/widgets/TextInput.h"
#include "engine/widgets/Toggle.h"
#include "tests/engine/input/Finger.h"

namespace {

using Story = std::vector<std::string>;

class InputTest : public FingerTest {
protected:
    // Tells all that happens to an object.
    void Listen(Ref<SceneObject> object) {
        const auto trigger = object->GetOrAdd<EventTrigger>();
        const auto tell = [&](CallbackList& list, std::string what) {
            list.Add(Callback::Do(object.Get(),
                                  [this, object, what] { m_story.push_back(object->Name() + " " + what); }));
        };
        tell(trigger->onPress, "press");
        tell(trigger->onRelease, "release");
        tell(trigger->onClick, "click");
        tell(trigger->onDoubleClick, "double");
        tell(trigger->onDragStart, "drag start");
        tell(trigger->onDragEnd, "drag end");
        tell(trigger->onDragOver, "over");
        tell(trigger->onDragOut, "out");
        tell(trigger->onHoverOver, "hover");
        tell(trigger->onHoverOut, "unhover");
        tell(trigger->onSelect, "select");
        tell(trigger->onDeselect, "deselect");
        trigger->onDrag.Add(Action<Vec2>::Do(object.Get(), [this](Vec2 way) { m_dragged += way; }));
    }
    Story Told() { return std::exchange(m_story, {}); }

    Story m_story;
    Vec2 m_dragged;
};

TEST_F(InputTest, TheTopmostOneGetsTheTap) {
    const auto low = Box("Low", {}, {100, 100}, 3);
    const auto high = Box("High", {30, 0}, {100, 100}, 5);
    const auto front = SceneObject::Create("Front", m_stage);
    front->Add<Panel>()->SetDepth(9);
    // Depth -7 in a panel of depth 9 beats High, which covers 0,40 too with depth 5: panels are
    // compared before widgets.
    Box("Other", {0, 40}, {100, 20}, front, -7);
    const auto at = [](float x, float y) {
        const auto object = Input::ObjectAt(Screen::PixelsToWorld({400 + x, 225 - y}));
        return object ? object->Name() : "";
    };
    EXPECT_EQ(at(0, 0), "High");
    EXPECT_EQ(at(-40, 0), "Low");
    EXPECT_EQ(at(0, 40), "Other");
    EXPECT_EQ(at(0, 200), "");
    high->SetActive(false);
    EXPECT_EQ(at(0, 0), "Low");
    high->SetActive(true);
    // An unusable button gives way to the box below it in the same panel.
    high->Add<Button>()->SetUsable(false);
    EXPECT_EQ(at(0, 0), "Low");
    front->Get<Panel>()->SetAlpha(0);
    EXPECT_EQ(at(0, 40), "Low");
    low->SetRotation({0, 180, 0});  // mirrored, and still there
    EXPECT_EQ(at(-40, 0), "Low");
    low->SetScale({0, 1, 1});
    EXPECT_EQ(at(-40, 0), "");
    low->SetScale(1);
    m_panel->Get<Panel>()->SetClips(true);
    // 60 wide about the middle leaves -30 to 30, so -40 is cut off although Low reaches to -50.
    m_panel->Get<Panel>()->SetClipSize({60, 60});
    EXPECT_EQ(at(0, 0), "Low");
    EXPECT_EQ(at(-40, 0), "");
}

TEST_F(InputTest, ADisabledButtonLetsNoTapThroughToTheWorld) {
    const auto world = SceneObject::Create("World");
    world->Add<Stage>()->SetOrder(-1);
    world->Add<Panel>();
    const auto ground = Box("Ground", {}, {100, 100}, world);
    EXPECT_EQ(Input::ObjectAt({0, 0}), ground);
    // The button lies in another stage than the ground, and here it stops the tap instead of
    // passing it on as it would to a box of its own panel.
    Box("Button", {}, {50, 50}, 8)->Add<Button>()->SetUsable(false);
    EXPECT_FALSE(Input::ObjectAt({0, 0}));

    const auto fight = SceneObject::Create("Fight");
    // This camera looks at 0,50, where the fighter is, so the point 40,0 on the screen meets it at
    // 40,50.
    fight->SetPosition({0, 50});
    fight->Add<Camera>()->SetOrder(-1);  // seen behind it
    fight->Add<Stage>();
    fight->Add<Panel>();
    const auto fighter = Box("Fighter", {}, {100, 100}, fight);
    Press({40, 0});
    EXPECT_EQ(Input::Pressed(), ground);
    Release({40, 0});
    ground->SetActive(false);
    Press({40, 0});
    EXPECT_EQ(Input::Pressed(), fighter);
    Release({40, 0});
    Press({0, 0});
    EXPECT_FALSE(Input::Pressed());
}

TEST_F(InputTest, HitAreasWithoutAPictureLieOverWhatComesBeforeThem) {
    Box("Window", {}, {400, 400}, 7);
    const auto spot = SceneObject::Create("Spot", m_panel);
    // With no widget it has no depth of its own, yet it is found above the window of depth 7; the
    // button of depth 8 still wins.
    spot->Add<Collider>()->SetSize({50, 50});
    EXPECT_EQ(Input::ObjectAt({0, 0}), spot);
    const auto button = Box("Button", {}, {50, 50}, 8);
    EXPECT_EQ(Input::ObjectAt({0, 0}), button);
}

TEST_F(InputTest, HitAreasFitWhatAHiddenFigureWillShow) {
    const auto figure = SceneObject::Create("Figure", m_panel);
    figure->SetActive(false);
    Box("Body", {0, 50}, {40, 100}, figure);
    // Switched off itself, the sword is left out; it would push the right edge to 305. The body is
    // off only through its parent and counts: it reaches 20 to the right and 50 + 50 up.
    Box("Sword", {300, 0}, {10, 10}, figure)->SetActive(false);
    const auto area = figure->Add<Collider>();
    area->FitToWidgets();
    EXPECT_NEAR(area->LocalBox().right, 20, 1e-3);
    EXPECT_NEAR(area->LocalBox().top, 100, 1e-3);
}

TEST_F(InputTest, ATapTellsInOrder) {
    const auto box = Box("Box");
    Listen(box);
    Tap({10, 10});
    EXPECT_EQ(Told(), (Story{"Box press", "Box release", "Box select", "Box click"}));
    Tap({12, 10});
    EXPECT_EQ(Told(), (Story{"Box press", "Box release", "Box click", "Box double"}));
    Tap({300, 0});
    EXPECT_EQ(Told(), (Story{"Box deselect"}));
    Press({0, 0});
    // An object that goes away under the finger gets its release but no click.
    box->SetActive(false);
    Release({0, 0});
    EXPECT_EQ(Told(), (Story{"Box press", "Box release"}));
}

TEST_F(InputTest, ASecondTapPressesNoButtonThatHasComeUnderTheFinger) {
    const auto tapped = Box("First"), next = Box("Next");
    next->SetActive(false);
    int clicks = 0;
    for (const auto& box : {tapped, next}) box->Add<Button>();
    // Both lie in the same place, so the first click puts Next under the finger.
    tapped->Get<Button>()->onClick.Add(
        Callback::Do(next.Get(), [&] { next->SetActive(true), tapped->SetActive(false); }));
    next->Get<Button>()->onClick.Add(Callback::Do(next.Get(), [&] { ++clicks; }));
    Tap({0, 0});
    Tap({3, 0});
    Tap({0, 0});
    EXPECT_EQ(clicks, 0);
    Tap({40, 0});  // it was aimed at
    EXPECT_EQ(clicks, 1);
    Tap({40, 0});
    EXPECT_EQ(clicks, 2);
    tapped->SetActive(true);
    next->SetActive(false);
    // This one clicks First again; after 30 frames the next tap at the same spot is no longer
    // taken for its echo.
    Tap({0, 0});
    Frames(30);
    Tap({0, 0});
    EXPECT_EQ(clicks, 3);
}

TEST_F(InputTest, ASecondTapGoesToNothingThatWasBehindTheFirst) {
    const auto ground = Box("Ground"), next = Box("Next ground");
    const auto button = Box("Button", {}, {100, 100}, 3);
    for (const auto& box : {ground, next}) Listen(box);
    next->SetActive(false);
    button->Add<Button>()->onClick.Add(Callback::Do(button.Get(), [&] { button->SetActive(false); }));
    Tap({0, 0});
    Tap({0, 0});
    EXPECT_EQ(Told(), Story());
    Frames(30);
    Press({0, 0});
    Release({0, 0});
    EXPECT_FALSE(Told().empty());
}

TEST_F(InputTest, AQuickTapOnTheNeighbourIsMeant) {
    int clicks = 0;
    // The buttons meet at x = 0, so taps only 10 units apart hit different ones, and neither tap
    // has changed what lies there.
    for (const float x : {-50.f, 50.f})
        Box("Button", {x, 0})->Add<Button>()->onClick.Add(Callback::Do(m_panel.Get(), [&] { ++clicks; }));
    Tap({-5, 0});
    Tap({5, 0});
    EXPECT_EQ(clicks, 2);
}

TEST_F(InputTest, ASecondTapThatIsHeldOrDraggedIsMeant) {
    const auto field = Box("Field"), button = Box("Button", {}, {100, 100}, 3);
    Listen(field);
    field->Add<TextInput>();
    button->Add<Button>()->onClick.Add(Callback::Do(button.Get(), [&] { button->SetActive(false); }));
    const auto closeAndPress = [&] {
        button->SetActive(true);
        Frames(30);
        Tap({0, 0});
        // Drops what the tap on the button made the field tell, such as losing its selection in
        // the second round.
        Told();
        Press({0, 0});
        // The press is held back while it could still be an accidental second tap.
        EXPECT_EQ(Told(), Story());
    };
    closeAndPress();
    // Holding on for 30 frames lets the press through late; further down a move of 60 units does
    // so too.
    Frames(30);
    EXPECT_EQ(Told(), (Story{"Field select", "Field press"}));
    Release({0, 0});
    EXPECT_EQ(Told(), (Story{"Field release", "Field click"}));
    closeAndPress();
    MoveTo({60, 0});
    Release({60, 0});
    EXPECT_EQ(Told(),
              (Story{"Field select", "Field press", "Field drag start", "Field drag end", "Field release"}));
}

TEST_F(InputTest, WhatMeansSomethingNewTakesNoTapYet) {
    const auto button = Box("Button");
    int clicks = 0;
    button->Add<Button>()->onClick.Add(
        Callback::Do(button.Get(), [&] { ++clicks, WidgetEvents::LetRead(button); }));
    Tap({0, 0});
    Tap({0, 0});
    EXPECT_EQ(clicks, 1);
    Frames(20);
    Press({0, 0});
    WidgetEvents::LetRead(button);  // under the finger
    Release({0, 0});
    EXPECT_EQ(clicks, 1);
    Press({0, 0});
    Frames(40);  // who holds it has seen what it says
    Release({0, 0});
    EXPECT_EQ(clicks, 2);
    Press({0, 0});
    Frames(25);
    // The count starts anew here: 35 frames of holding don't help when only 10 follow the change.
    WidgetEvents::LetRead(button);
    Frames(10);
    Release({0, 0});
    EXPECT_EQ(clicks, 2) << "it changed once more";
}

TEST_F(InputTest, WhatSpendsIsTappedOnlyOnceItCouldBeRead) {
    const auto button = Box("Button");
    int paid = 0;
    button->Add<Button>()->onClick.Add(
        Callback::Do(button.Get(), [&] { ++paid, WidgetEvents::LetNewsBeRead(); }));  // answered at once
    Collider::MarkSpending(button);
    // Taps at an even pace: waits 60 frames so that earlier runs don't matter, then leaves pause +
    // afterNews frames between a release and the next press. It returns how many taps paid.
    const auto pays = [&](int taps, int pause, int afterNews = 0) {
        Frames(60);
        paid = 0;
        for (int tap = 0; tap < taps; ++tap) {
            Tap({0, 0});
            Frames(pause);
            if (afterNews) WidgetEvents::LetNewsBeRead();
            Frames(afterNews);
        }
        return paid;
    };
    // The first tap comes from pays, so n pauses make n + 1 taps.
    const auto paysAfter = [&](std::vector<int> pauses) {
        pays(1, 0);
        for (const int pause : pauses) {
            Frames(pause);
            Tap({0, 0});
        }
        return paid;
    };
    EXPECT_EQ(pays(2, 5), 1) << "a double tap";
    // The second tap is lost in a pair but not in a run of ten at the same pace.
    EXPECT_EQ(pays(10, 5), 10) << "nobody does that by accident";
    EXPECT_EQ(pays(10, 30), 10);
    // News 25 frames after a tap and 5 before the next leaves too little time to read it.
    EXPECT_EQ(pays(2, 25, 5), 1) << "the second is ahead of the news";
    EXPECT_EQ(pays(10, 30, 5), 9) << "who goes on doesn't wait for them";
    EXPECT_EQ(paysAfter({26, 20}), 3) << "nobody keeps time exactly";
    EXPECT_EQ(paysAfter({20, 26, 19, 26, 19, 26, 19, 26, 19}), 10);
    EXPECT_EQ(paysAfter({19, 37}), 2) << "who has seen that the second did nothing taps once more";
    EXPECT_EQ(paysAfter({8, 18}), 3) << "taps come in large steps when drawing is slow";
    EXPECT_EQ(paysAfter({5, 20}), 2) << "a double tap, and one more that is meant";
    // Seven taps; the last, 6 frames after the one before, doesn't pay.
    EXPECT_EQ(paysAfter({18, 26, 38, 53, 53, 6}), 6) << "who has slowed down double taps by accident again";
    pays(0, 0);
    Press({0, 0});
    // The news comes between press and release, so this tap doesn't pay, nor does the next one
    // right after it.
    WidgetEvents::LetNewsBeRead();
    Release({0, 0});
    Tap({0, 0});
    EXPECT_EQ(paid, 0) << "for something else than he has seen";
    Frames(20);
    for (int tap = 0; tap < 2; ++tap) Tap({0, 0});
    EXPECT_EQ(paid, 1);
}

TEST_F(InputTest, AQuickTapIsSeenInTwoFrames) {
    Listen(Box("Box"));
    // All three come before one frame. A BeginFrame takes up only one change of the finger here,
    // so a press and its release don't fall together and get lost.
    Feed(Input::Phase::Began, {});
    Feed(Input::Phase::Ended, {});
    Feed(Input::Phase::Began, {});
    Input::BeginFrame();
    EXPECT_TRUE(Input::PressedNow());
    EXPECT_FALSE(Input::ReleasedNow());
    EXPECT_EQ(Input::Pressed()->Name(), "Box");
    Input::BeginFrame();
    EXPECT_TRUE(Input::ReleasedNow());
    EXPECT_EQ(Told().size(), 4u);
    Input::BeginFrame();
    EXPECT_TRUE(Input::PressedNow());
}

TEST_F(InputTest, ADragTellsInOrderAndGivesNoClick) {
    Listen(Box("Box"));
    Listen(Box("Goal", {200, 0}));
    Press({0, 0});
    MoveTo({3, 0});
    EXPECT_EQ(Told(), (Story{"Box press"}));
    MoveTo({100, 20});
    MoveTo({200, 20});
    Release({200, 30});
    EXPECT_EQ(Told(), (Story{"Box drag start", "Goal over", "Goal out", "Box drag end", "Box release"}));
    // 3 + 97 + 100 across and 20 + 0 + 10 up: the 3 units before the drag began count as well.
    EXPECT_EQ(m_dragged, (Vec2{200, 30}));  // with the way that made it a drag
}

TEST_F(InputTest, TheTopFingerOfTwoCounts) {
    Listen(Box("A", {-100, 0}));
    Listen(Box("B", {100, 0}));
    Press({-100, 0}, 4);
    EXPECT_EQ(Input::TouchCount(), 1);
    Press({100, 0}, 5);
    EXPECT_EQ(Input::TouchCount(), 2);
    Release({100, 0}, 5);
    // The click of the other finger moves the selection, so B is told first that it lost it.
    Release({-100, 0}, 4);
    EXPECT_EQ(Told(), (Story{"A press", "B press", "B release", "B select", "B click", "A release",
                             "B deselect", "A select", "A click"}));
    Frames(1);
    EXPECT_EQ(Input::TouchCount(), 0);
}

TEST_F(InputTest, APressThatTheWindowLosesEndsWithoutAClick) {
    Listen(Box("Box"));
    Press({0, 0}, -1);
    // With false the press ends without a click. The pointer is up from then on, so the late
    // release finds nothing to end.
    Input::FeedPointer(-1, Input::Phase::Ended, {400, 225}, false);
    Frames(1);
    EXPECT_EQ(Told(), (Story{"Box press", "Box release"}));
    Release({0, 0}, -1);  // told after all
    EXPECT_EQ(Told(), Story());
    Tap({0, 0}, -1);
    EXPECT_EQ(Told(), (Story{"Box press", "Box release", "Box select", "Box click"}));
}

TEST_F(InputTest, AMouseHovers) {
    Listen(Box("Box"));
    MoveTo({0, 0}, -1);
    MoveTo({200, 0}, -1);
    EXPECT_EQ(Told(), (Story{"Box hover", "Box unhover"}));
    MoveTo({0, 0}, 3);  // a finger that isn't down is none
    EXPECT_EQ(Told(), Story());
    EXPECT_EQ(Input::Pointer(), (Vec2{600, 225}));
}

TEST_F(InputTest, HandlersMayDestroyEverything) {
    const auto box = Box("Box");
    const auto toggle = box->Add<Toggle>();
    const auto button = box->Add<Button>();
    Listen(box);
    // The toggle changes after the box is selected and before the click, so the box and its button
    // are gone when the click is due.
    toggle->onChange.Add(Action<Ref<Toggle>>::Do(m_panel.Get(), [&] { Destroy(m_panel); }));
    // Bound to the stage, which outlives the panel, so it is the loss of the button that keeps
    // this silent.
    button->onClick.Add(Callback::Do(m_stage.Get(), [&] { m_story.push_back("too late"); }));
    Tap({});
    EXPECT_EQ(Told(), (Story{"Box press", "Box release", "Box select"}));
    EXPECT_FALSE(Input::Selected());
    Frames(2);
}

TEST_F(InputTest, TheToggleFlipsBeforeClicks) {
    const auto box = Box("Box");
    const auto toggle = box->Add<Toggle>();
    box->Add<Button>()->onClick.Add(
        Callback::Do(box.Get(), [&] { m_story.push_back(toggle->Value() ? "clicked on" : "clicked off"); }));
    toggle->onChange.Add(
        Action<Ref<Toggle>>::Do(box.Get(), [&](Ref<Toggle>) { m_story.push_back("changed"); }));
    Tap({});
    EXPECT_EQ(Told(), (Story{"changed", "clicked on"}));
}

TEST_F(InputTest, KeysAndTextLastOneFrame) {
    Input::FeedKey({Input::Key::Back, false, false, false});
    Input::FeedText("你");
    Input::FeedText("好");
    // What is fed waits for the next BeginFrame; texts fed before it are joined in order.
    EXPECT_TRUE(Input::Typed().empty());
    Input::BeginFrame();
    EXPECT_TRUE(Input::KeyReleased(Input::Key::Back));
    EXPECT_FALSE(Input::KeyReleased(Input::Key::Enter));
    EXPECT_EQ(Input::Typed(), "你好");
    Input::BeginFrame();
    EXPECT_FALSE(Input::KeyReleased(Input::Key::Back));
    EXPECT_EQ(Input::Typed(), "");
}

TEST_F(InputTest, TheLastCameraIsAskedFirst) {
    const auto far = Box("Far", {0, 0});
    const auto fight = SceneObject::Create("Fight");
    fight->SetPosition({0, 50});
    const auto camera = fight->Add<Camera>();
    // Order 1 puts it after the first camera, so it is asked first; its stage hangs on it and
    // moves along to 0,50.
    camera->SetOrder(1);
    camera->SetClears(false);
    const auto stage = SceneObject::Create("Fight stage", fight);
    stage->Add<Stage>();
    stage->Add<Panel>();
    const auto fighter = Box("Fighter", {0, 0}, {50, 50}, stage);
    Press({0, 0});
    EXPECT_EQ(Input::Pressed(), fighter);
    // The middle of the screen in the world of the camera that found the fighter.
    EXPECT_EQ(Input::PointerWorld(), (Vec2{0, 50}));
    Release({0, 0});
    // Fighter reaches only 25 from the middle, so the tap falls through to the first camera.
    Press({40, 0});
    EXPECT_EQ(Input::Pressed(), far);
}

}  // namespace
