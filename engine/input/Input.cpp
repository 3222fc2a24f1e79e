/*
 * Turns what was fed since the last frame into touches, keys and text for this one, and hands the
 * touches to the objects under them. The Feed methods only store; BeginFrame takes the stored
 * input over, drops an inactive selection, brings the touches up to date and passes each to
 * HandOut, then sees to hovering and the wheel. One shared state holds it all, so BeginFrame must
 * run before fed input shows in the queries.
 */
#include "engine/input/Input.h"

#include <algorithm>
#include <list>
#include <utility>

#include "engine/core/World.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/input/Collider.h"
#include "engine/input/EventTrigger.h"
#include "engine/input/WidgetEvents.h"

namespace {

constexpr int kMouse = -1;  // lower ones are its further buttons: they count as touches, but press nothing

struct Fed {
    int id;
    Input::Phase phase;
    Vec2 pixels;
    bool isMeant;
};

// A pointer that has pressed something, or nothing.
struct Press {
    explicit Press(int id) : events(id) {}
    WidgetEvents events;
    Ref<Camera> camera;  // that shows what it pressed
};

// What begins with fed gathers between frames; keys, typed, composing and touches are what the
// current frame sees.
struct State {
    std::vector<Fed> fed;
    std::vector<Input::KeyEvent> fedKeys, keys;
    std::string fedText, typed, fedComposing, composing;
    float fedWheel = 0;

    std::vector<Input::Touch> touches;
    std::list<Press> presses;  // handlers may start a drag, so the addresses stay
    Vec2 pixels, world;
    bool hovers = false;  // there is a mouse
    bool hasMoved = false;
    Ref<SceneObject> selected;
};
State g;

struct Sight {
    Ref<SceneObject> object;
    Ref<Camera> camera;
};

// What the cameras show there; the one that is drawn last lies in front.
Sight Look(Vec2 pixels) {
    const auto cameras = Camera::InOrder();
    for (auto camera = cameras.rbegin(); camera != cameras.rend(); ++camera) {
        bool isShut = false;
        const auto object = Collider::Topmost((*camera)->PixelsToWorld(pixels), &isShut);
        // A shut point ends the search as well, so a tap on a disabled button doesn't reach a
        // camera behind.
        if (object || isShut) return {object, *camera};
    }
    return {nullptr, Camera::Main()};
}

void PointTo(Vec2 pixels, const Ref<Camera>& camera) {
    g.pixels = pixels;
    g.world = camera ? camera->PixelsToWorld(pixels) : Screen::PixelsToWorld(pixels);
}

// Brings the touches up to date. A pointer that goes down or up does nothing else in that frame, so that
// nobody misses a quick tap; the rest waits for the next one.
void TakeFed() {
    // An ended touch stays for the rest of its frame, so that queries can see it, and goes at the
    // start of the next.
    std::erase_if(g.touches, [](const auto& touch) { return touch.phase == Input::Phase::Ended; });
    for (auto& touch : g.touches) {
        touch.phase = Input::Phase::Still;
        touch.moved = {};
    }
    g.hasMoved = false;
    std::vector<Fed> waiting;
    for (const Fed& event : std::exchange(g.fed, {})) {
        const auto touch =
            std::find_if(g.touches.begin(), g.touches.end(), [&](auto& t) { return t.id == event.id; });
        if (touch == g.touches.end()) {
            if (event.phase == Input::Phase::Began) {
                g.touches.push_back({event.id, Input::Phase::Began, event.pixels, {}, {}});
            } else if (event.id == kMouse && event.phase == Input::Phase::Moved) {
                PointTo(event.pixels, nullptr);
                g.hovers = g.hasMoved = true;
            }
        } else if (touch->phase == Input::Phase::Began || touch->phase == Input::Phase::Ended) {
            // Down and up fed together give Began in this frame and Ended in the next. Two such
            // taps of one pointer take four frames.
            waiting.push_back(event);
        } else if (event.phase != Input::Phase::Began) {
            // Moves add up within a frame: from 10 to 14 and on to 20 makes 4 + 6 = 10.
            touch->moved += event.pixels - touch->pixels;
            touch->pixels = event.pixels;
            touch->phase = event.phase == Input::Phase::Ended ? Input::Phase::Ended : Input::Phase::Moved;
            touch->isMeant = event.isMeant;
        }
    }
    // They go to the front, so that each pointer's events keep their order.
    g.fed.insert(g.fed.begin(), waiting.begin(), waiting.end());
}

void HandOut(size_t index) {
    const Input::Touch touch = g.touches[index];
    if (touch.id < kMouse) return;
    if (touch.phase == Input::Phase::Began) {
        Press& press = g.presses.emplace_back(touch.id);
        const auto [object, camera] = Look(touch.pixels);
        press.camera = camera;
        // This and the pointer are set before the press goes out, so that Pressed and Pointer can
        // already answer in its handlers.
        g.touches[index].object = object;
        PointTo(touch.pixels, camera);
        Log::Guard("a press", [&] { press.events.Press(object); });
        return;
    }
    const auto press = std::find_if(g.presses.begin(), g.presses.end(),
                                    [&](const Press& p) { return p.events.Pointer() == touch.id; });
    if (press == g.presses.end()) return;
    // Measured by the camera that showed the pressed object, even when the pointer now lies over
    // another one's picture.
    PointTo(touch.pixels, press->camera);
    // Runs in frames without movement too, with a distance of zero, and before a release, so that
    // the last distance isn't lost.
    Log::Guard("a drag", [&] { press->events.Move(touch.moved); });
    if (touch.phase != Input::Phase::Ended) return;
    Log::Guard("a release", [&] { press->events.Release(touch.isMeant); });
    g.presses.erase(press);
}

}  // namespace

