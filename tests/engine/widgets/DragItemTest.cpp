/*
 * Plays finger and mouse movements against an object that can be dragged, and checks where it
 * goes, what it is dropped on and in which order the callbacks come. The fixture puts an
 * EventTrigger and a DragItem on one cell, and both write into the same m_story, so a single
 * comparison shows how their events interleave. Told() empties that story, which lets a test skip
 * the part it has no interest in. The last test leaves the cell alone and drags a whole form by
 * its background with DragWindow.
 */
#include "engine/input/EventTrigger.h"
#include "engine/widgets/DragItem.h"
#include "tests/engine/input/Finger.h"

namespace {

using Story = std::vector<std::string>;

class DragItemTest : public FingerTest {
protected:
    DragItemTest() {
        const auto trigger = m_cell->Add<EventTrigger>();
        trigger->onPress.Add(Tell("press"));
        trigger->onDragStart.Add(Tell("drag start"));
        trigger->onDragEnd.Add(Tell("drag end"));
        trigger->onRelease.Add(Tell("release"));
        trigger->onClick.Add(Tell("click"));
        m_item->onDragStart.Add(Tell("item start"));
        m_item->onDragEnd.Add(Tell("item end"));
    }
    Callback Tell(std::string what) {
        return Callback::Do(m_cell.Get(), [this, what] { m_story.push_back(what); });
    }
    // Hands the story over and leaves an empty one, so the next check covers only what has
    // happened since.
    Story Told() { return std::exchange(m_story, {}); }

