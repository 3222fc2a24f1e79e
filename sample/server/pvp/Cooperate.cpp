// Cooperative fights: a team forms, everybody gets ready, it fights, and the winners find a chest.
#include "sample/server/Fields.h"
#include "sample/server/GameServer.h"
#include "sample/server/events/Missions.h"
#include "sample/server/fight/Fights.h"
#include "sample/server/items/Things.h"
#include "sample/server/pvp/Adventurers.h"
#include "sample/server/pvp/Dungeons.h"
#include "sample/server/shop/ShopPoints.h"

namespace {

// Runs team fights under message type 186, from forming a team to the chest. Create, Join and
// SendEvents put people into a Team. SetReady fills its ready set, and once that is as large as
// the team, BeginSoon and Begin check the players and start Fight. Results come back through
// AfterWave, which starts the lantern event's second wave or books the winnings and lets the
// player leave. Timers and callbacks carry the team's index and look it up again, because the team
// may be disbanded while they wait.
constexpr uint8_t kType = 186;
constexpr double kThinks = 3, kLeavesRoomForPlayer = 30;  // seconds
constexpr int kPerPage = 4, kRewards = 3, kMostTeams = 40;

// The one event: a fight for free, one for a ticket, one for points.
constexpr uint8_t kLanterns = 1;
// The step of mission kLanternMark counts how many event fights a player has begun: MayFight reads
// it, Pay raises it.
constexpr uint16_t kLanternMark = 2202, kTicket = 30469;
constexpr int kLanternFights = 3, kCost = 10, kLanternWaves = 2;

enum Told : uint8_t {
    kNotice = 2,
    kMembers,
    kMembersChanged = 6,
    kList = 9,
    kItems,
    kRewardStatus,
    kListChanged,
    kLeft,
    kEvents,
    kWaves,
    kPetBound
};
// Sent with kNotice. The values start at 1 because RefusalFor returns 0 when nothing stands in the
// way. kPaid is no refusal: Pay sends it after taking points.
enum Refusal : uint8_t {
    kListFull = 1,
    kFull,
    kGone,
    kHasTeam,
    kOver,
    kLacksPoints = 8,
    kPaid,
    kHasDungeon = 11,
    kApart
};
enum Chest : uint8_t { kNoChest, kChestWaits, kChestOpened };

// ready holds ids out of members, so ready.size() == size means that all seats are taken and
// everybody has agreed. Begin sets fights and nothing clears it: a team lasts for one fight.
struct Team {
    int32_t index;
    uint8_t event;  // 0 for the normal fight
    size_t size;
    std::vector<int32_t> members;
    std::set<int32_t> ready;
    bool fights = false;
};
// A list, since pointers and references to a Team are held while others come and go. last only
// grows, so a late timer can't hit a newer team by an old index.
struct Teams {
    std::list<Team> all;
    int32_t last = 0;
};
// Kept with the character, so a chest outlives the team. wins counts normal fights, and a new
// chest replaces one that is still unopened.
struct Winnings {
    int wins = 0;
    std::optional<std::pair<uint16_t, int>> chest;  // an item, and how many
};

std::list<Team>& All(GameServer& server) { return server.State<Teams>().all; }

Team* Find(GameServer& server, int32_t index) {
    const auto found = std::ranges::find(All(server), index, &Team::index);
    return found == All(server).end() ? nullptr : &*found;
}

Team* TeamOf(Visitor& one) {
    for (Team& team : All(one.server))
        if (std::ranges::count(team.members, one.Id())) return &team;
    return nullptr;
}

// Ids that the server can't find are skipped. The result is a copy, which lets Disband erase from
// team.members while walking through it.
std::vector<Visitor*> MembersOf(GameServer& server, const Team& team) {
    std::vector<Visitor*> members;
    for (const int32_t id : team.members)
        if (Visitor* member = server.Find(id)) members.push_back(member);
    return members;
}

Visitor* FirstPlayer(GameServer& server, const Team& team) {
    for (Visitor* member : MembersOf(server, team))
        if (!member->IsResident()) return member;
    return nullptr;
}

void Tell(GameServer& server, const Team& team, Told what, const PacketText& fields) {
    for (Visitor* member : MembersOf(server, team)) member->Send(kType, what, fields);
}

// --- What clients see

void SendMembers(Visitor& to, const Team& team, bool created = false, bool joined = false) {
    PacketWriter out =
        PacketWriter().Write<int32_t>(team.index).Write<uint8_t>(team.size).Write<bool>(created, joined);
    for (Visitor* member : MembersOf(to.server, team)) {
        const Character& one = *member->character;
        out.Write<int32_t>(one.id)
            .Write<bool>(team.ready.contains(one.id))
            .Write<int32_t>(one.hp, one.maxHp, one.sp, one.maxSp);
    }
    // Free seats go out as zeros in the layout of a member's row: a team of 4 with 2 members gets
    // two such rows.
    for (size_t free = team.members.size(); free < team.size; ++free)
        out.Write<int32_t>(0).Write<bool>(false).Write<int32_t>(0, 0, 0, 0);
    to.Send(kType, kMembers, out);
}

void TellOfMembers(GameServer& server, const Team& team) {
    Tell(server, team, kMembersChanged, PacketWriter().Write<int32_t>(team.index));
}

// Only the teams of players invite others.
void TellOfList(GameServer& server) {
    const auto invites = std::ranges::count_if(All(server), [&](const Team& team) {
        return team.members.size() < team.size && !team.fights && FirstPlayer(server, team);
    });
    for (size_t page = 1; page <= All(server).size() / kPerPage + 1; ++page)
        server.SendToAll(kType, kListChanged,
                         PacketWriter().Write<uint16_t>(page).Write<bool>(false).Write<uint16_t>(invites));
}

void SendList(Visitor& to, PacketReader& in) {
    std::vector<const Team*> teams;
    size_t waiting = 0;
    for (const Team& team : All(to.server))
        if (!team.fights) waiting += teams.emplace_back(&team)->members.size();
    // Rounded up, and at least 1 so that clamp has a valid range. 5 teams make (5 + 3) / 4 = 2
    // pages; page 2 starts at 4 and shows min(4, 5 - 4) = 1.
    const int count = static_cast<int>(teams.size()), pages = std::max(1, (count + kPerPage - 1) / kPerPage);
    const int page = std::clamp<int>(in.Read<uint16_t>(), 1, pages), first = (page - 1) * kPerPage;
    const int shown = std::min(kPerPage, count - first);
    PacketWriter out = PacketWriter().Write<uint16_t>(page, pages, waiting).Write<uint8_t>(shown);
    // front() needs a member. Leave and SendEvents disband a team rather than let it stay in the
    // list empty.
    for (const Team* team : std::span(teams).subspan(first, shown))
        out.Write<uint8_t>(team->event ? 2 : 1, team->event)
            .Write<int32_t>(team->index)
            .Write<uint8_t>(team->size, team->members.size())
            .Write<int32_t>(team->members.front());
    to.Send(kType, kList, out);
}

void SendWinnings(Visitor& to, Chest chest, bool showPage) {
    to.Send(kType, kRewardStatus,
            ByteFields(kRewards, to.character->State<Winnings>().wins, chest).Write<bool>(showPage));
}

// The chest is cleared only after Give has succeeded, so a failed try leaves it waiting. item and
// count are copies, since reset() destroys the pair they came from.
void OpenChest(Visitor& one, PacketReader&) {
    auto& chest = one.character->State<Winnings>().chest;
    if (!chest) return;
    const auto [item, count] = *chest;
    if (!Give(one, item, count)) return SendWinnings(one, kChestWaits, false);
    chest.reset();
    SendWinnings(one, kChestOpened, false);
    one.Send(kType, kItems, ByteFields(1).Write<uint16_t>(item).Write<uint8_t>(count));
}

// --- Coming and going

void Release(Team& team, Visitor& one) {
    // He has to go from both, or ready could reach the team's size with the help of somebody who
    // is gone.
    std::erase(team.members, one.Id());
    team.ready.erase(one.Id());
    one.Send(kType, kLeft);
    one.Send(kType, kPetBound, ByteFields(0));
    one.Send(kType, kWaves, ByteFields(0));
    DismissAdventurer(one);
}

void Disband(GameServer& server, Team& team) {
    for (Visitor* member : MembersOf(server, team)) Release(team, *member);
    // Compared by address. The reference is dead afterwards, so callers must not touch the team
    // again.
    All(server).remove_if([&](const Team& each) { return &each == &team; });
}

void Leave(Visitor& one) {
    Team* team = TeamOf(one);
    if (!team) return;
    Release(*team, one);
    // Residents don't go on alone: when no player is left, the whole team is dissolved.
    FirstPlayer(one.server, *team) ? TellOfMembers(one.server, *team) : Disband(one.server, *team);
    TellOfList(one.server);
}

// --- The fight

void Fight(GameServer& server, int32_t index, int wave);

// Gets one fighter's result, and does nothing if he has left the team meanwhile. A won first
// lantern wave leads to the next one; otherwise players collect and leave, and the team's
// residents go when no player remains.
void AfterWave(Visitor& one, int32_t index, int wave, bool won) {
    Team* team = Find(one.server, index);
    if (!team || TeamOf(one) != team) return;
    if (won && team->event && wave < kLanternWaves) {
        // As long as a member still fights, this call starts nothing and leaves it to a later one.
        if (std::ranges::none_of(MembersOf(one.server, *team),
                                 [](Visitor* mate) { return IsFighting(*mate); }))
            one.server.clock.After(2,
                                   [&server = one.server, index, wave] { Fight(server, index, wave + 1); });
        return;
    }
    if (one.IsResident()) return;
    Winnings& winnings = one.character->State<Winnings>();
    if (won && team->event) winnings.chest = {30004, 5};
    // At 2 wins the next one still brings a chest and makes it 3; at 3 the test fails and nothing
    // is added.
    if (won && !team->event && winnings.wins < kRewards) winnings = {winnings.wins + 1, std::pair(33003, 3)};
    // team may be destroyed by this and isn't used below. winnings stays valid, as it belongs to
    // the character.
    Leave(one);
    SendWinnings(one, winnings.chest ? kChestWaits : kNoChest, true);
}

void Fight(GameServer& server, int32_t index, int wave) {
    Team* team = Find(server, index);
    if (!team) return;
    FightPlan plan{.field = team->event ? E_FWSType::FWS_CooperateEventFight : E_FWSType::FWS_CooperatePKNpc,
                   .mayJoin = false,
                   .done = [index, wave](Visitor& one, const FightOutcome& outcome) {
                       AfterWave(one, index, wave, outcome.result == FightOutcome::Won);
                   }};
    if (wave == kLanternWaves) plan.enemies.push_back(Fighter::Beast(server, 12005));
    // Enemies outnumber the seats by one: a normal team of 2 meets 12002, 12003, 12002. An event
    // team of 2 meets three 12004, in wave 2 together with the 12005 from above.
    for (size_t i = 0; i <= team->size; ++i)
        plan.enemies.push_back(Fighter::Beast(server, team->event ? 12004 : 12002 + i % 2));
    // FirstPlayer may be dereferenced because Begin has found one and Leave dissolves a team that
    // loses its last.
    if (StartFight(*FirstPlayer(server, *team), std::move(plan))) return;
    Disband(server, *team);
    TellOfList(server);
}

// Residents and normal fights count as 0 used, which passes. After one event fight a ticket or 10
// points will do, after two only points, and after three nothing helps.
bool MayFight(Visitor& one, uint8_t event) {
    const int used = event && !one.IsResident() ? MissionStep(one, kLanternMark) : 0;
    return used == 0 || (used == 1 && CountOf(one, kTicket) > 0) ||
           (used < kLanternFights && BalancesOf(one).points >= kCost);
}

// Expects that MayFight has just agreed. The first fight takes nothing, the second tries the
// ticket and falls back on points, the third goes straight to points. The mark rises at the start,
// so a lost fight counts too.
void Pay(Visitor& one) {
    const int used = MissionStep(one, kLanternMark);
    if (used > 0 && !(used == 1 && Take(one, kTicket)) && TakePoints(one, kCost))
        one.Send(kType, kNotice, ByteFields(kPaid));
    SetMissionStep(one, kLanternMark, used + 1);
}

void BeginSoon(GameServer& server, int32_t index, bool waits = false);

// Residents come to the first player. Other players have to be with him already, and may finish their talks.
void Begin(GameServer& server, int32_t index, bool waits) {
    Team* team = Find(server, index);
    Visitor* leader = team ? FirstPlayer(server, *team) : nullptr;
    // Checked anew because time has passed: the team may be gone, somebody may have withdrawn, or
    // another timer may have started the fight already.
    if (!leader || team->fights || team->ready.size() < team->size) return;
    if (MustWait(MembersOf(server, *team), waits)) return BeginSoon(server, index, true);
    // All players are checked before the second loop takes anything, or one would pay for a fight
    // that another prevents. Whoever fails loses his ready mark but keeps his seat, so getting
    // ready again starts a new attempt.
    for (Visitor* member : MembersOf(server, *team)) {
        if (member->IsResident()) continue;
        const bool isThere = CanFight(*member) && member->SharesSceneWith(*leader);
        if (isThere && MayFight(*member, team->event)) continue;
        Tell(server, *team, kNotice,
             isThere
                 ? ByteFields(kLacksPoints).Write<int32_t>(member->Id()).WriteText(member->character->name)
                 : ByteFields(kApart));
        team->ready.erase(member->Id());
        return TellOfMembers(server, *team);
    }
    // Set before Fight, because kParty adds the members only then. It also stops Join, FillUp and
    // SetReady from changing the team.
    team->fights = true;
    for (int place = 0; Visitor * member : MembersOf(server, *team)) {
        if (member->IsResident())
            BringAlong(*member, *leader, place++);
        else if (team->event)
            Pay(*member);
    }
    if (team->event) Tell(server, *team, kWaves, ByteFields(kLanternWaves));
    TellOfList(server);
    Fight(server, index, 1);
}

void BeginSoon(GameServer& server, int32_t index, bool waits) {
    server.clock.After(1.5, [&server, index, waits] { Begin(server, index, waits); });
}

// one must be a member, since an outsider's id would count towards the size. Repeating the mark
// leaves the set as it is but starts another timer, which Begin ignores once the team fights.
void SetReady(Team& team, Visitor& one, bool ready) {
    if (team.fights) return;
    ready ? void(team.ready.insert(one.Id())) : void(team.ready.erase(one.Id()));
    one.Send(kType, kPetBound, PacketWriter().Write<bool>(ready));
    TellOfMembers(one.server, team);
    if (team.ready.size() == team.size) BeginSoon(one.server, team.index);
}

// --- Forming a team

void AddAdventurer(GameServer& server, Team& team) {
    Visitor* adventurer = HireAdventurer(server);
    if (!adventurer) return;
    team.members.push_back(adventurer->Id());
    SetReady(team, *adventurer, true);
}

// One after the other they take the free seats of a player's team.
void FillUp(Visitor& player, int32_t index) {
    Team* team = TeamOf(player);
    // The player may have changed teams since the timer was set, so the index must still match.
    // The chain ends here when he has left, the team fights or the seats are full.
    if (!team || team->index != index || team->fights || team->members.size() == team->size) return;
    AddAdventurer(player.server, *team);
    TellOfList(player.server);
    // Goes on even if nobody could be hired this time, so it serves as a retry as well.
    player.After(kThinks, [index](Visitor& same) { FillUp(same, index); });
}

void Admit(Team& team, Visitor& one, bool created) {
    // Comes first, because SendMembers writes the members and the search below must not take him
    // for a player without a team.
    team.members.push_back(one.Id());
    SendMembers(one, team, created, !created);
    TellOfMembers(one.server, team);
    TellOfList(one.server);
    // A player who is there without a team may want to join first.
    const bool isAwaited = std::ranges::any_of(
        one.server.Around(one), [](Visitor* other) { return !other->IsResident() && !TeamOf(*other); });
    one.After(isAwaited ? kLeavesRoomForPlayer : kThinks,
              [index = team.index](Visitor& same) { FillUp(same, index); });
}

Team& Form(GameServer& server, uint8_t event, size_t size) {
    // The new team is empty: the caller has to add somebody or disband it at once.
    return All(server).emplace_back(Team{++server.State<Teams>().last, event, size});
}

// The first reason found counts. MayFight is asked here and again in Begin, since tickets and
// points may be spent in between.
int RefusalFor(Visitor& one, uint8_t event) {
    return TeamOf(one)                                  ? kHasTeam
           : IsInDungeon(one)                           ? kHasDungeon
           : event > kLanterns || !MayFight(one, event) ? kOver
                                                        : 0;
}

void Create(Visitor& one, PacketReader& in) {
    const auto size = std::clamp<size_t>(in.Read<uint8_t>(), 2, 4);
    // The event is read only after a 2, the value that SendList writes for event teams. An unknown
    // event is turned away by RefusalFor.
    const uint8_t event = in.Read<uint8_t>() == 2 ? in.Read<uint8_t>() : 0;
    if (const int refusal = All(one.server).size() >= kMostTeams ? kListFull : RefusalFor(one, event))
        return one.Send(kType, kNotice, ByteFields(refusal));
    Admit(Form(one.server, event, size), one, true);
}

void Join(Visitor& one, PacketReader& in) {
    Team* team = Find(one.server, in.Read<uint16_t>());
    // A missing team must be ruled out first, because the later cases read its fields.
    if (const int refusal = !team || team->fights                ? kGone
                            : team->members.size() == team->size ? kFull
                                                                 : RefusalFor(one, team->event))
        return one.Send(kType, kNotice, ByteFields(refusal));
    Admit(*team, one, false);
}

// The page is being opened: a resident waits for each kind of fight.
void SendEvents(Visitor& to, PacketReader&) {
    for (const uint8_t event : {uint8_t{0}, kLanterns}) {
        // The resident is ready at once, so an event team of 2 then lacks one player and a normal
        // team of 3 lacks two.
        if (std::ranges::count(All(to.server), event, &Team::event)) continue;
        Team& team = Form(to.server, event, event ? 2 : 3);
        AddAdventurer(to.server, team);
        // HireAdventurer may have found nobody.
        if (team.members.empty()) Disband(to.server, team);
    }
    to.Send(kType, kEvents,
            ByteFields(1, kLanterns).Write<uint16_t>(0, kLanternMark).Write<uint8_t>(1, 1, 1));
}

const Answers kAnswers{{186, 1, Create},
                       {186, 4, Join},
                       {186, 5, [](Visitor& one, PacketReader&) { Leave(one); }},
                       {186, 7,
                        [](Visitor& one, PacketReader& in) {
                            Team* team = Find(one.server, in.Read<uint16_t>());
                            if (team && team == TeamOf(one)) SetReady(*team, one, in.Read<bool>());
                        }},
                       {186, 8,
                        [](Visitor& one, PacketReader&) {
                            if (const Team* team = TeamOf(one)) SendMembers(one, *team);
                        }},
                       {186, 9, SendList},
                       {186, 10, OpenChest},
                       {186, 14, SendEvents}};

const On kEnter{Hooks::EnterGame, [](Visitor& one) {
                    SendWinnings(one, one.character->State<Winnings>().chest ? kChestWaits : kNoChest, false);
                }};
const On kLeaveGame{Hooks::LeaveGame, Leave};
const On kParty{Hooks::GatherParty, [](Visitor& one, std::vector<int32_t>& mates) {
                    if (const Team* team = TeamOf(one); team && team->fights)
                        mates.insert(mates.end(), team->members.begin(), team->members.end());
                }};

}  // namespace

// True from joining until leaving, also before the fight. Dungeons asks this to refuse people who
// have a team here, as RefusalFor does with IsInDungeon.
bool IsInCooperativeTeam(Visitor& one) { return TeamOf(one) != nullptr; }
