#pragma once
// Base of the forms in which items are worked on: the bag on the left, a bench with a few cells on the right,
// and a question before the request. Their templates share the style "CraftBench".
#include <initializer_list>

#include "client/items/forms/CUI_ItemGridForm.h"

struct COneItemData;

class CraftForm : public CUI_ItemGridForm {
public:
    static constexpr int kChooseEquipment = 1700023, kChooseTool = 1400300, kOnlyEquipment = 73082,
                         kHasSpar = 81257;

    static const COneItemData& DataOf(int item);
    // The item in a slot of the bag that a message names. Throws when there is none.
    static CThing& NamedThing(int slot);
    static void CloseItemBox();

protected:
    using Cell = Ref<CTCY_EquipImage>;
    using Things = std::vector<Ref<CBaseThing>>;

    // For OnCreateDo: the bag, the cell "Preview" and the button that closes.
    Ref<ItemCells> CreateBench(bool canDrag);
    virtual void Choose(int /*slot*/) {}  // a tap on a cell of the bag, also on an empty one
    // A cell that follows a member of the form, a ChosenThing or an ItemSlot, and tells about it on a tap.
    template <class Chosen>
    Cell ShowIn(std::string_view path, const Chosen& chosen) {
        const Cell cell = BenchCell(path);
        if (cell) cell->SetSource([form = Ref(this), &chosen] { return form ? chosen.Thing() : nullptr; });
        return cell;
    }
    Cell BenchCell(std::string_view path);
    void ShowPreview(uint16_t item, const ThingState& state = {});  // what will come of it; 0 for nothing
    void SetText(std::string_view label, std::string text);

    Subject AsTheyLie(const Things& things);  // until the form closes or one of them changes
    void AskAbout(const Things& things, std::string text, Callback yes);
    // The first improvement of an item ends its trade, so the player is asked. Otherwise it is done at once.
    void AskIfItBinds(int slot, const Things& things, Callback improve);

    void OnDestroy() override;

private:
    Ref<CThing> m_preview;
};
