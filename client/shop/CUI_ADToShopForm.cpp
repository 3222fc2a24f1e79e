#include "client/shop/CUI_ADToShopForm.h"

#include "client/base/ui/UIHandle.h"
#include "client/shop/mall/CUI_Shop.h"

void CUI_ADToShopForm::OnCreateDo() {
    OnClick("Btn_ADToShop", &CUI_ADToShopForm::OpenShop);
    OnClick("Btn_Close", &CUI_ADToShopForm::Disappear);
}

void CUI_ADToShopForm::OpenShop() {
    Form<CUI_Shop>()->Appear();  // it may be on its way already
    Disappear();
}
