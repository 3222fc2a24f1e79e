/*
 * Gives Screen one window size after another and checks the units it makes of it.
 */
#include <gtest/gtest.h>

#include "engine/draw/Screen.h"

namespace {

// Forms are made for 800 by 450 units.
TEST(Screen, HasRoomForAllFormsInAWindowOfAnyShape) {
    constexpr int kSizes[][2] = {{400, 225},  {450, 800},   {960, 720},  {1280, 720},  {1366, 768},
                                 {1366, 690}, {1920, 1000}, {1910, 960}, {2160, 1080}, {3440, 1440}};
    for (const auto& [width, height] : kSizes) {
        SCOPED_TRACE(testing::Message() << width << "x" << height);
        Screen::SetPixelSize(width, height);
        EXPECT_GE(Screen::Width(), 800);
        EXPECT_GE(Screen::Height(), 450);
        EXPECT_TRUE(Screen::Width() == 800 || Screen::Height() == 450) << "nothing is smaller than need be";
        // Cross products compare the two shapes without dividing, and the slack allows for
        // rounding. 450x800 gives a width of 800 and a height near 1422.
        EXPECT_NEAR(Screen::Width() * height, Screen::Height() * width, std::max(width, height));
    }
}

}  // namespace
