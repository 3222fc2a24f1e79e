/*
 * Keeps the page of waiting teams that the player reads and a copy of his own team, and sends what
 * he asks of either. The server tells teams page by page, so after a join or a refresh RevTeamInfo
 * looks for the player's ID in the pages that come and asks for the next one until his team is
 * found or the pages are through. CWorldBossManage::RevMsg brings the outcome of creating, joining
 * and leaving to OnCreated, OnJoined and OnLeft. m_answers counts the pages put on show, not those
 * merely searched.
 */
#include "client/pvp/boss/BossTeams.h"

#include <algorithm>

#include "client/base/app/QZ.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/pvp/boss/BossRequests.h"
#include "client/pvp/boss/CWorldBossManage.h"

namespace {

constexpr int kPerPage = 4;

rCooperateFighterInfo ReadMember(PacketReader& in) {
    return {.iPID = in.Read<int32_t>(),
            .iHP = in.Read<int32_t>(),
            .iMaxHP = in.Read<int32_t>(),
            .iSP = in.Read<int32_t>(),
            .iMaxSP = in.Read<int32_t>()};
}

BossTeams::rTeamInfo ReadTeam(PacketReader& in) {
    BossTeams::rTeamInfo team{.members = {ReadMember(in)}};
    team.m_NeedPpl = in.Read<uint8_t>();
    team.m_NowPpl = in.Read<uint8_t>();
    team.m_TeamTag = in.Read<uint8_t>();
    // Every seat is read, also an empty one, because the next team's bytes follow the last seat.
    // Seats without an ID are dropped, and m_NowPpl, which counts the leader, caps the rest.
    for (int seat = 1; seat < TeamSeats::kMost; ++seat)
        if (const auto member = ReadMember(in); member.iPID && team.members.size() < team.m_NowPpl)
            team.members.push_back(member);
    return team;
}

void SendForPage(int page) { Send(BossRequest::TeamPage, PacketWriter().Write<uint8_t>(page)); }
// A second tap would be told that the player has a team already.
bool SendOnce(BossRequest request, const PacketText& fields) {
    return Manager<CWorldBossManage>()->joining.Send(189, static_cast<uint8_t>(request), fields);
}
PacketWriter TagOf(const BossTeams::rTeamInfo& team) { return PacketWriter().Write<uint8_t>(team.m_TeamTag); }

}  // namespace

bool BossTeams::Leads() const { return m_mine && m_mine->LeaderID() == MyId(); }

void BossTeams::AskForPage(int page) { SendForPage(m_page = page); }

// Newer teams may have pushed the player's to another page.
void BossTeams::AskAgain() {
    if (m_mine) m_pagesSearched = 0;
    AskForPage(m_page);
}

void BossTeams::RevTeamInfo(PacketReader& in) {
    const auto page = in.Read<uint8_t>(), last = std::max<uint8_t>(in.Read<uint8_t>(), 1),
               all = in.Read<uint8_t>();
    // With 10 teams on 3 pages, page 3 has 10 % 4 = 2 rows and the others have 4; with 8 teams the
    // remainder is 0 and the last page is full.
    const int rows = last == 1 ? all : page >= last && all % kPerPage ? all % kPerPage : kPerPage;
    rTeamList list{page, last, all};
    while (std::ssize(list.teams) < std::min(rows, kPerPage) && !in.AtEnd())
        list.teams.push_back(ReadTeam(in));
    // The list stays on the page that the player reads while others are searched for his team.
    const bool isOnlySearched = m_mine && page != m_page && m_page >= 1 && m_page <= last;
    const bool found = FindMine(list);
    if (!isOnlySearched) {
        m_page = page;
        m_list = std::move(list);
        ++m_answers;
    }
    // Once round and no more: the team may be gone by now.
    if (found || !m_pagesSearched || ++*m_pagesSearched > last) return m_pagesSearched.reset();
    SendForPage(page >= last ? 1 : page + 1);
}

bool BossTeams::FindMine(const rTeamList& page) {
    const auto mine = std::ranges::find_if(page.teams, [](const rTeamInfo& team) {
        return std::ranges::count(team.members, MyId(), &rCooperateFighterInfo::iPID);
    });
    // A miss leaves m_mine as it was, since the team may stand on another page.
    if (mine != page.teams.end()) m_mine = *mine;
    return mine != page.teams.end();
}

void BossTeams::Create(int size) { SendOnce(BossRequest::CreateTeam, PacketWriter().Write<uint8_t>(size)); }

void BossTeams::OnCreated() {
    // Nothing is sent here: the search goes on with the next page that comes.
    m_pagesSearched = 0;
    FindMine(m_list);
}

void BossTeams::Join(int tag) {
    const auto me = QZ::InGamePlayer();
    const auto team = std::ranges::find(m_list.teams, tag, &rTeamInfo::m_TeamTag);
    if (!me || team == m_list.teams.end()) return;
    if (!SendOnce(BossRequest::JoinTeam, TagOf(*team).Write<int32_t>(team->LeaderID()))) return;
    // Copied now, since the team may have left m_list by the time OnJoined needs it.
    m_joining = *team;
    m_joining->members.push_back({me->ID(), 0, me->Hp, me->MaxHp(), me->Sp, me->MaxSp()});
}

// Until a page tells better, the team is as it was seen, and the player.
void BossTeams::OnJoined() {
    if (!FindMine(m_list)) m_mine = m_joining;
    AskAgain();
}

void BossTeams::Leave() {
    if (m_mine) Send(Leads() ? BossRequest::Disband : BossRequest::LeaveTeam, TagOf(*m_mine));
    m_mine.reset();
}

void BossTeams::OnLeft() {
    // Cleared first, or AskAgain would begin a search for the team just left.
    m_mine.reset();
    AskAgain();
}

void BossTeams::Kick(int32_t member) {
    if (!Leads()) return;
    Send(BossRequest::Kick, TagOf(*m_mine).Write<int32_t>(member));
    // The leader stays in the list whatever is asked, because LeaderID reads the first member.
    if (member != MyId()) std::erase_if(m_mine->members, [&](const auto& one) { return one.iPID == member; });
}

void BossTeams::Fight() {
    if (Leads()) Send(BossRequest::TeamFight, TagOf(*m_mine));
}
