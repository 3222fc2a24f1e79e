#pragma once
// The window of the world boss: how to fight it, who has done most damage, and what damage earns. For a fight
// as a team it gives way to BossTeamPanels.
#include "client/base/ui/CBaseForm.h"
#include "client/base/ui/Watch.h"
#include "client/pvp/boss/CWorldBossManage.h"

class BossTeamPanels;
class PagedRows;
class TextInput;
class Toggle;

class CUI_WorldBossForm final : public CBaseForm {
public:
    void Disappear() override;
    void showMember();  // the player has joined a team
    void BeKicked();    // and is in it no more

private:
    enum class E_PageKind { None, Rank, Setting, Reward };

    std::string MyObjName() const override { return "Form_WorldBoss"; }
    void OnCreateDo() override;
    void OnAppearDo() override;
    void OnFrame() override;
    void OnChange(std::string_view toggle, int group, std::function<void(bool on)> changed);
    void Choose(E_PageKind page);

    void FreshRankPageInfo();
    void FreshRewardInfo();
    void DoShowItemInfo(uint16_t item);

    void FreshSettingInfo();
    void OnAutoFightChange(Ref<TextInput> box);
    void CheckCostOrQuicklyfight();
    void CheckCostOrOpenUI();

    E_PageKind m_E_PageKind = E_PageKind::None;
    CWorldBossManage::rSettingInfo m_tmpSetting;  // as it is being edited
    Ref<PagedRows> m_ranking;
    Ref<BossTeamPanels> m_teams;
    Watch<int> m_shown, m_rankAnswers;
};
