#pragma once
// The hub's page of cooperative fights: the teams that wait, and over them the choice of a fight, the
// player's own team and the reward chest.
#include <span>

#include "client/base/net/PendingRequest.h"
#include "client/base/ui/Watch.h"
#include "client/pvp/cooperate/CooperateRules.h"
#include "client/pvp/hub/HubPage.h"

class RewardChest;
class WaitingTeams;

class CUI_CooperateFightForm final : public HubPage {
public:
    E_Page Page() const override { return E_Page::CooperateFight; }
    bool Offered() const override;
    void OnAppearDo() override;
    void OnLeave() override;
    void OnFrame() override;

    void ShowMember();  // opens the player's own team
    void AskFreshMemberInfo(int32_t team);

    void FreshoChestStatus();  // a closed chest, if one waits
    void OpenChest();
    void ShowGetRewardEffect(std::span<const std::pair<uint16_t, int>> items);

private:
    enum class Seats { Hidden, NewTeam, OwnTeam };

    void OnCreate() override;
    void ShowPanel(const char* name, bool shown);
    void OpenDetailForm(int npc);  // a negative number closes it
    // Goes on at once, or when the player has agreed to what it costs.
    void AfterWarning(CooperateAction action, CooperateRules::Way way, std::function<bool()> stillThere,
                      Callback then);

    // The lists, in CUI_CooperateFightForm.cpp.
    void ShowTeamList();
    void AskDoSendJoin(int team);
    void DoSendJoin(int team);
    void CreateDayActivityObj();
    void ShowEventFight(Ref<SceneObject> entry, const rOneCooperateEventFightData& event);
    void AskOpenCreateTeamForm(CooperateAction action);

    // The team and the chest, in CooperateTeam.cpp.
    void LinkTeamAndChest();
    void SetSeats(Seats seats);
    void FollowOwnTeam();
    void ShowSeat(Ref<SceneObject> card, const rCooperateFighterInfo& member);
    void OpenCreateTeamForm(CooperateAction action);
    void DoSendCreateTeam();
    void DoSendGetMemberInfo();
    void DoLeaveTeam();
    void DoSendGetReward();
    void DoCloseChestEffectAfterSecs();
    void DoCloseChestEffect();

    Ref<WaitingTeams> m_teams;
    Rows m_activities;
    Watch<CCooperateFightManager::TeamPage, int32_t> m_list;
    Watch<std::vector<rOneCooperateEventFightData>, std::vector<int>> m_fights;  // with their counts

    Ref<TeamSeats> m_cards;
    Seats m_seats = Seats::Hidden;
    CooperateAction m_action;  // of the new team
    Watch<std::vector<rCooperateFighterInfo>> m_members;
    Ref<RewardChest> m_chest;
    PendingRequest m_entry{{186, 2}, {186, 3}, kRefusalText};  // into a team, also a new one
};
