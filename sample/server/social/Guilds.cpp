/*
 * Holds the guilds of the server in one list, changes their members, ranks and rights, and sends
 * the news to the members in the game. Whether the asker may do it is for the callers to check.
 * Lookups such as GuildOf and MembersInGame use the present state, so who gets a message depends
 * on whether it is sent before or after the change; ShowChange runs after it. Members stay sorted
 * by rank with the chief in front, which Chief and SetGuildRank rely on. Hooks renew a member's
 * stored card when he enters, leaves or gains a level.
 */
#include "sample/server/social/Guilds.h"

#include <algorithm>

#include "sample/server/Fields.h"
#include "sample/server/GameServer.h"
#include "sample/server/chars/Figures.h"
#include "sample/server/growth/Growth.h"
#include "sample/server/pvp/Arena.h"
#include "sample/server/social/SocialChat.h"
#include "sample/server/social/SocialFriends.h"

using namespace gTeamConst;

namespace {

constexpr uint8_t kArena = 183, kTotalWins = 18;
constexpr uint8_t kGuilds = 39, kOnline = 0, kOffline = 3;
constexpr int kAfterFriends = 10;  // the order of hooks: titles go into the friend list

// A list, because its nodes stay put: a Guild& outlives the adding or removing of other guilds.
// Serials count up from 1 and aren't reused, which leaves 0 to mean no guild in Title.
struct Register {
    std::list<Guild> guilds;
    int32_t lastSerial = 0;
};

PacketWriter Look(const GuildCard& one, bool withFace = false) {
    PacketWriter out = About(one.id).WriteText(one.name);
    out.Write<uint8_t>(one.level, one.job, one.degree, one.element, one.figure, one.hair);
    if (withFace) out.Write<uint8_t>(one.face);
    return out.Write<int32_t>(one.colours1, one.colours2);
}

PacketWriter Details(const GuildCard& one) { return Look(one).WriteText({}).Write<uint8_t>(one.vip); }

PacketText Title(Visitor& one) {
    Guild* guild = GuildOf(one);
    if (!guild) return About(one.Id()).Write<int32_t>(0).WriteText({}).Write<double>(0);
    return About(one.Id())
        .Write<int32_t>(guild->serial)
        .WriteText(guild->name)
        .Write<double>(guild->Find(one.Id())->since);
}

void SendGuild(Visitor& to, Guild& guild) {
    PacketWriter record, states;
    record.WriteText(guild.name);
    // The second number counts the deputies' places as if they were filled: with 7 staff it is 7
    // plus both maxima, even without a single deputy.
    record.Write<uint8_t>(guild.Count(Org_SubChief), OrgChief_Max + OrgSubChief_Max + guild.Count(Org_Staff));
    for (const GuildMember& member : guild.members) {
        record.WriteBytes(Details(member)).Write<int32_t>(0);
        for (int right = 1; right <= Org_MaxAuthorityNum; ++right) record.Write<bool>(member.rights[right]);
        states.Write<int32_t>(member.id).Write<uint8_t>(to.server.Find(member.id) ? kOnline : kOffline);
    }
    to.Send(kGuilds, 9, Title(to));
    to.Send(kGuilds, 2, record.WriteText(guild.bulletin).Write<double>(0, guild.founded).Write<bool>(false));
    to.Send(kGuilds, 61, states);
    for (const GuildMember& member : guild.members)
        if (const int wins = ArenaWinsOf(to.server, member))
            to.Send(kArena, kTotalWins, About(member.id).Write<int32_t>(wins));
    SendGuildChest(to, guild);
    SendApplicants(to, guild);
}

// Call it once the membership has changed, because Title looks the guild up again; somebody who
// has just left is then shown with serial 0 and an empty name.
void ShowChange(Visitor& one) {
    one.SendToScene(kGuilds, 9, Title(one));
    TellFriends(one);
    for (Visitor* player : one.server.Players())
        if (!player->IsResident()) SendGuildRanking(*player);
    Hooks::GuildChanged(one);
}

void TellState(Visitor& one, uint8_t state) {
    Guild* guild = GuildOf(one);
    if (!guild) return;
    // The reference is to the GuildCard part alone, so the assignment renews name, looks and arena
    // wins but leaves rank, rights and chest wins. On leaving, it stores what others see while he
    // is away.
    GuildCard& card = *guild->Find(one.Id());
    card = GuildCard::Of(*one.character);
    SendToGuild(one.server, *guild, 60, Details(card));
    SendToGuild(one.server, *guild, 61, About(one.Id()).Write<uint8_t>(state));
}

void EnterGame(Visitor& one) {
    if (Guild* guild = GuildOf(one)) SendGuild(one, *guild);
    TellState(one, kOnline);
    SendGuildRanking(one);
}

void Dissolve(GameServer& server, Guild& guild) {
    // Members are gathered and told while the guild still exists. After remove_if the reference to
    // it is dead, hence the copied serial and the separate list of members.
    const auto members = MembersInGame(server, guild);
    SendToGuild(server, guild, 10, PacketWriter().Write<uint8_t>(0));
    AllGuilds(server).remove_if([serial = guild.serial](const Guild& one) { return one.serial == serial; });
    for (Visitor* member : members) ShowChange(*member);
}

const On kEnter{Hooks::EnterGame, EnterGame, kAfterFriends};
const On kLeave{Hooks::LeaveGame, [](Visitor& one) { TellState(one, kOffline); }};
const On kLevel{Hooks::NewLevel, [](Visitor& one) { TellState(one, kOnline); }};
const On kIntroduce{Hooks::Introduce,
                    [](Visitor& viewer, Visitor& one) { viewer.Send(kGuilds, 9, Title(one)); }};
const On kName{Hooks::NameGuild, [](Visitor& one, PacketText& name) {
                   if (const Guild* guild = GuildOf(one)) name = guild->name;
               }};
const On kChat{Hooks::GatherGuild, [](Visitor& one, std::vector<int32_t>& ids) {
                   if (const Guild* guild = GuildOf(one))
                       for (const GuildMember& member : guild->members) ids.push_back(member.id);
               }};

}  // namespace

