#pragma once
// The list of the mission guide, with a tab for beginners. A tap on an entry takes the player there.
#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/Rows.h"

enum class GuideKind;

class CUI_MissionGuideForm final : public CBaseForm {
public:
    void DoRefreshShowGrids();
    // Two buttons of the main screen take turns at one place, except in houses and before the guide is ready.
    void SetMainFormBtn(Ref<Button> opens, Ref<Button> closes);
    void DoRefreshMainFormBtn();

private:
    std::string MyObjName() const override { return "Form_Mission"; }
    void OnCreateDo() override;
    void OnAppearDo() override { DoRefreshShowGrids(); }
    void AfterShowStateChange() override;
    void ChangeTab(GuideKind kind);
    void OnClickGuide(int flowID);

    Rows m_rows;
    Ref<Button> m_cMissionGuideBtn, m_closes;
    GuideKind guideKind{};
    std::optional<Vec3> m_v3LastUIPos;  // where the player has dragged it
};
