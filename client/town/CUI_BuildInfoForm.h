#pragma once
// One building of the town: what building, upgrading or repairing it costs, how far its work has come, or
// how often a field is to be sown again. It follows the town, and closes when its building is gone.
#include "client/base/rules/TownRules.h"
#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/Question.h"
#include "client/base/ui/Watch.h"

class CUI_BuildInfoForm final : public CBaseForm {
public:
    // Each shows the form.
    void SetBuilding(int type, int level);  // a new one
    void SetUpgrade(int slot);
    void SetRepair(int slot);
    void SetRefarm(int slot);
    void SetBuldingBuildInfo(int slot);  // its work

    void OnFrame() override;

private:
    enum class Page { New, Upgrade, Repair, Work, Refarm };

    std::string MyObjName() const override { return "Form_BuildingInfo"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void AfterShowStateChange() override;
    void Open(Page page, int slot, int type, int level);
    void Open(Page page, int slot);
    bool HasSomethingToShow() const;
    Subject SamePage();

    TownCost Cost() const;
    int Missing(int resource) const;
    void ShowText(std::string_view label, std::string text);
    void ShowCost(const std::string& box);
    void ShowWork();
    void ShowSowings();

    void BtnConfirm_OnClickDo();
    void AddSource(int resource);
    void BtnCancleBuilding_OnClickDo();
    void BtnSkipBuilding_OnClickDo();
    void BtnComfirmRefarm_OnClickDo();
    void AddSowings(int more);

    Page m_page = Page::New;
    int SelectIdx = 0, SelectID = 0, SelectLv = 0;
    int m_sowings = 0;  // to add
    int m_openings = 0;
    Subject m_building;  // empty for a new one
    Watch<int> m_revision;
};
