#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/app/App.h"
#include "tests/engine/TestFolder.h"

namespace {

TEST(App, TellsWhenThereIsNoDesktopAndCanDrawUnseenInstead) {
    setenv("SDL_VIDEODRIVER", "x11", 1);
    setenv("DISPLAY", ":nowhere", 1);
    EXPECT_THAT([] { App({.display = App::Options::Display::Window}); },
                testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr("no desktop")));
    App app({.width = 320, .height = 180, .display = App::Options::Display::Offscreen});
    const TestFolder folder;
    EXPECT_TRUE(app.SavePicture(folder.Path("a.png")));
}

}  // namespace
