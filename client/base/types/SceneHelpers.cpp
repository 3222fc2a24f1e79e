/*
 * Wraps calls on scene objects and their parts so that callers can pass on the result of a lookup
 * without testing it. Other functions climb the chain of parents, where an object without a parent
 * is the root and ends the walk. The last two make copies: an atlas for one sprite alone, and an
 * object beside its model.
 */
#include "client/base/types/SceneHelpers.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "engine/widgets/Bars.h"

void g_Func::SetGOActive(Ref<SceneObject> object, bool active) {
    if (object) object->SetActive(active);
}

void g_Func::SetGOActive(Ref<Component> part, bool active) {
    if (part) part->Object().SetActive(active);
}

void g_Func::SetGOParentActive(Ref<SceneObject> object, bool active) {
    // For a root the parent is empty, and the call then does nothing.
    if (object) SetGOActive(object->Parent(), active);
}

void g_Func::SetLabelShow(Ref<Label> label, std::string text) {
    if (label) label->SetText(std::move(text));
}

void g_Func::SetspriteName(Ref<Sprite> sprite, std::string picture) {
    // An empty name leaves the present picture and size as they are.
    if (!sprite || picture.empty()) return;
    sprite->SetPicture(std::move(picture));
    // Must follow SetPicture, since the size is taken from the new picture.
    sprite->MakeNatural();
}

void g_Func::SetspriteNameAndNoSnap(Ref<Sprite> sprite, std::string picture) {
    if (sprite && !picture.empty()) sprite->SetPicture(std::move(picture));
}

Ref<SceneObject> g_Func::GetObjMasterParent(Ref<SceneObject> object, std::string_view stopName) {
    // A root, having nothing above it, is its own answer.
    if (!object || !object->Parent()) return object;
    Ref<SceneObject> master = object->Parent();
    // Looks one object ahead, so that the walk stops below the named one. In A > B > C > D,
    // starting from D, "B" gives C; an empty name or one that doesn't occur gives A.
    while (master->Parent() && (stopName.empty() || master->Parent()->Name() != stopName))
        master = master->Parent();
    return master;
}

Ref<SceneObject> g_Func::GetNameParent(Ref<SceneObject> object, std::string_view name) {
    if (!object || name.empty()) return nullptr;
    for (auto above = object->Parent(); above && above->Parent(); above = above->Parent())
        if (above->Name() == name || above->Name() == std::string(name) + "(Clone)") return above;
    return nullptr;
}

int g_Func::GetMasterParentLv(Ref<SceneObject> object, std::string_view stopName) {
    if (!object || stopName.empty()) return -1;
    int steps = 0;
    // In A > B > C, starting from C, "B" gives 1. "A" gives 2, and so does a name that doesn't
    // occur, so 2 alone doesn't prove a match.
    for (; object->Name() != stopName && object->Parent(); object = object->Parent()) ++steps;
    return steps;
}

Ref<Atlas> g_Func::GetInGameObjAtlasWithPicName(Ref<SceneObject> object, std::string_view picture) {
    if (!object) return nullptr;
    // The first sprite whose atlas has the picture decides; sprites without an atlas are passed
    // over.
    for (const auto& sprite : object->GetAllBelow<Sprite>())
        if (const auto atlas = sprite->GetAtlas(); atlas && atlas->Has(picture)) return atlas;
    return nullptr;
}

int g_Func::GetScrollStepValue(Ref<ScrollBar> bar, int steps) {
    if (!bar || steps < 2) return -1;
    // A value on a border belongs to the lower part: with 4 steps, 0.25 gives 0 and 0.3 gives 1.
    // At 0 the formula yields -1, which the clamp lifts to 0.
    const float step = std::ceil(bar->Value() * static_cast<float>(steps)) - 1;
    return static_cast<int>(std::clamp(step, 0.0f, static_cast<float>(steps - 1)));
}

Ref<Atlas> CDupFunc::DuplicateAtlasAndMat(Ref<Sprite> sprite) {
    if (!sprite || !sprite->GetAtlas() || !sprite->GetAtlas()->GetMaterial()) return nullptr;
    const auto atlas = sprite->GetAtlas()->CopyWithOwnMaterial();
    // Only this sprite moves to the copy; others that share the old atlas keep it and its colours.
    sprite->SetAtlas(atlas);
    return atlas;
}

Ref<SceneObject> CDupFunc::CloneGameObject(Ref<SceneObject> model, Vec3 place) {
    if (!model) return nullptr;
    const auto copy = model->Copy(model->Parent(), model->Name());
    // The copy gets scale 1 even when its model is kept at another.
    copy->SetScale(1);
    copy->SetPosition(place);
    return copy;
}
