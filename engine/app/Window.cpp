#include "engine/app/Window.h"

#include <SDL2/SDL.h>
#include <epoxy/gl.h>
#include <signal.h>

#include <cstdlib>
#include <stdexcept>
#include <utility>

#include "engine/app/App.h"
#include "engine/app/Overlays.h"
#include "engine/core/Log.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Texture.h"
#include "engine/draw/Widget.h"
#include "engine/input/Input.h"
#include "engine/widgets/TextInput.h"

namespace {

Input::Key KeyOf(const SDL_Keysym& key) {
    using enum Input::Key;
    // On a layout without Latin letters, such as the Russian one, shortcuts are where QWERTY has them.
    constexpr int kBehindLatin = 0x250;
    const int letter = key.scancode - SDL_SCANCODE_A;
    const bool isByPlace = key.sym >= kBehindLatin && letter >= 0 && letter < 26;
    switch (isByPlace ? SDLK_a + letter : key.sym) {
        case SDLK_ESCAPE:
        case SDLK_AC_BACK:
            return Back;
        case SDLK_RETURN:
        case SDLK_KP_ENTER:
            return Enter;
        case SDLK_BACKSPACE:
            return Backspace;
        case SDLK_DELETE:
            return Delete;
        case SDLK_LEFT:
            return Left;
        case SDLK_RIGHT:
            return Right;
        case SDLK_UP:
            return Up;
        case SDLK_DOWN:
            return Down;
        case SDLK_HOME:
            return Home;
        case SDLK_END:
            return End;
        case SDLK_TAB:
            return Tab;
        case SDLK_a:
            return A;
        case SDLK_c:
            return C;
        case SDLK_v:
            return V;
        case SDLK_x:
            return X;
        default:
            return Other;
    }
}

// The mouse is -1, and its further buttons go down from there.
int PointerOf(int button) {
    return button == SDL_BUTTON_LEFT ? -1 : button == SDL_BUTTON_RIGHT ? -2 : -button - 1;
}

}  // namespace

Window::Window(const std::string& title, int width, int height, bool isShown) {
    if (!isShown) {
        setenv("SDL_VIDEODRIVER", "offscreen", 1);
        setenv("LIBGL_ALWAYS_SOFTWARE", "1", 1);  // the same picture on every machine
    }
    // Else SDL would also take a display that nobody sees, or say much about each one that it tries.
    const char* desktops = getenv("XDG_RUNTIME_DIR") ? "x11,wayland" : "x11";
    SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, desktops, SDL_HINT_DEFAULT);
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");  // fingers are told as such
    SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");  // else only the end of a long composition is told
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, isShown ? "0" : "1");
    SDL_SetHint(SDL_HINT_APP_NAME, title.c_str());  // who keeps the screen awake
    // Else KDE on X11 does without its effects, for all windows.
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
    // Mesa lists the shaders that it keeps in a file with holes. Once the disk has no room to fill one, the
    // program ends; and ours are few, and soon made.
    constexpr const char* kKeepsNoShaders = "MESA_SHADER_CACHE_DISABLE";
    const bool isPlayersChoice = getenv(kKeepsNoShaders);
    setenv(kKeepsNoShaders, "true", 0);
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) Fail("There is no desktop to show a window on");
    // Who closes the terminal closes the game, unless nohup has started it.
    struct sigaction hangUp;
    if (isShown && sigaction(SIGHUP, nullptr, &hangUp) == 0 && hangUp.sa_handler == SIG_DFL)
        signal(SIGHUP, [](int) { raise(SIGTERM); });
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    m_window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                                SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!m_window) Fail("No window can be opened");
    m_context = SDL_GL_CreateContext(m_window);
    if (!isPlayersChoice) unsetenv(kKeepsNoShaders);  // it isn't for the browser that the game opens
    if (!m_context) Fail("There is no OpenGL ES 3, which a graphics driver or Mesa brings");
    if (isShown) {
        SDL_SetWindowMinimumSize(m_window, 400, 225);
        SDL_GL_SetSwapInterval(1);
    }
    SDL_StopTextInput();
    FollowSize();
}

Window::~Window() { Close(); }

void Window::SetIcon(const Texture& picture) {
    auto pixels = picture.Pixels();
    SDL_Surface* icon = SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), picture.Width(), picture.Height(),
                                                           32, picture.Width() * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(m_window, icon);
    SDL_FreeSurface(icon);
}

