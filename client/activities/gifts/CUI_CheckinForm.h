#pragma once
// The calendar of the daily check-in: a reward for each check-in of the month, and five for reaching a count.
#include "client/base/net/PendingRequest.h"
#include "client/base/ui/CBaseForm.h"

class CTCY_EquipImage;
struct rRewardInfo;

class CUI_CheckinForm final : public CBaseForm {
public:
    void SetFormShow();                                          // nothing while it is hidden
    bool WasShown() const { return static_cast<bool>(m_days); }  // in this scene
    void Disappear() override;

private:
    std::string MyObjName() const override { return "Form_Loginbonus"; }
    void OnCreateDo() override;
    void OnAppearDo() override { SetFormShow(); }

    void ShowBox(const std::string& path, const rRewardInfo& reward, bool got);
    void DoGetReward();
    void DoAskResign();
    void DoResign(int cards);

    Ref<SceneObject> m_days;
    PendingRequest m_request{{1, 30}, kRefusalText};
};
