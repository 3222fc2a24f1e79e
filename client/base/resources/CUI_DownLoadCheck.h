#pragma once
// Asks before a large download, and warns when it would go over a mobile network.
#include "client/base/ui/CBaseForm.h"

class CUI_DownLoadCheck final : public CBaseForm {
public:
    void ShowMsg(std::string text, bool bIsWifi, Callback confirmDo, Callback declineDo);
    void OnClickConfirm() { CloseAndDo(FOKDo); }
    void OnClickDecline() { CloseAndDo(FCancelDo); }

private:
    std::string MyObjName() const override { return "Form_Download"; }
    bool CanBeAllClose() const override { return false; }
    void OnCreateDo() override;
    void OnAppearDo() override;

    std::string m_text;
    bool m_bIsWifi = true;
    Callback FOKDo, FCancelDo;
};
