/*
 * Checks that a widget's edges keep their distance from the screen or another widget when that
 * changes its size. An edge is held at a share of the target's extent plus an offset, and places
 * are measured from the middle.
 */
#include "engine/widgets/Anchor.h"
#include "tests/engine/input/Finger.h"

namespace {

using AnchorTest = FingerTest;

TEST_F(AnchorTest, HoldsOnToTheScreen) {
    const auto bar = Box("Bar", {10, 20}, {100, 40});
    const auto anchor = bar->Add<Anchor>();
    anchor->bottom = {0, 5, true};
    anchor->Update();
    // The screen is 450 high, so its lower edge is at -225. 5 above that is -220, and half the
    // bar's height of 40 makes -200.
    EXPECT_NEAR(bar->Position().y, -200, 1e-3);
    EXPECT_EQ(bar->Position().x, 10);
    anchor->bottom.offset += 30;
    Frames(2);
    EXPECT_NEAR(bar->Position().y, -170, 1e-3);
    anchor->left = {0, 10, true};
    anchor->right = {1, -10, true};
    Frames(1);
    EXPECT_EQ(bar->Get<Widget>()->Width(), 780);
    Screen::SetPixelSize(1200, 450);  // wider
    Frames(1);
    EXPECT_EQ(bar->Get<Widget>()->Width(), 1180);
}

TEST_F(AnchorTest, CoversAScreenOfAnyShape) {
    const auto picture = Box("Picture", {}, {1000, 600});
    picture->Add<Anchor>()->covers = true;
    const auto scaleAt = [&](int width, int height) {
        Screen::SetPixelSize(width, height);
        Frames(1);
        return picture->Scale().x;
    };
    // A picture that is large enough stays at 1. Otherwise the side that lacks more decides: 1350
    // / 1000 = 1.35, then 900 / 600 = 1.5.
    EXPECT_EQ(scaleAt(800, 450), 1);
    EXPECT_FLOAT_EQ(scaleAt(1350, 450), 1.35f);
    EXPECT_FLOAT_EQ(scaleAt(800, 900), 1.5f);
    EXPECT_EQ(scaleAt(800, 450), 1) << "it shrinks again";
}

TEST_F(AnchorTest, HoldsOnToAWidgetWhateverItsPivot) {
    const auto frame = Box("Frame", {100, 0}, {200, 100});
    const auto mark = Box("Mark", {}, {20, 20}, frame);
    mark->Get<Widget>()->SetPivot(Pivot::TopLeft);
    const auto anchor = mark->Add<Anchor>();
    anchor->target = frame->Get<Widget>();
    anchor->right = {1, -4, true};
    anchor->top = {0.5f, 0, true};
    Frames(1);
    // The frame's right edge is 100 from its middle, so the mark's left corner is at 100 - 4 - 20
    // = 76. With a width of 300 it is at 150 - 4 - 20 = 126.
    EXPECT_NEAR(mark->Position().x, 76, 1e-3);
    EXPECT_NEAR(mark->Position().y, 0, 1e-3);
    frame->Get<Widget>()->SetSize(300, 100);
    Frames(1);
    EXPECT_NEAR(mark->Position().x, 126, 1e-3);
}

}  // namespace
