#pragma once
// Shown wherever the player lacks shop points: leads to topping up.
#include "client/base/ui/CBaseForm.h"

class CUI_LinkToExchange final : public CBaseForm {
    std::string MyObjName() const override { return "Form_LinkToExchange"; }
    void OnCreateDo() override;
    void OnClickConfirm();
};
