#pragma once
// The place of a draw for badges, which no server offers: it shows its template and does nothing.
#include "client/base/ui/CBaseForm.h"

class CUI_DrawbadgeForm final : public CBaseForm {
    std::string MyObjName() const override { return "Form_drawbadge"; }
    void OnCreateDo() override {}
};
