/*
 * Turns drags to, from and within the bank into requests to the server. Take tells by the source's
 * kind whether a thing comes from the bag or from another bank cell; drops on the bag come by a
 * callback of their own. Each way is tried on a grid first, and nothing is sent if it can't work.
 */
#include "client/items/forms/CUI_BankGridForm.h"

#include "client/base/app/Managers.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/ui/Tell.h"
#include "client/items/CBankThingManage.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "client/items/forms/CTCY_EquipImage.h"
#include "client/items/forms/ItemCells.h"

namespace {

constexpr int kPackUpCamp = 80607;

// Whether an item can join the stack at a cell, or has room there. What lies at `own` isn't in its way.
bool Takes(const CTRE_ItemGrid& grid, int cell, int item, int own = 0) {
    const rdRe_ItemGridInfo there = grid.At(cell);
    // A cell taken by something else takes the item only as a stack of the same kind that isn't
    // full yet.
    if (there.HeadIdx && there.HeadIdx != own)
        return there.Id == item && DataMgrs::ItemData->GetCanOverlap(item) &&
               there.Quant < CBaseThing::MaxThingGridQuant;
    return grid.HasRoomAt(cell, item, own);
}

// Kinds 4 and 5 have the target first and the source second; kind 3 has the source first. Mind
// this when adding a call.
void Send(uint8_t kind, int first, int second) {
    Manager<CConnect>()->SedMessage(30, kind, PacketWriter().Write<uint8_t>(first, second));
}

}  // namespace

void CUI_BankGridForm::OnCreate() {
    m_cells = ItemCells::DoCreateGrids(&Object(), E_Itemkind::Bank);
    if (!m_cells) return;
    m_cells->OnDrop(Action<Ref<CTCY_EquipImage>, int>::To(this, &CUI_BankGridForm::Take));
    m_cells->OnDropOnBag(Action<int, int>::To(this, &CUI_BankGridForm::SendBankDropToBag));
}

void CUI_BankGridForm::OnLateFrame() {
    const int last = Manager<CBankThingManage>()->GetMaxValidGridIdx();
    // The locks are redone only when the last usable cell has changed, not in every frame.
    if (!m_cells || !m_lastUsable.Changed(last)) return;
    for (const auto& cell : m_cells->All()) cell->SetGrayLockPicActive(cell->Index() > last);
}

void CUI_BankGridForm::Take(Ref<CTCY_EquipImage> source, int cell) {
    if (source->Item_Kind() == E_Itemkind::Body) SendBagDropToBank(source->Index(), cell);
    if (source->Item_Kind() == E_Itemkind::Bank) SendMoveBankItem(source->Index(), cell);
}

void CUI_BankGridForm::SendBagDropToBank(int slot, int cell) {
    const uint16_t item = CThingManage::IdAt(slot);
    if (DataMgrs::ItemData->IsCampItem(item)) return Tell(kPackUpCamp);
    if (Manager<CBankThingManage>()->CheckCanPut(cell) && Takes(CBankThingManage::Grid(), cell, item))
        Send(4, cell, slot);
}

void CUI_BankGridForm::SendMoveBankItem(int from, int to) {
    const auto bank = Manager<CBankThingManage>();
    if (from == to || !bank->CheckCanPut(from) || !bank->CheckCanPut(to)) return;
    const CItemDataManager& items = *DataMgrs::ItemData;
    const CTRE_ItemGrid grid = CBankThingManage::Grid();
    const rdRe_ItemGridInfo moved = grid.At(from), there = grid.At(to);
    const bool joins = there.Id == moved.Id && items.GetCanOverlap(moved.Id);
    // A drop on another thing that it can't join is a swap. A large item dropped on a cell that it
    // covers itself has its own head there, so that is a move.
    const bool swaps = there.HeadIdx && there.HeadIdx != from && !joins;
    // Swaps are for small items, and both must fit with the two of them out of the way: for cells
    // 3 and 7, the first at 7 and the second at 3. Other drops need a free place or a stack with
    // room.
    if (swaps ? !items.IsBigSizeItem(moved.Id) && !items.IsBigSizeItem(there.Id) &&
                    grid.HasRoomAt(there.HeadIdx, moved.Id, from, there.HeadIdx) &&
                    grid.HasRoomAt(from, there.Id, from, there.HeadIdx)
              : Takes(grid, to, moved.Id, from))
        Send(3, from, to);
}

void CUI_BankGridForm::SendBankDropToBag(int cell, int slot) {
    // The bag's grid is asked here, as the item goes there; its id comes from the bank cell.
    if (Takes(CThingManage::BagGrid(), slot, CBankThingManage::Grid().At(cell).Id)) Send(5, slot, cell);
}