GuildCard GuildCard::Of(Character& one) {
    const int wins = one.State<ArenaRecord>().wins;
    // The values follow the order in which GuildCard declares its fields; a field added there
    // needs its place here.
    return {one.id,   one.name, one.level, one.job,      one.degree,   one.element, one.figure,
            one.hair, one.face, one.vip,   one.colours1, one.colours2, wins};
}

// The pointer goes into a vector: adding or removing a member can invalidate it, and the sort in
// SetGuildRank can leave it on somebody else.
GuildMember* Guild::Find(int32_t id) {
    const auto member = std::ranges::find(members, id, &GuildMember::id);
    return member == members.end() ? nullptr : &*member;
}

int Guild::Count(GuildRank rank) const {
    return static_cast<int>(std::ranges::count(members, rank, &GuildMember::rank));
}

std::list<Guild>& AllGuilds(GameServer& server) { return server.State<Register>().guilds; }

Guild* GuildOf(GameServer& server, int32_t id) {
    for (Guild& guild : AllGuilds(server))
        if (guild.Find(id)) return &guild;
    return nullptr;
}

Guild* GuildOf(Visitor& one) { return GuildOf(one.server, one.Id()); }

Guild* FindGuild(GameServer& server, int32_t serial) {
    const auto guild = std::ranges::find(AllGuilds(server), serial, &Guild::serial);
    return guild == AllGuilds(server).end() ? nullptr : &*guild;
}

std::vector<Visitor*> MembersInGame(GameServer& server, const Guild& guild) {
    std::vector<Visitor*> found;
    for (const GuildMember& member : guild.members)
        if (Visitor* one = server.Find(member.id)) found.push_back(one);
    return found;
}

void SendToGuild(GameServer& server, const Guild& guild, uint8_t kind, const PacketText& fields) {
    for (Visitor* member : MembersInGame(server, guild)) member->Send(kGuilds, kind, fields);
}

