/*
 * Reads the border of a widget's picture and moves a part along one axis while its other
 * coordinates stay.
 */
#include "client/ui/FormHelpers.h"

#include "engine/draw/Sprite.h"

RBorder BorderOf(Ref<Widget> widget) {
    // Null also for a widget that is no Sprite, which then counts as having no border.
    const auto* sprite = dynamic_cast<const Sprite*>(widget.Get());
    const AtlasPicture* picture = sprite ? sprite->PictureData() : nullptr;
    if (!picture) return {};
    return {picture->borderTop, picture->borderBottom, picture->borderLeft, picture->borderRight};
}

void SetX(Ref<Component> part, float x) {
    if (!part) return;
    const Vec3& at = part->Object().Position();
    part->Object().SetPosition({x, at.y, at.z});
}

void SetY(Ref<Component> part, float y) {
    if (!part) return;
    const Vec3& at = part->Object().Position();
    part->Object().SetPosition({at.x, y, at.z});
}
