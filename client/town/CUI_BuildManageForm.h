#pragma once
// The list of the town's buildings, with the state of each and the one thing that can be done to it next.
#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/Question.h"
#include "client/base/ui/Watch.h"

class CUI_BuildManageForm final : public CBaseForm {
public:
    void OnFrame() override;

private:
    // It keeps its building until the page is turned, so that nothing slips under a finger.
    struct rOneManageBuild {
        Ref<SceneObject> OneBuilding;
        int idx = 0;
        Subject isStillThere;
    };

    std::string MyObjName() const override { return "Form_Build_Manage"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void SelectPage(int page);
    void TurnPage(int by) { SelectPage(NowPage + by); }
    void SetOneManageBuild(const rOneManageBuild& row);
    void Locate(int slot);

    std::array<rOneManageBuild, 5> manageBuilds;
    int NowPage = 1;
    Watch<int> m_revision;
};
