/*
 * Holds the choice of tank, the ticked cans and the running request of the pouring form, and
 * derives level and capacity from the choice.
 */
#pragma once
// Pours gas cans from the bag into the big or the small tank of the house.
#include "client/base/net/PendingRequest.h"
#include "client/household/storage/Ticks.h"
#include "client/items/forms/CUI_ItemGridForm.h"

class CUI_GasStorageForm final : public CUI_ItemGridForm {
public:
    enum class E_GasFormKind { SmallStorage, BigStorage };
    void Open(E_GasFormKind kind);
    // Shared by opening, closing and the end of the request, so the cans are released on each of
    // these ways.
    void UnLockItem() { m_ticks.Clear(); }

    void OnFrame() override;

private:
    std::string MyObjName() const override { return "Form_GasStorage"; }
    void OnCreateDo() override;
    void OnClose() override { UnLockItem(); }
    void SetSelectItem(int slot);
    void DoGasStorage();
    bool IsBig() const { return m_EGasFormKind == E_GasFormKind::BigStorage; }
    int Level() const;
    int Capacity() const;

    E_GasFormKind m_EGasFormKind = E_GasFormKind::BigStorage;
    Ticks m_ticks{gLockConst::SelectedKind_Gas};
    PendingRequest m_pouring{{64, 12}, {64, 13}, {64, 14}, {64, 15}};
    Ref<CTCY_EquipImage> m_cans;
    // What was last drawn: the form's object, cans ticked, level and capacity, in the order
    // OnFrame passes them.
    Watch<Ref<SceneObject>, int, int, int> m_shown;
};
