/*
 * Opens, uses and closes a PopupList by taps and by code, and checks the choice, the number of
 * change events and the look of the list. The fixture builds a small scene with camera, stage and
 * panel, since a tap has to go from world coordinates to pixels and back to a collider. Three
 * entries are added before each test, and changes counts the calls of onChange.
 */
#include <gtest/gtest.h>

#include "engine/core/World.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Panel.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Stage.h"
#include "engine/draw/TextureWidget.h"
#include "engine/input/Collider.h"
#include "engine/input/Input.h"
#include "engine/text/Label.h"
#include "engine/widgets/PopupList.h"

namespace {

class PopupListTest : public testing::Test {
protected:
    PopupListTest() {
        // Input is shared by all tests, so whatever an earlier one left behind has to go first.
        Input::Reset();
        SceneObject::Create("Camera")->Add<Camera>();
        stage->Add<Stage>();
        stage->Add<Panel>();
        object->Add<TextureWidget>()->SetSize(120, 30);
        object->Add<Collider>();
        popup = object->Add<PopupList>();
        popup->onChange.Add(Action<Ref<PopupList>>::Do(object.Get(), [this] { ++changes; }));
        for (const char* name : {"世界", "私聊", "隊伍"}) popup->Add(name);
    }
    void Tap(Ref<SceneObject> on) {
        const Vec2 pixels = Screen::WorldToPixels(on->Get<Widget>()->WorldRect().Center());
        // Press and release each get a frame of their own, and the world steps after the input is
        // taken in.
        for (const auto phase : {Input::Phase::Began, Input::Phase::Ended}) {
            Input::FeedPointer(0, phase, pixels);
            Input::BeginFrame();
            world.Step();
        }
    }

    // Declared first, so the world is there before the initialisers below create objects, and goes
    // after the references to them.
    World world;
    Ref<SceneObject> stage = SceneObject::Create("Stage");
    Ref<SceneObject> object = SceneObject::Create("Popup", stage);
    Ref<PopupList> popup;
    int changes = 0;
};

TEST_F(PopupListTest, TellsOfRealChangesOnly) {
    EXPECT_EQ(popup->Chosen(), -1);
    popup->Choose(1);
    // Choosing the same entry again tells nothing, and neither does Clear, though it takes the
    // choice back to -1.
    popup->Choose(1);
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(popup->ChosenText(), "私聊");
    popup->Clear();
    EXPECT_EQ(popup->Chosen(), -1);
    EXPECT_EQ(changes, 1);
    // The list is empty by now, so 7 is out of range and the choice stays at -1.
    popup->Choose(7);
    EXPECT_EQ(popup->Chosen(), -1);
}

TEST_F(PopupListTest, ATapOpensItAndAnotherChooses) {
    Tap(object);
    ASSERT_TRUE(popup->IsOpen());
    // Rows are named from 1 while Choose counts from 0, so "List/3" is the last of the three
    // entries.
    Tap(object->Child("List/3"));
    EXPECT_FALSE(popup->IsOpen());
    EXPECT_EQ(popup->ChosenText(), "隊伍");
    EXPECT_EQ(changes, 1);

    Tap(object);
    EXPECT_TRUE(popup->IsOpen());
    Tap(object);
    EXPECT_FALSE(popup->IsOpen());

    const auto elsewhere = SceneObject::Create("Elsewhere", stage);
    elsewhere->SetPosition({-300, 0});
    elsewhere->Add<TextureWidget>();
    elsewhere->Add<Collider>();
    Tap(object);
    // A tap on another collider closes the list and leaves the choice as it was.
    Tap(elsewhere);
    EXPECT_FALSE(popup->IsOpen());
    EXPECT_EQ(changes, 1);
}

TEST_F(PopupListTest, OpensWhereThereIsRoom) {
    // Looks the row up anew on each call, because the list is opened twice, in different places.
    const auto list = [&] { return object->Child("List/3")->Get<Widget>()->WorldRect(); };
    popup->Open();
    EXPECT_LT(list().top, object->Get<Widget>()->WorldRect().bottom + 1e-4f);
    popup->Close();
    // So far down there is no room below, and the list has to open upwards: even its last row lies
    // above the object.
    object->SetPosition({0, -200});
    popup->Open();
    EXPECT_GT(list().bottom, object->Get<Widget>()->WorldRect().top - 1e-4f);
}

TEST_F(PopupListTest, TakesItsLooksFromTheTemplate) {
    const auto look = SceneObject::Create("List", object);
    const auto background = SceneObject::Create("Background", look)->Add<TextureWidget>();
    background->SetSize(130, 50);
    SceneObject::Create("Item", look)->Add<TextureWidget>()->SetSize(110, 40);
    const auto copy = object->Copy(stage, "Copy");
    // The second round shows that Close has put the template back; a background left at 90 would
    // grow further.
    for (int i = 0; i < 2; ++i) {
        const auto copied = copy->Get<PopupList>();
        copied->Clear();
        copied->Add("a");
        copied->Add("b");
        copied->Open();
        // The background of 50 holds one item of 40, and the second item adds its 40: 90.
        EXPECT_EQ(copy->Child("List/Background")->Get<Widget>()->Height(), 90);
        EXPECT_EQ(copy->Child("List/2")->Get<Widget>()->Width(), 110);
        copied->Close();
        EXPECT_EQ(copy->Child("List/Background")->Get<Widget>()->Height(), 50);
        EXPECT_FALSE(copy->Child("List/2"));
    }
}

}  // namespace
