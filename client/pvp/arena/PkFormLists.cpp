// The lists of the arena's window: the ranking, the places around the own one, the last season, and today.
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/ui/ScrollRows.h"
#include "client/chars/Cplayer.h"
#include "client/pvp/arena/CPkManager.h"
#include "client/pvp/arena/CUI_PkForm.h"
#include "client/pvp/common/PagedRows.h"
#include "client/pvp/common/RankRow.h"

using gString::STR;

namespace {

constexpr int kLevelIs = 1400161, kWinsAre = 1400162;

const ArenaLists& Lists() { return Manager<CPkManager>()->Lists(); }

// The lists belong to the manager, which outlives every row.
PagedRows::Filler PlayersOf(const ArenaList<T_OnePkRankStr>& list, int firstPlace = 1) {
    // The list is captured by reference and read when a row is filled, not when the filler is
    // made. It may have become shorter by then, hence the check of the index. Rows beyond the end,
    // or with an ID of 0, are hidden.
    return [&list, firstPlace](Ref<SceneObject> row, int index) {
        const auto me = QZ::InGamePlayer();
        if (!me || index >= std::ssize(list.rows) || list.rows[index].ID == 0) return row->SetActive(false);
        const T_OnePkRankStr& line = list.rows[index];
        // The place follows from the position: in a list that starts at place 118, the row with
        // index 2 shows 120.
        ShowRankRow(row, firstPlace + index, LookOf(line), STR(kWinsAre, line.WinNum), me->IsMe(line.ID));
        // Today's list is recognised by its address. The own level in it may be out of date, so
        // the live one is shown, and FollowLists refills the list when that level changes.
        const bool isOldNews = &list == &Lists().today && me->IsMe(line.ID);  // it came with the login
        SetRowText(row, "Level", STR(kLevelIs, isOldNews ? me->Lv() : line.Lv));
    };
}

// Unlike PlayersOf it doesn't hide surplus rows: at() throws beyond the end, so the index must lie
// within the count given to Fill.
void ShowGuild(Ref<SceneObject> row, int index) {
    const ArenaLists::Guild& guild = Lists().guilds.rows.at(index);
    SetRowText(row, "Name", guild.OrgName.Shown());
    ShowRank(row, index + 1, std::to_string(guild.OrgWinNum),
             guild.OrgSerialNo == static_cast<uint32_t>(QZ::InGamePlayer()->OrgSerial));
}

// A new list begins on its first page; its second part leaves the page alone.
template <class Row>
void Show(Ref<PagedRows> pages, const ArenaList<Row>& list, PagedRows::Filler fill, bool isNew) {
    // There are no pages if the template lacks the list, as link then returns null.
    if (!pages) return;
    pages->Fill(static_cast<int>(list.rows.size()), std::move(fill));
    if (isNew) pages->TurnTo(1);
}

}  // namespace

void CUI_PkForm::LinkLists() {
    // The labels name the pages of a full list.
    const auto link = [&](std::string_view name, int perPage, int most) -> Ref<PagedRows> {
        const auto list = Child(name);
        const auto pages =
            list ? PagedRows::Link(list->Find("Row"), list->Find("BtnList"), perPage) : nullptr;
        // A whole division: 100 places at 4 to a page would make 25. A maximum that isn't a
        // multiple of perPage would lose its last, partly filled page.
        if (pages) pages->labelTotal = most / perPage;
        return pages;
    };
    m_view.top = link("PKRanking", 4, ArenaLists::kMostPlayers);
    m_view.review = link("personal_Ranking", 5, ArenaLists::kMostPlayers);
    m_view.guilds = link("Guild_Ranking", 5, ArenaLists::kMostGuilds);
    if (const auto nearby = Child("Nearby")) m_view.nearby = Rows(nearby->Find("Row"));

    OnClick("Btn_CheckRank", &CUI_PkForm::ChangePageAndShowMyyRank);
    OnClick("Btn_MyRank", &CUI_PkForm::ShowMeAndNearbyRank);
    OnRowClick(FShowObj(), "Btn_MyNearbyRank",
               Callback::To(Manager<CPkManager>(), &CPkManager::RequireNearByRankInfo));
    OnClick("Btn_Top10", &CUI_PkForm::OpenRanking);
    OnClick("Btn_personal", &CUI_PkForm::ChooseReview, false);
    OnClick("Btn_Guild", &CUI_PkForm::ChooseReview, true);
    OnClick("Btn_CloseRank10", &CUI_PkForm::CloseRank10UI);
    for (const char* button : {"Btn_GetReward", "BigConfirm"}) OnClick(button, &CUI_PkForm::ClickConFirmBtn);
}

