/*
 * Takes the player from the boss's pages to the list of waiting teams and to a team of their own,
 * with Show putting up one of these at a time. The buttons hand their wishes to BossTeams, and
 * OnFrame watches its Answers and Mine to redraw when either changes. AskGsRefreshTeamList is the
 * way in from outside: the pages stay visible until an answer has come, and only then does the
 * list open.
 */
#include "client/pvp/boss/BossTeamPanels.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gString.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/pvp/boss/CUI_WorldBossForm.h"
#include "client/pvp/boss/CWorldBossManage.h"
#include "client/pvp/common/WaitingTeams.h"

namespace {

constexpr int kPageOf = 1400341;

CWorldBossManage& Boss() { return *Manager<CWorldBossManage>(); }
BossTeams& Teams() { return Boss().teams; }

}  // namespace

void BossTeamPanels::OnCreate() {
    OnClick("ChallengeBOSSList/Btn_Close", &BossTeamPanels::CloseTeamList);
    OnClick("ChallengeBOSSList/Btn_CreateTeam", &BossTeamPanels::OpenTeam);
    OnClick("MyTeam/Btn_Close", &BossTeamPanels::CloseTeam);
    OnClick("MyTeam/Btn_CreateTeam", &BossTeamPanels::CreateTeam);
    OnClick("MyTeam/Btn_LeaveTeam", &BossTeamPanels::LeaveTeam);
    // Leaving and disbanding share one handler, which finds out for itself whether the player
    // leads.
    OnClick("MyTeam/Btn_Disband", &BossTeamPanels::LeaveTeam);
    OnRowClick(&Object(), "MyTeam/Btn_DoTeamFight", Callback::Do(this, [] { Teams().Fight(); }));
    m_list = Child<WaitingTeams>("ChallengeBOSSList");
    if (m_list) {
        m_list->countFormat = "({0:D}/{1:D})";
        m_list->onPage = Action<int>::Do(this, [](int page) { Teams().AskForPage(page); });
        m_list->onChoose = Action<int>::To(this, &BossTeamPanels::OnRowButton);
    }
    m_seats = Child<TeamSeats>("MyTeam");
    if (m_seats)
        m_seats->onSeat = [this](Ref<SceneObject> card, int seat, const rCooperateFighterInfo& member) {
            // Only the leader gets the button, on seats that are taken, and never on seat 0.
            ShowRowPart(card, "Btn_Kick", seat > 0 && member.iPID && Teams().Leads());
            // Linked anew whenever the seat is filled, with a copy of the ID, since the member's
            // record may be gone by the time of the click.
            OnRowClick(card, "Btn_Kick", Callback::Do(this, [id = member.iPID] { Teams().Kick(id); }));
        };
}

void BossTeamPanels::Show(View view) {
    m_view = view;
    // WaitingForList looks just like Pages; it differs only in what OnFrame does with the next
    // answer.
    ShowRowPart(&Object(), "Pages", view == View::Pages || view == View::WaitingForList);
    ShowRowPart(&Object(), "ChallengeBOSSList", view == View::List);
    ShowRowPart(&Object(), "MyTeam", view == View::Team);
    // Both are marked as seen before the refresh, so that OnFrame doesn't show the same news a
    // second time.
    m_answers.Changed(Teams().Answers());
    m_mine.Changed(Teams().Mine());
    if (view == View::List) RefreshTeamList();
    if (view == View::Team) RefreshTeam();
}

// Another page leaves the size alone that the player is choosing.
void BossTeamPanels::OnFrame() {
    // Asked before the view is looked at: an answer that comes during Pages or Team is used up and
    // can't pull the player over to the list later.
    const bool answered = m_answers.Changed(Teams().Answers());
    if (answered && (m_view == View::WaitingForList || m_view == View::List)) return Show(View::List);
    if (m_mine.Changed(Teams().Mine())) Show(m_view);
}

void BossTeamPanels::AskGsRefreshTeamList() {
    // Show comes first because it marks earlier answers as seen. Only one that arrives after this
    // request opens the list.
    Show(View::WaitingForList);
    Teams().AskAgain();
}

void BossTeamPanels::CloseTeamList() { Show(View::Pages); }
void BossTeamPanels::OpenTeam() { Show(View::Team); }

void BossTeamPanels::CloseTeam() {
    if (m_view == View::Team) Show(View::List);
}

void BossTeamPanels::RefreshTeamList() {
    const auto& page = Teams().List();
    const auto& mine = Teams().Mine();
    SetRowText(&Object(), "Label_WaitNB", std::to_string(page.m_AllTeamCount));
    ShowRowPart(&Object(), "ChallengeBOSSList/Btn_CreateTeam", !mine);
    std::vector<WaitingTeam> rows;
    for (const auto& team : page.teams) {
        // Whoever is in a team can use just the button of that team's row, which views it. Without
        // a team every row offers to join.
        const bool isMine = mine && mine->m_TeamTag == team.m_TeamTag;
        rows.push_back({.id = team.m_TeamTag,
                        .leader = WaitingTeams::LookOf(team.LeaderID()),
                        .title = DataMgrs::NpcData->GetName(Boss().GetBossInfo().wNpcID),
                        .members = team.m_NowPpl,
                        .size = team.m_NeedPpl,
                        .button = isMine ? "Btn_View" : "Btn_Join",
                        .usable = isMine || !mine});
    }
    if (m_list)
        m_list->Show(rows, page.m_ListNowPage, page.m_ListMaxPage,
                     gString::STR(kPageOf, page.m_ListNowPage, page.m_ListMaxPage));
}

// The tag isn't needed by a player with a team, since the only usable row is then their own.
void BossTeamPanels::OnRowButton(int tag) { Teams().Mine() ? OpenTeam() : Teams().Join(tag); }

void BossTeamPanels::RefreshTeam() {
    const auto& mine = Teams().Mine();
    const auto panel = Child("MyTeam");
    ShowRowPart(panel, "Btn_CreateTeam", !mine);
    ShowRowPart(panel, "Btn_LeaveTeam", mine && !Teams().Leads());
    ShowRowPart(panel, "Btn_Disband", Teams().Leads());
    ShowRowPart(panel, "Btn_DoTeamFight", Teams().Leads());
    // Without a team the seats serve to choose the size of a new one, which CreateTeam reads from
    // them.
    if (m_seats) mine ? m_seats->ShowTeam(mine->members, mine->m_NeedPpl) : m_seats->ShowNewTeam();
}

void BossTeamPanels::CreateTeam() {
    constexpr int kInTeam = 1400934;
    if (!m_seats || !Boss().CheckCanFight()) return;
    // A LeaderID other than 0 means that the player is already in a team of another kind. Nothing
    // is created then; the boss window closes and a message tells why.
    if (QZ::InGamePlayer()->Team.LeaderID == 0) return Teams().Create(m_seats->Size());
    Form<CUI_WorldBossForm>()->Disappear();
    Tell(kInTeam);
}

void BossTeamPanels::LeaveTeam() {
    // Read before Leave, which may change the answer. A member goes back to the list, while a
    // leader stays on the panel, which offers a new team once Mine is empty.
    const bool led = Teams().Leads();
    Teams().Leave();
    if (!led) CloseTeam();
}
