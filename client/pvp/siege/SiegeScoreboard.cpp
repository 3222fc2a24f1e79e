/*
 * Fills the siege's ranking panel from what COrgOccupiedBattleMgr holds at that moment. Open
 * stores the state, sets the header and its name, draws, and then returns the lists to their
 * start. Draw reads the stored state, so it can run again alone when new scores come in. It fills
 * a ranking and a member list, and gives the player's guild and the player a separate row.
 */
#include "client/pvp/siege/SiegeScoreboard.h"

#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/ui/ScrollRows.h"
#include "client/chars/Cplayer.h"
#include "client/pvp/common/RankRow.h"
#include "client/pvp/siege/COrgOccupiedBattleMgr.h"
#include "client/social/guild/COrganManager.h"

namespace {

void ShowScore(Ref<SceneObject> row, const SiegeScore& line, bool own) {
    ShowRank(row, line.Rank, std::to_string(line.Score), own);
    SetRowText(row, "Name", line.Name.Shown());
}

// One who has no rank has no row.
void ShowOwn(Ref<SceneObject> row, SiegeScore line, const GivenName& name) {
    // The line is a copy, so putting the caller's name in it leaves the manager's data as it was.
    g_Func::SetGOActive(row, line.Rank > 0);
    line.Name = name;
    if (line.Rank > 0) ShowScore(row, line, true);
}

void ShowList(Ref<ScrollRows> rows, std::vector<SiegeScore> list,
              std::function<bool(const SiegeScore&)> isOwn) {
    if (!rows) return;
    const int count = static_cast<int>(list.size());
    // The rows are drawn from the lambda's own list, which lives as long as the lambda does. The
    // count is taken beforehand because the move empties the original.
    rows->Fill(count, [list = std::move(list), isOwn](Ref<SceneObject> row, int index) {
        ShowScore(row, list[index], isOwn(list[index]));
    });
}

}  // namespace

void SiegeScoreboard::Open(int state, const std::string& name) {
    m_state = state;
    Object().SetActive(true);
    // States 1 to 3 give index 0, state 4 gives 1 and state 5 gives 2, and the other two headers
    // are hidden.
    for (int kind = 0; const char* header : kHeaders)
        ShowRowPart(&Object(), header, kind++ == std::max(state - 3, 0));
    SetRowText(&Object(), "Label_Score_StateName", name);
    Draw();
    for (const auto& list : Object().GetAllBelow<ScrollRows>()) list->ToStart();
}

void SiegeScoreboard::Draw() {
    const auto me = QZ::InGamePlayer();
    if (!me) return;
    const auto siege = Manager<COrgOccupiedBattleMgr>();
    const COneState& state = siege->GetStateInfo(m_state);
    const bool solo = m_state == COrgOccupiedBattleMgr::kSoloState;
    const Ref<SceneObject> panel = &Object();
    SetRowText(panel, "Label_ng", solo ? "玩家" : "组织");
    ShowRowPart(panel, "Label_MyOrg", !solo);
    // The two buttons exclude each other, and before the action starts neither is shown.
    ShowRowPart(panel, "Btn_join", siege->mbStartAction() && !me->m_byWaittingFight);
    ShowRowPart(panel, "Btn_joined", siege->mbStartAction() && me->m_byWaittingFight);

    // This is a copy, so erasing and moving below don't change the manager's lists.
    auto ranking = solo ? siege->State4RankList() : state.OrgOccupiedScoreList;
    if (solo)
        std::erase_if(ranking, [](const SiegeScore& one) { return one.Score == 0 || one.Name.empty(); });
    ShowList(Child<ScrollRows>("guild_scorelist"), std::move(ranking),
             [solo, name = me->Name, guild = me->OrgSerial](const SiegeScore& one) {
                 // A player without a guild has serial 0, which must not match a line whose id is
                 // 0.
                 return solo ? one.Name == name : guild > 0 && one.id == guild;
             });
    ShowList(Child<ScrollRows>("member_scorelist"), state.MemberID_Score,
             [](const SiegeScore&) { return false; });

    // A player who isn't among the members gets an empty score, and so does the guild row in the
    // solo state.
    const auto mine = std::ranges::find(state.MemberID_Score, me->ID(), &SiegeScore::id);
    ShowOwn(Child("Sprite_mygroup"), solo ? SiegeScore{} : state.MyOneOrgOccupiedScore,
            Manager<COrganManager>()->Name);
    ShowOwn(Child("Sprite_myscore"), mine == state.MemberID_Score.end() ? SiegeScore{} : *mine, me->Name);
}
