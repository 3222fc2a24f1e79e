#pragma once
// Tells that the server goes down for maintenance, also in the login screen to which that leads,
// until there is a server again. While it shows, the loss of the connection needs no warning.
#include "client/base/ui/CBaseForm.h"

class CUI_MaintainForm final : public CBaseForm {
public:
    void ShowNotice(std::string text);
    bool TakeShowMSMsg();  // whether it has told the player who loses the line now, once for each notice
    void DoConfirm();
    void Disappear() override;

private:
    std::string MyObjName() const override { return "Form_maintain"; }
    bool CanBeAllClose() const override { return false; }
    void OnCreateDo() override;
    void OnAppearDo() override;

    std::string m_Msg;
    unsigned m_session = 0;  // in which it was told; 0 once it has closed
};
