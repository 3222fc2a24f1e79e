/*
 * Names the handler lists for the type description and empties them on request. Neither method
 * finds lists by itself, so a further one needs its place in both.
 */
#include "engine/input/EventTrigger.h"

static const TypeName<EventTrigger> kName;

void EventTrigger::Describe(Description<EventTrigger>& type) {
    type.Field("press", &EventTrigger::onPress);
    type.Field("release", &EventTrigger::onRelease);
    type.Field("click", &EventTrigger::onClick);
    type.Field("double-click", &EventTrigger::onDoubleClick);
    type.Field("drag-start", &EventTrigger::onDragStart);
    type.Field("drag", &EventTrigger::onDrag);
    type.Field("drag-end", &EventTrigger::onDragEnd);
    type.Field("drag-over", &EventTrigger::onDragOver);
    type.Field("drag-out", &EventTrigger::onDragOut);
    type.Field("hover-over", &EventTrigger::onHoverOver);
    type.Field("hover-out", &EventTrigger::onHoverOut);
    type.Field("select", &EventTrigger::onSelect);
    type.Field("deselect", &EventTrigger::onDeselect);
}

void EventTrigger::ClearAll() {
    // These share the type CallbackList and so fit in one loop; onDrag passes a Vec2 and is
    // cleared by itself below.
    for (CallbackList* list : {&onPress, &onRelease, &onClick, &onDoubleClick, &onDragStart, &onDragEnd,
                               &onDragOver, &onDragOut, &onHoverOver, &onHoverOut, &onSelect, &onDeselect})
        list->Clear();
    onDrag.Clear();
}
