#pragma once
// Guilds: who belongs to which, with what rank and rights. The functions tell the clients.
#include <array>
#include <list>
#include <vector>

#include "client/base/net/PacketWriter.h"
#include "client/base/types/gTeamConst.h"
#include "sample/server/Hooks.h"

struct Character;

// What a list shows of somebody, also while he is away.
struct GuildCard {
    int32_t id = 0;
    PacketText name;
    uint8_t level = 1, job = 0, degree = 0, element = 1, figure = 1, hair = 0, face = 0, vip = 0;
    int32_t colours1 = 444'444'444, colours2 = 444'444'444;
    int wins = 0;  // in the arena

    static GuildCard Of(Character& one);
};

struct GuildMember : GuildCard {
    gTeamConst::GuildRank rank = gTeamConst::Org_Staff;
    std::array<bool, gTeamConst::Org_MaxAuthorityNum + 1> rights{};  // by GuildRight
    double since = 0;
    int chestWins = 0;
    int earlierWins = 0;                       // in the arena, of those who never fight there
    bool isNew = true, hasTakenChest = false;  // this week
};

struct Guild {
    int32_t serial = 0;
    PacketText name, bulletin;
    double founded = 0;
    int chestWins = 0;
    std::vector<GuildMember> members;  // by rank, the chief first
    std::vector<GuildCard> applicants;

    GuildMember* Find(int32_t id);
    const GuildMember& Chief() const { return members.front(); }
    int Count(gTeamConst::GuildRank rank) const;
    bool IsFull() const { return Count(gTeamConst::Org_Staff) >= gTeamConst::OrgStaff_Max; }
};

std::list<Guild>& AllGuilds(GameServer& server);
Guild* GuildOf(GameServer& server, int32_t id);  // null for who has none; keep the serial, not the address
Guild* GuildOf(Visitor& one);
Guild* FindGuild(GameServer& server, int32_t serial);
std::vector<Visitor*> MembersInGame(GameServer& server, const Guild& guild);
void SendToGuild(GameServer& server, const Guild& guild, uint8_t kind,
                 const PacketText& fields = {});  // type 39

// Without asking anybody.
Guild& FoundGuild(GameServer& server, const GuildCard& chief, const PacketText& name);
bool JoinGuild(GameServer& server, Guild& guild,
               const GuildCard& who);                           // false when it is full, or he has one
void LeaveGuild(GameServer& server, Guild& guild, int32_t id);  // the chief's leaving dissolves it
void SetGuildRank(GameServer& server, Guild& guild, int32_t id, gTeamConst::GuildRank rank);
void SetGuildRight(GameServer& server, Guild& guild, int32_t id, int right, bool value);

// GuildResidents.cpp
void FillGuild(GameServer& server, Guild& guild);  // up to a hundred, with members who are never in the game

// GuildChest.cpp
int ArenaWinsOf(Visitor& one);
int ArenaWinsOf(GameServer& server, const GuildMember& member);
int ArenaWinsOf(GameServer& server, const Guild& guild);  // of all members
void AddGuildWin(Visitor& one, int wins = 1);             // in the arena; it counts for the chest
void SendGuildChest(Visitor& to, Guild& guild);

// GuildApplications.cpp
std::vector<const Guild*> GuildsByWins(GameServer& server, size_t most = 100);  // the best first
void SendGuildRanking(Visitor& to);
void SendApplicants(Visitor& to, Guild& guild);             // if he may answer them
void WithdrawApplications(GameServer& server, int32_t id);  // from all guilds

namespace Hooks {
// Somebody in the game has joined or left a guild, and the clients know.
inline constinit Hook<void(Visitor&)> GuildChanged;
}  // namespace Hooks
