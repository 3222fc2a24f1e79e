#pragma once
// What all forms on the template "Form_Storage" share: the bag above, a storage below, ticks in both, a
// button for each direction, and two sizes. It is built anew for each opening.
#include "client/household/storage/Ticks.h"
#include "client/items/forms/CUI_ItemGridForm.h"

class StorageWindow : public CUI_ItemGridForm {
protected:
    explicit StorageWindow(gLockConst::SelectedKind held) : m_bagTicks(held), m_storageTicks(held) {}

    // For OnCreateDo. Answers with the storage's cells; none for 0 places.
    Ref<ItemCells> Build(E_Itemkind kind, int places, const std::string& title);
    Ref<ItemCells> StorageCells() const { return m_storage; }
    void OnClose() override;

    // The buttons. The ticks of their side end afterwards.
    virtual void DoPutInMethod() = 0;
    virtual void DoTakeOutMethod() = 0;
    // Whether the item of a bag slot may be ticked; tells the player why not.
    virtual bool DoSelectBodyItemMethod(int slot) = 0;
    virtual void ShowInfo(Ref<CTCY_EquipImage> cell, bool inLeftHalf) = 0;
    virtual void DoSelectBodyItem(Ref<CTCY_EquipImage> cell);

    Ticks m_bagTicks, m_storageTicks;
    bool m_enlarged = false;

private:
    std::string MyObjName() const override { return "Form_Storage"; }
    void DoSelectStorageItem(Ref<CTCY_EquipImage> cell);
    void DoPutIn();
    void DoTakeOut();
    void SetEnlarged(bool enlarged);

    Ref<ItemCells> m_storage;
};
