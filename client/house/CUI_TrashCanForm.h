#pragma once
// Throws things of the bag into a bin of the own house, for good.
#include "client/items/ChosenThing.h"
#include "client/items/forms/CUI_ItemGridForm.h"

class CUI_TrashCanForm final : public CUI_ItemGridForm {
public:
    void Open(uint16_t furniture);
    void OnFrame() override;

private:
    std::string MyObjName() const override { return "Form_TrashCan"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void OnClose() override { m_chosen = {}; }
    void SetSelectItem(int slot);
    void Choose(ChosenThing thing, int quantity);
    void DoRecycle();
    void DoRecycle2(ChosenThing thing, int quantity);

    uint16_t m_wTrashCanFurIdx = 0;
    ChosenThing m_chosen;
    int m_byRecycleThingQuant = 0;
    Ref<CTCY_EquipImage> m_RecyclePic;
};
