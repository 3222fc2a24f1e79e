/*
 * Turns what one pointer does into calls on the widgets and triggers of the object it pressed.
 * Press notes that object and what around it can be dragged, Move tells holding from dragging, and
 * Release ends the drag or goes on to Tap, so Press has to come first. The objects share the
 * record of the last tap, of changed objects and of news, by which a press slips or a tap on
 * something that spends is held back. Components are mostly looked up anew before each use, since
 * a handler may have removed them.
 */
#include "engine/input/WidgetEvents.h"

#include <algorithm>
#include <utility>

#include "engine/core/World.h"
#include "engine/draw/Screen.h"
#include "engine/input/Collider.h"
#include "engine/input/EventTrigger.h"
#include "engine/input/Input.h"
#include "engine/text/TextList.h"
#include "engine/widgets/Bars.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/DragItem.h"
#include "engine/widgets/PopupList.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/TextInput.h"
#include "engine/widgets/Toggle.h"
#include "engine/widgets/Tween.h"

namespace {

// A press becomes a drag after so many design units. Fingers are less steady and have Input::kFingerSlack.
constexpr float kMouseSlack = 6;
// kSeries also stands for "no tap before": PauseAt gives it back when nothing goes on, and
// IsEvenPace refuses it.
constexpr double kDoubleTap = 0.4, kSeries = 1, kReading = 0.3;  // seconds
constexpr double kNoticing = 0.5;  // who waits longer may have seen that a tap did nothing, and repeats it
// A pause that is so many times as long as another is at another pace. Slow drawing makes 1:2 of equal ones.
constexpr double kUneven = 2.1;
// Holding gives the first click after 0.5 s and then one every 0.08 s. From the 21st on the gap is
// 0.08 * 20 / n, so the 40th is followed by only 0.04 s.
constexpr double kUntilRepeat = 0.5, kRepeat = 0.08;
constexpr int kSteady = 20;                        // clicks of a held button before they come ever faster
constexpr float kWheelStep = 40, kSamePlace = 20;  // design units

// Release and the destructor clear it, so that Carry doesn't reach a pointer that has ended.
WidgetEvents* g_current = nullptr;  // handled now, or last
Ref<SceneObject> g_hovered;

// The starting values are those of a tap long past: even at time 0 it is 1 s old, more than
// kDoubleTap, so the first press is compared with nothing.
struct LastTap {
    double time = -kSeries;
    double pause = kSeries;  // before it, see PauseAt
    Vec2 pixels;
    Ref<SceneObject> object;
    bool clicked = false;     // something that takes clicks
    bool isDoubtful = false;  // so it wasn't handed on
    bool wasRefused = false;  // it came too early, see LetTapAgain
    bool isSecond = false;    // of a double tap
    bool IsRecent() const { return World::RealTime() - time < kDoubleTap; }
};
LastTap g_last;

struct Change {
    Ref<SceneObject> object;
    double time;
};
std::vector<Change> g_changes;  // the last one of each object that means something new from time to time
double g_lastNews = -kReading;  // for all that spends

// The component only if it is there and enabled. An empty object gives nothing too, so callers
// needn't test m_object first.
template <class T>
Ref<T> Part(Ref<SceneObject> object) {
    const Ref<T> part = object ? object->Get<T>() : nullptr;
    return part && part->Enabled() ? part : nullptr;
}

bool Spends(Ref<SceneObject> object) {
    const auto collider = Part<Collider>(object);
    return collider && collider->Spends();
}

// Without an entry the answer lies kReading before time 0, so that "now < LastChange + kReading"
// is false from the very start.
double LastChange(Ref<SceneObject> object) {
    const auto change = std::ranges::find(g_changes, object, &Change::object);
    return object && change != g_changes.end() ? change->time : -kReading;
}

// How long ago the last tap was, if one there goes on with it; else too long to do so.
double PauseAt(Ref<SceneObject> object) {
    // A change after the last tap breaks the link: the object means something else by now, so the
    // next tap counts as a first one.
    const bool follows =
        object && object == g_last.object && !g_last.wasRefused && LastChange(object) < g_last.time;
    return follows ? World::RealTime() - g_last.time : kSeries;
}

// Nobody taps three times at an even pace by accident.
bool IsEvenPace(double pause, double former) {
    // Pauses of 0.3 and 0.5 s are even, since 0.5 < 2.1 * 0.3 = 0.63; 0.2 and 0.5 are not, since
    // 2.1 * 0.2 = 0.42. A first or second tap never passes, because one of its two pauses is
    // kSeries.
    const auto [quick, slow] = std::minmax(pause, former);
    return slow < kSeries && slow < kUneven * quick;
}

void Tell(Ref<SceneObject> object, CallbackList EventTrigger::* list) {
    if (const auto trigger = Part<EventTrigger>(object)) (*trigger.*list)();
}

bool TakesClicks(Ref<SceneObject> object) {
    const auto trigger = Part<EventTrigger>(object);
    return Part<Button>(object) || Part<Toggle>(object) || (trigger && !trigger->onClick.Empty());
}

void SetLook(Ref<SceneObject> object, Button::Look look) {
    if (const auto button = Part<Button>(object)) button->SetLook(look);
}

// Pixels count downwards and units upwards, hence the minus. With a height of 640 units on 1280
// pixels, 10 pixels down become -5 units.
Vec2 ToUnits(Vec2 pixels) {
    const float scale = static_cast<float>(Screen::Height()) / static_cast<float>(Screen::PixelHeight());
    return {pixels.x * scale, -pixels.y * scale};
}

}  // namespace

