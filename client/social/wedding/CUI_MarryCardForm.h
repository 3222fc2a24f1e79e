#pragma once
// The player and his or her spouse side by side.
#include "client/base/ui/CBaseForm.h"

class CUI_MarryCardForm final : public CBaseForm {
public:
    void SetMarryHum();  // shows it, once the server has told of the spouse

private:
    std::string MyObjName() const override { return "Form_MarryCard"; }
    void OnCreateDo() override { OnClick("Btn_Close", &CUI_MarryCardForm::Disappear); }
    void OnAppearDo() override;
};
