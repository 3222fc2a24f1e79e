/*
 * Shows a notice until the player confirms it, then closes and, if there is a login screen, sends
 * it back to its start UI.
 */
#include "client/ui/CUI_MaintainForm.h"

#include <algorithm>

#include "client/boot/CUI_Login.h"
#include "engine/text/Label.h"

void CUI_MaintainForm::ShowNotice(std::string text) {
    m_bShowMSMsg = true;
    m_Msg = std::move(text);
    Appear();
}

void CUI_MaintainForm::DoConfirm() {
    m_bShowMSMsg = false;
    DoDisappear();
    if (const auto screen = CUI_Login::Instance()) screen->DoReturnToStartUI();
}

void CUI_MaintainForm::DoDisappear() {
    m_Msg.clear();
    Disappear();
}

void CUI_MaintainForm::OnCreateDo() {
    m_Label_Msg = Child<Label>("Label_Msg");
    OnClick("Btn_Sliced", &CUI_MaintainForm::DoConfirm);
}

void CUI_MaintainForm::OnShowStateChange() {
    if (!Visible() || !m_Label_Msg) return;
    // Twenty units for each line: a text with two line breaks gets a height of 60.
    m_Label_Msg->SetHeight(20 * static_cast<int>(1 + std::ranges::count(m_Msg, '\n')));
    m_Label_Msg->SetText(m_Msg);
}
