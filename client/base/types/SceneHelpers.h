#pragma once
// Changes to objects that may be missing: for an empty Ref nothing happens. Setting what is so already costs
// nothing, so forms may call these every frame.
#include <string>
#include <string_view>
#include <utility>

#include "engine/core/SceneObject.h"

class Atlas;
class Label;
class ScrollBar;
class Sprite;

namespace g_Func {

void SetGOActive(Ref<SceneObject> object, bool active);
void SetGOActive(Ref<Component> part, bool active);  // the object that it belongs to
void SetGOParentActive(Ref<SceneObject> object, bool active);
void SetLabelShow(Ref<Label> label, std::string text);
void SetspriteName(Ref<Sprite> sprite, std::string picture);           // in the picture's own size
void SetspriteNameAndNoSnap(Ref<Sprite> sprite, std::string picture);  // keeps its size

// The part of a child, by its path; without such a child, that of the first object of this name below.
template <class T>
Ref<T> GetChildComponent(Ref<SceneObject> object, std::string_view name) {
    if (!object || name.empty()) return nullptr;
    if (const auto child = object->Child(name)) return child->template Get<T>();
    for (const Ref<T>& part : object->template GetAllBelow<T>())
        if (part->Object().Name() == name) return part;
    return nullptr;
}

// The topmost object above this one, or the one right below an object of that name.
Ref<SceneObject> GetObjMasterParent(Ref<SceneObject> object, std::string_view stopName = {});

// The nearest object above with that name, or with "(Clone)" behind it; the topmost one never counts.
Ref<SceneObject> GetNameParent(Ref<SceneObject> object, std::string_view name);
// How far up an object of that name is: 0 for the object itself. Without one, how many there are above.
int GetMasterParentLv(Ref<SceneObject> object, std::string_view stopName);

// The atlas of a sprite on the object or below it that has such a picture.
Ref<Atlas> GetInGameObjAtlasWithPicName(Ref<SceneObject> object, std::string_view picture);

// In which of so many equal parts a scroll bar stands, from 0; -1 without a bar or parts.
int GetScrollStepValue(Ref<ScrollBar> bar, int steps);

// Plays one of the tweens of a kind on an object.
template <class T>
void PureCallWidgetTweenPlay(Ref<SceneObject> object, size_t index = 0) {
    if (!object) return;
    for (Component* part : object->Components())
        if (auto* tween = dynamic_cast<T*>(part); tween && index-- == 0) return tween->PlayForward();
}

// Ends every object, part or record of a list, and leaves its places empty.
template <class Refs>
void DestroyAll(Refs& refs) {
    for (auto& ref : refs) Destroy(std::exchange(ref, nullptr));
}

}  // namespace g_Func

namespace CDupFunc {

// Gives the sprite an atlas and a material of its own, so that its colours can be changed alone. Whoever asks
// owns the atlas. Nothing when it has none.
Ref<Atlas> DuplicateAtlasAndMat(Ref<Sprite> sprite);

// A copy beside a model, with its name, in full size.
Ref<SceneObject> CloneGameObject(Ref<SceneObject> model, Vec3 place);
template <class T>
Ref<T> CloneGameObject(Ref<SceneObject> model, Vec3 place) {
    const auto copy = CloneGameObject(model, place);
    return copy ? copy->template Get<T>() : nullptr;
}

}  // namespace CDupFunc
