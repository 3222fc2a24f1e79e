/*
 * Scrolls a list of rows by finger, wheel, bar and code, and checks how far it moves and where it
 * comes to rest. The ScrollView moves its own object and shifts the panel's clip the other way, so
 * the window stands still while the content passes; Up() reads that movement. The rows take 400
 * and the window shows 100, which leaves 300 to scroll.
 */
#include "engine/input/EventTrigger.h"
#include "engine/widgets/Bars.h"
#include "engine/widgets/Grid.h"
#include "engine/widgets/ScrollView.h"
#include "tests/engine/Fields.h"
#include "tests/engine/input/Finger.h"

namespace {

class ScrollViewTest : public FingerTest {
protected:
    // A window of 200 × 100 onto ten rows, each 40 high.
    ScrollViewTest() {
        const auto panel = m_list->Object().Get<Panel>();
        panel->SetClips(true);
        panel->SetClipSize({200, 100});
        panel->SetClipSoftness({0, 0});
        // The first row's centre at 30 puts its upper edge at 50, the window's upper edge, so the
        // list begins at its start.
        m_grid->Object().SetPosition({0, 30});
        m_grid->SetCellSize({200, 40});
        m_grid->SetPerLine(1);
        for (int i = 0; i < 10; ++i) Box(std::to_string(i), {}, {200, 40}, &m_grid->Object());
        m_list->Object().SetPosition({100, 0});
        Frames(1);
    }
    float Up() { return m_list->Object().Position().y; }

    Ref<ScrollView> m_list = SceneObject::Create("List", m_panel)->Add<ScrollView>();
    Ref<Grid> m_grid = SceneObject::Create("Grid", &m_list->Object())->Add<Grid>();
};

TEST_F(ScrollViewTest, FollowsTheFingerOnItsRowsAndSpringsBack) {
    bool clicked = false;
    m_grid->Object().ChildAt(0)->Add<EventTrigger>()->onClick.Add(
        Callback::Do(m_list.Get(), [&] { clicked = true; }));
    Press({100, 30});
    // The finger goes 50 to the right as well, but the list follows upwards only.
    MoveTo({150, 80});
    EXPECT_NEAR(Up(), 50, 1e-3);
    EXPECT_EQ(m_list->Object().Position().x, 100);
    EXPECT_EQ(m_list->Object().Get<Panel>()->ClipOffset().y, -Up());
    // Holding still for many frames uses up the speed, so the release doesn't set off a glide that
    // would spoil the 50.
    for (int i = 0; i < 30; ++i) MoveTo({100, 80});  // rests
    Release({100, 80});
    Frames(60);
    EXPECT_NEAR(Up(), 50, 1e-3);
    // The row moved along and is still under the finger, yet a press that scrolled is no click.
    EXPECT_FALSE(clicked);

    Press({100, 0});
    MoveTo({100, -200});
    // While the finger is down the list may be pulled beyond its start; after the release it
    // springs back to exactly 0.
    EXPECT_LT(Up(), 0);
    for (int i = 0; i < 30; ++i) MoveTo({100, -200});
    Release({100, -200});
    Frames(120);
    EXPECT_EQ(Up(), 0);
}

TEST_F(ScrollViewTest, GlidesOnButNotBeyondTheEnd) {
    Press({100, 0});
    for (int y = 10; y <= 60; y += 10) MoveTo({100, float(y)});
    const float before = Up();
    Release({100, 60});
    Frames(10);
    EXPECT_GT(Up(), before + 20);
    Frames(300);
    EXPECT_LE(Up(), 300);
    const float rest = Up();
    Frames(50);
    // It has to come to a real stop, not creep on by tiny amounts.
    EXPECT_EQ(Up(), rest);
}

TEST_F(ScrollViewTest, MovesByCode) {
    // The edges are left, bottom, right and top: ten rows of 40 down from 50 end at -350.
    EXPECT_EQ(m_list->ContentBounds(), (Rect{-100, -350, 100, 50}));
    m_list->Scroll({0, 20});
    EXPECT_EQ(Up(), 20);
    // From 20, going back by 50 would give -30, but Scroll stops at the start.
    m_list->Scroll({0, -50});
    EXPECT_EQ(Up(), 0);
    m_list->SetPosition({0, 1});
    EXPECT_EQ(Up(), 300);
    EXPECT_EQ(m_list->Position(), (Vec2{0, 1}));
    // The target is a position of the object, hence the 100 for x. A second call replaces the
    // target of the one still under way.
    m_list->SpringTo({100, 120});
    Frames(10);
    EXPECT_LT(Up(), 250);
    m_list->SpringTo({100, 150});
    Frames(200);
    EXPECT_EQ(Up(), 150);
    m_list->ToStart();
    EXPECT_EQ(Up(), 0);
    Input::FeedPointer(-1, Input::Phase::Moved, {500, 225});
    Input::FeedWheel(-1);
    Frames(1);
    EXPECT_EQ(Up(), 40);
}

TEST_F(ScrollViewTest, GoesToItsStartWhileHidden) {
    m_list->SetPosition({0, 1});
    m_panel->SetActive(false);
    m_list->ToStart();
    EXPECT_EQ(Up(), 0);
}

TEST_F(ScrollViewTest, ComesBackWhenTheContentShrinks) {
    // The loop needs ChildCount to fall with each Destroy. Four rows of 40 leave 160 - 100 = 60 to
    // scroll, so the list comes back from 300.
    m_list->SetPosition({0, 1});
    while (m_grid->Object().ChildCount() > 4) Destroy(m_grid->Object().ChildAt(4));
    Frames(200);
    EXPECT_EQ(Up(), 60);
    Destroy(&m_grid->Object());
    Frames(100);
    // With the whole content gone, this call must still get through.
    m_list->ToStart();
}

TEST_F(ScrollViewTest, HasABar) {
    const auto object = Box("Bar", {250, 0}, {20, 200});
    const auto thumb = Box("Foreground", {}, {20, 20}, object);
    const auto bar = object->Add<ScrollBar>();
    const auto list = m_list->Object().Copy(m_panel);  // a fresh one, that knows the bar from the start
    Destroy(&m_list->Object());
    // Only m_list is changed over; m_grid still belongs to the destroyed list and is of no use
    // from here on.
    m_list = list->Get<ScrollView>();
    SetField(*m_list, "bar", "../Bar");
    Frames(20);
    // The window shows 100 of 400, a quarter, so the thumb is 50 of the bar's 200 and, at the
    // start, centred at 100 - 25 = 75.
    EXPECT_EQ(bar->BarSize(), 0.25f);
    EXPECT_EQ(thumb->Get<Widget>()->Height(), 50);
    EXPECT_NEAR(thumb->Position().y, 75, 1e-3);
    m_list->SetPosition({0, 0.5f});
    EXPECT_EQ(bar->Value(), 0.5f);
    // The list passes its position to the bar at once, but takes the bar's value over in the next
    // frame.
    bar->SetValue(1);
    Frames(1);
    EXPECT_EQ(Up(), 300);
    Press({250, 0});
    // The top of the bar is value 0, so a finger near its upper edge brings the list back to the
    // start.
    MoveTo({250, 90});
    EXPECT_EQ(bar->Value(), 0);
    Frames(1);
    EXPECT_EQ(Up(), 0);
}

}  // namespace
