#pragma once
// Fingers, the mouse and keys. Each press goes to one receiver: the topmost enabled Collider under it.
// Everything is handed out at the start of a frame, before any other hook.
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/SceneObject.h"

namespace Input {

// Design units by which a finger may miss what is meant, or slip on it.
inline constexpr float kFingerSlack = 14;

enum class Phase { Began, Moved, Still, Ended };
struct Touch {
    int id;  // 0 and up for fingers, -1 for the mouse; its further buttons go down from there
    Phase phase;
    Vec2 pixels;              // from the top left corner of the window
    Vec2 moved;               // since the last frame, in pixels
    Ref<SceneObject> object;  // that got the press
    bool isMeant = true;      // else its end, of which nobody told, neither taps nor drops
};

std::span<const Touch> Touches();  // of this frame
int TouchCount();                  // fingers or buttons that are down, with those lifted in this frame
bool PressedNow();                 // the first pointer went down in this frame
bool ReleasedNow();
bool LostNow();                    // the same, but nobody meant it: it neither taps nor drops
bool IsSecondTap();                // whether the last tap was the second of a double tap on one object
Vec2 Pointer();                    // where it is, or was last; pixels
Vec2 PointerWorld();               // the same in the world, kept after the finger is lifted
void SetPointerWorld(Vec2 world);  // as if it were there, until it moves; for what stands in for a finger

// The topmost object there that takes taps, or nothing. A dragged object is left out.
Ref<SceneObject> ObjectAt(Vec2 worldPoint);
Ref<SceneObject> ObjectAtPixels(Vec2 pixels);  // through all cameras, as a press finds it
Ref<SceneObject> ObjectUnderPointer();
Ref<SceneObject> Pressed();   // the object under the current press
Ref<SceneObject> Selected();  // the last one tapped; it gets typed text
void Select(Ref<SceneObject> object);

enum class Key { Back, Enter, Backspace, Delete, Left, Right, Up, Down, Home, End, Tab, A, C, V, X, Other };
struct KeyEvent {
    Key key;
    bool down, shift, control;
};
std::span<const KeyEvent> Keys();  // of this frame
bool KeyReleased(Key key);
const std::string& Typed();      // text entered in this frame
const std::string& Composing();  // what an input method has not settled yet

// What the window reports; the driver feeds the same functions, so that its taps go the way of a finger.
void FeedPointer(int id, Phase phase, Vec2 pixels, bool isMeant = true);
void FeedKey(KeyEvent event);
void FeedText(std::string_view text);
void FeedComposition(std::string_view text);
void FeedWheel(float lines);

void BeginFrame();  // hands out what was fed since the last frame
void Reset();

}  // namespace Input
