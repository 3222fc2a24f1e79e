/*
 * Fits the shared storage window to whichever storage CStorageManager has open. OnCreateDo asks
 * the manager for the kind, looks up cells and title, and ties each cell to the manager's thing
 * for that place. Buttons, drops and the check box then go to the manager, which does the sending.
 * The form keeps no contents of its own, so the manager must know kind and furniture before the
 * form is built.
 */
#include "client/household/storage/CUI_StorageForm.h"

#include "client/base/app/Managers.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/IsOneOf.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gSpecialItem.h"
#include "client/base/ui/Refusals.h"
#include "client/house/CUtensilManage.h"
#include "client/house/TGdUtensil.h"
#include "client/household/ThisHouse.h"
#include "client/household/storage/CStorageManager.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "client/items/ItemUse.h"
#include "client/items/forms/CustomDragDropItem.h"
#include "engine/widgets/Toggle.h"

using Cell = Ref<CTCY_EquipImage>;

namespace {

constexpr int kVehicleIsOut = 90111, kCannotGoIn = 80379, kNoCamp = 80607, kOnlyFromBag = 80902;

struct Look {
    E_StorageKind kind;
    E_Itemkind cells;
    int title;  // {0} is the number of places
};
// A kind without a row here gets a window without places, see OnCreateDo.
constexpr Look kLooks[] = {
    {E_StorageKind::S5, E_Itemkind::SmallCupboardSaveItem, 1950023},
    {E_StorageKind::S10, E_Itemkind::BigCupboardSaveItem, 1950022},
    {E_StorageKind::S50, E_Itemkind::GarageSpace, 1950021},
    {E_StorageKind::StoreBox, E_Itemkind::StoreBox, 1950024},
    {E_StorageKind::PotionBox, E_Itemkind::PotionBox, 1950025},
    {E_StorageKind::MedicalBox, E_Itemkind::MedicalBox, 1950026},
    {E_StorageKind::CarCase, E_Itemkind::CarCaseSaveItem, 1950031},
    {E_StorageKind::ExpBox, E_Itemkind::ExpBoxItem, 1950032},
};

// Does nothing when the drop ends over no object or over one that isn't a piece of furniture.
void DropOnFurniture(Cell stored, Ref<SceneObject> under) {
    const auto storage = Manager<CStorageManager>();
    if (const auto piece = under ? under->Get<TGdUtensil>() : nullptr)
        Manager<CUtensilManage>()->DropStoredToUtensil(storage->ThingAt(stored->Index()), stored->Index(),
                                                       storage->FurIdx(), piece->FurIdx);
}

// Using the experience box in the bag closes the bag and opens the box by its slot.
const ItemUses kUses{{UseStep::General, gSpecialIDConst::ExpBoxID, [](const ItemUse& use) {
                          use.CloseBag();
                          Manager<CStorageManager>()->OpenExpBox(use.slot);
                      }}};

}  // namespace

void CUI_StorageForm::OnCreateDo() {
    const auto storage = Manager<CStorageManager>();
    const E_StorageKind kind = storage->Kind();
    const auto look = std::ranges::find(kLooks, kind, &Look::kind);
    // An unlisted kind still opens, under the furniture's own name. With 0 places Build makes no
    // storage cells and hides both buttons.
    if (look == std::end(kLooks))
        return void(
            Build(E_Itemkind::None, 0, DataMgrs::ItemData->GetName(ThisHouse::ItemOf(storage->FurIdx()))));

    const int carCaseType = kind == E_StorageKind::CarCase ? storage->CarCaseType() : 0;
    // If the third place is closed, only the first two are usable: the title then says 2 and the
    // cells from 3 on turn gray. All places are still built, so the closed ones stay visible.
    const int usable = CStorageManager::IsClosedPlace(carCaseType, 3) ? 2 : storage->Places();
    const auto cells = Build(look->cells, storage->Places(), gString::STR(look->title, usable));
    if (const auto box = Child<Toggle>("Btn_CheckBox")) {
        g_Func::SetGOActive(box, kind == E_StorageKind::ExpBox);
        // The state is set before the handler is attached, so showing it isn't taken for a choice
        // by the player.
        box->SetSilently(storage->bAutoUseExp());
        box->onChange.Set(Action<Ref<Toggle>>::To(storage, &CStorageManager::DoCheckAutoUse));
    }
    if (!cells) return;
    for (const Cell& cell : cells->All()) {
        // The cell refers to the manager's thing, so this needs doing just once for each build.
        cell->SetReferenceThing(storage->ThingAt(cell->Index()));
        cell->SetGrayLockPicActive(cell->Index() > usable);
        // Only garage cells can hand their item directly to a piece of furniture.
        if (kind == E_StorageKind::S50)
            cell->Get<CustomDragDropItem>()->onDropElsewhere = Action<Ref<SceneObject>>::Do(
                this, [cell](Ref<SceneObject> under) { DropOnFurniture(cell, under); });
    }
    cells->OnDrop(Action<Cell, int>::Do(this, [storage](Cell source, int place) {
        // The bag is a valid source for each kind of storage, so it is tested first. After that,
        // garage, car case and experience box accept only a garage cell as source and ignore
        // others silently, while the remaining kinds tell the player that things come from the
        // bag.
        if (source->Item_Kind() == E_Itemkind::Body)
            storage->DropFromBag(source->Index(), place);
        else if (!IsOneOf(storage->Kind(),
                          {E_StorageKind::S50, E_StorageKind::CarCase, E_StorageKind::ExpBox}))
            Tell(kOnlyFromBag);
        else if (source->Item_Kind() == E_Itemkind::GarageSpace)
            storage->SendMoveGarageItem(source->Index(), place);
    }));
    cells->OnDropOnBag(Action<int, int>::To(storage, &CStorageManager::SendMoveGarageToItem));
}

void CUI_StorageForm::OnClose() {
    // Releases the bag slot that SetLockIdx took, so the box can be moved again.
    m_expBox.Release();
    StorageWindow::OnClose();
}

void CUI_StorageForm::DoPutInMethod() { Manager<CStorageManager>()->PutIn(m_bagTicks.Cells()); }

void CUI_StorageForm::DoTakeOutMethod() { Manager<CStorageManager>()->TakeOut(m_storageTicks.Cells()); }

// The slot must hold a thing: the caller has tested the cell's ID before it asks. CheckFree runs
// only when none of the three refusals applies.
bool CUI_StorageForm::DoSelectBodyItemMethod(int slot) {
    const auto thing = CThingManage::ThingAt(slot);
    return !Refuse({{thing->isUsed != E_TrafficUse::None, kVehicleIsOut},
                    {thing->ID() == gFurConst::SpecFur_LoveHouse, kCannotGoIn},
                    {DataMgrs::ItemData->IsCampItem(thing->ID()), kNoCamp}}) &&
           CThingManage::CheckFree(slot);
}

// The half passed in is ignored. The enlarged window counts cells 1 to 25 as left for bag and
// storage alike, and the small one counts none.
void CUI_StorageForm::ShowInfo(Cell cell, bool) {
    cell->ShowInfo(m_enlarged ? E_PopInfoShowkind::BankBig : E_PopInfoShowkind::BankSmall,
                   m_enlarged && cell->Index() <= 25);
}