// Only what is looked at is filled in, since each head is a picture to fetch.
void CUI_PkForm::FollowLists() {
    const ArenaLists& lists = Lists();
    if (m_view.page == Page::Ranking) {
        // Asked on a line of its own, so that both Watches are brought up to date. Joined by || in
        // one condition, the first could keep the second from being asked, and the list would be
        // filled once more in the next frame.
        const bool isNew = m_view.newTop.Changed(lists.top.arrivals);
        if (m_view.topRest.Changed(lists.top.awaitsRest) || isNew)
            Show(m_view.top, lists.top, PlayersOf(lists.top), isNew);
        // Has to come after Show, whose turn to page 1 would undo the jump. The flag is cleared
        // only once the answer is in, and the jump happens once.
        if (!Manager<CPkManager>()->AwaitsTop() && std::exchange(m_view.waitsForMyRank, false))
            ShowMeAndNearbyRank();
        // The arrival itself switches the view. Until then the top list stays up, whichever button
        // asked.
        if (m_view.newNearby.Changed(lists.nearby.arrivals)) {
            m_view.showsNearby = true;
            m_view.nearby.Fill(static_cast<int>(lists.nearby.rows.size()),
                               PlayersOf(lists.nearby, lists.firstNearby));
        }
    }
    if (m_view.page == Page::Review) {
        const bool isNew = m_view.newReview.Changed(lists.review.arrivals);
        if (m_view.reviewRest.Changed(lists.review.awaitsRest) || isNew)
            Show(m_view.review, lists.review, PlayersOf(lists.review), isNew);
        if (m_view.newGuilds.Changed(lists.guilds.arrivals))
            Show(m_view.guilds, lists.guilds, ShowGuild, true);
    }
    const auto today = Child<ScrollRows>("Player_List");
    // Active is tested before the Watch, so news that comes while the list is hidden isn't used up
    // and fills it when it appears. The player is known to exist here, as OnLateFrame returns
    // without one.
    if (today && today->Active() && m_view.newToday.Changed(lists.today.arrivals, QZ::InGamePlayer()->Lv())) {
        today->Fill(static_cast<int>(lists.today.rows.size()), PlayersOf(lists.today));
        today->ToStart();
    }
}

void CUI_PkForm::OpenRanking() {
    m_view.showsNearby = false;
    m_view.newNearby.Changed(Lists().nearby.arrivals);  // what came earlier isn't wanted any more
    Manager<CPkManager>()->RequireTop10RankPlayersInfos();
}

void CUI_PkForm::ChangePageAndShowMyyRank() {
    const int place = QZ::InGamePlayer()->m_iPkRankToday;
    if (place <= 0) return;
    if (place <= ArenaLists::kMostPlayers) {
        ChoosePage(Page::Ranking);
        // Set after ChoosePage, which clears it. For place 7 the list is requested, and
        // FollowLists turns to the row once the request has ended.
        m_view.waitsForMyRank = true;
    } else {
        // The page is set directly, because ChoosePage would also request the top list, which
        // doesn't contain this place. Marking earlier arrivals as seen leaves the switch to the
        // answer of the request below.
        m_view.page = Page::Ranking;
        m_view.newNearby.Changed(Lists().nearby.arrivals);
        ShowMeAndNearbyRank();
    }
}

void CUI_PkForm::ShowMeAndNearbyRank() {
    const int place = QZ::InGamePlayer()->m_iPkRankToday;
    // A place beyond the top list is only asked for here; FollowLists shows it when it arrives.
    if (place > ArenaLists::kMostPlayers) return Manager<CPkManager>()->RequireNearByRankInfo();
    if (place <= 0 || !m_view.top) return;
    m_view.showsNearby = false;
    // Rows count from 0: place 7 is row 6, which at four to a page is on the second.
    m_view.top->TurnToRow(place - 1);
}

void CUI_PkForm::ChooseReview(bool ofGuilds) {
    m_view.showsGuilds = ofGuilds;
    ofGuilds ? CPkManager::RequireReviewGuild() : Manager<CPkManager>()->RequireReviewPersonal();
}

// The window starts afresh also when somebody else's fight begins, which is no news of the player's group.
void CUI_PkForm::CheckRewardGotten() {
    const auto& today = Lists().today;
    // The arrival number tells one list from the next: if number 3 was closed, it stays closed
    // when the window starts afresh, but number 4 comes up.
    m_view.showsToday = !today.rows.empty() && today.arrivals != m_view.closedToday &&
                        !Manager<CPkManager>()->Standing().m_bDontShowTodayRank10;
}

// There is no way past a reward that waits.
void CUI_PkForm::CloseRank10UI() {
    m_view.showsToday = false;
    m_view.closedToday = Lists().today.arrivals;
    // Disappear sets closedToday back to 0, so the group returns with the next opening as long as
    // the reward waits.
    if (Manager<CPkManager>()->Standing().Pk_RewardRank_Today != 0) Disappear();
}

// Serves both buttons, of which ShowStanding shows one at a time. After a request the group stays
// up until the standing says that the reward is gone.
void CUI_PkForm::ClickConFirmBtn() {
    const auto arena = Manager<CPkManager>();
    arena->Standing().Pk_RewardRank_Today ? arena->RequireGetReward_Pk_10RankToday() : CloseRank10UI();
}
