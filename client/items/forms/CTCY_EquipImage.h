#pragma once
// One cell that shows an item, on a copy of the template "ItemGrid". It follows its item by itself, and tells
// its form of taps and drops. See docs/items.md.
#include <functional>

#include "client/base/ui/Watch.h"
#include "client/hud/CUI_PopInfo.h"
#include "client/items/forms/E_Itemkind.h"

class CustomDragDropItem;
class ItemCells;
class Sprite;

class CTCY_EquipImage final : public Component {
public:
    static constexpr int kSide = 54;

    // Makes a cell of the object. Empty without one.
    static Ref<CTCY_EquipImage> HandleCreate(Ref<SceneObject> cell, E_Itemkind kind = E_Itemkind::None,
                                             int index = 0);
    E_Itemkind Item_Kind() const { return mItemKind; }
    void ChangeItemKind(E_Itemkind kind) { mItemKind = kind; }
    int Index() const { return mIndex; }

    // --- What it shows, where its kind doesn't tell
    void SetSource(std::function<Ref<CBaseThing>()> source) { m_source = std::move(source); }
    void SetReferenceThing(Ref<CBaseThing> thing);
    void ShowItem(uint16_t id, int quantity = 0);  // one that isn't anywhere, such as a prize; 0 for none
    Ref<CBaseThing> Thing() const;
    uint16_t ID() const;
    int number() const;

    // --- What the player does. A tap on a large item reaches its head; empty cells hear of taps, too.
    Action<Ref<CTCY_EquipImage>> onTap;        // a double tap counts as one
    Action<Ref<CTCY_EquipImage>> onDoubleTap;  // comes after it
    // An item of another cell was dropped here. Those that are held or busy never arrive.
    void OnDrop(Action<Ref<CTCY_EquipImage>> take);
    void OnDropFromBag(Action<int> take);  // with its slot; what comes from elsewhere is refused
    Action<int> onDropOnBag;               // this item was dropped on that slot of a bag
    Callback onDragStart;
    bool canDrag = true;
    // False for a cell that shows the item which its own form holds: no veil, and it can be dragged.
    bool showsLock = true;

    // Selects the cell and tells about its item beside the form, with the buttons that have an action. An
    // empty cell closes the box instead.
    void ShowInfo(E_PopInfoShowkind kind, bool onRight, PopItem buttons = {});
    void ShowInfoOnTap(E_PopInfoShowkind kind, bool onRight);  // for a cell that does nothing else
    void DoSwitchSelectionShow(bool selected);                 // one cell of the screen at a time
    bool IsSelected() const;
    void SetGrayLockPicActive(bool active);

    void OnLateFrame() override;

private:
    friend class ItemCells;
    friend class CustomDragDropItem;
    void Link();
    void Tap();
    void StartDrag();
    void OnSelection();
    void Draw(uint16_t look, int quantity, bool veiled);
    Ref<CTCY_EquipImage> Head();

    E_Itemkind mItemKind{};
    int mIndex = 0;
    Ref<ItemCells> m_cells;  // of which it is one
    std::function<Ref<CBaseThing>()> m_source;
    uint16_t m_id = 0;
    int m_quantity = 0;

    Watch<Ref<CBaseThing>, unsigned, uint16_t> m_item;
    Watch<uint16_t, uint16_t, int, bool> m_drawn;
    Ref<Sprite> m_cItemSpr, m_cSelectedSpr, m_cPinkLockSpr, m_cBlueBigBgSpr;
    Ref<Label> m_cQuantLab;
    Ref<Toggle> m_cSeleTog;
    Ref<CustomDragDropItem> m_uiDragDrop;
};
