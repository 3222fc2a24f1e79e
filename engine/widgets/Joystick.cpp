/*
 * Turns the place of one finger into an axis and tells listeners when it leaves the middle,
 * changes and returns. Each frame OnFrame finds the finger that holds the stick, measures it from
 * the object's middle in units of the radius and hands the result to Push. Push alone changes the
 * axis, moves the thumb and fires start, move and end. Letting go runs through SetHeld, so a
 * lifted finger and a disabled component both end with a centred axis.
 */
#include "engine/widgets/Joystick.h"

#include <algorithm>

#include "engine/draw/Screen.h"
#include "engine/draw/Widget.h"
#include "engine/input/Input.h"

static const TypeName<Joystick> kName;

void Joystick::Describe(Description<Joystick>& type) {
    type.Field("radius", &Joystick::m_radius);
    type.Field("dead-zone", &Joystick::m_deadZone);
    type.Field("move-start", &Joystick::onMoveStart);
    type.Field("move", &Joystick::onMove);
    type.Field("holding", &Joystick::onHolding);
    type.Field("move-end", &Joystick::onMoveEnd);
}

void Joystick::SetHeld(bool held) {
    const auto touches = Input::Touches();
    const auto down = std::find_if(touches.begin(), touches.end(), [](const Input::Touch& touch) {
        return touch.phase != Input::Phase::Ended;
    });
    m_held = held && down != touches.end();
    if (m_held)
        m_pointer = down->id;
    else
        Push({});
}

void Joystick::OnDisable() { SetHeld(false); }

void Joystick::OnFrame() {
    const Input::Touch* finger = nullptr;
    for (const Input::Touch& touch : Input::Touches()) {
        // A held stick follows its finger by id, wherever that goes; a free one takes only a touch
        // that begins on it, so a finger sliding in does not grab it.
        const bool isMine =
            m_held ? touch.id == m_pointer
                   : touch.phase == Input::Phase::Began && touch.object && touch.object->IsBelow(Object());
        if (isMine && touch.phase != Input::Phase::Ended) finger = &touch;
    }
    if (!finger) {
        if (m_held) SetHeld(false);
        return;
    }
    m_held = true;
    m_pointer = finger->id;
    Vec2 axis = Object().FromWorld(Screen::PixelsToWorld(finger->pixels)) / Radius();
    // With a radius of 50, a finger 80 units out gives 1.6 and is cut to 1, one at 30 gives 0.6,
    // and one at 4 gives 0.08, which the default dead zone turns into zero.
    if (const float length = axis.Length(); length > 1)
        axis = axis / length;
    else if (length < m_deadZone)
        axis = {};
    Push(axis);
    if (m_axis != Vec2()) onHolding(this);
}

float Joystick::Radius() const {
    if (m_radius > 0) return m_radius;
    const auto widget = Get<Widget>();
    return widget && widget->Width() > 0 ? static_cast<float>(widget->Width()) / 2 : 50;
}

void Joystick::Push(Vec2 axis) {
    if (axis == m_axis) return;
    const bool wasPushed = m_axis != Vec2(), isPushed = axis != Vec2();
    // Set before the events, so that their handlers already read the new axis.
    m_axis = axis;
    if (const auto thumb = Object().Child("Thumb"))
        thumb->SetPosition({axis * Radius(), thumb->Position().z});
    if (isPushed && !wasPushed) onMoveStart(this);
    if (isPushed)
        onMove(this);
    else
        onMoveEnd(this);
}
