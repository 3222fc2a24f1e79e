/*
 * Shows the maintenance notice and keeps the session in which it was told; confirming closes it
 * and returns the login screen to its start.
 */
#include "client/hud/CUI_MaintainForm.h"

#include <utility>

#include "client/base/net/Session.h"
#include "client/base/types/SceneHelpers.h"
#include "client/login/CUI_Login.h"
#include "engine/text/Label.h"

void CUI_MaintainForm::ShowNotice(std::string text) {
    m_session = Session::Number();
    m_Msg = std::move(text);
    Appear();
}

void CUI_MaintainForm::DoConfirm() {
    Disappear();
    if (const auto screen = CUI_Login::Instance()) screen->DoReturnToStartUI();
}

void CUI_MaintainForm::Disappear() {
    m_session = 0;
    CBaseForm::Disappear();
}

// The number is cleared as it is compared, and one from an earlier session does not count.
bool CUI_MaintainForm::TakeShowMSMsg() { return std::exchange(m_session, 0) == Session::Number(); }

void CUI_MaintainForm::OnCreateDo() { OnClick("Btn_Sliced", &CUI_MaintainForm::DoConfirm); }

void CUI_MaintainForm::OnAppearDo() { g_Func::SetLabelShow(Child<Label>("Label_Msg"), m_Msg); }
