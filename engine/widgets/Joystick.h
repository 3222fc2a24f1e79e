#pragma once
// A stick on the screen: a finger on it, or one that is down when code holds it, pushes its child "Thumb"
// away from the middle and thereby the axis.
#include "engine/core/SceneObject.h"

class Joystick final : public Component {
public:
    static void Describe(Description<Joystick>& type);

    ActionList<Ref<Joystick>> onMoveStart;  // it leaves the middle
    ActionList<Ref<Joystick>> onMove;       // the axis has changed
    ActionList<Ref<Joystick>> onHolding;    // on every frame between start and end
    ActionList<Ref<Joystick>> onMoveEnd;

    const Vec2& Axis() const { return m_axis; }  // -1..1 each, x to the right, y upwards; never longer than 1
    bool IsHeld() const { return m_held; }
    // By code: the stick follows the finger that is down, wherever that is, until it is lifted.
    void SetHeld(bool held);
    void SetWorldPosition(Vec2 place) { Object().SetWorldPosition({place, Object().WorldPosition().z}); }

private:
    void OnFrame() override;
    void OnDisable() override;
    void Push(Vec2 axis);
    float Radius() const;

    float m_radius = 0;  // in units, in which the axis becomes 1; half the width of its widget unless set
    float m_deadZone = 0.1f;
    Vec2 m_axis;
    int m_pointer = 0;
    bool m_held = false;
};
