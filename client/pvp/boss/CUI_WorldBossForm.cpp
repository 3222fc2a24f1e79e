/*
 * Shows one of three pages of the boss window and edits the fight setting in a copy, m_tmpSetting,
 * which reaches CWorldBossManage when a fight is started or when the player agrees to save on
 * leaving the page. The tabs call Choose, which swaps the page; from then on OnFrame redraws it
 * whenever the manager's count of changes has moved. The ranking also waits for its own count of
 * answers. Team fights are handed to BossTeamPanels, which is made at the end of OnCreateDo.
 */
#include "client/pvp/boss/CUI_WorldBossForm.h"

#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/Numbers.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gFormConst.h"
#include "client/base/types/gString.h"
#include "client/base/ui/FormHelpers.h"
#include "client/base/ui/Icons.h"
#include "client/base/ui/Question.h"
#include "client/base/ui/ScrollRows.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/hud/CUI_PopInfo.h"
#include "client/hud/E_PopInfoShowkind.h"
#include "client/pvp/boss/BossTeamPanels.h"
#include "client/pvp/common/PagedRows.h"
#include "client/pvp/common/RankRow.h"
#include "engine/draw/Sprite.h"
#include "engine/widgets/TextInput.h"
#include "engine/widgets/Toggle.h"

using namespace g_Func;
using Self = CUI_WorldBossForm;

namespace {

constexpr int C_RandCountPetPage = 4, kRewardSize = 40;
constexpr int kSaveSetting = 1400943, kClaim = 2491002;
constexpr const char *kSettingTab = "Btn_Labs/Btn_Setting_Gray", *kQuick = "Rule/Sprite_SingleUNCheck",
                     *kContinue = "Icon_Auto/ICON_YES", *kContinueBox = "Icon_Auto/box";
constexpr const char* kAttacks[] = {"Icon_50", "Icon_100"};  // the kinds 1 and 2

CWorldBossManage& Boss() { return *Manager<CWorldBossManage>(); }
std::string PartOf(int left, int all) { return Format("{0}/{1}", std::max(left, 0), all); }

}  // namespace

void Self::OnCreateDo() {
    using enum E_PageKind;
    for (const auto& [tab, page] : {std::pair{"Btn_Labs/Btn_Ranking_Gray", Rank},
                                    {kSettingTab, Setting},
                                    {"Btn_Labs/Btn_Reward_Gray", Reward}})
        OnChange(tab, gFormConst::C_WorldBossForm_GroupNo2, [this, page = page](bool on) {
            if (on) Choose(page);
        });
    OnClick("Btn_Labs/Btn_Close", &Self::Disappear);
    for (const auto& [button, claim] : {std::pair{"Rank_parent/Btn_Reward", &CWorldBossManage::AskRankReward},
                                        {"Reward_parent/Btn_Reward", &CWorldBossManage::AskDmgReward}})
        OnRowClick(FShowObj(), button, Callback::To(&Boss(), claim));
    m_ranking =
        PagedRows::Link(Child("parent_PlayerInfoObj"), Child("PKRanking_BtnList"), C_RandCountPetPage);

    OnSpend("Rule/Btn_SingleJoin", &Self::CheckCostOrQuicklyfight);
    OnClick("Rule/Btn_TeamJoin", &Self::CheckCostOrOpenUI);
    OnChange(kQuick, 0, [](bool on) { Boss().OneClickSingleChallenge = on; });
    // The kind is raised before it is captured, so Icon_50 stands for 1 and Icon_100 for 2; taking
    // a tick away stores 0.
    for (uint8_t kind = 0; const std::string attack : kAttacks)
        OnChange(attack + "/ICON_YES", gFormConst::C_WorldBossForm_GroupNo,
                 [this, kind = ++kind](bool on) { m_tmpSetting.m_byAtkUpKind = on ? kind : 0; });
    OnChange(kContinue, 0, [this](bool on) {
        // Without a free fight left the tick doesn't hold: the setting stays false, and
        // FreshSettingInfo puts the box back to match.
        m_tmpSetting.m_bUseContinueFight = on && Boss().FreeFightsLeft() > 0;
        FreshSettingInfo();
    });
    if (const auto box = Child<TextInput>(kContinueBox))
        box->onChange.Set(Action<Ref<TextInput>>::To(this, &Self::OnAutoFightChange));
    m_teams = FShowObj()->Add<BossTeamPanels>();
}

void Self::OnChange(std::string_view path, int group, std::function<void(bool)> changed) {
    const auto toggle = Child<Toggle>(path);
    if (!toggle) return;
    toggle->SetGroup(group);
    toggle->onChange.Set(
        Action<Ref<Toggle>>::Do(this, [changed](Ref<Toggle> one) { changed(one->Value()); }));
}

