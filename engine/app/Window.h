#pragma once
// The window of the desktop, or an unseen one,
// with a graphics context; it hands what the player does to Input.
#include <string>

#include "engine/core/Math.h"
#include "engine/core/Ref.h"

class TextInput;
class Texture;
struct SDL_Window;
union SDL_Event;

class Window {
public:
    // Throws std::runtime_error, which tells the player what is missing.
    Window(const std::string& title, int width, int height, bool isShown);
    ~Window();

    void TakeEvents();
    void SetIcon(const Texture& picture);
    bool IsVisible() const;
    bool WantsPicture() const;  // what it showed is lost
    void Present();
    void FollowDesktop(bool follows);  // whether each picture waits until the desktop takes it
    SDL_Window* Handle() const { return m_window; }

private:
    [[noreturn]] void Fail(const char* what);
    void Close();
    void Take(const SDL_Event& event);
    void FollowSize();
    void FollowTextInput();
    void FollowLostButton();

    SDL_Window* m_window = nullptr;
    void* m_context = nullptr;
    Ref<TextInput> m_input;  // in which the player writes
    Rect m_inputPlace;       // in points of the desktop
    bool m_hasLostButton = false;
    bool m_isShortcut = false;  // the key that was pressed last
    bool m_wantsPicture = true, m_followsDesktop = true;
};
