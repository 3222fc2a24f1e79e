#pragma once
// Where an object stands from the back to the front of the picture; taps ask from the greatest down.
#include <compare>
#include <cstdint>

class SceneObject;

struct DrawOrder {
    int stage = 0, panel = 0;
    uint32_t panelMade = 0;
    int widget = 0;
    uint32_t widgetMade = 0;
    auto operator<=>(const DrawOrder&) const = default;

    // Of the object's own widget; without one, of the rearmost shown widget below it.
    static DrawOrder Of(const SceneObject& object);
};
