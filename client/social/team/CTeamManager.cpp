/*
 * Applies the server's team messages to the records that the players carry. Joining, the list for
 * a scene and a change of leader first complete the leader's record, and Lead then copies it to
 * the known members. Leaving works without that master copy: ExitTeam finds the leader's id and
 * edits every known record that names it. LeaderID is thus what ties a team together, and it must
 * be read before records are cleared.
 */
#include "client/social/team/CTeamManager.h"

#include <algorithm>
#include <span>

#include "client/actions/CFollowNpc.h"
#include "client/actions/CRoleAction.h"
#include "client/actions/CUI_INNForm.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/PacketReader.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/types/gTeamConst.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/CHumManage.h"
#include "client/chars/COtherPlayer.h"
#include "client/chars/Cplayer.h"
#include "client/chars/HomeSeats.h"
#include "client/chars/Players.h"
#include "client/items/forms/CUI_BankForm.h"
#include "client/social/PlayerNews.h"
#include "client/vehicles/CH_TrafficTool.h"
#include "engine/draw/Panel.h"

using gTeamConst::CY_MaxPartner;

namespace {

constexpr int kBeforeJoined = 50050, kHasJoined = 50051, kHasDisbanded = 40092, kHasLeft = 40093,
              kHasMadeYouLeader = 50344, kIsLeaderNow = 50341;

// An empty place in a record has the id 0, so it finds nobody.
Ref<CBasePlayer> Find(int id) { return id > 0 ? FindPlayer(id) : nullptr; }

std::span<const TCY_Partner> Partners(const TCY_Team& team) {
    // Members are kept from index 1, so the first element is skipped. A PartnerNum of 2 gives
    // Partner[1] and Partner[2].
    return std::span(team.Partner).subspan(1, team.PartnerNum);
}

// From 1; 0 for who is no member.
int PlaceIn(const TCY_Team& team, int id) {
    for (int place = 1; place <= team.PartnerNum; ++place)
        if (team.Partner[place].ID == id) return place;
    return 0;
}

void ShowPet(CBasePlayer& player, bool shown) {
    if (player.m_cGoFightNpc) player.m_cGoFightNpc->SetVisible(shown);
}

// Makes the player a leader, and copies its record into those of its members. Pets don't walk in a team.
void Lead(CBasePlayer& leader) {
    leader.Team.LeaderID = leader.ID();
    leader.SetTeamStatus(E_TeamStatus::Leader);
    ShowPet(leader, false);
    // The leader's list has to be final before this loop. Members whom the client doesn't know are
    // passed over, and consoleID isn't copied, since it belongs to each record alone.
    for (const auto& member : CTeamManager::MembersOf(leader)) {
        member->Team.LeaderID = leader.ID();
        member->Team.Partner = leader.Team.Partner;
        member->Team.PartnerNum = leader.Team.PartnerNum;
        member->SetTeamStatus(E_TeamStatus::Member);
        ShowPet(*member, false);
    }
}

void PutAt(CBasePlayer& player, const CBasePlayer& other) {
    const auto figure = player.Role();
    if (!figure) return;
    figure->JumpTo(other.LocalPos());
    if (const auto panel = figure->MyPanel()) panel->SetAlpha(1);
}

void CloseHouseForms(const Cplayer& me) {
    if (!gGameRuleFunc::IsFurSysSceneNum(me.SceneNum())) return;
    if (const auto inn = Form<CUI_INNForm>(); inn->Visible()) inn->Disappear();
    Form<CUI_BankForm>()->Disappear();
}

// All players whom the client knows, the own one first.
std::vector<Ref<CBasePlayer>> Everybody() {
    std::vector<Ref<CBasePlayer>> all{QZ::InGamePlayer()};
    for (const auto& [id, player] : Manager<CHumManage>()->OtherPlayers) all.push_back(player);
    return all;
}

// Of who has left the game only his mates know it. 0 for nobody's.
int LeaderOf(int id) {
    // A known player's own record decides, even when it says 0. The search among the others is for
    // those without a record here.
    if (const auto player = Find(id)) return player->Team.LeaderID;
    for (const auto& mate : Everybody())
        if (mate->Team.LeaderID == id || PlaceIn(mate->Team, id) != 0) return mate->Team.LeaderID;
    return 0;
}

void Remove(CBasePlayer& mate, int id) {
    TCY_Team& team = mate.Team;
    if (team.consoleID == id) team.consoleID = 0;
    const int place = PlaceIn(team, id);
    if (place == 0) return;
    // Closes the gap and keeps the order of joining. With A, B and C at 1 to 3, removing B moves C
    // to 2; the last place is then cleared, so that C isn't listed twice.
    std::shift_left(team.Partner.begin() + place, team.Partner.end(), 1);
    team.Partner.back() = {};
    // A leader without members is no team, so the last member's leaving clears this record, too.
    if (--team.PartnerNum == 0) CTeamManager::OutTeamSetup(mate.ID());
}

}  // namespace

bool CTeamManager::IsInPlayerTeam(int iPlayerID) {
    const auto me = QZ::InGamePlayer();
    return me && me->m_TeamStatus != E_TeamStatus::None &&
           (me->Team.LeaderID == iPlayerID || PlaceIn(me->Team, iPlayerID) != 0);
}

std::vector<Ref<CBasePlayer>> CTeamManager::MembersOf(const CBasePlayer& player) {
    std::vector<Ref<CBasePlayer>> members;
    for (const TCY_Partner& partner : Partners(player.Team))
        if (const auto member = Find(partner.ID)) members.push_back(member);
    return members;
}

