// Teams that form to fight the world boss. Some residents wait on its cliff: most lead a team and set off
// once a player has filled it, the others join the teams that players make.
#include <algorithm>

#include "client/base/net/PacketWriter.h"
#include "client/base/types/gRoleConst.h"
#include "sample/server/GameServer.h"
#include "sample/server/pvp/Boss.h"

using namespace Boss;

namespace {

using enum gRoleConst::RoleSex;

// Keeps the list of teams on the cliff and moves people in and out of it. Members are ids, and a
// team is found by its tag together with its leader. Residents take the same way as players: Ask
// gives them a packet with the fields that Join or SetOff reads. Changed tells the cliff that
// something is new, and SendPage gives out the list itself. SetOff empties the team and hands its
// members to Boss::Fight.
constexpr int kPerPage = 4, kSeats = 4, kMostTeams = 40;
constexpr double kThinks = 2, kGetsReady = 5, kLeavesRoomForPlayer = 30;  // seconds

// Those with 0 lead no team and so are free to be invited.
constexpr struct {
    const char* name;
    uint8_t figure, hair, level;
    uint16_t x, y;
    int leads;  // a team of so many
} kHunters[] = {{"斬風", Role_Man, 3, 48, 330, 700, 2},   {"紅纓", Role_Woman, 2, 41, 400, 770, 3},
                {"石敢當", Role_Man, 0, 55, 930, 690, 4}, {"小鈴鐺", Role_Girl, 1, 22, 870, 770, 2},
                {"夜航", Role_Man, 5, 36, 990, 780, 3},   {"阿朵", Role_Woman, 5, 30, 290, 800, 0},
                {"松果", Role_Boy, 0, 26, 450, 850, 0},   {"青嵐", Role_Woman, 6, 44, 820, 860, 0}};

// The ids must belong to people who are in the game, as HasPlayer and SetOff count on Find; Leave,
// called on LeaveScene, takes out those who go.
struct Team {
    uint8_t tag;
    int size;
    std::vector<int32_t> members;  // the leader first
    bool IsFull() const { return std::ssize(members) >= size; }
};
struct Teams {
    std::vector<Team> all;
    uint8_t lastTag = 0;
    bool huntersHaveCome = false;
};

std::vector<Team>& AllTeams(Visitor& one) { return one.server.State<Teams>().all; }

// The result points into the vector, so it is stale once Found inserts a team or Dissolve erases
// one.
Team* FindTeam(Visitor& one, const std::function<bool(const Team&)>& fits) {
    const auto team = std::ranges::find_if(AllTeams(one), fits);
    return team == AllTeams(one).end() ? nullptr : &*team;
}
Team* TeamWith(Visitor& one) {
    return FindTeam(one, [&](const Team& team) { return std::ranges::count(team.members, one.Id()) > 0; });
}
// Delayed calls keep a tag instead of a pointer and ask here again, since the team may be gone by
// then.
Team* LedBy(Visitor& one, int tag) {
    return FindTeam(one, [&](const Team& team) { return team.tag == tag && team.members[0] == one.Id(); });
}
bool HasPlayer(GameServer& server, const Team& team) {
    return std::ranges::any_of(team.members, [&](int32_t id) { return !server.Find(id)->IsResident(); });
}
void Changed(Visitor& one) { one.server.SendToScene(kScene, kType, 16); }

void SendPage(Visitor& to, PacketReader& in) {
    // 9 teams make 3 pages, the last with one team. Without teams there are 0 pages, and the page
    // sent is 1.
    const int count = static_cast<int>(AllTeams(to).size()), last = (count + kPerPage - 1) / kPerPage;
    const int page = std::clamp<int>(in.Read<uint8_t>(), 1, std::max(last, 1));
    PacketWriter out;
    out.Write<uint8_t>(page, last, count);
    for (int n = (page - 1) * kPerPage; n < std::min(page * kPerPage, count); ++n) {
        const Team& team = AllTeams(to)[n];
        // Four seats are written whatever the size, with zeros for the empty ones; the team's own
        // numbers come after the first seat.
        for (size_t seat = 0; seat < kSeats; ++seat) {
            const Visitor* one = seat < team.members.size() ? to.server.Find(team.members[seat]) : nullptr;
            if (const Character* who = one ? one->character : nullptr)
                out.Write<int32_t>(who->id, who->hp, who->maxHp, who->sp, who->maxSp);
            else
                out.Write<int32_t>(0, 0, 0, 0, 0);
            if (seat == 0) out.Write<uint8_t>(team.size, team.members.size(), team.tag);
        }
    }
    to.Send(kType, 13, out);
}

void Found(Visitor& leader, int size) {
    Teams& teams = leader.server.State<Teams>();
    // The tag is a byte and wraps after 255; 0 and tags in use are skipped. Create stops at 40
    // teams and the residents add a few once, so a free tag is left and the loop ends.
    do ++teams.lastTag;
    while (teams.lastTag == 0 || std::ranges::count(teams.all, teams.lastTag, &Team::tag));
    teams.all.insert(teams.all.begin(), {teams.lastTag, size, {leader.Id()}});
}

// One after the other, for as long as that team has room.
void InviteResident(Visitor& leader, uint8_t tag, double soon = kThinks) {
    // Asks one resident, then sets itself up again; it ends when the team is gone, full or without
    // a player, or when nobody nearby is free.
    leader.After(soon, [tag](Visitor& one) {
        const Team* team = LedBy(one, tag);
        if (!team || team->IsFull() || !HasPlayer(one.server, *team)) return;
        for (Visitor* other : one.server.Around(one))
            if (other->IsResident() && !TeamWith(*other) && MayFight(*other)) {
                other->Ask(kType, 11, PacketWriter().Write<uint8_t>(tag).Write<int32_t>(one.Id()));
                return InviteResident(one, tag);
            }
    });
}

// A player who is there without a team may want to join first.
void InviteResidents(Visitor& leader, uint8_t tag) {
    const bool isAwaited = std::ranges::any_of(leader.server.Around(leader), [](Visitor* other) {
        return !other->IsResident() && !TeamWith(*other);
    });
    InviteResident(leader, tag, isAwaited ? kLeavesRoomForPlayer : kThinks);
}

void Create(Visitor& one, PacketReader& in) {
    const int size = in.Read<uint8_t>();
    if (size < 2 || size > kSeats || TeamWith(one) || !MayFight(one)) return Tell(one, kFailed);
    if (AllTeams(one).size() >= kMostTeams) return Tell(one, kNoTeam);
    Found(one, size);
    Tell(one, kCreated);
    Changed(one);
    InviteResidents(one, TeamWith(one)->tag);
}

void Join(Visitor& one, PacketReader& in) {
    const auto tag = in.Read<uint8_t>();
    Visitor* leader = one.server.Find(in.Read<int32_t>());
    Team* team = leader ? LedBy(*leader, tag) : nullptr;
    if (!team) return Tell(one, kNoTeam);
    if (team->IsFull()) return Tell(one, kFull);
    if (TeamWith(one) || !MayFight(one)) return Tell(one, kFailed);
    team->members.push_back(one.Id());
    Tell(one, kJoined);
    Changed(one);
    if (!leader->IsResident()) return;
    // InviteResident stops at a team without a player, so a resident's team starts to fill when
    // one joins.
    if (!one.IsResident()) InviteResidents(*leader, tag);
    // Somebody may leave within the five seconds, so the team is looked up again and must still be
    // full.
    if (team->IsFull())
        leader->After(kGetsReady, [tag](Visitor& ready) {
            if (LedBy(ready, tag) && LedBy(ready, tag)->IsFull())
                ready.Ask(kType, 17, PacketWriter().Write<uint8_t>(tag));
        });
}

// A resident goes on waiting for others.
void Dissolve(Visitor& leader) {
    Team* team = TeamWith(leader);
    // For a resident the team stays in the list under its tag, with him alone; a player's is
    // erased, and pointers to teams are stale after that.
    team->members.resize(1);
    if (!leader.IsResident())
        AllTeams(leader).erase(AllTeams(leader).begin() + (team - AllTeams(leader).data()));
    Changed(leader);
}

// Residents don't wait among themselves.
void Leave(Visitor& one, News why) {
    Team* team = TeamWith(one);
    if (!team) return;
    Visitor& leader = *one.server.Find(team->members[0]);
    if (&leader == &one) {
        // They are told while the list still has them, as Dissolve cuts it down to the leader.
        for (const int32_t id : team->members) Tell(*one.server.Find(id), kDisbanded);
        return Dissolve(one);
    }
    std::erase(team->members, one.Id());
    Tell(one, why);
    // If this was the last player, the leader is a resident, and his team begins again with him
    // alone.
    HasPlayer(one.server, *team) ? Changed(one) : Dissolve(leader);
}

void Kick(Visitor& one, PacketReader& in) {
    const Team* team = LedBy(one, in.Read<uint8_t>());
    Visitor* member = one.server.Find(in.Read<int32_t>());
    // Leave would disband the whole team for its leader, so he can't be kicked; anyone else must
    // be in this very team.
    if (team && member && member != &one && TeamWith(*member) == team) Leave(*member, kKicked);
}

void SetOff(Visitor& one, PacketReader& in) {
    const Team* team = LedBy(one, in.Read<uint8_t>());
    if (!team) return;
    const auto mayFight = [&](int32_t id) { return MayFight(*one.server.Find(id)); };
    if (!std::ranges::all_of(team->members, mayFight)) return Tell(one, kFailed);
    // Copied without the leader, whom Boss::Fight adds itself, and before Dissolve, which cuts the
    // others away.
    const std::vector mates(team->members.begin() + 1, team->members.end());
    Dissolve(one);
    Boss::Fight(one, mates);
}

// With the first player who comes.
void SendHunters(Visitor& one) {
    // The scene is tested first, so an arrival elsewhere doesn't set the flag. It is set before
    // anyone is added, so the residents come once.
    if (one.character->scene != kScene || std::exchange(one.server.State<Teams>().huntersHaveCome, true))
        return;
    for (const auto& hunter : kHunters) {
        Character character =
            Character::Named(hunter.name, kScene, hunter.x, hunter.y, hunter.figure, hunter.hair);
        character.level = hunter.level;
        // Gives 1 to 4: level 48 gives 1 + 0 = 1, and level 55 gives 1 + 3 = 4.
        character.element = static_cast<uint8_t>(1 + hunter.level % 4);
        character.attributes.fill(hunter.level / 2);
        Visitor& resident = one.server.AddResident(std::move(character));
        if (hunter.leads) Found(resident, hunter.leads);
    }
}

const On kArrive{Hooks::Arrive, SendHunters};
const On kLeave{Hooks::LeaveScene, [](Visitor& one) { Leave(one, kLeft); }};
const Answers kAnswers{{189, 10, Create},
                       {189, 11, Join},
                       {189, 12, [](Visitor& one, PacketReader&) { Leave(one, kLeft); }},
                       {189, 13, SendPage},
                       {189, 17, SetOff},
                       {189, 18, Kick},
                       {189, 19, [](Visitor& one, PacketReader&) { Leave(one, kLeft); }}};

}  // namespace
