#pragma once
// What happens to an object with a Collider. Handlers that need the object are bound with it.
// Order of a drag: press, drag start, drags, drag end, release. A press that became a drag gives no click.
#include "engine/core/SceneObject.h"

class EventTrigger final : public Component {
public:
    static void Describe(Description<EventTrigger>& type);

    CallbackList onPress, onRelease;  // the release comes also when the finger has left the object
    CallbackList onClick, onDoubleClick;
    CallbackList onDragStart, onDragEnd;
    ActionList<Vec2> onDrag;               // by how much, in design units
    CallbackList onDragOver, onDragOut;    // a pressed pointer came over this object or left it
    CallbackList onHoverOver, onHoverOut;  // a mouse without a button down
    CallbackList onSelect, onDeselect;

    void ClearAll();
};