void Self::OnAppearDo() {
    Boss().GetSettingIfoSave();
    m_teams->CloseTeamList();
    // From None, Choose neither returns early nor asks to save what was edited the last time. The
    // tab is set afterwards, when its own call of Choose finds the page already chosen and does
    // nothing.
    m_E_PageKind = E_PageKind::None;
    Choose(E_PageKind::Setting);
    if (const auto tab = Child<Toggle>(kSettingTab)) tab->Set(true);
}

void Self::Disappear() {
    if (Visible()) Form<CUI_PopInfo>()->PopInfoClose();
    CBaseForm::Disappear();
}

void Self::showMember() {
    if (Visible() && m_teams) m_teams->OpenTeam();
}

void Self::BeKicked() {
    if (Visible() && m_teams) m_teams->CloseTeam();
}

// The ranking shows when the server has answered.
void Self::Choose(E_PageKind page) {
    const E_PageKind left = std::exchange(m_E_PageKind, page);
    if (left == page) return;
    Form<CUI_PopInfo>()->PopInfoClose();
    SetGOActive(Child("Rank_parent"), false);
    SetGOActive(Child("Rule"), page == E_PageKind::Setting);
    SetGOActive(Child("Reward_parent"), page == E_PageKind::Reward);
    if (page == E_PageKind::Rank) CWorldBossManage::AskRankInfo();
    // Editing starts from the stored setting, so changes that weren't saved are gone on coming
    // back.
    if (page == E_PageKind::Setting) m_tmpSetting = Boss().GetSettingInfo();
    // Takes note of the answers so far, so that FreshRankPageInfo waits for the one to the
    // question just sent instead of showing old rows.
    m_rankAnswers.Changed(Boss().RankAnswers());
    // Forgetting the last count lets OnFrame draw the new page at once, though nothing has changed
    // in the manager.
    m_shown = {};
    OnFrame();
    // The callback carries its own copy of the edits, because the answer may come after
    // m_tmpSetting has been loaded again.
    if (left == E_PageKind::Setting && m_tmpSetting != Boss().GetSettingInfo())
        AskToSave(gString::STR(kSaveSetting), {},
                  Callback::Do(this, [edited = m_tmpSetting] { Boss().SetSettingInfo(edited); }));
}

void Self::OnFrame() {
    // While hidden, the form leaves the count unread, so a change made meanwhile is still drawn
    // later.
    if (!Visible() || !m_teams || !m_shown.Changed(Boss().Changes())) return;
    if (m_E_PageKind == E_PageKind::Rank) FreshRankPageInfo();
    if (m_E_PageKind == E_PageKind::Setting) FreshSettingInfo();
    if (m_E_PageKind == E_PageKind::Reward) FreshRewardInfo();
}

// --- Ranking and rewards

void Self::FreshRankPageInfo() {
    // The button follows every change, but the rows are filled anew for a new ranking alone, or
    // each change would throw the player back to page 1.
    SetGOActive(Child("Rank_parent/Btn_Reward"), Boss().IsRankRewardDue());
    if (!m_ranking || !m_rankAnswers.Changed(Boss().RankAnswers())) return;
    SetGOActive(Child("Rank_parent"), true);
    m_ranking->Fill(static_cast<int>(Boss().RankInfos().size()), [](Ref<SceneObject> row, int index) {
        const auto& line = Boss().RankInfos().at(index);
        const auto me = QZ::InGamePlayer();
        // RevGetRankInfo keeps entries without a valid ID, so they are hidden here.
        row->SetActive(line.m_iPID > 0);
        ShowRankRow(row, line.m_wRankIdx, line.look, std::to_string(line.m_dwDamage),
                    me && me->ID() == line.m_iPID);
    });
    m_ranking->TurnTo(1);
}

