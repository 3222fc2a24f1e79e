#pragma once
// Two small storages: the picnic box, which lies in the bag, and the pledge box, which stands in the house.
#include "client/household/storage/CUI_BaseUtensilStorageForm.h"

class CUI_PicnicBoxForm final : public CUI_BaseUtensilStorageForm {
public:
    CUI_PicnicBoxForm();
    void Open(int boxSlot);  // the box is held meanwhile

private:
    void OnClose() override;
    bool DoSelectBodyItemMethod(int slot) override;
    void DoPutInMethod() override;
    void DoTakeOutMethod() override;

    SlotLock m_box{gLockConst::SelectedKind_PicnicBoxForm};
};

// Who opens it sets mwFurIdx.
class CUI_PledgeBoxForm final : public CUI_BaseUtensilStorageForm {
public:
    CUI_PledgeBoxForm();

private:
    bool DoSelectBodyItemMethod(int slot) override;
    void DoPutInMethod() override;
    void DoTakeOutMethod() override;
};
