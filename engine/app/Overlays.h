#pragma once
// The immediate-mode overlays of App, from Dear ImGui's side: its context, events and pictures.
#include <functional>
#include <memory>

class Texture;
struct Frame;
struct SDL_Window;
union SDL_Event;

namespace Overlays {

void Add(const void* owner, std::function<void()> draw);
void Remove(const void* owner);
// What stands for a picture in Dear ImGui's calls, for this frame.
void* PictureId(std::shared_ptr<Texture> picture);
bool Take(const SDL_Event& event);  // true when it was for an overlay
void Draw(Frame& frame, SDL_Window* window);
void End();  // before the window goes

}  // namespace Overlays
