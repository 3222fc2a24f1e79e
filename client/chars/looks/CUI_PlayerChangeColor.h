#pragma once
// Dyes the hair, the skin, the eyes or the clothes of the character, with a dye of the bag.
#include "client/base/types/rPallet.h"
#include "client/base/ui/CBaseForm.h"
#include "client/items/ChosenThing.h"

class CharacterView;
class ColorSteps;

class CUI_PlayerChangeColor final : public CBaseForm {
public:
    void UseItem(uint8_t slot);  // opens it, if a dye lies there

private:
    std::string MyObjName() const override { return "Form_PlayerChangeColor"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void RefreshDemo();
    bool HasNewColor() const;
    void OnClickReset();
    void OnClickConfirm();

    ChosenThing m_dye;
    rPallet::Part m_part = rPallet::Hair;
    int m_title = 0;
    Ref<ColorSteps> m_steps;
    Ref<CharacterView> m_view;
};
