/*
 * Runs scene objects, components, callbacks, routines and records through a World and checks what
 * comes of it. Many tests hang a Teller on an object; its hooks and methods append lines to
 * g_story, which the test compares with the order it expects. Starts, frames, delayed calls and
 * routines move on with m_world.Step(), while creating, hiding and destroying take effect at once.
 */
#include <gmock/gmock.h>

#include "engine/core/Record.h"
#include "engine/core/World.h"

namespace {

std::vector<std::string> g_story;  // what the hooks told, in order

// A copy takes over the fields named in Describe; frames isn't among them and starts at 0 there.
// Say puts the object's name in front, which tells a source from its clone.
struct Teller : Component {
    static void Describe(Description<Teller>& type) {
        type.Field("text", &Teller::text);
        type.Field("friend", &Teller::companion);
        type.Field("done", &Teller::onDone);
        type.Method("Tell", &Teller::Tell);
    }
    void OnCreate() override { Say("create"); }
    void OnEnable() override { Say("enable"); }
    void OnDisable() override { Say("disable"); }
    void OnStart() override { Say("start"); }
    void OnFrame() override { ++frames; }
    void OnDestroy() override { Say("destroy"); }
    void Say(std::string what) { g_story.push_back(Object().Name() + " " + what); }
    void Tell() { Say("told"); }
    void TellAbout(Ref<SceneObject> other) { Say("about " + other->Name()); }

