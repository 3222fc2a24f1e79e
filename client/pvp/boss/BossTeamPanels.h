#pragma once
// The two panels of the world boss's form for teams: those that wait, and the player's own, which he may
// first have to make. A part of the form's root; either panel takes the place of its pages.
#include "client/base/ui/CBaseView.h"
#include "client/base/ui/Watch.h"
#include "client/pvp/boss/BossTeams.h"

class WaitingTeams;

class BossTeamPanels final : public CBaseView {
public:
    void AskGsRefreshTeamList();  // the list opens on the answer
    void CloseTeamList();
    void OpenTeam();
    void CloseTeam();

private:
    enum class View { Pages, WaitingForList, List, Team };

    void OnCreate() override;
    void OnFrame() override;
    void Show(View view);
    void RefreshTeamList();
    void RefreshTeam();
    void OnRowButton(int tag);
    void CreateTeam();
    void LeaveTeam();

    View m_view = View::Pages;
    Ref<WaitingTeams> m_list;
    Ref<TeamSeats> m_seats;
    Watch<int> m_answers;
    Watch<std::optional<BossTeams::rTeamInfo>> m_mine;
};
