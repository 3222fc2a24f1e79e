/*
 * Lets the player tick things in the bag and the bank and send them across together, and unlock
 * more rows. Taps fill two sets of ticks, selectVal for the bag and BankVal for the bank; the
 * buttons turn a set into one message and hand its ticks to the request that waits for the answer.
 * Several saves may wait at a time, but a draw waits until no request is open. Single drags are
 * left to CUI_BankGridForm.
 */
#include "client/items/forms/CUI_BankForm.h"

#include <algorithm>
#include <functional>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/UIHandle.h"
#include "client/hud/CUI_PopInfo.h"
#include "client/items/CBankThing.h"
#include "client/items/CBankThingManage.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "client/items/ItemUse.h"
#include "client/items/forms/CTCY_EquipImage.h"
#include "client/items/forms/CUI_BankGridForm.h"
#include "client/items/forms/ItemCells.h"
#include "client/shop/CShoppingManager.h"
#include "client/shop/topup/CUI_LinkToExchange.h"

namespace {

constexpr int kPortableWarehouse = 34452;
constexpr int kNotForBank = 80379, kInUse = 90111;
constexpr int kChooseToDraw = 30024, kChooseToSave = 30025, kAllUnlocked = 1400323, kUnlockFor = 1400324,
              kIsUnlocking = 1400325, kMayNotFit = 1400336;

// Using the portable warehouse closes the bag first and then opens the bank with the slot, so that
// the form can hold the item.
const ItemUses kUses{{UseStep::General, kPortableWarehouse, [](const ItemUse& use) {
                          use.CloseBag();
                          Form<CUI_BankForm>()->OpenWithoutEvent(use.slot);
                      }}};

}  // namespace

void CUI_BankForm::OpenInEvent() {
    if ((m_turn = EventTurn::Take())) OpenWithoutEvent();
}

void CUI_BankForm::OpenWithoutEvent(int warehouseSlot) {
    // Lets go of a warehouse from an earlier opening, as the form may be opened again without
    // having been closed.
    m_warehouse.Release();
    m_warehouse.Take(warehouseSlot);
    Appear();
}

void CUI_BankForm::OnCreateDo() {
    using Self = CUI_BankForm;
    if (const auto bag = ItemCells::DoCreateGrids(Child("Items"), E_Itemkind::Body))
        bag->OnTap(Action<Cell>::To(this, &Self::SelectItem));
    if (const auto bank = Child("Bank"))
        if (const auto cells = bank->Add<CUI_BankGridForm>()->Cells())
            cells->OnTap(Action<Cell>::To(this, &Self::SelectBankItem));
    OnClick("Btn_Close1", &Self::Disappear);
    OnClick("Btn_ToBank", &Self::DoSaveThing);
    OnClick("Btn_ToBody", &Self::DoDrawThing);
    OnClick("Btn_ReleaseLock", &Self::CheckReleaseLock);
    OnClick("Btn_Scaling", &Self::ChangeScale);
}

void CUI_BankForm::OnAppearDo() {
    ShowEnlarged(m_isBig);
    g_Func::SetGOActive(Child("Btn_ScalingUp"), !m_isBig);
    g_Func::SetGOActive(Child("Btn_ScalingDown"), m_isBig);
}

void CUI_BankForm::ChangeScale() {
    m_isBig = !m_isBig;
    // Runs the steps of appearing again to bring the view in line with m_isBig. Closing doesn't
    // reset the flag, so the form comes back in the size it had.
    OnAppearDo();
}

void CUI_BankForm::OnClose() {
    selectVal.Clear();
    BankVal.Clear();
    m_warehouse.Release();
    m_turn.End();
}

// --- Many at once

void CUI_BankForm::ShowInfo(Cell cell) {
    cell->ShowInfo(m_isBig ? E_PopInfoShowkind::BankBig : E_PopInfoShowkind::BankSmall,
                   /*onRight=*/m_isBig && cell->Index() <= 25);
}

void CUI_BankForm::SelectItem(Cell cell) {
    constexpr int kNoBank = 0x20;  // a bit of Restrict
    constexpr int kStaysInBag = 39111;
    ShowInfo(cell);
    const int slot = cell->Index();
    // Has to come before the next line, which dereferences the thing in the slot. An empty cell
    // just gets its ShowInfo, which closes the box.
    if (!cell->ID()) return;
    const CThing& thing = *CThingManage::ThingAt(slot);
    // The tick is set when there is no ground for a refusal and CheckFree agrees as well. Each of
    // the three grounds has its text beside it.
    if (!Refuse({{DataMgrs::ItemData->GetRestrict(thing.ID()) & kNoBank, kNotForBank},
                 {thing.isUsed != E_TrafficUse::None, kInUse},
                 {thing.ID() == kStaysInBag, kNotForBank}}) &&
        CThingManage::CheckFree(slot, gLockConst::SelectedKind_Bank))
        selectVal.Flip(cell->Thing(), slot);
}

