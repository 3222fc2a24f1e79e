#pragma once
// The map of the five states with their owners and chests, and the panels for joining a siege, waiting for
// the fight and hearing how it went. SiegeMaking and SiegeScoreboard are its two large panels.
#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/Watch.h"

class SiegeMaking;
class SiegeScoreboard;
class Toggle;

class CUI_OrgOccupiedBattleForm final : public CBaseForm {
public:
    void Disappear() override;
    void AppearWithResult();  // of the last fight
    void OnPhaseChange();     // the siege has begun or ended
    void OpenWaitFightForm();

private:
    std::string MyObjName() const override { return "Form_SiegeWar"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void OnThingsChange() override;
    void OnFrame() override;
    void Show(const char* part, bool shown);
    std::string GetStateName(int state);

    // --- The map, and what it tells of the chosen state
    void DoClickCastle(int state, Ref<Toggle> castle);
    void SetStateInfo();
    void ShowChosenState();
    void OnChest(int chest);
    void OpenRewardDescriptionForm(int chest);
    void OpenStateInfoForm();
    void OpenScoreboard();
    void OpenActivityInfoForm();
    void OpenStrongholdInfoForm();
    void Open_SW_Readme();

    // --- Fights
    void SendJoinFight();
    void ConfirmJoinFight();
    void ShowWaitingSide();
    void AskLeaveTeam();
    void LeaveTeam();
    void FreshFightResult();

    Ref<SiegeMaking> m_making;
    Ref<SiegeScoreboard> m_scoreboard;
    Watch<int, int, uint8_t, int32_t, int64_t> m_shown;
    int m_iClickStateIdx = 0;  // the chosen state
    bool m_bOpenWinOrLostForm = false;
};
