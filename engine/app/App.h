#pragma once
// The program's frame: window, input, logic in steps of 1/60 s, drawing. Tests drive it by hand with Step.
#include <functional>
#include <memory>
#include <string>

#include "engine/core/World.h"

class App {
public:
    struct Options {
        std::string title = "Client";
        int width = 1280, height = 720;
        enum class Display { Window, Offscreen, None } display = Display::Window;  // None draws nothing
        std::string icon;  // a picture of the resources
    };
    // Throws std::runtime_error, which tells the player what is missing, when there is no display that works.
    explicit App(Options options);
    ~App();

    int Run();        // until Quit; the exit status
    void RunFrame();  // once round: waits until a step is due, takes what the player did, steps, draws
    void Step(int frames = 1);
    void DrawFrame();                           // does nothing without a display
    bool SavePicture(const std::string& path);  // what is to be seen now, as a PNG file
    bool IsWatched() const;                     // there is a window

    static void Quit(int status = 0);
    static bool IsQuitting();
    static bool IsLate();  // other steps come before the next picture, so what can wait does
    static void SetClipboard(const std::string& text);
    static std::string Clipboard();
    static int FreeMemoryMB();  // throws std::runtime_error when the system doesn't tell
    static int UsedMemoryMB();

    // Immediate-mode overlays (Dear ImGui), drawn over everything while there is a display.
    static void AddOverlay(const void* owner, std::function<void()> draw);
    static void RemoveOverlay(const void* owner);

private:
    struct Private;
    std::unique_ptr<Private> m_private;
};