Guild& FoundGuild(GameServer& server, const GuildCard& chief, const PacketText& name) {
    WithdrawApplications(server, chief.id);
    Guild& guild = AllGuilds(server).emplace_back(
        Guild{.serial = ++server.State<Register>().lastSerial, .name = name, .founded = server.clock.Date()});
    guild.members.push_back({chief, Org_Chief, {}, guild.founded});
    guild.members.front().rights.fill(true);
    // His wins count for the chest at once, while those who join later wait for the next week.
    guild.members.front().isNew = false;
    if (Visitor* one = server.Find(chief.id)) {
        SendGuild(*one, guild);
        ShowChange(*one);
    }
    return guild;
}

bool JoinGuild(GameServer& server, Guild& guild, const GuildCard& who) {
    if (guild.IsFull() || GuildOf(server, who.id)) return false;
    Visitor* one = server.Find(who.id);
    // For somebody in the game, the present looks replace a card that may be older. The copy also
    // stays valid if who lies in a list of applicants that the withdrawal changes.
    const GuildCard card = one ? GuildCard::Of(*one->character) : who;
    WithdrawApplications(server, card.id);
    SendToGuild(server, guild, 8, Look(card, /*withFace=*/true).Write<uint8_t>(card.vip));
    if (!one) SendToGuild(server, guild, 61, About(card.id).Write<uint8_t>(kOffline));
    // Added after message 8, so the newcomer doesn't get the news of himself; SendGuild gives him
    // the whole guild instead. Staff come last, so adding at the end keeps the order by rank.
    guild.members.push_back({card, Org_Staff, {}, server.clock.Date()});
    if (!one) return true;
    SendGuild(*one, guild);
    one->Send(kGuilds, 62, PacketWriter().Write<bool>(true));
    ShowChange(*one);
    return true;
}

void LeaveGuild(GameServer& server, Guild& guild, int32_t id) {
    // The guild no longer exists after this, so callers must not use their reference again once
    // the chief has left.
    if (id == guild.Chief().id) return Dissolve(server, guild);
    if (std::erase_if(guild.members, [id](const GuildMember& member) { return member.id == id; }) == 0)
        return;
    SendToGuild(server, guild, 6, About(id));
    if (Visitor* one = server.Find(id)) {
        one->Send(kGuilds, 7, PacketWriter().Write<uint8_t>(0).Write<int32_t>(id));
        ShowChange(*one);
    }
}

// A new chief changes places with the old one. Deputies take in applicants, and the chief may do everything.
void SetGuildRank(GameServer& server, Guild& guild, int32_t id, GuildRank rank) {
    GuildMember* member = guild.Find(id);
    if (!member || member->rank == rank || member->rank == Org_Chief) return;
    // The old chief is still in front here. If a deputy is promoted he becomes a deputy, if a
    // staff member is, staff, so the numbers in the ranks stay the same.
    if (rank == Org_Chief) guild.members.front().rank = member->rank;
    member->rank = rank;
    // Sorting brings a new chief to the front, where Chief() looks. Afterwards member may point at
    // somebody else, so the rest goes by id.
    std::ranges::stable_sort(guild.members, {}, &GuildMember::rank);
    SendToGuild(server, guild, rank == Org_Chief ? 63 : rank == Org_SubChief ? 12 : 13, About(id));
    for (int right = Org_Organize; right <= (rank == Org_Chief ? Org_EditEmblem : Org_InviteJoin); ++right)
        SetGuildRight(server, guild, id, right, rank != Org_Staff);
}

void SetGuildRight(GameServer& server, Guild& guild, int32_t id, int right, bool value) {
    GuildMember* member = guild.Find(id);
    if (!member || right < Org_Organize || right > Org_EditEmblem) return;
    member->rights[right] = value;
    // Sent even when the value hasn't changed, which SetRights needs to put a refused box back.
    SendToGuild(server, guild, 24, About(id).Write<uint8_t>(1, right).Write<bool>(value));
    if (Visitor* one = server.Find(id); one && right == Org_InviteJoin) SendApplicants(*one, guild);
}