void Window::Close() {
    if (m_context) SDL_GL_DeleteContext(m_context);
    if (m_window) SDL_DestroyWindow(m_window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Window::Fail(const char* what) {
    const std::string why = SDL_GetError();
    Close();
    throw std::runtime_error(fmt::format("{} ({})", what, why));
}

void Window::FollowSize() {
    int width, height;
    SDL_GL_GetDrawableSize(m_window, &width, &height);
    Screen::SetPixelSize(width, height);
}

bool Window::IsVisible() const {
    return !(SDL_GetWindowFlags(m_window) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN));
}

// A picture that isn't whole yet doesn't make up for what is lost.
bool Window::WantsPicture() const { return m_wantsPicture && !Screen::ShowsOnlyWhole(); }

void Window::Present() {
    SDL_GL_SwapWindow(m_window);
    m_wantsPicture = false;
}

void Window::FollowDesktop(bool follows) {
    if (std::exchange(m_followsDesktop, follows) != follows) SDL_GL_SetSwapInterval(follows);
}

void Window::TakeEvents() {
    FollowTextInput();
    for (SDL_Event event; SDL_PollEvent(&event);) Take(event);
    FollowLostButton();
}

// SDL still holds a button that was let go over another window, and so doesn't tell of its next press. The
// one that brings the window back is meant for nothing in it.
void Window::FollowLostButton() {
    SDL_Event press{SDL_MOUSEBUTTONDOWN};
    press.button.button = SDL_BUTTON_LEFT;
    const bool isHeld = SDL_GetMouseState(&press.button.x, &press.button.y) & SDL_BUTTON_LMASK;
    const bool isDown = isHeld && SDL_GetGlobalMouseState(nullptr, nullptr) & SDL_BUTTON_LMASK;
    if (!isDown) {
        m_hasLostButton = isHeld && SDL_GetKeyboardFocus() == m_window;
    } else if (m_hasLostButton && SDL_GetMouseFocus() == m_window) {
        m_hasLostButton = false;
        Take(press);
    }
}

// An input method works, and shows its candidates, only where a text is being written. What it composes for
// one field doesn't go on in the next.
void Window::FollowTextInput() {
    const auto selected = Input::Selected();
    Ref<TextInput> input = selected ? selected->Get<TextInput>() : nullptr;
    if (input && !input->HasFocus()) input = nullptr;
    if (std::exchange(m_input, input) != input) {
        SDL_StopTextInput();
        Input::FeedComposition("");
        if (input) SDL_StartTextInput();
    }
    const auto label = input ? input->GetLabel() : nullptr;
    if (!label) return;
    const Rect place = label->WorldRect();
    int width, height;
    SDL_GetWindowSize(m_window, &width, &height);
    const float scale = static_cast<float>(height) / static_cast<float>(Screen::PixelHeight());
    const Vec2 from = Screen::WorldToPixels({place.left, place.top}) * scale;
    const Vec2 to = Screen::WorldToPixels({place.right, place.bottom}) * scale;
    const Rect now{from.x, from.y, to.x, to.y};
    if (std::exchange(m_inputPlace, now) == now) return;
    const SDL_Rect rect{int(from.x), int(from.y), int(to.x - from.x), int(to.y - from.y)};
    SDL_SetTextInputRect(&rect);
}

void Window::Take(const SDL_Event& event) {
    if (Overlays::Take(event)) return;
    const auto mouse = [&](int x, int y) -> Vec2 {  // events count in points of the desktop
        int width, height;
        SDL_GetWindowSize(m_window, &width, &height);
        return {static_cast<float>(x) * Screen::PixelWidth() / std::max(width, 1),
                static_cast<float>(y) * Screen::PixelHeight() / std::max(height, 1)};
    };
    const auto finger = [&](Input::Phase phase) {
        const Vec2 place{event.tfinger.x * Screen::PixelWidth(), event.tfinger.y * Screen::PixelHeight()};
        Input::FeedPointer(static_cast<int>(event.tfinger.fingerId & 0x7FFFFFFF), phase, place);
    };
    switch (event.type) {
        case SDL_QUIT:
            App::Quit();
            break;
        case SDL_WINDOWEVENT:
            if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) FollowSize();
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) {
                // Where a held button is let go from now on, nobody tells.
                int x, y;
                SDL_GetMouseState(&x, &y);
                for (int button = SDL_BUTTON_LEFT; button <= SDL_BUTTON_X2; ++button)
                    Input::FeedPointer(PointerOf(button), Input::Phase::Ended, mouse(x, y), false);
            }
            m_wantsPicture = true;
            break;
        case SDL_MOUSEMOTION: {
            FollowDesktop(true);  // only a window that is seen feels the mouse
            const Vec2 place = mouse(event.motion.x, event.motion.y);
            Input::FeedPointer(PointerOf(SDL_BUTTON_LEFT), Input::Phase::Moved, place);
            for (const int button : {SDL_BUTTON_MIDDLE, SDL_BUTTON_RIGHT})
                if (event.motion.state & SDL_BUTTON(button))
                    Input::FeedPointer(PointerOf(button), Input::Phase::Moved, place);
            break;
        }
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            Input::FeedPointer(PointerOf(event.button.button),
                               event.type == SDL_MOUSEBUTTONDOWN ? Input::Phase::Began : Input::Phase::Ended,
                               mouse(event.button.x, event.button.y));
            break;
        case SDL_MOUSEWHEEL:
            Input::FeedWheel(event.wheel.preciseY);
            break;
        case SDL_FINGERDOWN:
            finger(Input::Phase::Began);
            break;
        case SDL_FINGERMOTION:
            finger(Input::Phase::Moved);
            break;
        case SDL_FINGERUP:
            finger(Input::Phase::Ended);
            break;
        case SDL_KEYDOWN:
        case SDL_KEYUP: {
            const auto& key = event.key.keysym;
            Input::FeedKey({KeyOf(key), event.type == SDL_KEYDOWN, (key.mod & KMOD_SHIFT) != 0,
                            (key.mod & KMOD_CTRL) != 0});
            // X11 also types the letter of a shortcut, unless that is one of ASCII. What follows
            // those is a word that an input method hands over late.
            const bool isTyped = key.sym > 0x7F && key.sym < SDLK_SCANCODE_MASK;
            m_isShortcut = event.type == SDL_KEYDOWN && isTyped && key.mod & KMOD_CTRL;
            break;
        }
        case SDL_TEXTINPUT:
            if (m_isShortcut) break;
            Input::FeedComposition("");
            Input::FeedText(event.text.text);
            break;
        case SDL_TEXTEDITING:
            Input::FeedComposition(event.edit.text);
            break;
        case SDL_TEXTEDITING_EXT:
            Input::FeedComposition(event.editExt.text);
            SDL_free(event.editExt.text);
            break;
        default:
            break;
    }
}
