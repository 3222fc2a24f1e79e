#pragma once
// The bag above the bank. Things go between them by drags, or many at once by ticks and a button.
#include <list>

#include "client/base/net/PendingRequest.h"
#include "client/events/EventTurn.h"
#include "client/household/storage/Ticks.h"
#include "client/items/forms/CUI_ItemGridForm.h"

class CUI_BankForm final : public CUI_ItemGridForm {
public:
    void OpenInEvent();  // at a banker's; nothing happens outside an event
    // By a maid, or by the portable warehouse in this slot of the bag, which is held meanwhile.
    void OpenWithoutEvent(int warehouseSlot = 0);
    void RevSaved();

private:
    using Cell = Ref<CTCY_EquipImage>;

    std::string MyObjName() const override { return "Form_Bank"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void OnClose() override;

    void ShowInfo(Cell cell);
    void SelectItem(Cell cell);
    void SelectBankItem(Cell cell);
    void DoSaveThing();
    void DoDrawThing();
    static void Send(PendingRequest& request, uint8_t kind, Ticks& ticks);
    bool IsSaving() const;
    void CheckReleaseLock();
    void DoReleaseLock();
    void ChangeScale();

    bool m_isBig = false;
    Ticks selectVal{gLockConst::SelectedKind_Bank}, BankVal{gLockConst::SelectedKind_Bank};  // bag, bank
    EventTurn m_turn;
    SlotLock m_warehouse{gLockConst::SelectedKind_PortableWarehouse};
    struct Save : PendingRequest {
        Save() : PendingRequest({}) {}  // RevSaved ends the oldest
    };
    PendingRequest m_draw{{30, 6}};
    std::list<Save> m_saves;  // one doesn't wait for the other
};