WidgetEvents::~WidgetEvents() {
    if (g_current == this) g_current = nullptr;
}

void WidgetEvents::Press(Ref<SceneObject> object) {
    g_current = this;
    m_object = object;
    if (!object) return;
    // Climbs from the object itself and stops at the first level with either, so a list inside a
    // window is dragged without the window.
    for (const SceneObject* at = object.Get(); at && !m_list && !m_window; at = at->Parent().Get()) {
        m_list = at->Get<ScrollView>();
        m_window = at->Get<DragWindow>();
    }
    if (m_list) m_list->Hold();
    if (m_window) m_window->Hold();
    m_slider = object->GetAbove<Slider>();
    m_nextClick = World::RealTime() + kUntilRepeat;
    // A press that slips is only noted here. BeginPress then waits for Move, and until then
    // neither the look nor onPress shows it.
    m_slips = Slips(object, Input::Pointer());
    if (!m_slips) BeginPress();
}

// m_begun is taken here and not in Press, as Release and Tap compare it with the last change and
// the last news: a slipped press that was held long enough counts from when it took effect.
void WidgetEvents::BeginPress() {
    m_slips = false;
    m_begun = World::RealTime();
    if (Part<TextInput>(m_object)) Input::Select(m_object);
    SetLook(m_object, Button::Look::Pressed);
    if (m_slider) m_slider->FollowPointer();
    Tell(m_object, &EventTrigger::onPress);
}

void WidgetEvents::Move(Vec2 pixels) {
    g_current = this;
    m_way += pixels;
    if (!m_dragging) {
        const bool moves = ToUnits(m_way).Length() >= (m_pointer < 0 ? kMouseSlack : Input::kFingerSlack);
        // Who holds it has to see what it means by now, too.
        if (m_slips) m_nextClick = std::max(m_nextClick, LastChange(m_object) + kReading);
        // A slipped press takes effect by being dragged or by being held until m_nextClick. If it
        // is lifted earlier, m_slips stays set and Release neither taps nor tells onRelease.
        if (m_slips && (moves || World::RealTime() >= m_nextClick)) BeginPress();
        if (!moves) return Repeat();
        StartDrag();
        pixels = m_way;  // so that what is dragged stays under the finger
    }
    if (HasDropped()) return;
    // HasDropped was false, so a pointer that carries still has its m_item here. A second finger
    // or button ends the carrying, as does an item that is hidden.
    if (m_carries && (Input::TouchCount() > 1 || !m_item->Active() || !m_item->Dragged())) {
        m_item->CancelDragging();
        return ChangeOver(nullptr);
    }
    if (pixels == Vec2()) return;
    // The height of the screen is 2 world units: with a height of 640, 320 units are 1. The item
    // and onDrag get design units, the list and the window world units.
    const Vec2 units = ToUnits(pixels), world = units * (2.0f / static_cast<float>(Screen::Height()));
    if (m_carries)
        m_item->Move(units);
    else if (m_slider)
        m_slider->FollowPointer();
    else if (m_list)
        m_list->Drag(world);
    else if (m_window)
        m_window->Drag(world);
    ChangeOver(Input::ObjectUnderPointer());
    if (const auto trigger = Part<EventTrigger>(m_object)) trigger->onDrag(units);
}

