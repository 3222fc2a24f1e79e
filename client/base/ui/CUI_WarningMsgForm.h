#pragma once
// Asks the player one question with up to two answers, above everything else. A new one takes the place of
// the one that is shown, whose answers never run. But a message that leaves no choice, such as that of a lost
// line, gives way only to another one of its kind: its answer leads on.
#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/Question.h"

class Label;
class Widget;

class CUI_WarningMsgForm final : public CBaseForm {
public:
    // A button shows for each action that isn't empty. Without any, one closes the box.
    void showMsg(Callback confirm, Callback cancel, std::string text) {
        Pose(std::move(confirm), std::move(cancel), std::move(text), {});
    }
    // For Question.h: cancelled once `about` no longer holds. Answers with a number for Asks, 0 when nothing
    // is asked.
    int Pose(Callback confirm, Callback cancel, std::string text, Subject about);
    bool Asks(int question) const { return Visible() && question == m_question; }
    // Closes the question whose yes would call it, without an answer; false when there is none.
    bool Withdraw(Ref<Tracked> asker);
    void DoClickConfirm();
    void DoClickCancel();
    bool CanCancel() const { return FCancelDo || !FOKDo; }  // a single answer must be given
    void Disappear() override;
    bool FormVisible();
    void OnFrame() override;

private:
    std::string MyObjName() const override { return "Form_WarningMsg"; }
    bool CanBeAllClose() const override { return false; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void AdjBGPic();
    void AdjBtnPos();

    Ref<Widget> FBackground;
    Ref<Label> FMsgLab;
    Ref<Widget> FBtnConfirm, FBtnCancel;
    Vec2 FDefaultMinSize;
    std::string FLastMsg;
    Callback FOKDo, FCancelDo;
    Subject m_about;
    int m_question = 0;
};