void CTeamManager::OutTeamSetup(int iPID) {
    const auto player = Find(iPID);
    if (!player) return;
    // The right side is built before the assignment, so consoleID is still the old one and
    // survives. The leader, the members and their number go back to their defaults.
    player->Team = {.consoleID = player->Team.consoleID};
    player->SetTeamStatus(E_TeamStatus::None);
}

void CTeamManager::JoinTeam(PacketReader& in) {
    const auto me = QZ::InGamePlayer();
    // The two declarations are evaluated from left to right: the leader's id comes first in the
    // packet.
    const auto leader = Find(in.Read<int32_t>()), newcomer = Find(in.Read<int32_t>());
    if (!leader || !newcomer || leader == newcomer) return;
    TCY_Team& team = leader->Team;
    // A full team or a member who is already listed changes nothing, so no place is written past
    // the end or twice.
    if (team.PartnerNum >= CY_MaxPartner || PlaceIn(team, newcomer->ID()) != 0) return;

    HomeSeats::GetUp(*newcomer);  // he is led about from now on
    // The number is raised first because places count from 1: the first member goes to Partner[1].
    team.Partner[++team.PartnerNum].ID = newcomer->ID();
    Lead(*leader);
    for (const auto& member : MembersOf(*leader)) member->m_cTraffic = leader->m_cTraffic;
    const auto people = Manager<CHumManage>();
    // Has to come after Lead, which has just set LeaderID in the newcomer's record. So this also
    // holds when the own player is the one who joins.
    if (me->Team.LeaderID == leader->ID()) {
        people->AddOtherPlayersAllToScene();  // team mates are always drawn
        TellOfPlayer(kBeforeJoined, newcomer->Name, kHasJoined);
        WantFollowIDList.clear();
    }
    PutAt(*newcomer, *leader);
    people->RefreshAllPlayersFollowTarget();
    CloseHouseForms(*me);
}

void CTeamManager::LoginInitTeam(PacketReader& in) {
    WantFollowIDList.clear();
    while (!in.AtEnd()) {
        const int id = in.Read<int32_t>();
        const auto count = in.Read<uint8_t>();
        // Checked before the members are read: 3 members need 12 more bytes. After a bad count the
        // start of the next team can't be found, so the rest is dropped, while the teams before it
        // stay.
        if (count > CY_MaxPartner || in.Left() < count * sizeof(int32_t))
            return Log::Error("CTeamManager", "the team of player {} can't have {} members", id, count);
        TCY_Team team;
        for (int i = 0; i < count; ++i)
            if (const int member = in.Read<int32_t>(); member != id && PlaceIn(team, member) == 0)
                team.Partner[++team.PartnerNum].ID = member;
        const auto leader = Find(id);
        // Tested only now, because the members of an unknown leader must be read as well to reach
        // the next team.
        if (!leader) continue;
        team.consoleID = leader->Team.consoleID;
        leader->Team = team;
        Lead(*leader);
    }
}

// The records of the leader and of who leaves may both be missing: they are on another map, or have left the
// game before this is told. Those who are here mustn't follow nobody for ever.
void CTeamManager::ExitTeam(int iPID) {
    const auto me = QZ::InGamePlayer();
    if (!me) return;
    const auto leaver = Find(iPID);
    if (leaver && leaver->isTrafficTool() == E_TrafficUse::Use) {
        // When the vehicle's user leaves, his members lose it with him. A passenger's leaving
        // takes only himself off. This needs his member list, so it comes before the records are
        // cleared.
        if (leaver->m_cTraffic->m_iUserID == iPID)
            for (const auto& member : MembersOf(*leaver)) member->m_cTraffic = nullptr;
        else
            leaver->m_cTraffic = nullptr;
    }
    const int leader = LeaderOf(iPID);
    if (leader == 0) return;
    // Told before the loop, which may clear the own record and with it the LeaderID compared here.
    // The name is looked up by id, since the leaver's record may be missing.
    if (me->Team.LeaderID == leader)
        TellOfPlayer(NameOfPlayer(iPID), iPID == leader ? kHasDisbanded : kHasLeft);
    // With leader 7 and members 8 and 9, the leaving of 9 clears his record and takes him out of
    // those of 7 and 8. When 7 leaves, the three are cleared.
    for (const auto& mate : Everybody()) {
        if (mate->Team.LeaderID != leader) continue;
        if (iPID == leader || mate == leaver)
            OutTeamSetup(mate->ID());
        else
            Remove(*mate, iPID);
    }
    Manager<CHumManage>()->RefreshAllPlayersFollowTarget();
}

void CTeamManager::RevAssignNewLeader(PacketReader& in) {
    const auto me = QZ::InGamePlayer();
    const auto leader = Find(in.Read<int32_t>()), former = Find(in.Read<int32_t>());
    if (!leader || !former || leader == former) return;
    HomeSeats::GetUp(*former);
    // The two swap roles: the former leader takes the new one's place in the list. With A leading
    // B and C, a change to C leaves B and A as members. Lead then spreads this list, which also
    // turns A into a member.
    if (const int place = PlaceIn(leader->Team, leader->ID())) leader->Team.Partner[place].ID = former->ID();
    Lead(*leader);
    Manager<CHumManage>()->RefreshAllPlayersFollowTarget();
    PutAt(*former, *leader);
    if (me->IsMe(leader->ID())) {
        TellOfPlayer(former->Name, kHasMadeYouLeader);
    } else if (PlaceIn(leader->Team, me->ID()) != 0) {
        CloseHouseForms(*me);
        TellOfPlayer(leader->Name, kIsLeaderNow);
    }
}
