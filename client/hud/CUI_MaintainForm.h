#pragma once
// Tells that the server goes down for maintenance. While it shows, the loss of the connection needs no
// warning.
#include <utility>

#include "client/base/ui/CBaseForm.h"

class CUI_MaintainForm final : public CBaseForm {
public:
    void ShowNotice(std::string text);
    bool TakeShowMSMsg() { return std::exchange(m_bShowMSMsg, false); }  // whether it has told, once for each
    void DoConfirm();

private:
    std::string MyObjName() const override { return "Form_maintain"; }
    void OnCreateDo() override;
    void OnAppearDo() override;

    std::string m_Msg;
    bool m_bShowMSMsg = false;  // until its button is pressed
};
