#pragma once
// The food of the picnic box during a fight, over the enemies' side. What is used from here becomes the
// command of the fighter who chooses.
#include "client/base/ui/CBaseForm.h"

class CTCY_EquipImage;

class CUI_PicnicBoxFormForFight final : public CBaseForm {
    std::string MyObjName() const override { return "PicnicBoxFormForFight"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void CallShowPopInfo(Ref<CTCY_EquipImage> cell);
    void DoUseFood(Ref<CTCY_EquipImage> cell, uint16_t shown);

    bool m_playerIsLeft = false;
};
