/*
 * Runs a real App, mostly with an offscreen display, and checks what its frames do with focus,
 * typing, the mouse and time. Events go into SDL's queue as a desktop would send them; RunFrame()
 * takes them out, and the result is read from Input or from a component. So each event needs a
 * frame after it before anything can be expected.
 */
#include <SDL2/SDL.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <iostream>
#include <thread>

#include "engine/app/App.h"
#include "engine/core/SceneObject.h"
#include "engine/input/Input.h"
#include "engine/widgets/TextInput.h"
#include "tests/engine/TestFolder.h"

namespace {

TEST(App, TellsWhenThereIsNoDesktopAndCanDrawUnseenInstead) {
    // Both variables stay set, so the offscreen App below is made under the same conditions in
    // which the window has just failed.
    setenv("SDL_VIDEODRIVER", "x11", 1);
    setenv("DISPLAY", ":nowhere", 1);
    EXPECT_THAT([] { App({.display = App::Options::Display::Window}); },
                testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr("no desktop")));
    App app({.width = 320, .height = 180, .display = App::Options::Display::Offscreen});
    const TestFolder folder;
    EXPECT_TRUE(app.SavePicture(folder.Path("a.png")));
}

TEST(App, WhatIsBeingComposedDoesNotGoOnInTheNextField) {
    App app({.width = 320, .height = 180, .display = App::Options::Display::Offscreen});
    const auto account = SceneObject::Create("Account")->Add<TextInput>();
    const auto password = SceneObject::Create("Password")->Add<TextInput>();
    account->Focus();
    app.RunFrame();
    Input::FeedComposition("ni");
    app.RunFrame();
    // Still there after a frame without a change of focus, so it is the move to the other field
    // that ends it below.
    EXPECT_EQ(Input::Composing(), "ni");
    password->Focus();
    app.RunFrame();
    EXPECT_EQ(Input::Composing(), "");
}

TEST(App, ALongCompositionIsSeenAsAWhole) {
    App app({.width = 320, .height = 180, .display = App::Options::Display::Offscreen});
    SceneObject::Create("Talk")->Add<TextInput>()->Focus();
    app.RunFrame();
    // 15 characters of 3 bytes each make 45 bytes, more than the 32 that SDL's plain editing event
    // has room for. The hint checked below makes SDL send the extended event instead.
    const std::string text = "今天天气真好我们一起去湖边钓鱼";
    EXPECT_TRUE(SDL_GetHintBoolean(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, SDL_FALSE));
    SDL_Event event{SDL_TEXTEDITING_EXT};
    // Whoever takes this event from the queue has to free its text with SDL_free, so it must come
    // from SDL's own allocator.
    event.editExt.text = SDL_strdup(text.c_str());
    SDL_PushEvent(&event);
    app.RunFrame();
    EXPECT_EQ(Input::Composing(), text);
}

TEST(App, ShortcutsWorkOnEveryLayout) {
    App app({.width = 320, .height = 180, .display = App::Options::Display::Offscreen});
    const auto input = SceneObject::Create("Talk")->Add<TextInput>();
    input->Focus();
    app.RunFrame();
    // Sends the key first and then the text it types, both before the same frame. An empty text
    // sends no second event.
    const auto press = [&](SDL_Keycode letter, SDL_Scancode place, int held, const char* typed) {
        SDL_Event key{SDL_KEYDOWN}, text{SDL_TEXTINPUT};
        key.key.keysym = {place, letter, static_cast<Uint16>(held)};
        SDL_PushEvent(&key);
        SDL_strlcpy(text.text.text, typed, sizeof text.text.text);
        if (*typed) SDL_PushEvent(&text);
        app.RunFrame();
    };
    // SDL's key codes for such letters are their Unicode numbers.
    constexpr int kRussianF = 0x444, kTurkishO = 0xF6;
    // Each case starts with "text" and ends with Backspace, which shows what the key did. After
    // select all nothing is left; if the key did nothing, "tex" is left; if it typed a letter,
    // that letter goes and "text" stays. The letter decides where it is a Latin one, so Ctrl with
    // the Q of AZERTY selects nothing although it lies in the place of A. For the Russian letter
    // the place decides. The word typed while Ctrl is held does get in: "text你好" loses its last
    // character.
    const struct {
        const char* name;
        SDL_Keycode letter;
        SDL_Scancode place;
        int held;
        const char *typed, *left;  // once what is selected then, or the last letter, was erased
    } cases[] = {
        {"QWERTY", SDLK_a, SDL_SCANCODE_A, KMOD_LCTRL, "", ""},
        {"QWERTY, behind a word", SDLK_z, SDL_SCANCODE_Z, KMOD_LCTRL, "你好", "text你"},
        {"AZERTY", SDLK_a, SDL_SCANCODE_Q, KMOD_LCTRL, "", ""},
        {"another letter of AZERTY", SDLK_q, SDL_SCANCODE_A, KMOD_LCTRL, "", "tex"},
        {"another letter of Turkish", kTurkishO, SDL_SCANCODE_A, KMOD_LCTRL, "ö", "tex"},
        {"Russian", kRussianF, SDL_SCANCODE_A, KMOD_LCTRL, "ф", ""},
        {"Russian without Ctrl", kRussianF, SDL_SCANCODE_A, KMOD_NONE, "ф", "text"},
    };
    for (const auto& c : cases) {
        input->SetValue("text");
        press(c.letter, c.place, c.held, c.typed);
        press(SDLK_BACKSPACE, SDL_SCANCODE_BACKSPACE, KMOD_NONE, "");
        EXPECT_EQ(input->Value(), c.left) << c.name;
    }
}

