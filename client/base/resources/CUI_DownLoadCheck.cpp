/*
 * ShowMsg stores the text, the kind of network and both callbacks before Appear, since OnAppearDo
 * fills the labels from these fields. Each button closes the form and hands on its own callback.
 */
#include "client/base/resources/CUI_DownLoadCheck.h"

#include "client/base/types/SceneHelpers.h"
#include "engine/text/Label.h"

void CUI_DownLoadCheck::ShowMsg(std::string text, bool bIsWifi, Callback confirmDo, Callback declineDo) {
    m_text = std::move(text);
    m_bIsWifi = bIsWifi;
    FOKDo = std::move(confirmDo);
    FCancelDo = std::move(declineDo);
    Appear();
}

void CUI_DownLoadCheck::OnCreateDo() {
    StayAt(Layer::Loading);
    OnClick("Btn_check", &CUI_DownLoadCheck::OnClickConfirm);
    OnClick("Btn_later", &CUI_DownLoadCheck::OnClickDecline);
}

void CUI_DownLoadCheck::OnAppearDo() {
    g_Func::SetLabelShow(Child<Label>("Label_1"), m_text);
    g_Func::SetGOActive(Child("Label_2"), !m_bIsWifi);
}
