#pragma once
// Who rides in the player's crew. A passenger gets off here, and the master sends one away.
#include <vector>

#include "client/base/ui/CBaseForm.h"

class CUI_TrafficOrgForm final : public CBaseForm {
    std::string MyObjName() const override { return "Form_TrafficOrg"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void OnFrame() override;
    void ShowList();
    void SelectCrew(int id);
    void CheckMessage();
    void SendLetMemLeaveTraOrg(int id);

    std::vector<int> m_passengers;  // that the list shows
    int m_selected = 0;             // a player, since seats change hands
};
