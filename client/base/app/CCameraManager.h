#pragma once
// Lets the camera follow a figure over the map, as far as the map reaches. The forms go with it. A component
// of the object "Map".
#include "engine/core/SceneObject.h"

class CCameraManager final : public Component {
public:
    // The figure's parent is the map's drawing root;
    // `ground` is the map in its points: its top left corner is 0,0.
    void AdjCamera(const SceneObject& figure, const Rect& ground);
};
