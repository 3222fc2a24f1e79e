#pragma once
// Moves items between the bag and the storage that CStorageManager has open: a cupboard, the garage, a box,
// the car case or the experience box.
#include "client/household/storage/StorageWindow.h"

class CUI_StorageForm final : public StorageWindow {
public:
    CUI_StorageForm() : StorageWindow(gLockConst::SelectedKind_Storage) {}
    void SetLockIdx(int bagSlot) { m_expBox.Take(bagSlot); }  // the box itself stays put while it is open

private:
    void OnCreateDo() override;
    void OnClose() override;
    void DoPutInMethod() override;
    void DoTakeOutMethod() override;
    bool DoSelectBodyItemMethod(int slot) override;
    void ShowInfo(Ref<CTCY_EquipImage> cell, bool inLeftHalf) override;

    SlotLock m_expBox{gLockConst::SelectedKind_ExpBox};
};