// Until the button has gone, or a click has opened something over it.
void WidgetEvents::Repeat() {
    const auto button = Part<Button>(m_object);
    if (!button || !button->repeats || !button->IsEnabled() || World::RealTime() < m_nextClick ||
        Input::ObjectUnderPointer() != m_object)
        return;
    // Set before onClick, which may destroy the button. Counting m_repeats also keeps Release from
    // adding a tap to the clicks already made.
    m_nextClick = World::RealTime() + kRepeat * kSteady / std::max(kSteady, ++m_repeats);
    button->onClick();
}

void WidgetEvents::StartDrag() {
    m_dragging = true;
    if (!m_object) return;
    SetLook(m_object, Button::Look::Normal);
    if (const auto item = Part<DragItem>(m_object); item && !item->WaitsForCode()) item->StartDragging();
    Tell(m_object, &EventTrigger::onDragStart);
    const auto trigger = Part<EventTrigger>(m_object);
    // These have a use of their own for drags.
    if ((trigger && !trigger->onDrag.Empty()) || Part<TextInput>(m_object)) {
        // Move then no longer scrolls or shifts what lies around the object.
        m_list = nullptr;
        m_window = nullptr;
    }
}

// Setting m_dragging as well makes Move skip the slack and StartDrag, so the item follows from the
// next movement on.
bool WidgetEvents::Carry(DragItem& item) {
    if (!g_current) return false;
    g_current->m_dragging = g_current->m_carries = true;
    g_current->m_item = &item;
    return true;
}

// Also true when the item has been destroyed; false for a pointer that carries nothing.
bool WidgetEvents::HasDropped() const { return m_carries && !(m_item && m_item->IsDragged()); }

// m_over is replaced before the handlers run, and the old object hears onDragOut before the new
// one hears onDragOver.
void WidgetEvents::ChangeOver(Ref<SceneObject> object) {
    if (object == m_over) return;
    Tell(std::exchange(m_over, object), &EventTrigger::onDragOut);
    Tell(object, &EventTrigger::onDragOver);
}

void WidgetEvents::Release(bool isMeant) {
    g_current = this;
    if (!isMeant && m_carries && m_item) m_item->CancelDragging();
    // Looked up before the lists let go and any handler runs, since these may move things; the
    // drop and the tap both go by where the pointer was lifted.
    const auto under = Input::ObjectUnderPointer();
    if (m_list) m_list->LetGo();
    if (m_window) m_window->LetGo();
    if (m_dragging) {
        ChangeOver(nullptr);
        if (!HasDropped()) {
            if (m_carries) m_item->Drop(under);
            Tell(m_object, &EventTrigger::onDragEnd);
            // Tested again, because Drop or onDragEnd may have destroyed the item.
            if (m_item) m_item->EndDragging();
        }
    }
    SetLook(m_object, m_object == g_hovered ? Button::Look::Hover : Button::Look::Normal);
    if (!m_slips) Tell(m_object, &EventTrigger::onRelease);
    // An object that changed during the press, even in its own onRelease, gets no tap: the press
    // was meant for what it was before.
    const bool isStillMeant = isMeant && !m_slips && LastChange(m_object) < m_begun;
    if (isStillMeant && !m_dragging && !m_repeats && under == m_object) Tap();
    g_current = nullptr;
}

// On something that spends, taps at 0, 0.3 and 0.6 s go like this: the first clicks; the second is
// quick, so it is doubtful and doesn't; the third is at an even pace and clicks twice. Three taps
// make three clicks.
void WidgetEvents::Tap() {
    const double pause = PauseAt(m_object);
    const bool isInSeries = IsEvenPace(pause, g_last.pause);        // the third tap, or a later one
    const bool isQuick = pause < kDoubleTap && !g_last.isDoubtful;  // after one that counted
    const bool isUnread = m_begun < g_lastNews + kReading;
    const bool isDoubtful = Spends(m_object) && !isInSeries && (isQuick || isUnread);
    const bool makesUp = isInSeries && g_last.isDoubtful && pause < kNoticing;
    // All that depends on the former tap has been worked out above. The new record stands before
    // any handler runs, so that LetTapAgain or LastTapped called from one concerns this tap.
    g_last = {.time = World::RealTime(),
              .pause = pause,
              .pixels = Input::Pointer(),
              .object = m_object,
              .clicked = TakesClicks(m_object),
              .isDoubtful = isDoubtful,
              .isSecond = isQuick && !g_last.isSecond};
    Input::Select(m_object);
    if (Part<Button>(m_object) || Part<Toggle>(m_object)) Button::PlayClickSound();
    if (const auto toggle = Part<Toggle>(m_object)) toggle->Tap();
    if (const auto popup = Part<PopupList>(m_object)) popup->IsOpen() ? popup->Close() : popup->Open();
    if (const auto tweens = Part<TweenOnClick>(m_object)) tweens->Play();
    if (!isDoubtful) Click();
    // The first click may have opened something over the object or removed it; then the missing
    // one isn't made up for.
    if (makesUp && Input::ObjectUnderPointer() == m_object) Click();
    if (IsSecondTap()) Tell(m_object, &EventTrigger::onDoubleClick);
}

