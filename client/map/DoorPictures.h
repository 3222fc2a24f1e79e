#pragma once
// The marks on the ground where doors lead to other maps, copies of "Door/Sprite" and "Door/Sprite2". A part
// of the map's object.
#include <vector>

#include "engine/core/SceneObject.h"

class DoorPictures final : public Component {
public:
    // Kinds other than 1 and 2 have no picture. `zone` is where the door opens.
    void Add(int kind, Vec2 place, const Rect& zone);
    // Without `load`, those out of sight are hidden. Developers see an outline around the zone.
    void DoCheckShowDoor(const Rect& view, bool load, bool outlined);

private:
    struct Door {
        Ref<SceneObject> picture, outline;
        Rect zone;
    };
    std::vector<Door> m_Door;
};