    // Initialisers run in order of declaration: m_cell has to exist before m_item is added to it,
    // and both before the constructor hooks its callbacks.
    Ref<SceneObject> m_cell = Box("Cell"), m_goal = Box("Goal", {200, 0});
    Ref<DragItem> m_item = m_cell->Add<DragItem>();
    Story m_story;
};

TEST_F(DragItemTest, TheObjectFollowsAndDropsOnWhatLiesBelow) {
    Ref<SceneObject> target;
    // The target is read inside the handler, at the moment of the drop; once Release returns, the
    // item is no longer dragging.
    m_cell->Get<EventTrigger>()->onDragEnd.Add(Callback::Do(m_cell.Get(), [&] {
        target = m_item->Target();
        EXPECT_EQ(Input::ObjectUnderPointer(), target);
    }));
    Press({10, 0});
    // The object keeps its distance to the finger: pressed at 10 and moved to 30 it goes by 20,
    // and does not jump under the finger.
    MoveTo({30, 0});
    EXPECT_EQ(m_cell->Position(), Vec3(20, 0));
    EXPECT_EQ(m_item->Dragged(), m_cell);
    MoveTo({210, 5});
    Release({210, 5});
    EXPECT_EQ(m_cell->Position(), Vec3(200, 5));
    EXPECT_EQ(target, m_goal);
    EXPECT_EQ(Told(), (Story{"press", "item start", "drag start", "item end", "drag end", "release"}));
    EXPECT_FALSE(m_item->IsDragged());
}

TEST_F(DragItemTest, ACopyFollowsWhenCodeAsksForIt) {
    m_item->SetDragsCopy(true);
    m_item->SetWaitsForCode(true);
    // While the item waits for code, a whole drag passes without a copy, because nobody calls
    // StartDragging.
    Press({0, 0});
    MoveTo({50, 0});
    Release({50, 0});
    EXPECT_FALSE(World::Find("Cell(Clone)"));
    Told();

    bool existed = false;
    // This handler runs after the one that tells "drag start", so "item start" comes second here,
    // the reverse of a drag that starts by itself. The copy must exist as soon as StartDragging
    // returns.
    m_cell->Get<EventTrigger>()->onDragStart.Add(Callback::Do(m_cell.Get(), [&] {
        m_item->StartDragging();
        existed = static_cast<bool>(World::Find("Cell(Clone)"));
    }));
    Press({0, 0});
    MoveTo({50, 0});
    EXPECT_TRUE(existed);
    EXPECT_EQ(m_item->Dragged()->Position(), Vec3(50, 0));
    EXPECT_EQ(m_cell->Position(), Vec3());
    MoveTo({200, 0});
    EXPECT_EQ(Input::ObjectUnderPointer(), m_goal);
    // The copy outlives the drag end handlers, so they can still look at it, and is gone when
    // Release returns.
    m_cell->Get<EventTrigger>()->onDragEnd.Add(
        Callback::Do(m_cell.Get(), [&] { EXPECT_TRUE(World::Find("Cell(Clone)")); }));
    Release({200, 0});
    EXPECT_FALSE(World::Find("Cell(Clone)"));
    EXPECT_EQ(Told(), (Story{"press", "drag start", "item start", "item end", "drag end", "release"}));
}

TEST_F(DragItemTest, ASecondFingerCancels) {
    m_item->SetDragsCopy(true);
    Press({0, 0}, 0);
    MoveTo({100, 0}, 0);
    EXPECT_TRUE(World::Find("Cell(Clone)"));
    Told();
    // A second finger ends the drag at once. It lands on the goal, which has no trigger, so its
    // press adds nothing to the story.
    Press({200, 0}, 1);
    EXPECT_FALSE(World::Find("Cell(Clone)"));
    Release({200, 0}, 1);
    MoveTo({200, 0}, 0);
    Release({200, 0}, 0);
    // Neither "item end" nor "drag end" is told for a cancelled drag, so a handler that drops
    // things there is not run.
    EXPECT_EQ(Told(), (Story{"release"}));
    m_item->StartDragging();  // no finger is down
    EXPECT_FALSE(m_item->IsDragged());
}

TEST_F(DragItemTest, IsNotDroppedWhereTheWindowLosesTheMouse) {
    m_item->SetDragsCopy(true);
    Press({0, 0}, -1);
    MoveTo({200, 0}, -1);
    EXPECT_TRUE(World::Find("Cell(Clone)"));
    Told();
    // The pointer ends over the place it was last moved to, but with false as the last argument.
    // That counts as a cancelled drag: just the release is told, and the copy goes.
    Input::FeedPointer(-1, Input::Phase::Ended, {600, 225}, false);
    Frames(1);
    EXPECT_EQ(Told(), (Story{"release"}));
    EXPECT_FALSE(World::Find("Cell(Clone)"));
}

TEST_F(DragItemTest, EndsWithItsComponentAndItsObject) {
    m_item->SetDragsCopy(true);
    Press({0, 0});
    MoveTo({100, 0});
    // Destroying the component removes the copy without waiting for a frame. The trigger lives on
    // and still tells the release.
    Destroy(m_item);
    EXPECT_FALSE(World::Find("Cell(Clone)"));
    Told();
    MoveTo({150, 0});
    Release({200, 0});
    EXPECT_EQ(Told(), (Story{"release"}));

    m_item = m_cell->Add<DragItem>();
    m_item->SetDragsCopy(true);
    Press({0, 0});
    MoveTo({100, 0});
    // Off and on again within one frame keeps the drag alive; a panel that is still off when the
    // next frame runs ends it.
    m_cell->SetActive(false);
    m_cell->SetActive(true);  // a redraw is no reason to let go
    Frames(1);
    EXPECT_TRUE(World::Find("Cell(Clone)"));
    m_panel->SetActive(false);
    Frames(1);
    EXPECT_FALSE(World::Find("Cell(Clone)"));
}

// A press may disarm the object; drags are told all the same, and the release arms it again.
TEST_F(DragItemTest, ADisarmedOneStaysWhereItIs) {
    m_cell->Get<EventTrigger>()->onPress.Add(
        Callback::Do(m_cell.Get(), [&] { m_item->SetInteractive(false); }));
    m_cell->Get<EventTrigger>()->onRelease.Add(
        Callback::Do(m_cell.Get(), [&] { m_item->SetInteractive(true); }));
    Press({0, 0});
    MoveTo({100, 0});
    Release({100, 0});
    // The trigger tells its drag start and end, while the item stays silent and the cell doesn't
    // move.
    EXPECT_EQ(m_cell->Position(), Vec3());
    EXPECT_EQ(Told(), (Story{"press", "drag start", "drag end", "release"}));
    EXPECT_TRUE(m_item->IsInteractive());
}

TEST_F(DragItemTest, WindowsMoveByTheirBackground) {
    const auto form = SceneObject::Create("Form", m_panel);
    const auto background = Box("Background", {0, -100}, {100, 60}, form);
    const auto window = form->Add<DragWindow>();
    // The finger goes by (30, -20), and the form, not just its background, goes by the same
    // amount.
    Press({0, -100});
    MoveTo({30, -120});
    Release({30, -120});
    EXPECT_TRUE(Near(form->Position(), Vec3(30, -20)));
    window->factor = {0, 1};
    // With a factor of 0 for x, the 60 sideways are ignored. The 100 downwards put the
    // background's centre at -220 and its lower edge at -250, below the screen's -225, so it
    // springs back by 25 to -195.
    window->springsBack = true;
    Press({30, -120});
    MoveTo({90, -220});
    EXPECT_TRUE(Near(form->Position(), Vec3(30, -120)));
    Release({90, -220});
    Frames(100);
    EXPECT_NEAR(background->WorldPosition().y * 225, -195, 0.01);  // its lower edge is that of the screen

    Press({30, -195});
    // Many small steps give the finger a speed, which the window keeps after the release.
    for (int y = -185; y <= -95; y += 10) MoveTo({30, float(y)});
    Release({30, -95});
    const float lifted = form->Position().y;
    Frames(100);
    EXPECT_GT(form->Position().y, lifted + 20);  // glides on

    background->Get<Widget>()->SetHeight(600);  // higher than the screen, which it has to fill
    Press({30, 0});
    MoveTo({30, 220});
    // At 600 high the background reaches 300 to either side of its centre. Its lower edge may rise
    // no further than -225, so the centre comes to rest at 75.
    Release({30, 220});
    Frames(100);
    EXPECT_NEAR(background->WorldPosition().y * 225, 75, 0.01);

    Press({30, 0});
    MoveTo({30, 100});
    Release({30, 100});
    // The background now spans -400 to 200 and leaves the top of the screen bare, yet the form
    // must stay: a position set by code ends the glide and the spring.
    form->SetPosition({});
    Frames(100);
    EXPECT_EQ(form->Position(), Vec3()) << "it was put elsewhere while it glided";
}

}  // namespace