void CUI_BankForm::SelectBankItem(Cell cell) {
    ShowInfo(cell);
    // An item is ticked or unticked. An empty cell does nothing if it is usable; a locked one
    // leads to the offer to unlock more.
    if (cell->ID()) return BankVal.Flip(cell->Thing(), cell->Index());
    if (!Manager<CBankThingManage>()->CheckCanPut(cell->Index())) CheckReleaseLock();
}

// The items stay held until the server is through with them.
void CUI_BankForm::Send(PendingRequest& request, uint8_t kind, Ticks& ticks) {
    PacketWriter places;
    for (const int index : ticks.Cells()) places.Write<uint8_t>(index);
    // Once the message is out, the request takes over the ticks and the form gets a fresh set, so
    // the player can go on ticking. If it isn't sent, the ticks stay where they are.
    if (request.Send(30, kind, places))
        request.Keep(std::exchange(ticks, Ticks(gLockConst::SelectedKind_Bank)));
}

bool CUI_BankForm::IsSaving() const { return std::ranges::any_of(m_saves, &Save::Waiting); }

void CUI_BankForm::RevSaved() {
    // New saves are added at the end, so the first one that still waits is the oldest.
    const auto oldest = std::ranges::find_if(m_saves, &Save::Waiting);
    if (oldest != m_saves.end()) oldest->End();
}

void CUI_BankForm::DoSaveThing() {
    Form<CUI_PopInfo>()->PopInfoClose();
    const std::vector<int> ticked = selectVal.Cells();
    if (ticked.empty()) return Tell(kChooseToSave);
    // A trial run on a grid as far as the last usable cell. Each AddAll takes up room for the next
    // item, so the things are tested together and not one by one.
    CTRE_ItemGrid bank = CBankThingManage::Grid(Manager<CBankThingManage>()->GetMaxValidGridIdx());
    const bool allFit = std::ranges::all_of(ticked, [&](int slot) {
        return bank.AddAll(CThingManage::IdAt(slot), CThingManage::ThingAt(slot)->Quant());
    });
    if (!allFit) Tell(kMayNotFit);  // some of them may
    // Drops the saves that are done before the new one is added, or the list would grow with each
    // press.
    std::erase_if(m_saves, std::not_fn(&Save::Waiting));
    Send(m_saves.emplace_back(), 2, selectVal);
}

void CUI_BankForm::DoDrawThing() {
    // A draw is held back while another one or any save is still open; a save isn't held back by
    // either.
    if (m_draw.Waiting() || IsSaving()) return;
    Form<CUI_PopInfo>()->PopInfoClose();
    BankVal.Cells().empty() ? Tell(kChooseToDraw) : Send(m_draw, 1, BankVal);
}

// --- More rows

void CUI_BankForm::CheckReleaseLock() {
    const auto bank = Manager<CBankThingManage>();
    const int unlocked = bank->CurrentReleaseLockCount();
    if (Refuse({{bank->IsReleasingLock(), kIsUnlocking},
                {unlocked >= bank->C_MaxReleaseLockCount, kAllUnlocked}}))
        return;
    // The price goes by the number of unlocks. If that changes while the question is open, this
    // turns false, as the cost in the text would be out of date.
    const Subject samePrice = [bank, unlocked] { return bank->CurrentReleaseLockCount() == unlocked; };
    Ask(gString::STR(kUnlockFor, bank->CalcReleaseLockCost()), samePrice,
        Callback::To(this, &CUI_BankForm::DoReleaseLock));
}

void CUI_BankForm::DoReleaseLock() {
    const auto bank = Manager<CBankThingManage>();
    // Works the cost out again when the player agrees. Too few points lead to the exchange form
    // and nothing is sent; std::cmp_less compares by value even where just one side is signed.
    if (std::cmp_less(Manager<CShoppingManager>()->SavePoint(), bank->CalcReleaseLockCost()))
        return Form<CUI_LinkToExchange>()->Appear();
    bank->SendReleaseLock();
}
