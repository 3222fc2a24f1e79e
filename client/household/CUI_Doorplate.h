#pragma once
// Writes the few words that stand over the player's camp.
#include "client/base/ui/CBaseForm.h"

class ShortText;

class CUI_Doorplate final : public CBaseForm {
    std::string MyObjName() const override { return "Form_Doorplate"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void ConfirmDo();

    Ref<ShortText> inputwords;
};
