/*
 * Checks buttons and toggles with a simulated finger and played frames. A button takes its looks
 * from its sprite, changes them while it is hovered over, pressed or unusable, and has to give
 * back exactly what was there; if it repeats, it goes on clicking while held. Toggles of one group
 * put each other off, and their handlers write a story from which the tests read what was told and
 * in which order.
 */
#include "engine/widgets/Button.h"
#include "engine/widgets/Toggle.h"
#include "engine/widgets/Tween.h"
#include "tests/engine/input/Finger.h"

namespace {

class ButtonTest : public FingerTest {
protected:
    Ref<Button> MakeButton(Vec2 at = {}) {
        const auto object = SceneObject::Create("Button", m_panel);
        object->SetPosition(at);
        const auto sprite = object->Add<Sprite>();
        // The button gets no normal picture below, so it has to take this one from the sprite.
        sprite->SetPicture("up");
        sprite->SetColor({1, 0.5f, 0.5f, 1});
        object->Add<Collider>();
        const auto button = object->Add<Button>();
        button->SetPressedPicture("down");
        button->SetHoverPicture("lit");
        return button;
    }
    static std::string Picture(Ref<Button> button) { return button->Target()->Picture(); }
};

TEST_F(ButtonTest, ShowsItsState) {
    const auto button = MakeButton();
    MoveTo({0, 0}, -1);
    EXPECT_EQ(Picture(button), "lit");
    EXPECT_EQ(button->NormalPicture(), "up");
    Press({0, 0}, -1);
    EXPECT_EQ(Picture(button), "down");
    // With a picture for it, pressing leaves the colour alone. Once that is taken away, the colour
    // is darkened to 0.8 of itself instead: 0.5 becomes 0.4, and alpha stays.
    EXPECT_EQ(button->Target()->GetColor(), (Color{1, 0.5f, 0.5f, 1}));
    button->SetPressedPicture("");
    EXPECT_EQ(Picture(button), "up");
    EXPECT_EQ(button->Target()->GetColor(), (Color{0.8f, 0.4f, 0.4f, 1}));
    Release({0, 0}, -1);
    EXPECT_EQ(Picture(button), "lit");
    MoveTo({300, 0}, -1);
    EXPECT_EQ(Picture(button), "up");
    EXPECT_EQ(button->Target()->GetColor(), (Color{1, 0.5f, 0.5f, 1}));
    button->SetUsable(false);
    EXPECT_EQ(Picture(button), "up");
    EXPECT_LT(button->Target()->GetColor().r, 0.7f);
    button->SetUsable(true);
    EXPECT_EQ(button->Target()->GetColor(), (Color{1, 0.5f, 0.5f, 1}));
}

TEST_F(ButtonTest, FollowsWhatCodeDoesToItsSprite) {
    const auto button = MakeButton();
    button->Target()->SetPicture("other");
    // What code gives the sprite becomes the normal picture, or the tap below would bring back the
    // old one.
    EXPECT_EQ(button->NormalPicture(), "other");
    Tap({0, 0});
    EXPECT_EQ(Picture(button), "other");
    Press({0, 0});
    button->SetNormalPicture("new");
    // The new normal picture has to wait until the button is released.
    EXPECT_EQ(Picture(button), "down");
    Release({0, 0});
    EXPECT_EQ(Picture(button), "new");
    button->SetTarget(nullptr);
    Press({0, 0});
    EXPECT_EQ(button->Object().Get<Sprite>()->Picture(), "new");
    // A target that was taken away is missing in the copy too, though the copy has a sprite it
    // could use.
    EXPECT_FALSE(button->Object().Copy(m_panel)->Get<Button>()->Target());
}

TEST_F(ButtonTest, GoesOnClickingWhileItIsHeld) {
    for (const bool repeats : {false, true}) {
        const auto button = MakeButton();
        int clicks = 0;
        button->onClick.Add(Callback::Do(button.Get(), [&] { ++clicks; }));
        button->repeats = repeats;
        Press({0, 0});
        Frames(32);  // half a second, and a little more
        // While held, the repeating button has clicked once by now, and its release adds nothing;
        // the other one clicks on release. So both come to 1.
        EXPECT_EQ(clicks, repeats ? 1 : 0);
        Release({0, 0});
        EXPECT_EQ(clicks, 1);
        Press({0, 0});
        Frames(60);
        EXPECT_EQ(clicks > 4, repeats);
        Release({0, 0});
        // Otherwise this button would still be in the same place when the next round makes its
        // own.
        Destroy(Ref(&button->Object()));
    }
}

TEST_F(ButtonTest, ClicksFasterTheLongerItIsHeld) {
    const auto button = MakeButton();
    int clicks = 0;
    button->repeats = true;
    button->onClick.Add(Callback::Do(button.Get(), [&] { ++clicks; }));
    Press({0, 0});
    Frames(120);
    // That is less than one click in six frames. More than 120 after 480 frames means over 100 in
    // the last 360, more than one in four.
    EXPECT_LT(clicks, 20);
    Frames(360);
    EXPECT_GT(clicks, 120);
    Release({0, 0});
}

TEST_F(ButtonTest, ClicksNoMoreOnceAClickHasOpenedSomethingOverIt) {
    const auto button = MakeButton();
    int clicks = 0;
    button->repeats = true;
    button->onClick.Add(Callback::Do(button.Get(), [&] {
        ++clicks;
        // The new button lies in the same place but above the held one, which then may neither
        // repeat nor click on release.
        MakeButton()->Target()->SetDepth(9);
    }));
    Press({0, 0});
    Frames(60);
    Release({0, 0});
    EXPECT_EQ(clicks, 1);
}

TEST_F(ButtonTest, CopiesOfAPressedOneLookNormal) {
    const auto button = MakeButton();
    Press({0, 0});
    const auto copy = button->Object().Copy(m_panel)->Get<Button>();
    // The copy is made while the sprite shows "down", which must not become its normal picture.
    EXPECT_EQ(Picture(copy), "up");
    EXPECT_EQ(copy->Target()->GetColor(), (Color{1, 0.5f, 0.5f, 1}));
    EXPECT_EQ(copy->PressedPicture(), "down");
}

TEST_F(ButtonTest, TemplatesKeepTheLooksOfTheirSprites) {
    const auto object = SceneObject::CreateTemplate("Button");
    // The button is added before there is a sprite, so it can't take the looks at that moment; the
    // copy still has to show what the sprite was given later.
    object->Add<Button>();
    const auto sprite = object->Add<Sprite>();
    sprite->SetPicture("up");
    sprite->SetColor({0, 1, 0, 1});
    const auto copy = object->Copy(m_panel)->Get<Button>();
    EXPECT_EQ(Picture(copy), "up");
    EXPECT_EQ(copy->Target()->GetColor(), (Color{0, 1, 0, 1}));
    Destroy(object);
}

TEST_F(ButtonTest, SoundsAndPlaysTweens) {
    // Static, so that the lambda can use it without a capture.
    static std::string heard;
    Button::clickSound = "click";
    Button::playSound = [](const std::string& name) { heard += name; };
    const auto button = MakeButton();
    const auto tween = button->Object().Add<TweenScale>();
    tween->to = {2, 2, 1};
    button->Object().Add<TweenOnClick>()->target = &button->Object();
    Tap({0, 0});
    EXPECT_EQ(heard, "click");
    EXPECT_TRUE(tween->IsPlaying());
    Button::clickSound.clear();
    Tap({0, 0});
    EXPECT_EQ(heard, "click");
    // The handler is shared by all buttons, so it must not stay for later tests.
    Button::playSound = nullptr;
}

class ToggleTest : public FingerTest {
protected:
    Ref<Toggle> MakeToggle(std::string name, int group, Vec2 at = {}) {
        const auto toggle = Box(std::move(name), at)->Add<Toggle>();
        toggle->SetGroup(group);
        Listen(toggle);
        return toggle;
    }
    void Listen(Ref<Toggle> toggle) {
        // Set replaces the handler that was there. The name comes from the toggle that is passed
        // in, so a copy tells under its own.
        toggle->onChange.Set(Action<Ref<Toggle>>::Do(toggle.Get(), [this](Ref<Toggle> changed) {
            m_story += changed->Object().Name() + (changed->Value() ? "+ " : "- ");
        }));
    }
    std::string Told() { return std::exchange(m_story, {}); }
    std::string m_story;
};

TEST_F(ToggleTest, OnlyOneOfAGroupIsOn) {
    const auto a = MakeToggle("A", 5), b = MakeToggle("B", 5, {200, 0}),
               other = MakeToggle("C", 0, {-200, 0});
    Frames(1);
    other->Set(true);
    a->Set(true);
    a->Set(true);
    EXPECT_EQ(Told(), "C+ A+ ");
    Tap({200, 0});
    // The one that goes off tells before the one that goes on.
    EXPECT_EQ(Told(), "A- B+ ");
    Tap({200, 0});  // stays on
    EXPECT_EQ(Told(), "");
    b->SetMayBeNone(true);
    Tap({200, 0});
    EXPECT_EQ(Told(), "B- ");
    // Setting silently neither tells nor puts the others off: A and B are both on now, as the "A-
    // " further down shows.
    a->SetSilently(true);
    b->SetSilently(true);
    EXPECT_EQ(Told(), "");
    a->Set(false);  // code always may
    EXPECT_TRUE(b->Value());
    Tap({-200, 0});
    EXPECT_EQ(Told(), "A- C- ");
}

TEST_F(ToggleTest, HandlersMayChangeTheirMinds) {
    const auto a = MakeToggle("A", 5), b = MakeToggle("B", 5);
    a->Set(true);
    a->onChange.Set(Action<Ref<Toggle>>::Do(a.Get(), [&](Ref<Toggle>) { a->Set(true); }));  // won't go off
    // This puts A off, A's handler puts it on again, and that leaves B off. The last word counts,
    // and still only one is on.
    b->Set(true);
    EXPECT_TRUE(a->Value());
    EXPECT_FALSE(b->Value());
    const auto c = MakeToggle("C", 0);
    // Going off calls the handler once more, but then Set(false) changes nothing, and that ends
    // it.
    c->onChange.Set(Action<Ref<Toggle>>::Do(c.Get(), [&](Ref<Toggle>) { c->Set(false); }));
    c->Set(true);
    EXPECT_FALSE(c->Value());
}

// A form chooses its first page before it is shown; another one sets itself up after that and relies on the
// choice coming once it is shown.
TEST_F(ToggleTest, AChoiceBeforeTheFirstShowingIsToldTwice) {
    m_panel->SetActive(false);
    const auto first = MakeToggle("First", 9), second = MakeToggle("Second", 9);
    first->Set(true);
    second->Set(true);
    // Told at once although the panel is hidden. After the showing, only the choice that still
    // stands is told again.
    EXPECT_EQ(Told(), "First+ First- Second+ ");
    Frames(3);
    m_panel->SetActive(true);
    EXPECT_EQ(Told(), "");
    Frames(3);
    EXPECT_EQ(Told(), "Second+ ");
    m_panel->SetActive(false);
    // Only the first showing repeats a choice; this one is told just once.
    first->Set(true);
    m_panel->SetActive(true);
    Frames(3);
    EXPECT_EQ(Told(), "Second- First+ ");
}

TEST_F(ToggleTest, CopiesDisturbNobody) {
    const auto a = MakeToggle("A", 5);
    const auto mark = Box("Mark", {}, {10, 10}, &a->Object());
    Frames(1);
    EXPECT_FALSE(mark->IsActive());
    a->Set(true);
    EXPECT_TRUE(mark->IsActive());
    Told();
    // The copy brings value, group and handler along. Both are on in group 5 until one is set, and
    // nothing is told of it.
    const auto copy = a->Object().Copy(m_panel, "Copy")->Get<Toggle>();
    Frames(2);
    EXPECT_TRUE(copy->Value() && a->Value());
    EXPECT_EQ(copy->Group(), 5);
    EXPECT_EQ(Told(), "");
    copy->Set(false);
    EXPECT_FALSE(copy->Object().Child("Mark")->IsActive());
    EXPECT_TRUE(mark->IsActive());
    EXPECT_EQ(Told(), "Copy- ");
}

}  // namespace