void Input::BeginFrame() {
    g.keys = std::exchange(g.fedKeys, {});
    g.typed = std::exchange(g.fedText, {});
    // Copied, not taken: a composition holds until the next one is fed, while typed text counts
    // for one frame.
    g.composing = g.fedComposing;
    if (g.selected && !g.selected->IsActive()) Select(nullptr);
    TakeFed();
    for (size_t i = 0; i < g.touches.size(); ++i) HandOut(i);

    // Things also move under a mouse that stands still, but nobody notices a few frames.
    const bool looksAgain = g.hasMoved || World::FrameCount() % 8 == 0;
    if (g.hovers && g.touches.empty() && looksAgain) WidgetEvents::Hover(ObjectUnderPointer());
    // Lines fed between two frames are summed, so 2 and -2 cancel out and nobody hears of them.
    if (const float lines = std::exchange(g.fedWheel, 0.0f); lines != 0)
        Log::Guard("the wheel", [&] { WidgetEvents::Wheel(ObjectUnderPointer(), lines); });
}

void Input::Reset() {
    g = {};
    // Taps are remembered over there, out of reach of the state cleared above.
    WidgetEvents::ForgetTaps();
}

std::span<const Input::Touch> Input::Touches() { return g.touches; }
int Input::TouchCount() { return static_cast<int>(g.touches.size()); }
// Asks the front touch, which came first of those held. A second finger that goes down meanwhile
// doesn't count.
bool Input::PressedNow() { return !g.touches.empty() && g.touches.front().phase == Phase::Began; }
bool Input::ReleasedNow() { return !g.touches.empty() && g.touches.front().phase == Phase::Ended; }
bool Input::LostNow() { return ReleasedNow() && !g.touches.front().isMeant; }
bool Input::IsSecondTap() { return WidgetEvents::IsSecondTap(); }
Vec2 Input::Pointer() { return g.pixels; }
Vec2 Input::PointerWorld() { return g.world; }
void Input::SetPointerWorld(Vec2 world) { g.world = world; }

Ref<SceneObject> Input::ObjectAt(Vec2 worldPoint) { return Collider::Topmost(worldPoint); }
Ref<SceneObject> Input::ObjectAtPixels(Vec2 pixels) { return Look(pixels).object; }
Ref<SceneObject> Input::ObjectUnderPointer() { return ObjectAtPixels(g.pixels); }
Ref<SceneObject> Input::Pressed() { return g.touches.empty() ? nullptr : g.touches.front().object; }

// The object may have turned inactive since BeginFrame last looked, so it is checked again.
Ref<SceneObject> Input::Selected() { return g.selected && g.selected->IsActive() ? g.selected : nullptr; }

void Input::Select(Ref<SceneObject> object) {
    if (object == g.selected) return;
    // The new selection is in place before the old one is told. A handler that selects something
    // else there changes it again, and then the second call is left out.
    WidgetEvents::TellSelected(std::exchange(g.selected, object), false);
    if (g.selected == object) WidgetEvents::TellSelected(object, true);
}

std::span<const Input::KeyEvent> Input::Keys() { return g.keys; }
bool Input::KeyReleased(Key key) {
    return std::any_of(g.keys.begin(), g.keys.end(),
                       [&](const KeyEvent& event) { return event.key == key && !event.down; });
}
const std::string& Input::Typed() { return g.typed; }
const std::string& Input::Composing() { return g.composing; }

void Input::FeedPointer(int id, Phase phase, Vec2 pixels, bool isMeant) {
    g.fed.push_back({id, phase, pixels, isMeant});
}
void Input::FeedKey(KeyEvent event) { g.fedKeys.push_back(event); }
void Input::FeedText(std::string_view text) { g.fedText += text; }
void Input::FeedComposition(std::string_view text) { g.fedComposing = text; }
void Input::FeedWheel(float lines) { g.fedWheel += lines; }
