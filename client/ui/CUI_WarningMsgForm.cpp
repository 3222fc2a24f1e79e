/*
 * Asks a question and hands the answer to one of two callbacks. showMsg stores both and the text
 * before the box appears, and the show handler lays out label, background and buttons from them. A
 * click runs the callback of its button after Disappear has emptied both.
 */
#include "client/ui/CUI_WarningMsgForm.h"

#include "engine/text/Label.h"

void CUI_WarningMsgForm::OnCreateDo() {
    SetShowOnTopOnTouch(false);
    FBackground = Child<Widget>("Background");
    FMsgLab = Child<Label>("Lab_Msg");
    m_confirm = Child("Btn_Confirm");
    m_cancel = Child("Btn_Cancel");
    OnClick("Btn_Confirm", &CUI_WarningMsgForm::DoClickConfirm);
    OnClick("Btn_Cancel", &CUI_WarningMsgForm::DoClickCancel);
    if (!FBackground || !FMsgLab) return;
    m_leastHeight = FBackground->Height();
    // What the background adds around the label: 200 with a label of 60 leaves 140, so a label
    // grown to 100 makes it 240.
    m_aroundText = m_leastHeight - FMsgLab->Height();
}

void CUI_WarningMsgForm::showMsg(Callback confirm, Callback cancel, const std::string& text) {
    FOKDo = std::move(confirm);
    FCancelDo = std::move(cancel);
    // An empty text keeps that of the last question.
    if (!text.empty()) m_text = text;
    Appear();
}

void CUI_WarningMsgForm::OnShowStateChange() {
    if (!Visible()) return;
    if (FBackground && FMsgLab) {
        FMsgLab->SetText(m_text);
        FBackground->SetHeight(std::max(m_leastHeight, FMsgLab->Height() + m_aroundText));
    }
    if (!m_confirm || !m_cancel) return;
    m_confirm->SetActive(static_cast<bool>(FOKDo));
    m_cancel->SetActive(static_cast<bool>(FCancelDo));
    // Side by side, or a single one in the middle.
    const auto place = [&](Ref<SceneObject> button, float side) {
        // With two buttons, a width of 90 puts them 60 to the left and right.
        const float x = FOKDo && FCancelDo ? side * button->GetBelow<Widget>()->Width() * 2 / 3 : 0;
        button->SetPosition({x, button->Position().y});
    };
    place(m_confirm, -1);
    place(m_cancel, 1);
}

void CUI_WarningMsgForm::Disappear() {
    FOKDo = FCancelDo = {};
    CBaseForm::Disappear();
}

// The box closes first, so that the answer may ask the next question.
void CUI_WarningMsgForm::DoClickConfirm() {
    // A copy, since Disappear empties the member.
    const Callback answer = FOKDo;
    Disappear();
    answer();
}

void CUI_WarningMsgForm::DoClickCancel() {
    const Callback answer = FCancelDo;
    Disappear();
    answer();
}
