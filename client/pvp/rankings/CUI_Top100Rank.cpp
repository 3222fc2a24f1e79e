/*
 * Shows one ranking at a time. TableOf brings the lists of three managers into the same form, a
 * Table, and RefreshPage draws ten rows of it. For lists that come by page, TurnTo asks the server
 * and the page changes when PageHasCome is called; lists held whole turn at once. OnLateFrame
 * redraws when the guild or boss manager reports a change.
 */
#include "client/pvp/rankings/CUI_Top100Rank.h"

#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/ui/Pages.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/pvp/boss/CWorldBossManage.h"
#include "client/pvp/common/Pager.h"
#include "client/pvp/common/RankRow.h"
#include "client/social/guild/COrganManager.h"
#include "engine/text/Label.h"

using gString::STR;
using enum RankKind;

namespace {

constexpr int kOwnDamage = 1402001, kPageOf = 1402004, kPlaceIs = 1402005, kLevelIs = 1402006,
              kOwnPlace = 1402007, kByLevel = 1402008, kByGold = 1402009, kWinsAre = 1402011,
              kGuildWinsAre = 1402012, kOwnBossDamage = 1400967;

constexpr std::pair<RankKind, const char*> kTabs[] = {
    {Lv, "Tap_UnLevel"},    {Gold, "Tap_UnMoney"},    {PK, "Tap_UnTeamRank"},        {OrgRank, "Tap_UnGroup"},
    {QA, "Tap_UnQuestion"}, {Damage, "Tap_UnDamage"}, {WorldBossRank, "Tap_UnWorld"}};

// TurnTo needs no request for these, since all their lines are already here.
bool IsHeldWhole(RankKind kind) { return kind == PK || kind == OrgRank || kind == WorldBossRank; }

// A list as it reads on the screen. A row without a name stays hidden.
struct Table {
    struct Row {
        int place = 0;
        GivenName name;
        std::string score;
        E_CareerType job{};
    };
    size_t count;
    // The index counts from 0 over the whole list. The functions hold references to the managers'
    // lists, so a Table is built anew for each drawing and not kept.
    std::function<Row(int index)> row;
    std::string own;
};

Table GuildTable() {
    const auto& guilds = Manager<COrganManager>()->Top100List;
    return {guilds.size(), [&guilds](int index) -> Table::Row {
                const T_OrganWin& guild = guilds[index];
                // An entry without a guild gives a hidden row, yet it still counts towards the
                // number of pages.
                if (guild.OrgSerialNo == 0) return {};
                return {index + 1, guild.OrgName, STR(kGuildWinsAre, guild.OrgWinNum)};
            }};
}

Table BossTable() {
    const auto& ranks = Manager<CWorldBossManage>()->RankInfos();
    const auto own =
        std::ranges::find_if(ranks, [](const auto& one) { return QZ::InGamePlayer()->IsMe(one.m_iPID); });
    // A player who isn't in the list reads 0 damage and place 0.
    return {ranks.size(),
            [&ranks](int index) -> Table::Row {
                const auto& one = ranks[index];
                // The place comes from the entry itself, not from its position in the list.
                return {one.m_wRankIdx, one.Look().name, std::to_string(one.m_dwDamage), one.Look().job};
            },
            own != ranks.end() ? STR(kOwnBossDamage, own->m_dwDamage, own->m_wRankIdx)
                               : STR(kOwnBossDamage, 0, 0)};
}

Table TableOf(RankKind kind) {
    if (kind == OrgRank) return GuildTable();
    if (kind == WorldBossRank) return BossTable();
    const RankList& list = Manager<CTop100Manager>()->List(kind);
    const auto row = [&list, kind](int index) -> Table::Row {
        // Only pages that have come are in the map; the rows of others stay hidden until their
        // answer arrives. A level of 0 is hidden as well.
        const auto found = list.lines.find(index + 1);
        if (found == list.lines.end() || (kind == Lv && found->second.value == 0)) return {};
        const auto& [name, value, job] = found->second;
        // Gold and QA show no score, as ReadPage reads none for them.
        return {index + 1, name,
                kind == Lv       ? STR(kLevelIs, value)
                : kind == PK     ? STR(kWinsAre, value)
                : kind == Damage ? std::to_string(value)
                                 : "",
                static_cast<E_CareerType>(job)};
    };
    // The count is the full length of the list, not the number of lines received, so the pager
    // knows its last page from the start.
    return {static_cast<size_t>(list.count), row,
            kind == Lv       ? STR(kOwnPlace, STR(kByLevel), list.ownPlace)
            : kind == Gold   ? STR(kOwnPlace, STR(kByGold), list.ownPlace)
            : kind == Damage ? STR(kOwnDamage, list.ownValue, list.ownPlace)
                             : ""};
}

}  // namespace

