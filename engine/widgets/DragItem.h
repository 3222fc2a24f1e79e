#pragma once
// Lets an object, or a copy of it, follow the finger. The copy is called name + "(Clone)", hangs beside the
// original, takes no taps, and is gone after the drag end handlers have run. What is dragged doesn't hide
// what lies below from Input::ObjectUnderPointer.
#include "engine/core/SceneObject.h"

class DragItem : public Component {
public:
    static void Describe(Description<DragItem>& type);

    CallbackList onDragStart;  // the copy exists when these run
    CallbackList onDragEnd;    // Target() tells what lies under the finger

    void SetDragsCopy(bool copy) { m_dragsCopy = copy; }
    bool IsInteractive() const { return m_interactive; }  // otherwise the object stays where it is
    void SetInteractive(bool interactive) { m_interactive = interactive; }
    bool WaitsForCode() const { return m_waits; }
    void SetWaitsForCode(bool waits) { m_waits = waits; }  // a drag only starts with StartDragging

    void StartDragging();  // while a finger is down; the drag start handlers of an EventTrigger are the place
    void CancelDragging();  // no drag end follows; two fingers, hiding and destroying the object do the same
    static bool CancelAll();  // for the back key; false when nothing was dragged
    bool IsDragged() const { return m_dragging; }
    Ref<SceneObject> Dragged() const { return m_dragged; }  // the copy, or the object itself
    Ref<SceneObject> Target() const { return m_target; }    // may be none

    static bool IsCarried(const SceneObject& object);   // dragged now, or part of what is
    static bool IsDragCopy(const SceneObject& object);  // a copy that follows a finger

protected:
    // By so many design units. Forms that are shown smaller have to divide them by their scale.
    virtual void Move(Vec2 units);
    void OnDestroy() override;

private:
    friend class WidgetEvents;
    void Drop(Ref<SceneObject> target);
    void EndDragging();

    Ref<SceneObject> m_dragged, m_target;
    bool m_dragsCopy = false, m_interactive = true, m_waits = false, m_dragging = false;
};

// Moves a whole window by its background, with the finger.
class DragWindow final : public Component {
public:
    static void Describe(Description<DragWindow>& type);
    Ref<SceneObject> target;   // itself unless set
    Vec2 factor{1, 1};         // 0,0 holds it
    bool springsBack = false;  // glides on after the finger is lifted, and comes back inside the screen

private:
    friend class WidgetEvents;
    void OnFrame() override;
    SceneObject& Target() const { return target ? *target : Object(); }
    void Hold() { m_springs = false; }
    void Drag(Vec2 world);
    void LetGo();

    Vec3 m_goal, m_at;  // where it glides to, and has got; put elsewhere meanwhile, it stays there
    Vec2 m_speed;       // in the world, in a second
    bool m_springs = false;
};