    std::string text;
    Ref<SceneObject> companion;
    CallbackList onDone;
    int frames = 0;
};

class Objects : public testing::Test {
protected:
    void SetUp() override { g_story.clear(); }
    World m_world;
};

using Story = std::vector<std::string>;

TEST_F(Objects, AListForgetsWhoHasGone) {
    CallbackList list;
    for (int i = 0; i < 3; ++i) {
        const auto object = SceneObject::Create("A");
        // Adding drops entries whose object is gone, so the second and third Add each remove the
        // one before. The last object is destroyed after the last Add and is still counted.
        list.Add(Callback::Do(object.Get(), [] {}));
        Destroy(object);
    }
    EXPECT_EQ(list.Count(), 1u);  // the last one, until the next comes
}

TEST_F(Objects, HooksComeInOrder) {
    const auto object = SceneObject::Create("A");
    const auto teller = object->Add<Teller>();
    EXPECT_EQ(g_story, (Story{"A create", "A enable"}));
    m_world.Step();
    EXPECT_EQ(g_story.back(), "A start");
    m_world.Step();
    EXPECT_EQ(teller->frames, 2);
    object->SetActive(false);
    m_world.Step();
    EXPECT_EQ(teller->frames, 2);
    object->SetActive(true);
    m_world.Step();
    g_story.clear();
    Destroy(object);
    EXPECT_EQ(g_story, (Story{"A disable", "A destroy"}));
    EXPECT_FALSE(teller);
    EXPECT_THAT([&] { teller->Tell(); },
                testing::ThrowsMessage<MissingObject>("a missing or destroyed Teller was used"));
}

TEST_F(Objects, HiddenOnesAreCreatedButStartWhenShown) {
    const auto object = SceneObject::Create("A");
    object->SetActive(false);
    object->Add<Teller>();
    m_world.Step();
    // OnCreate comes with Add even on a hidden object; OnEnable waits for SetActive and OnStart
    // for the step after it.
    EXPECT_EQ(g_story, (Story{"A create"}));
    object->SetActive(true);
    m_world.Step();
    EXPECT_EQ(g_story, (Story{"A create", "A enable", "A start"}));
}

TEST_F(Objects, WhatIsMadeInAFrameStartsBeforeItIsDrawn) {
    struct Maker : Component {
        void OnFrame() override {
            // The check keeps later frames from making another. The new Teller starts within the
            // same step, but has had no OnFrame by its end.
            if (!made) made = SceneObject::Create("Made")->Add<Teller>();
        }
        Ref<Teller> made;
    };
    const auto maker = SceneObject::Create("A")->Add<Maker>();
    m_world.Step();
    EXPECT_EQ(g_story.back(), "Made start");
    EXPECT_EQ(maker->made->frames, 0);
}

TEST_F(Objects, ACopyPointsIntoItself) {
    const auto row = SceneObject::Create("Row");
    const auto label = SceneObject::Create("Label", row);
    const auto outside = SceneObject::Create("Outside");
    const auto teller = row->Add<Teller>();
    teller->text = "hello";
    teller->companion = label;
    teller->onDone.Add(Callback::To(teller, &Teller::TellAbout, label));
    teller->onDone.Add(Callback::To(teller, &Teller::TellAbout, outside));
    teller->frames = 7;

    // References to objects within Row are turned to their copies, here companion and the first
    // callback's argument; what lies outside, like Outside, stays shared.
    const auto copy = row->Copy(nullptr);
    EXPECT_EQ(copy->Name(), "Row(Clone)");
    const auto twin = copy->Get<Teller>();
    EXPECT_EQ(twin->text, "hello");
    EXPECT_EQ(twin->frames, 0);  // run-time state stays behind
    EXPECT_EQ(twin->companion, copy->Child("Label"));
    // With the source's label renamed, a callback that still pointed to it would tell of Old.
    label->SetName("Old");
    g_story.clear();
    twin->onDone();
    EXPECT_EQ(g_story, (Story{"Row(Clone) about Label", "Row(Clone) about Outside"}));
}

TEST_F(Objects, CopiesMayHangBelowTheirSource) {
    const auto top = SceneObject::Create("Top");
    const auto child = SceneObject::Create("Child", top);
    // The copy goes below a part of its own source. Inner gets the one child that Top had, and
    // that child is empty, so the copy didn't take itself in.
    const auto copy = top->Copy(child, "Inner");
    EXPECT_EQ(copy->Path(), "Top/Child/Inner");
    EXPECT_EQ(copy->ChildCount(), 1);
    EXPECT_EQ(copy->ChildAt(0)->ChildCount(), 0);
}

TEST_F(Objects, SearchPrefersNearAndShownOnes) {
    const auto root = SceneObject::Create("Root");
    const auto panel = SceneObject::Create("Panel", root);
    const auto deep = SceneObject::Create("Button", panel);
    EXPECT_EQ(root->Find("Button"), deep);
    const auto near = SceneObject::Create("Button", root);
    EXPECT_EQ(root->Find("Button"), near);
    EXPECT_EQ(root->Find("Panel/Button"), deep);
    EXPECT_FALSE(root->Child("Nobody/Button"));
    // With both shown, World::Find gives the older one; with deep hidden it gives near, and when
    // just a hidden one is left, it still gives that.
    EXPECT_EQ(World::Find("Button"), deep);
    deep->SetActive(false);
    EXPECT_EQ(World::Find("Button"), near);
    near->SetActive(false);
    EXPECT_EQ(World::Find("Root/Button"), near);
    Destroy(near);
    EXPECT_EQ(World::Find("Button"), deep);
}

TEST_F(Objects, AFaultyHookCostsOnlyItself) {
    struct Faulty : Component {
        // Using an empty Ref throws here, yet the step goes on to the Teller. What OnCreate
        // throws, however, reaches the caller of Add, and the component isn't kept.
        void OnFrame() override { Ref<SceneObject>()->SetName("x"); }
    };
    struct Broken : Component {
        void OnCreate() override { throw std::runtime_error("no"); }
    };
    const auto object = SceneObject::Create("A");
    object->Add<Faulty>();
    const auto teller = object->Add<Teller>();
    EXPECT_THROW(object->Add<Broken>(), std::runtime_error);
    EXPECT_FALSE(object->Get<Broken>());
    m_world.Step();
    EXPECT_EQ(teller->frames, 1);
}

TEST_F(Objects, MethodsMayDestroyTheirOwnObject) {
    struct Suicidal : Component {
        void End() {
            // The object is gone for others at once, but the component's memory has to last until
            // the method returns, since text is used afterwards. The repeated calls do nothing
            // more.
            Destroy(&Object());
            Destroy(&Object());
            text += "still here";
            g_story.push_back(text);
        }
        void OnDestroy() override { Destroy(&Object()); }
        std::string text;
    };
    const auto object = SceneObject::Create("A");
    const auto child = SceneObject::Create("B", object);
    object->Add<Suicidal>()->End();
    EXPECT_EQ(g_story, (Story{"still here"}));
    EXPECT_FALSE(child);
    m_world.Step();
}

TEST_F(Objects, WhatAnEndingChildAddsToItsParentEndsToo) {
    struct Heir : Component {
        void OnDestroy() override {
            // B ends while A is being destroyed, so this adds to a parent on its way out. The late
            // Teller must still get its OnDestroy, and C must not survive.
            Object().Parent()->Add<Teller>();
            SceneObject::Create("C", Object().Parent());
        }
    };
    const auto object = SceneObject::Create("A");
    SceneObject::Create("B", object)->Add<Heir>();
    Destroy(object);
    ASSERT_FALSE(g_story.empty());
    EXPECT_EQ(g_story.back(), "A destroy");
    EXPECT_FALSE(World::Find("C"));
}

TEST_F(Objects, ScenesDropAllButTheKept) {
    const auto game = SceneObject::Create("Game");
    game->KeepOnLoad();
    const auto below = SceneObject::Create("Below", game);
    const auto map = SceneObject::Create("Map");
    m_world.DropScene();
    EXPECT_TRUE(game && below);
    EXPECT_FALSE(map);
}

TEST_F(Objects, DelayedCallsAndRepeats) {
    const auto object = SceneObject::Create("A");
    const auto teller = object->Add<Teller>();
    object->SetActive(false);
    g_story.clear();
    // Even a delay of 0 waits for the next step, and a hidden object still gets its calls.
    teller->Delay(0, &Teller::Tell);
    EXPECT_TRUE(g_story.empty());
    m_world.Step();
    EXPECT_EQ(g_story.size(), 1u);
    teller->Repeat(0.5, 0.5, &Teller::Tell);
    // Sixty steps make a second, so the repeats come at 0.5 and 1.0 and the story grows from 1 to
    // 3.
    for (int i = 0; i < 60; ++i) m_world.Step();
    EXPECT_EQ(g_story.size(), 3u);
    EXPECT_TRUE(teller->IsDelayed(&Teller::Tell));
    teller->CancelDelayed(&Teller::Tell);
    teller->Delay(0.1, &Teller::Tell);
    // The pending call goes with its component; as the object is hidden already, no disable line
    // comes before destroy.
    Destroy(teller);
    for (int i = 0; i < 60; ++i) m_world.Step();
    EXPECT_EQ(g_story.size(), 4u);  // the last one is "destroy"
}

// The body runs up to its first co_await as soon as it is started. stage is a reference, so the
// caller's variable has to outlive the routine.
Routine Sleeper(int& stage) {
    stage = 1;
    co_await NextFrame();
    stage = 2;
    co_await Seconds(0.1);
    stage = 3;
}
Routine Outer(int& stage) {
    co_await Sleeper(stage);
    stage = 4;
}

TEST_F(Objects, RoutinesWaitAndEndWithTheirOwner) {
    const auto teller = SceneObject::Create("A")->Add<Teller>();
    int stage = 0;
    const auto handle = teller->Run(Outer(stage));
    EXPECT_EQ(stage, 1);
    m_world.Step();
    EXPECT_EQ(stage, 2);
    // 0.1 seconds are six steps; the seventh leaves room for rounding.
    for (int i = 0; i < 7; ++i) m_world.Step();
    EXPECT_EQ(stage, 4);
    EXPECT_TRUE(handle.Done());
    const auto second = teller->Run(Outer(stage));
    Destroy(teller);
    for (int i = 0; i < 10; ++i) m_world.Step();
    EXPECT_EQ(stage, 1);
    EXPECT_TRUE(second.Done());
}

TEST_F(Objects, PlacesConvertBothWaysAndIgnoreDepth) {
    const auto root = SceneObject::Create("Root");
    root->SetScale({2, 2, 0});
    root->SetPosition({10, 0});
    const auto mirrored = SceneObject::Create("Mirrored", root);
    mirrored->SetRotation({0, 180, 0});
    const auto point = SceneObject::Create("Point", mirrored);
    point->SetPosition({3, 4, 5});
    // Turning by 180 about y makes x = 3 into -3, scaling by 2 gives -6 and 8, and the root's 10
    // makes it 4. Depth is passed on untouched, so a z scale of 0 neither flattens the 5 nor
    // hinders the way back.
    EXPECT_EQ(point->WorldPosition(), Vec3(4, 8, 5));
    EXPECT_EQ(mirrored->FromWorld({4, 8}), (Vec2{3, 4}));
    root->SetPosition({0, 0});
    EXPECT_EQ(point->WorldPosition(), Vec3(-6, 8, 5));
    point->SetParent(nullptr, SceneObject::Keep::World);
    EXPECT_EQ(point->Position(), Vec3(-6, 8, 5));
    // Outside its parents, the half turn lives on as a negative x scale.
    EXPECT_EQ(point->Scale().x, -2);
}

TEST_F(Objects, RecordsLiveInAList) {
    struct Data : Record {
        explicit Data(int n) : number(n) {}
        void OnDestroy() override { g_story.push_back("gone"); }
        int number;
    };
    const auto first = Record::Make<Data>(1), second = Record::Make<Data>(2);
    EXPECT_EQ(Record::Count(), 2u);
    Destroy(first);
    Destroy(first);
    EXPECT_EQ(g_story, (Story{"gone"}));
    EXPECT_EQ(Record::All(), (std::vector<Ref<Record>>{second}));
}

}  // namespace
