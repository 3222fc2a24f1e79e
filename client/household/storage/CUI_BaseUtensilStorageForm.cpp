/*
 * Gives derived storage windows a grid built from a fixed layout, a search for a free place and a
 * test of what the bag can take. OnCreateDo feeds the layout to the shared Build. Both helpers
 * work on the cells Build made and leave sending to the subclass.
 */
#include "client/household/storage/CUI_BaseUtensilStorageForm.h"

#include "client/base/types/gString.h"
#include "client/base/ui/Tell.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"

void CUI_BaseUtensilStorageForm::OnCreateDo() {
    // Comes before Build, which sizes the window by this flag.
    m_enlarged = false;
    Build(m_layout.EStorageItemkind, m_layout.SaveSpaceCount,
          gString::STR(m_layout.StorageDesc, m_layout.SaveSpaceCount));
}

void CUI_BaseUtensilStorageForm::OnClose() {
    mwFurIdx = 0;
    StorageWindow::OnClose();
}

// Places count from 1, which leaves 0 to mean full or not built. Two calls with places 1 and 2
// empty give 1, then 2.
int CUI_BaseUtensilStorageForm::FindEmpthStorage() const {
    for (int place = 1; StorageCells() && place <= m_layout.SaveSpaceCount; ++place) {
        const auto thing = StorageCells()->At(place)->Thing();
        if (!thing || thing->ID() || thing->IsAwaited()) continue;
        thing->Await();
        return place;
    }
    return 0;
}

// Things are added in rising order to one trial grid, so each is tested beside those before it.
// The first misfit ends the list: of ticks 2, 5 and 9 with no room for 5, only 2 is returned.
std::vector<int> CUI_BaseUtensilStorageForm::TicksThatFitBag(int fullText) const {
    std::vector<int> places = m_storageTicks.Cells();
    CTRE_ItemGrid bag = CThingManage::BagGrid();
    const auto tooMuch = std::ranges::find_if_not(places, [&](int place) {
        const auto thing = StorageCells()->At(place)->Thing();
        return bag.AddAll(thing->ID(), thing->Quant());
    });
    if (tooMuch != places.end()) Tell(fullText);
    places.erase(tooMuch, places.end());
    return places;
}

void CUI_BaseUtensilStorageForm::DoSelectBodyItem(Ref<CTCY_EquipImage> cell) {
    if (!CThingManage::IsClientLockCheck(cell->Index(), false, m_layout.SelectedKind))
        StorageWindow::DoSelectBodyItem(cell);
}

// While the form is small, the box has room beside it and covers no cell.
void CUI_BaseUtensilStorageForm::ShowInfo(Ref<CTCY_EquipImage> cell, bool inLeftHalf) {
    cell->ShowInfo(m_enlarged ? m_layout.EPopInfoShowkind : E_PopInfoShowkind::BankSmall, inLeftHalf);
}
