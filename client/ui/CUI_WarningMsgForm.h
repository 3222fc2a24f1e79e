#pragma once
// Asks the player one question, with up to two answers. A new question takes the place of the one that shows.
#include "client/ui/CBaseForm.h"

class Label;
class Widget;

class CUI_WarningMsgForm final : public CBaseForm {
public:
    // There is a button for each action that is given.
    void showMsg(Callback confirm, Callback cancel, const std::string& text);
    void DoClickConfirm();
    void DoClickCancel();
    void Disappear() override;

private:
    std::string MyObjName() const override { return "Form_WarningMsg"; }
    void OnCreateDo() override;
    void OnShowStateChange() override;

    Ref<Widget> FBackground;
    Ref<Label> FMsgLab;
    Ref<SceneObject> m_confirm, m_cancel;
    int m_leastHeight = 0, m_aroundText = 0;  // of the background, as the template has it

    std::string m_text;
    Callback FOKDo, FCancelDo;
};
