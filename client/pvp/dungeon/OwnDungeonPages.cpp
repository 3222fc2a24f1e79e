// The hub's two pages about the dungeon that the player belongs to: how it stands, and who is in it.
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CDupReward.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/Times.h"
#include "client/base/types/gString.h"
#include "client/base/ui/Watch.h"
#include "client/chars/Cplayer.h"
#include "client/pvp/common/WaitingTeams.h"
#include "client/pvp/dungeon/CDuplicationManager.h"
#include "client/pvp/dungeon/DungeonFacts.h"
#include "client/pvp/dungeon/DungeonRequests.h"
#include "client/pvp/hub/HubPage.h"

using namespace DungeonRequests;
using g_Func::SetGOActive;
using gString::STR;

// What the two pages share: they are offered while the player's status names a dungeon scene. Both
// read the manager and the player's status in OnFrame, redraw when a watched value differs, and
// hand clicks to DungeonRequests.
class OwnDungeonPage : public HubPage {
public:
    bool Offered() const override {
        const auto me = QZ::InGamePlayer();
        return CDuplicationManager::UseDuplicationForm() && me && me->DupStatus.Scene != 0;
    }

protected:
    // Takes plain functions without arguments. DoExpulsion needs a member's id and is therefore
    // bound row by row in DungeonMemberPage.
    void Bind(const char* button, void (*request)()) {
        OnRowClick(&Object(), button, Callback::Do(this, request));
    }
};

class DungeonInfoPage final : public OwnDungeonPage {
public:
    E_Page Page() const override { return E_Page::Info; }
    void OnAppearDo() override { OnFrame(); }
    void OnFrame() override;

private:
    void OnCreate() override;
    void ShowEnemies(const CDuplicationManager::rDupDetail& dungeon);

    Rows m_enemies;
    // The dungeon's detail, whether it runs, and whether the player is inside. The last two come
    // from the player and can change while the detail stays the same.
    Watch<CDuplicationManager::rDupDetail, bool, bool> m_shown;
};

class DungeonMemberPage final : public OwnDungeonPage {
public:
    E_Page Page() const override { return E_Page::Member; }
    void OnAppearDo() override;
    void OnFrame() override;

private:
    void OnCreate() override;

    Rows m_members;
    // The members, who opened the dungeon, and the player's status. The last two decide about the
    // buttons for expelling, so the rows must follow them too.
    Watch<std::vector<int32_t>, int32_t, uint8_t> m_shown;
};

static const TypeName<DungeonInfoPage> kInfoName;
static const TypeName<DungeonMemberPage> kMemberName;

void DungeonInfoPage::OnCreate() {
    m_enemies = Rows(Child("OneEnemyObj"));
    Bind("Btn_Startdun", DoStartdun);
    Bind("Btn_Leavedun", DoLeavedun);
    Bind("Btn_GetReward", DoGetReward);
}

void DungeonInfoPage::OnFrame() {
    constexpr int kUntilLeaving = 1200688, kStill = 1200689;
    const auto me = QZ::InGamePlayer();
    // Leaves before the watch is asked, so a frame without a player doesn't count as drawn.
    if (!me) return;
    const auto& dungeon = Manager<CDuplicationManager>()->DupDetail();
    const bool runs = me->DupStatus.Status == gDuplication::DupStatus_Start;
    const bool inside = me->SceneNum() == me->DupStatus.Scene;
    if (!m_shown.Changed(dungeon, runs, inside)) return;

    // Has to come before the time is set below: it writes the time limit into Label_Time, and a
    // running dungeon then overwrites that with the minutes left.
    ShowDungeonFacts(&Object(), dungeon.SceneNum, dungeon.joinCnt);
    SetGOActive(Child("Label_condition_Notstart"), !runs);
    // DoStartdun sends without a check of its own; it is this line that keeps the button to the
    // one who opened the dungeon, before the start.
    SetGOActive(Child("Btn_Startdun"), !runs && me->IsMe(dungeon.openId));
    SetGOActive(Child("ScrollView_EnemyList"), runs);
    // The reward needs the player inside and its table loaded. If he is outside, the label about
    // the way in takes its place.
    SetGOActive(Child("Btn_GetReward"), runs && inside && DataMgrs::DupReward->DoesDataDownloaded());
    SetGOActive(Child("Label_WayIn"), runs && !inside);
    // Before the start the time label keeps the limit from the facts, and the list of enemies
    // stays hidden.
    if (!runs) return;
    const std::string time = g_Func::GetTrainRemainTimeMsg(dungeon.RemainMins);
    SetRowText(&Object(), "Label_Time", dungeon.isClosing ? STR(kStill) + time + STR(kUntilLeaving) : time);
    ShowEnemies(dungeon);
}

// Works on a copy of the targets, whose slot 0 is free because the groups count from 1. The last
// enemy goes there and so heads the list. With groups in slots 1 and 2 and a last enemy, three
// rows remain; unused slots have npc 0 and are dropped, as is slot 0 while no last enemy is known.
void DungeonInfoPage::ShowEnemies(const CDuplicationManager::rDupDetail& dungeon) {
    std::vector targets(dungeon.KillNum.begin(), dungeon.KillNum.end());
    targets[0] = {.npc = dungeon.lastEnemy, .need = 1, .done = dungeon.isLastDefeated};
    std::erase_if(targets, [](const auto& target) { return target.npc == 0; });
    m_enemies.Fill(static_cast<int>(targets.size()), [&](Ref<SceneObject> row, int i) {
        const auto [npc, need, done] = targets[i];
        const std::string name = DataMgrs::NpcData->GetName(npc);
        SetRowText(row, "Label_condition_BeatNPCname",
                   need > 1 ? Format("{0:G} {1:D}/{2:D}", name, done, need) : name);
        ShowRowPart(row, "Check_Defeat", done >= need);
    });
}

void DungeonMemberPage::OnCreate() {
    m_members = Rows(Child("Parent_PlayerInfo"));
    Bind("Btn_Leavedun", DoLeavedun);
}

// Draws the list as it is known now, while the request for a newer one is on its way.
void DungeonMemberPage::OnAppearDo() {
    AskForMembers();
    // Levels aren't among the watched values, so without this reset an unchanged list would keep
    // its old rows.
    m_shown = {};  // their levels may have changed
    OnFrame();
}

void DungeonMemberPage::OnFrame() {
    const auto me = QZ::InGamePlayer();
    const auto dungeons = Manager<CDuplicationManager>();
    const auto& ids = dungeons->DupMemberIDList();
    if (!me || !m_shown.Changed(ids, dungeons->DupDetail().openId, me->DupStatus.Status)) return;
    m_members.Fill(static_cast<int>(ids.size()), [&](Ref<SceneObject> row, int i) {
        const PlayerLook look = WaitingTeams::LookOf(ids[i]);
        // A sex of 0 marks a player whose look isn't known; his row then shows neither a level nor
        // the button.
        const bool known = look.sex != 0;
        ShowPlayerRow(row, look);
        ShowRowPart(row, "Level", known);
        ShowRowPart(row, "Btn_Expulsion", known && MayExpel(ids[i]));
        // The id is copied, since the list may have changed by the time of the click; DoExpulsion
        // then checks whether he is still a member.
        OnRowClick(row, "Btn_Expulsion", Callback::Do(this, [id = ids[i]] { DoExpulsion(id); }));
    });
}
