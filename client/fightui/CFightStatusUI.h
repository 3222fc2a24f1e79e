#pragma once
// What lies over a fight: a panel for each player of the own side with the pet and the states of both, the
// player's own numbers, the bar of a replay, and the lights that announce a great skill. Bars and numbers
// follow the fighters' records by themselves.
#include <cstdint>
#include <map>

#include "client/base/ui/CBaseView.h"
#include "client/base/ui/Watch.h"

class COneFighterInfo;
class CStatusInfo;
class Label;
class Sprite;

class CFightStatusUI final : public CSingleView<CFightStatusUI> {
public:
    void AddPlayer(int id);                             // unless there is a panel already
    void AddFNPC(int col, int row);                     // in the panel of its master
    void RemovePlayer(const COneFighterInfo& fighter);  // or a pet, once it has left the field
    void InFight(bool shown);

    // For a pet, `id` is that of its master.
    void SetStatusIcon(int id, uint16_t skill, bool remove, bool follower);
    bool IsMadState(int id, bool follower) const;
    void RefreshMaxHP(int id, int value);

    void SetWorldBossDmgInfo(uint16_t round, uint32_t damage);
    void OpenFightReivewForm();
    void SetFightReviewRound(uint16_t round);

    Ref<Sprite> SpeedLight, HeadLight_L, HeadLight_R;  // hidden; each has a TweenPosition
    void ReadyCallCloseSpeedLight();                   // hides them after a second

    void OnFrame() override;

private:
    void OnCreate() override;
    Ref<CStatusInfo> PanelOf(int id) const;
    void CloseSpeedLight();
    void ShowOwnNumbers();

    std::map<int, Ref<CStatusInfo>> StatusList;  // by player
    int iPlayerCount = 1;
    Ref<SceneObject> m_Grid_Status, m_model, m_Panel_PlayerInfo, m_Btn_Fettle, m_Btn_AutoPlay;
    Ref<Label> m_Label_PlayerHP, m_Label_PlayerSP;
    Watch<int, int, int, int> m_numbers;
};
