#pragma once
// The main screen's buttons during a fight, on a panel that slides in. The hot keys rise and sink with it.
// Who only watches doesn't see it.
#include "client/base/ui/CBaseForm.h"

class TweenPosition;

class CFightBottomUI final : public CBaseForm {
public:
    void OnFrame() override;

private:
    std::string MyObjName() const override { return "MainFight"; }
    bool CanBeAllClose() const override { return false; }
    void OnCreateDo() override;
    void OnShowStateChange() override;
    void Toggles(const char* name, Ref<CBaseForm> form);
    void Slide(bool up);
    void CheckUPDownBtnShow();

    Ref<TweenPosition> m_Tween_Shift;
    Ref<SceneObject> m_Btn_UP, m_Btn_Down;
    bool m_bIsUP = false;
};
