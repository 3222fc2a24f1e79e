#include "client/shop/topup/CUI_LinkToExchange.h"

#include "client/base/ui/UIHandle.h"
#include "client/shop/topup/CUI_Exchange.h"

void CUI_LinkToExchange::OnCreateDo() {
    OnClick("Btn_Confirm", &CUI_LinkToExchange::OnClickConfirm);
    OnClick("Btn_Cancel", &CUI_LinkToExchange::Disappear);
    OnClick("Btn_Close", &CUI_LinkToExchange::Disappear);
}

void CUI_LinkToExchange::OnClickConfirm() {
    Disappear();
    Form<CUI_Exchange>()->CheckIsMember();
}
