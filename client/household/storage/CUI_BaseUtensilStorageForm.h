#pragma once
// Base of the storages whose contents lie in the player's record and that have requests of their own: book
// case, book desk, picnic box, pledge box. A subclass says what it looks like, what may be ticked, and what
// the buttons send for m_bagTicks.Cells() and m_storageTicks.Cells().
#include "client/household/storage/StorageWindow.h"

class CUI_BaseUtensilStorageForm : public StorageWindow {
public:
    uint16_t mwFurIdx = 0;  // set by who opens it; 0 once it is closed

protected:
    struct Layout {
        E_Itemkind EStorageItemkind;
        E_PopInfoShowkind EPopInfoShowkind;
        gLockConst::SelectedKind SelectedKind;
        int SaveSpaceCount;
        int StorageDesc;  // the title's text; {0} is the number of places
    };
    explicit CUI_BaseUtensilStorageForm(const Layout& layout)
        : StorageWindow(layout.SelectedKind), m_layout(layout) {}

    // The first empty place, 0 for none. Something is put there at once, so it isn't found again before the
    // answer, with which the contents change.
    int FindEmpthStorage() const;
    // The ticked places, as far as their things fit into the bag together. `fullText` tells when some don't.
    std::vector<int> TicksThatFitBag(int fullText) const;
    void OnCreateDo() override;
    void OnClose() override;

private:
    void ShowInfo(Ref<CTCY_EquipImage> cell, bool inLeftHalf) override;
    void DoSelectBodyItem(Ref<CTCY_EquipImage> cell) override;  // not while another form holds it

    Layout m_layout;
};
