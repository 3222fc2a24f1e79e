#pragma once
// A grid of item cells: a bag, a bank, a box. They stand in upright strips from left to right, so a row of
// CTRE_ItemGrid runs downwards on the screen.
#include <vector>

#include "client/items/CTRE_ItemGrid.h"
#include "client/items/forms/CTCY_EquipImage.h"

class ItemCells final : public Component {
public:
    // Around the place of `parent`; the cells are named "1", "2" and so on. Scale the parent for other sizes.
    static Ref<ItemCells> DoCreateGrids(Ref<SceneObject> parent, E_Itemkind kind, int strips = 10,
                                        int perStrip = 5, Vec2 gap = {});
    // The player's bag, in which things can be moved about. A tap tells about the item, and then `choose`
    // gets the slot of one that isn't empty; an empty one calls `chooseNone`.
    static Ref<ItemCells> CreateBag(Ref<SceneObject> parent, E_PopInfoShowkind info, Action<int> choose = {},
                                    Callback chooseNone = {});
    void ShowInfo(int slot);  // of such a bag: marks the item and tells about it, as a tap does
    // For a bag whose taps only tell about items: a double tap puts one where it would be dragged.
    void OnDoubleTap(Action<int> put);

    const std::vector<Ref<CTCY_EquipImage>>& All() const { return m_cells; }
    Ref<CTCY_EquipImage> At(int index) const;  // from 1; empty outside
    Ref<CTCY_EquipImage> Selected() const;
    CTRE_ItemGrid Grid() const;  // of what it shows

    // The same for every cell; the last argument is the cell's index.
    void OnTap(Action<Ref<CTCY_EquipImage>> tapped);
    void OnDrop(Action<Ref<CTCY_EquipImage>, int> take);
    void OnDropOnBag(Action<int, int> give);  // cell, bag slot

    bool largeItemsSpread = true;  // false where each item has one cell, whatever its size
    bool asksBySwitch = false;  // moving a stack within this bag asks how many only if the player wants it so

private:
    friend class CTCY_EquipImage;
    friend class CustomDragDropItem;
    Ref<CTCY_EquipImage> HeadOf(int index) const;  // of the item that covers a cell
    Vec2 Reach(int head, int item) const;

    std::vector<Ref<CTCY_EquipImage>> m_cells;
    E_PopInfoShowkind m_info{};
};
