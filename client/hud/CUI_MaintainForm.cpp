#include "client/hud/CUI_MaintainForm.h"

#include "client/base/types/SceneHelpers.h"
#include "client/login/CUI_Login.h"
#include "engine/text/Label.h"

void CUI_MaintainForm::ShowNotice(std::string text) {
    m_bShowMSMsg = true;
    m_Msg = std::move(text);
    Appear();
}

void CUI_MaintainForm::DoConfirm() {
    m_bShowMSMsg = false;
    Disappear();
    if (const auto screen = CUI_Login::Instance()) screen->DoReturnToStartUI();
}

void CUI_MaintainForm::OnCreateDo() { OnClick("Btn_Sliced", &CUI_MaintainForm::DoConfirm); }

void CUI_MaintainForm::OnAppearDo() { g_Func::SetLabelShow(Child<Label>("Label_Msg"), m_Msg); }