// On a busy machine a frame of the window is several of the world.
struct SeesLoss final : Component {
    // Once seen, it stays seen, even if a later frame of the world within the same RunFrame() says
    // no.
    void OnFrame() override { seen |= Input::LostNow(); }
    bool seen = false;
};

TEST(App, WhoHoldsTheMouseAndChangesTheWindowLetsGo) {
    App app({.width = 320, .height = 180, .display = App::Options::Display::Offscreen});
    const auto watcher = SceneObject::Create("Watcher")->Add<SeesLoss>();
    SDL_Event press{SDL_MOUSEBUTTONDOWN};
    press.button.button = SDL_BUTTON_LEFT;
    SDL_PushEvent(&press);
    app.RunFrame();
    // The left button counts as a touch, so there is something to lose when the focus goes.
    EXPECT_EQ(Input::TouchCount(), 1);
    SDL_Event change{SDL_WINDOWEVENT};
    change.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
    SDL_PushEvent(&change);
    app.RunFrame();
    EXPECT_TRUE(watcher->seen);
}

TEST(App, GoesOnAtOnceAfterALongStop) {
    using Clock = std::chrono::steady_clock;
    App app({.display = App::Options::Display::None});
    auto shortest = Clock::duration::max();  // of several, since the machine may be busy
    for (int i = 0; i < 5; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(120));
        // The stop itself isn't measured, just the two frames after it. Two, so that a wait put
        // off to the second one would show as well.
        const auto start = Clock::now();
        app.RunFrame();
        app.RunFrame();
        shortest = std::min(shortest, Clock::now() - start);
    }
    EXPECT_LT(shortest, std::chrono::milliseconds(50));
}

TEST(App, WaitsForNoDesktopThatHoldsPicturesUp) {
    // In this style the child process starts the test program anew instead of going on from a
    // fork, which threads wouldn't survive.
    GTEST_FLAG_SET(death_test_style, "threadsafe");  // a window opens the sound device, too
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    setenv("ALSOFT_DRIVERS", "null", 1);
    const auto play = [] {
        App app({.width = 320, .height = 180});
        App::AddOverlay(&app, [] {
            // The standard error of the child is what the test compares, one digit for each frame:
            // 1 waits for the screen, 0 doesn't.
            std::cerr << SDL_GL_GetSwapInterval();
            std::this_thread::sleep_for(std::chrono::milliseconds(100));
        });
        for (int i = 0; i < 3; ++i) app.RunFrame();
        SDL_Event moved{.type = SDL_MOUSEMOTION};
        SDL_PushEvent(&moved);
        app.RunFrame();
    };
    // The overlay makes each frame take at least 100 ms. The first two frames still wait for the
    // screen, the third doesn't, and the fourth, after the mouse has moved, does again: 1, 1, 0,
    // 1.
    EXPECT_EXIT((play(), std::exit(0)), testing::ExitedWithCode(0), "1101");
}

}  // namespace
