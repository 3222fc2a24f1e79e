#pragma once
// Dragging an item from its cell, and what a drop means. It refuses what is held or busy and moves things
// within the bag; all else is said by the target, or by the source for a drop on the bag.
#include "engine/widgets/DragItem.h"

class CTCY_EquipImage;

// Makes an object that takes taps, such as a button, a place to drop items on.
class DropTarget final : public Component {
public:
    static void On(Ref<SceneObject> object, Action<Ref<CTCY_EquipImage>> take);
    Action<Ref<CTCY_EquipImage>> take;
    // Of a form with several places: what it holds in one of them can be dragged from the bag into another.
    uint8_t ownCode = 0;
};

class CustomDragDropItem final : public DragItem {
public:
    void Begin(CTCY_EquipImage& cell, Vec3 from);
    // It was let go over something that takes no items, or over nothing.
    Action<Ref<SceneObject>> onDropElsewhere;

private:
    void Move(Vec2 units) override;
    void OnDisable() override { CancelDragging(); }
    void End();
    void CalCuDropItem(Ref<CTCY_EquipImage> target);

    Ref<CTCY_EquipImage> m_EquipImage;
};
