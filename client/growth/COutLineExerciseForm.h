#pragma once
// Tells how long the player has trained and what it brought: so far, or while he was away. Closing a result
// in any way confirms it.
#include "client/base/ui/CBaseForm.h"

class COutLineExerciseForm final : public CBaseForm {
public:
    void SetShowInfo();

private:
    std::string MyObjName() const override { return "Form_OutLineExercise"; }
    void OnCreateDo() override;
    void OnAppearDo() override { SetShowInfo(); }
    void AfterShowStateChange() override;
    void DoRelease();

    Vec3 m_v3ReleaseBtnPos;
    bool m_wasVisible = false;
};
