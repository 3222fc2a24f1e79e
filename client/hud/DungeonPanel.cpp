/*
 * Shows the buttons to enter or leave an open dungeon and, inside it, the list of enemies still to
 * defeat. OnFrame works out afresh what is visible from the player's scene and dungeon status, and
 * hides both lists while a fight shows. The rows are refilled by SetDupEnemynameinfo only when the
 * details have changed.
 */
#include "client/hud/DungeonPanel.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/Format.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gString.h"
#include "client/chars/Cplayer.h"
#include "client/pvp/dungeon/DungeonRequests.h"
#include "client/social/PlayerRow.h"
#include "engine/text/Label.h"

using gString::STR;

static const TypeName<DungeonPanel> kName;

namespace {

constexpr int kHeading = 1200681, kDefeat = 1200692, kAllDone = 1200697;

std::string Defeat(int npc) { return STR(kDefeat) + " : " + DataMgrs::NpcData->GetName(npc); }

}  // namespace

void DungeonPanel::OnCreate() {
    m_DupEnemyList = Child("DupEnemyList");
    m_rows = Rows(Child("OneDuplicationObj"));
    m_DupBtnList = Child("DupBtnList");
    m_Btn_EnterDup = Child("Btn_EnterDup");
    OnRowClick(m_DupBtnList, "Btn_EnterDup", Callback::Do(this, DungeonRequests::DoEnterDup));
    OnRowClick(m_DupBtnList, "Btn_LeaveDup", Callback::Do(this, DungeonRequests::DoLeavedun));
}

void DungeonPanel::OnFrame() {
    const auto player = QZ::InGamePlayer();
    const auto dungeons = Manager<CDuplicationManager>();
    if (!player || !dungeons) return;
    const bool inside = dungeons->InDmSysScene(player->SceneNum()), free = !QZ::FightShows();
    const bool open =
        player->DupStatus.Scene != 0 && player->DupStatus.Status == gDuplication::DupStatus_Start;
    g_Func::SetGOActive(m_DupBtnList, open && free);
    g_Func::SetGOActive(m_Btn_EnterDup, !inside);
    g_Func::SetGOActive(m_DupEnemyList, inside && free);
    // The watch is asked only inside, so a change that comes while the player is outside is still
    // noticed on entering.
    if (inside && m_dungeon.Changed(dungeons->DupDetail())) SetDupEnemynameinfo(dungeons->DupDetail());
}

// The last enemy stands in the place of the first group that is done or missing.
void DungeonPanel::SetDupEnemynameinfo(const CDuplicationManager::rDupDetail& dungeon) {
    std::vector<std::string> lines;
    std::optional<size_t> gap;
    for (size_t i = 1; i < dungeon.KillNum.size(); ++i) {
        const auto& [npc, need, done] = dungeon.KillNum[i];
        if (npc == 0 || done >= need) {
            // The gap is a position among the lines kept so far: with the groups open, done, open
            // it is 1, and the last enemy comes between the two open ones.
            if (!gap) gap = lines.size();
        } else {
            lines.push_back(need > 1 ? Format("{0} {1:D}/{2:D}", DataMgrs::NpcData->GetName(npc), done, need)
                                     : Defeat(npc));
        }
    }
    // Without a last enemy, all is done when no group is left; with one, its defeat alone decides,
    // even if groups are still open.
    if (dungeon.lastEnemy == 0 ? lines.empty() : dungeon.isLastDefeated)
        lines = {STR(kAllDone)};
    else if (dungeon.lastEnemy != 0 && gap)
        lines.insert(lines.begin() + *gap, Defeat(dungeon.lastEnemy));
    // The heading goes in last, since an earlier one would shift the gap and keep the list from
    // ever being empty.
    lines.insert(lines.begin(), STR(kHeading));
    m_rows.Fill(static_cast<int>(lines.size()),
                [&](Ref<SceneObject> row, int i) { g_Func::SetLabelShow(row->GetBelow<Label>(), lines[i]); });
}
