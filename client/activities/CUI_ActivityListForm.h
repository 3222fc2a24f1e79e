#pragma once
// The hub's page of today's activities: a row for each, its explanation, and the button that travels there.
#include <optional>

#include "client/activities/CActivityListManage.h"
#include "client/base/ui/Watch.h"
#include "client/pvp/hub/HubPage.h"

class CUI_ActivityListForm final : public HubPage {
    E_Page Page() const override { return E_Page::Activity; }
    void OnCreate() override;
    void OnAppearDo() override;
    void OnFrame() override;

    void ShowList();
    void ShowRow(Ref<SceneObject> row, int index);
    void SelectAct(int index);
    void TransTo();
    void OpenExplain(int index);
    void CloseExplain();

    std::vector<rActionInfo> m_ActListShow;
    std::optional<rActionInfo> m_selected, m_explained;  // these very ones, also when the list changes
    Watch<unsigned> m_shown;
};
