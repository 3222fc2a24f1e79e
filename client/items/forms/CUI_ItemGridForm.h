#pragma once
// Base of the forms that show the bag or other item cells. Whichever way such a form is closed, its slots let
// their items go, and the item box and the quantity chooser close with it. See docs/items.md.
#include <vector>

#include "client/base/ui/CBaseForm.h"
#include "client/hud/E_PopInfoShowkind.h"
#include "client/items/forms/ItemCells.h"
#include "client/items/forms/ItemSlot.h"

class CUI_ItemGridForm : public CBaseForm {
public:
    void SetVisible(bool visible) override;
    void OnLateFrame() override;

protected:
    // For OnCreateDo. The bag comes into the object "Items"; see ItemCells::CreateBag.
    Ref<ItemCells> CreateBag(E_PopInfoShowkind info, Action<int> choose = {}, Callback chooseNone = {});
    // The cell shows the slot's item and takes drops from the bag; dragging it back empties the slot.
    Ref<CTCY_EquipImage> LinkSlot(std::string_view cell, ItemSlot& slot, E_PopInfoShowkind info,
                                  bool onRight = false);

    // Enlarged, the form may be higher than the screen, and is pushed up and down.
    void ShowEnlarged(bool enlarged);

    // While it shows: an item has come into a slot, has left it, or has changed.
    virtual void OnSlotsChange() {}
    virtual void OnClose() {}  // forget what was chosen

private:
    friend class ItemSlot;
    struct Seen {
        Ref<CBaseThing> thing;
        int quantity = 0;
        ThingState state;
        bool operator==(const Seen&) const = default;
    };
    std::vector<std::pair<ItemSlot*, Seen>> m_slots;  // members of the form
};