void CUI_Top100Rank::Reset() {
    m_byKind = Lv;
    m_byPage = 1;
}

void CUI_Top100Rank::OnCreateDo() {
    OnClick("Btn_close_X", &CUI_Top100Rank::Disappear);
    for (const auto& [kind, tab] : kTabs) OnClick(tab, &CUI_Top100Rank::ChooseList, kind);
    m_rows = Rows(Child("Row"));
    m_pager = Pager::Link(Child("BtnList"), Action<int>::To(this, &CUI_Top100Rank::TurnTo));
}

void CUI_Top100Rank::OnAppearDo() {
    // A request from an earlier showing may have gone unanswered, and the flag would then keep the
    // arrows dead.
    m_bIsSend = false;
    AskForList();
    RefreshPage();
}

void CUI_Top100Rank::OnLateFrame() {
    if (!Visible() || !m_pager) return;
    if (m_others.Changed(Manager<COrganManager>()->Changes(), Manager<CWorldBossManage>()->RankAnswers()))
        RefreshPage();
}

void CUI_Top100Rank::AskForList() const {
    if (m_byKind == WorldBossRank)
        CWorldBossManage::AskRankInfo();
    else
        CTop100Manager::AskForPage(m_byKind, m_byPage);
}

void CUI_Top100Rank::ChooseList(RankKind kind) {
    // Stores the new kind and compares the old one in one step; a click on the list already shown
    // does nothing.
    if (std::exchange(m_byKind, kind) == kind) return;
    m_byPage = 1;
    m_bIsSend = false;
    if (kind != OrgRank) AskForList();
    // Draws what is already stored without waiting for the answer, which draws again through
    // PageHasCome.
    RefreshPage();
}

// One request at a time: m_bIsSend swallows further clicks until PageHasCome clears it. m_byPage
// moves only with the answer, so the number shown fits the rows.
void CUI_Top100Rank::TurnTo(int page) {
    if (IsHeldWhole(m_byKind))
        PageHasCome(m_byKind, page);
    else if (!std::exchange(m_bIsSend, true))
        CTop100Manager::AskForPage(m_byKind, page);
}

void CUI_Top100Rank::PageHasCome(RankKind kind, int page) {
    // A late answer for a list the player has left must not turn the page of the present one. Its
    // lines are stored by then and show when he comes back.
    if (kind != m_byKind) return;
    m_byPage = page;
    m_bIsSend = false;
    if (Visible()) RefreshPage();
}

void CUI_Top100Rank::RefreshPage() {
    if (!m_pager || !QZ::InGamePlayer()) return;
    const Table table = TableOf(m_byKind);
    Pages pages{CTop100Manager::C_Line, static_cast<int>(table.count)};
    // The list may have become shorter since the page was chosen; the choice then falls back to
    // the last page.
    pages.current = m_byPage = std::min(m_byPage, pages.Last());
    m_rows.Fill(pages.perPage, [&](Ref<SceneObject> row, int line) {
        const int index = pages.IndexOf(line + 1);
        // A negative index means that the list has no such line. It must not reach table.row,
        // which for guilds and the boss indexes a list without a check.
        const Table::Row shown = index >= 0 ? table.row(index) : Table::Row{};
        if (shown.name.empty()) return row->SetActive(false);
        ShowRankRow(row, shown.place, {.name = shown.name, .job = shown.job}, shown.score, false);
        SetRowText(row, "Label_RankNumber", STR(kPlaceIs, shown.place));
    });
    m_pager->Show(m_byPage, pages.Last(), STR(kPageOf, m_byPage, pages.Last()));
    SetRowText(FShowObj(), "Label_Own", table.own);
    // The date comes with the first page of levels but is shown below each list.
    SetRowText(FShowObj(), "Label_UpdateDate", EscapeMarks(Manager<CTop100Manager>()->UpdateDate()));
    ShowRowPart(FShowObj(), "Label_Empty", table.count == 0);
    for (const auto& [kind, tab] : kTabs) ShowRowPart(Child(tab), "Mark", kind == m_byKind);
}
