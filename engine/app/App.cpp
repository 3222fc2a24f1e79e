#include "engine/app/App.h"

#include <unistd.h>

#include <fstream>
#include <stdexcept>
#include <vector>

#include "engine/draw/Renderer.h"
#include "engine/draw/Screen.h"
#include "engine/input/Input.h"
#include "engine/resource/Resources.h"
#include "engine/sound/Sound.h"
#include "engine/web/WebRequest.h"

namespace {

struct Overlay {
    const void* owner;
    std::function<void()> draw;
};
std::vector<Overlay> g_overlays;
std::string g_clipboard;
bool g_quits = false;
int g_status = 0;

}  // namespace

struct App::Private {
    World world;
};

App::App(Options options) : m_private(std::make_unique<Private>()) {
    g_quits = false;
    g_status = 0;
    Screen::SetPixelSize(options.width, options.height);
}

App::~App() { m_private->world.Quit(); }

int App::Run() {
    while (!g_quits) Step();
    return g_status;
}

void App::Step(int frames) {
    for (int i = 0; i < frames; ++i) {
        Input::BeginFrame();
        Web::BeginFrame();
        Sounds::BeginFrame();
        SceneLoader::BeginFrame();
        m_private->world.Step();
    }
}

void App::DrawFrame() {}
bool App::SavePicture(const std::string&) { return false; }

void App::Quit(int status) {
    g_quits = true;
    g_status = status;
}

bool App::IsQuitting() { return g_quits; }

void App::SetClipboard(const std::string& text) { g_clipboard = text; }
std::string App::Clipboard() { return g_clipboard; }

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

void App::AddOverlay(const void* owner, std::function<void()> draw) {
    RemoveOverlay(owner);
    g_overlays.push_back({owner, std::move(draw)});
}

void App::RemoveOverlay(const void* owner) {
    std::erase_if(g_overlays, [&](const Overlay& overlay) { return overlay.owner == owner; });
}