void Self::FreshRewardInfo() {
    const auto& save = Boss().GetSaveInfo();
    const int due = Boss().DmgRewardsDue();
    SetGOActive(Child("Reward_parent/Btn_Reward"), due > 0);
    SetLabelShow(Child<Label>("Reward_parent/Btn_Reward/Label"), gString::STR(kClaim, due));
    SetLabelShow(Child<Label>("Label_PlayerScore"), std::to_string(save.m_monthDwCurDmg));
    const auto list = Child<ScrollRows>("Reward_info");
    if (!list) return;
    std::vector<std::pair<CWorldBossManage::rRewardInfo, bool>> rows;  // and whether it is taken
    // The step counts entries without an item too, though they get no row. With 2 taken and the
    // items 10, 0 and 12, the list shows 10 as taken and 12 as open.
    for (int step = 0; const auto& reward : Boss().Rewards())
        if (const bool taken = step++ < save.m_byGetRewardStep; reward.wID) rows.emplace_back(reward, taken);
    list->Fill(static_cast<int>(rows.size()), [this, rows](Ref<SceneObject> row, int index) {
        const auto& [reward, taken] = rows[index];
        ShowItemIcon(GetChildComponent<Sprite>(row, "ItemPic"), reward.wID, kRewardSize);
        SetRowText(row, "Label_Quant", reward.byQuant ? std::to_string(reward.byQuant) : "");
        SetRowText(row, "Label_ItemName", DataMgrs::ItemData->GetName(reward.wID));
        SetRowText(row, "Label_Score", std::to_string(reward.dwNeedDmg));
        ShowRowPart(row, "Icon", taken);
        OnRowClick(row, "Item_box", Callback::To(this, &Self::DoShowItemInfo, reward.wID));
    });
}

void Self::DoShowItemInfo(uint16_t item) {
    Form<CUI_PopInfo>()->ShowPopItemInfo({.item = item}, E_PopInfoShowkind::BossFight, true);
}

// --- Fighting

void Self::FreshSettingInfo() {
    const auto set = [&](const std::string& path, bool on) {
        if (const auto toggle = Child<Toggle>(path)) toggle->SetSilently(on);
    };
    const auto& play = Boss().GetPlayInfo();
    const int bought = Boss().GetSaveInfo().m_byCostAddCount;
    const auto page = Child("Rule");
    for (int kind = 0; const std::string attack : kAttacks) {
        set(attack + "/ICON_YES", m_tmpSetting.m_byAtkUpKind == ++kind);
        SetRowText(Child(attack), "Label_Cost",
                   std::to_string(kind == 1 ? play.wAtkUp50Cost : play.wAtkUp100Cost));
    }
    set(kContinue, m_tmpSetting.m_bUseContinueFight);
    set(kQuick, Boss().OneClickSingleChallenge);
    SetRowText(page, "Label_number1", PartOf(play.byPayCount - bought, play.byPayCount));
    SetRowText(page, "Label_number2", PartOf(Boss().FightsLeft(), play.byFreeCount + bought));
    SetRowText(page, "Label_BossName", DataMgrs::NpcData->GetName(Boss().GetBossInfo().wNpcID));
    SetRowText(page, "Label_Percent", Format("{0}%", Boss().BossHpPercentage()));
    SetFill(Child<Sprite>("Rule/HPBar"), FillOf(Boss().BossHpPercentage(), 100));
    // Showing a number isn't choosing it: the stored one stays, also when fewer fights are left today.
    const uint8_t chosen = m_tmpSetting.m_byContinueFightNum;
    // While the player is typing, his text isn't overwritten.
    if (const auto box = Child<TextInput>(kContinueBox); box && !box->HasFocus())
        box->SetValue(std::to_string(chosen));
    // If SetValue reports a change, OnAutoFightChange cuts the number to the free fights: a stored
    // 5 with 3 left would have become 3.
    m_tmpSetting.m_byContinueFightNum = chosen;
}

void Self::OnAutoFightChange(Ref<TextInput> box) {
    const int typed = ParseNumber<uint16_t>(box->Value()).value_or(0);
    // The typed number is the upper bound here: with 3 free fights, 7 gives 3 and 2 gives 2. It
    // can't be below 0, as clamp needs, and what can't be read counts as 0.
    const int number = std::clamp(Boss().FreeFightsLeft(), 0, typed);
    m_tmpSetting.m_byContinueFightNum = static_cast<uint8_t>(number);
    // An emptied box stays empty, or the player couldn't delete the old number to type a new one.
    if (!box->Value().empty()) box->SetValue(std::to_string(number));
}

void Self::CheckCostOrQuicklyfight() {
    if (!Boss().CheckIsOpen() || !Boss().CheckHasFight()) return;
    if (Boss().OneClickSingleChallenge) return Boss().AskQuickFight();
    // Stored first, because IntoBossFight sends the attack kind from the manager's setting, not
    // from m_tmpSetting.
    Boss().SetSettingInfo(m_tmpSetting);
    Boss().IntoBossFight();
    Disappear();
}

void Self::CheckCostOrOpenUI() {
    // Without a fight left CheckHasFight may offer to buy one; the purchase doesn't open the list,
    // so the player has to tap again.
    if (Boss().CheckHasFight()) m_teams->AskGsRefreshTeamList();
}
