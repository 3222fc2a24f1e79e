#include "engine/app/App.h"

#include <SDL2/SDL.h>
#include <malloc.h>
#include <unistd.h>

#include <chrono>
#include <fstream>
#include <optional>
#include <stdexcept>
#include <thread>
#include <utility>

#include "engine/app/Overlays.h"
#include "engine/app/Window.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/resource/LastRead.h"
#include "engine/resource/Resources.h"
#include "engine/sound/Sound.h"
#include "engine/web/WebRequest.h"

namespace {

using Clock = std::chrono::steady_clock;
constexpr auto kStep =
    std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(World::kFrame));
constexpr int kMostSteps = 5;  // for one picture

std::string g_clipboard;  // while there is no window
bool g_quits = false;
bool g_isLate = false;
int g_status = 0;

}  // namespace

struct App::Private {
    LastRead lastRead;
    World world;
    std::optional<Window> window;
    std::optional<Renderer> renderer;
    bool isWatched = false;
    Clock::time_point due = Clock::now();  // of the next step
    bool wasHeldUp = false;                // the last picture

    int WaitForSteps();
    // Whether there is a new picture; `always` draws the old one again.
    bool Draw(bool always) {
        if (renderer->Draw([&](Frame& frame) { Overlays::Draw(frame, window->Handle()); })) return true;
        if (always) renderer->Repeat();
        return always;
    }
};

App::App(Options options) : m_private(std::make_unique<Private>()) {
    // Pictures get their memory from the system, and give it back; the allocator would learn to keep it.
    mallopt(M_MMAP_THRESHOLD, 1 << 20);
    g_quits = g_isLate = false;
    g_status = 0;
    Screen::SetPixelSize(options.width, options.height);
    if (options.display == Options::Display::None) return;
    m_private->isWatched = options.display == Options::Display::Window;
    m_private->window.emplace(options.title, options.width, options.height, m_private->isWatched);
    m_private->renderer.emplace(m_private->isWatched);
    if (const TexturePtr icon = options.icon.empty() ? nullptr : Resources::Picture(options.icon))
        m_private->window->SetIcon(*icon);
    if (m_private->isWatched) Sounds::OpenDevice();
}

App::~App() {
    m_private->world.Quit();
    Overlays::End();
}

int App::Run() {
    while (!g_quits) RunFrame();
    return g_status;
}

// How many steps are due by now; at least one, for which it waits. Nobody sees a minimized window, so it
// wakes up less often.
int App::Private::WaitForSteps() {
    const int fewest = window && !window->IsVisible() ? kMostSteps : 1;
    const auto late = Clock::now() - due;
    std::this_thread::sleep_until(due + (fewest - 1) * kStep);
    const int steps = std::clamp(1 + static_cast<int>(late / kStep), fewest, kMostSteps);
    // After a long stop the time that was missed is not made up for.
    due = late > kStep * kMostSteps ? Clock::now() + kStep : due + kStep * steps;
    return steps;
}

void App::RunFrame() {
    const int steps = m_private->WaitForSteps();
    if (m_private->window) m_private->window->TakeEvents();
    const bool isSeen = !m_private->window || m_private->window->IsVisible();
    for (int i = 1; i <= steps && !g_quits; ++i) {
        g_isLate = isSeen && i < steps;
        Step();
    }
    DrawFrame();
}

void App::Step(int frames) {
    for (int i = 0; i < frames; ++i) {
        m_private->lastRead.BeginFrame();
        Web::BeginFrame();  // what a tap asks for comes in a later frame, however fast the line is
        Input::BeginFrame();
        Sounds::BeginFrame();
        SceneLoader::BeginFrame();
        m_private->world.Step();
    }
}

void App::DrawFrame() {
    if (!m_private->renderer || !m_private->window->IsVisible()) return;
    const auto start = Clock::now();
    if (!m_private->Draw(m_private->window->WantsPicture())) return;
    m_private->window->Present();
    // Desktops on Wayland take a picture a second from a window that is covered or on another workspace, and
    // don't tell. Drivers wait for that while they draw or afterwards. After two slow pictures in a row the
    // game no longer waits for the desktop. It still draws: a slow machine looks the same, and somebody may
    // watch.
    const bool isHeldUp = m_private->isWatched && Clock::now() - start > kStep * kMostSteps;
    if (std::exchange(m_private->wasHeldUp, isHeldUp) && isHeldUp) m_private->window->FollowDesktop(false);
}

bool App::SavePicture(const std::string& path) {
    if (!m_private->renderer) return false;
    m_private->Draw(true);
    return Renderer::WritePng(m_private->renderer->ReadPicture(), path);
}

bool App::IsWatched() const { return m_private->isWatched; }

void App::Quit(int status) {
    g_quits = true;
    g_status = status;
}

bool App::IsQuitting() { return g_quits; }
bool App::IsLate() { return g_isLate; }

void App::SetClipboard(const std::string& text) {
    if (!SDL_WasInit(SDL_INIT_VIDEO) || SDL_SetClipboardText(text.c_str()) != 0) g_clipboard = text;
}

std::string App::Clipboard() {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return g_clipboard;
    const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), &SDL_free);
    return text ? text.get() : "";
}

int App::FreeMemoryMB() {
    std::ifstream file("/proc/meminfo");
    std::string key, unit;
    for (long long kilobytes; file >> key >> kilobytes && std::getline(file, unit);)
        if (key == "MemAvailable:") return static_cast<int>(kilobytes / 1024);
    throw std::runtime_error("the system doesn't tell how much memory is free");
}

int App::UsedMemoryMB() {
    std::ifstream file("/proc/self/statm");
    long long all = 0, resident = 0;
    file >> all >> resident;
    return static_cast<int>(resident * sysconf(_SC_PAGESIZE) >> 20);
}

void App::AddOverlay(const void* owner, std::function<void()> draw) { Overlays::Add(owner, std::move(draw)); }
void App::RemoveOverlay(const void* owner) { Overlays::Remove(owner); }
