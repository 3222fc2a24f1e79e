/*
 * Shows one question at a time and closes with the answer that was given. Pose stores the text,
 * the answers and the subject before it opens the box, because OnAppearDo sizes the box and places
 * the buttons by them. A tap on a button or a subject that no longer holds ends in CloseAndDo,
 * while Withdraw goes straight to Disappear, which empties the answers.
 */
#include "client/base/ui/CUI_WarningMsgForm.h"

#include <algorithm>
#include <utility>

#include "client/base/rules/TextRules.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/rMsgExtraOut.h"
#include "client/base/ui/FormHelpers.h"
#include "engine/input/WidgetEvents.h"
#include "engine/text/Label.h"

constexpr int kBelowText = 16;  // from there to the buttons

int CUI_WarningMsgForm::Pose(Callback confirm, Callback cancel, std::string text, Subject about) {
    // While a question with only a confirm answer is up, a new one with a cancel answer, or with
    // none at all, is turned away with 0.
    if (Visible() && !CanCancel() && (cancel || !confirm)) return 0;
    m_about = std::move(about);
    FLastMsg = std::move(text);
    FOKDo = std::move(confirm);
    FCancelDo = std::move(cancel);
    Appear();
    // Each question gets a new number, so Asks says no to whoever holds that of a replaced one.
    return ++m_question;
}

bool CUI_WarningMsgForm::Withdraw(Ref<Tracked> asker) {
    const bool asks = Visible() && FOKDo.Targets(asker);
    if (asks) Disappear();
    return asks;
}

void CUI_WarningMsgForm::OnFrame() {
    if (m_about && !m_about()) DoClickCancel();
}

// The subject may have ended since the last frame, so it is asked again here; a yes then counts as
// a cancel.
void CUI_WarningMsgForm::DoClickConfirm() { CloseAndDo(!m_about || m_about() ? FOKDo : FCancelDo); }
void CUI_WarningMsgForm::DoClickCancel() { CloseAndDo(FCancelDo); }

void CUI_WarningMsgForm::Disappear() {
    FOKDo = FCancelDo = {};
    m_about = {};
    CBaseForm::Disappear();
}

bool CUI_WarningMsgForm::FormVisible() { return FShowObj() && FShowObj()->IsActive(); }

void CUI_WarningMsgForm::OnCreateDo() {
    StayAt(Layer::Warning);
    FBackground = Child<Widget>("Background");
    if (FBackground) {
        FDefaultMinSize = {static_cast<float>(FBackground->Width()),
                           static_cast<float>(FBackground->Height())};
    }
    FMsgLab = Child<Label>("Lab_Msg");
    FBtnConfirm = Child<Widget>("Btn_Confirm");
    FBtnCancel = Child<Widget>("Btn_Cancel");
    OnClick("Btn_Confirm", &CUI_WarningMsgForm::DoClickConfirm);
    OnClick("Btn_Cancel", &CUI_WarningMsgForm::DoClickCancel);
}

void CUI_WarningMsgForm::OnAppearDo() {
    if (!FMsgLab) return;
    rMsgExtraOut extra;
    // The text has to be set before AdjBGPic, which takes the size of the box from the label.
    FMsgLab->SetText(gGameRuleFunc::GetTransSymbolMsg(FLastMsg, extra));
    AdjBGPic();
    AdjBtnPos();
    for (const auto& button : {FBtnConfirm, FBtnCancel})
        if (button) WidgetEvents::LetRead(&button->Object());
}

// The box grows with its text, and is never smaller than in its template.
void CUI_WarningMsgForm::AdjBGPic() {
    if (!FBackground) return;
    const RBorder border = BorderOf(FBackground);
    const float above = FBackground->Object().Position().y - FMsgLab->Object().Position().y;
    const int buttons = FBtnConfirm ? FBtnConfirm->Height() + kBelowText : 0;
    // With a text 100 high, 20 above it, a button of 40 with its 16, and a lower border of 14, the
    // box gets 190, unless the template is higher.
    FBackground->SetSize(
        std::max(static_cast<int>(FDefaultMinSize.x), FMsgLab->Width() + border.borderWidth() / 2),
        std::max(static_cast<int>(FDefaultMinSize.y),
                 FMsgLab->Height() + RoundEven(above) + buttons + border.Botton));
}

// With both buttons 120 wide the gap is 20, so they sit at -80 and 80 with 40 between them. A
// single one goes to the middle; without any answer that is the confirm button.
void CUI_WarningMsgForm::AdjBtnPos() {
    if (!FBtnConfirm || !FBtnCancel) return;
    const bool both = FOKDo && FCancelDo;
    g_Func::SetGOActive(FBtnConfirm, FOKDo || !FCancelDo);
    g_Func::SetGOActive(FBtnCancel, static_cast<bool>(FCancelDo));
    const int gap = FBtnConfirm->Width() / 3 / 2;
    SetX(FBtnConfirm, both ? -gap - FBtnConfirm->Width() / 2 : 0);
    SetX(FBtnCancel, both ? gap + FBtnCancel->Width() / 2 : 0);
}
