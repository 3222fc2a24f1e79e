/*
 * Moves ticked blueprints between the bag and a book case or book desk, with one request for each.
 * Both storages share the same methods and differ only in the layout, text and request number
 * given to the constructor.
 */
#include "client/household/storage/BlueprintForms.h"

#include "client/base/app/Managers.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/gFurConst.h"
#include "client/base/ui/Tell.h"
#include "client/items/CThingManage.h"

namespace {

constexpr int kBookCase = 1400352, kBookDesk = 1400353, kBookCaseFull = 1400354, kBookDeskFull = 1400355;
constexpr int kBagFull = 1400187, kOnlyBlueprints = 90330;

}  // namespace

CUI_BookCaseStorageForm::CUI_BookCaseStorageForm()
    : BlueprintForm({E_Itemkind::BookCaseSaveItem, E_PopInfoShowkind::BookCaseSaveItem,
                     gLockConst::SelectedKind_BookCase, gFurConst::C_BookCaseSaveSpace, kBookCase},
                    9, kBookCaseFull) {}

// Number 11 leaves 10 free, which the book case uses for taking out.
CUI_BookDeskStorageForm::CUI_BookDeskStorageForm()
    : BlueprintForm({E_Itemkind::BookDeskSaveItem, E_PopInfoShowkind::BookDeskSaveItem,
                     gLockConst::SelectedKind_BookDesk, gFurConst::C_BookDeskSaveSpace, kBookDesk},
                    11, kBookDeskFull) {}

// A blueprint still has to pass CheckFree; the text is only for other items.
bool BlueprintForm::DoSelectBodyItemMethod(int slot) {
    if (DataMgrs::ItemData->IsBluePrint(CThingManage::IdAt(slot))) return CThingManage::CheckFree(slot);
    Tell(kOnlyBlueprints);
    return false;
}

void BlueprintForm::DoPutInMethod() {
    for (const int slot : m_bagTicks.Cells()) {
        const int place = FindEmpthStorage();
        // Place 0 means full. What was sent before stays sent, and the remaining ticks are left
        // out.
        if (!place) return Tell(m_fullText);
        Manager<CConnect>()->SedMessage(5, m_putKind, PacketWriter().Write<uint8_t>(slot, place));
    }
}

void BlueprintForm::DoTakeOutMethod() {
    // For the book case the request number is 9 + 1 = 10.
    for (const int place : TicksThatFitBag(kBagFull))
        Manager<CConnect>()->SedMessage(5, m_putKind + 1, PacketWriter().Write<uint8_t>(place));
}
