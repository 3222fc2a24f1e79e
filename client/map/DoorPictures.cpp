/*
 * Copies a mark for each door and, at each refresh of the map, shows those whose zone overlaps the
 * view. An outline is made when it is first wanted and kept for later.
 */
#include "client/map/DoorPictures.h"

#include "client/base/app/QZ.h"
#include "client/base/types/SceneHelpers.h"
#include "engine/draw/Widget.h"

namespace {

// Shares the picture's parent, so that the zone is measured from the same origin. Null if the
// model can't be made; the next refresh then tries again.
Ref<SceneObject> MakeOutline(Ref<SceneObject> picture, const Rect& zone) {
    const auto outline = QZ::InstanceGameObject("Cyan_SideLine", picture->Parent());
    if (!outline) return nullptr;
    outline->SetPosition({zone.left, zone.top});
    if (const auto frame = outline->Get<Widget>())
        frame->SetSize(RoundEven(zone.Width()), RoundEven(zone.Height()));
    return outline;
}

}  // namespace

void DoorPictures::Add(int kind, Vec2 place, const Rect& zone) {
    if (kind != 1 && kind != 2) return;
    const auto model = Object().Child(kind == 1 ? "Door/Sprite" : "Door/Sprite2");
    if (const auto picture = CDupFunc::CloneGameObject(model, place))
        m_Door.push_back({picture, nullptr, zone});
}

void DoorPictures::DoCheckShowDoor(const Rect& view, bool load, bool outlined) {
    for (Door& door : m_Door) {
        const bool inSight = view.Overlaps(door.zone);
        // With `load`, a mark already shown stays when it leaves the view.
        if (inSight || !load) door.picture->SetActive(inSight);
        if (inSight && outlined && !door.outline) door.outline = MakeOutline(door.picture, door.zone);
        g_Func::SetGOActive(door.outline, inSight && outlined);
    }
}
