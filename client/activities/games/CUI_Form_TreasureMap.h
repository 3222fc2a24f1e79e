#pragma once
// The picture on a treasure map, shown when that item is used. A tap puts it away.
#include "client/base/ui/CBaseForm.h"

class CUI_Form_TreasureMap final : public CBaseForm {
private:
    std::string MyObjName() const override { return "Form_TreasureMap"; }
    void OnCreateDo() override;
};
