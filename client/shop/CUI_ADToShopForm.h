#pragma once
// An advert that leads to the item mall.
#include "client/base/ui/CBaseForm.h"

class CUI_ADToShopForm final : public CBaseForm {
    std::string MyObjName() const override { return "Form_ADtoShop"; }
    void OnCreateDo() override;
    void OpenShop();
};
