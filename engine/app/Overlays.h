#pragma once
// The immediate-mode overlays of App, from Dear ImGui's side: its context, events and pictures.
#include <functional>

struct Frame;
struct SDL_Window;
union SDL_Event;

namespace Overlays {

void Add(const void* owner, std::function<void()> draw);
void Remove(const void* owner);
bool Take(const SDL_Event& event);  // true when it was for an overlay
void Draw(Frame& frame, SDL_Window* window);
void End();  // before the window goes

}  // namespace Overlays