// The button runs before the trigger, which is looked up afterwards and stays silent if the
// button's handler has removed or disabled it.
void WidgetEvents::Click() {
    if (const auto button = Part<Button>(m_object); button && button->IsEnabled()) button->onClick();
    Tell(m_object, &EventTrigger::onClick);
}

void WidgetEvents::LetRead(Ref<SceneObject> object) {
    // Keeps one entry for each object and drops those whose object has gone, so the list doesn't
    // grow without end.
    std::erase_if(g_changes, [&](const Change& one) { return !one.object || one.object == object; });
    if (object) g_changes.push_back({object, World::RealTime()});
}

void WidgetEvents::LetNewsBeRead() { g_lastNews = World::RealTime(); }

bool WidgetEvents::Slips(Ref<SceneObject> object, Vec2 pixels) {
    // After a change at 10.0 s, a press at 10.2 s slips and one at 10.4 s doesn't.
    if (World::RealTime() < LastChange(object) + kReading) return true;
    if (object == g_last.object || g_last.wasRefused || !(g_last.clicked || TakesClicks(object)) ||
        !g_last.IsRecent() || ToUnits(pixels - g_last.pixels).Length() >= kSamePlace)
        return false;
    // If the first tap's object still lies there, the finger merely went to a neighbour on
    // purpose. A first tap on nothing counts as gone, so what has just appeared there is covered
    // too.
    return !g_last.object || Input::ObjectAtPixels(g_last.pixels) != g_last.object;
}

bool WidgetEvents::IsTooSoon(Ref<SceneObject> object, Vec2 pixels) {
    return Slips(object, pixels) ||
           (Spends(object) && (PauseAt(object) < kDoubleTap || World::RealTime() < g_lastNews + kReading));
}

bool WidgetEvents::IsSecondTap() { return g_last.isSecond; }

Ref<SceneObject> WidgetEvents::LastTapped() { return g_last.object; }

// Makes PauseAt start afresh and Slips ignore the last tap. It holds for one tap, as the next one
// replaces g_last.
void WidgetEvents::LetTapAgain() { g_last.wasRefused = true; }

void WidgetEvents::ForgetTaps() {
    g_last = {};
    g_changes.clear();
    g_lastNews = -kReading;
}

// g_hovered is replaced before any handler runs; Release reads it to choose the look of a button
// that is let go.
void WidgetEvents::Hover(Ref<SceneObject> object) {
    if (object == g_hovered) return;
    const auto left = std::exchange(g_hovered, object);
    SetLook(left, Button::Look::Normal);
    Tell(left, &EventTrigger::onHoverOut);
    SetLook(object, Button::Look::Hover);
    Tell(object, &EventTrigger::onHoverOver);
}

// The nearest enabled text or list at or above the object takes the whole turn. Three lines scroll
// a list by -120 units.
void WidgetEvents::Wheel(Ref<SceneObject> object, float lines) {
    for (; object; object = object->Parent()) {
        if (const auto text = Part<TextList>(object)) return text->ScrollLines(-lines);
        if (const auto list = Part<ScrollView>(object)) return list->Scroll(Vec2{0, -lines * kWheelStep});
    }
}

void WidgetEvents::TellSelected(Ref<SceneObject> object, bool isSelected) {
    // Looked up without Part, so that a disabled input hears about its focus too; the trigger is
    // told only while enabled.
    if (const auto input = object ? object->Get<TextInput>() : nullptr) input->ChangeFocus(isSelected);
    Tell(object, isSelected ? &EventTrigger::onSelect : &EventTrigger::onDeselect);
}
