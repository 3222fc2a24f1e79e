// Finding a guild by ranking, recommendation or name, and applying to it.
#include <algorithm>

#include "client/base/types/GTransWordsFunc.h"
#include "sample/server/GameServer.h"
#include "sample/server/social/Guilds.h"
#include "sample/server/social/SocialChat.h"

using namespace gTeamConst;

namespace {

constexpr uint8_t kGuilds = 39;
constexpr size_t kMostApplicants = 50;
constexpr int kWinsForLevel = 50;

// `Length` counts the bytes of a name.
template <class Length>
PacketText Summary(GameServer& server, const Guild& guild) {
    // The level shown follows from the arena wins: 120 wins give 1 + 120 / 50 = 3, and from 4900
    // on it stays at 99.
    const int wins = ArenaWinsOf(server, guild);
    PacketWriter out;
    out.Write<uint32_t>(guild.serial).Write<Length>(guild.name.bytes.size()).WriteBytes(guild.name);
    out.Write<int32_t>(wins, guild.members.size()).Write<uint8_t>(std::min(1 + wins / kWinsForLevel, 99));
    return out.Write<Length>(guild.Chief().name.bytes.size()).WriteBytes(guild.Chief().name);
}

// The visitor must be a member of this guild, as the result of Find is used without a check.
// Decide makes sure of it by taking the visitor's own guild.
bool MayAnswer(Guild& guild, const Visitor& one) { return guild.Find(one.Id())->rights[Org_InviteJoin]; }
bool HasApplied(const Guild& guild, int32_t id) {
    return std::ranges::count(guild.applicants, id, &GuildCard::id);
}

void Forget(GameServer& server, Guild& guild, int32_t id) {
    // The guild hears of it only if somebody was removed. WithdrawApplications relies on this when
    // it goes through all guilds, most of which may not know the applicant.
    if (std::erase_if(guild.applicants, [id](const GuildCard& one) { return one.id == id; }))
        SendToGuild(server, guild, 67, PacketWriter().Write<int32_t>(id));
}

void Recommend(Visitor& one, PacketReader&) {
    const auto guilds = GuildsByWins(one.server, Org_SuggestMax);
    PacketWriter out = PacketWriter().Write<int32_t>(guilds.size());
    for (const Guild* guild : guilds) out.WriteBytes(Summary<int32_t>(one.server, *guild));
    one.Send(kGuilds, 64, out);
}

void Search(Visitor& one, PacketReader& in) {
    // Big5 has several characters for one simplified one, so names are compared as they are shown.
    const auto shown = [](const PacketText& name) { return GTransWordsFunc::GetString(name, true); };
    // The name searched for is converted once, those of the guilds as the search reaches them. The
    // first match wins.
    const auto guild = std::ranges::find(AllGuilds(one.server), shown(in.ReadText()),
                                         [&](const Guild& other) { return shown(other.name); });
    if (guild == AllGuilds(one.server).end()) return one.Send(kGuilds, 69, PacketWriter().Write<uint8_t>(1));
    // Only decides what the client may offer; Apply checks again, as the guild may have changed in
    // between.
    const bool mayApply = !GuildOf(one) && !guild->IsFull() && !HasApplied(*guild, one.Id());
    one.Send(kGuilds, 69,
             PacketWriter()
                 .Write<uint8_t>(2)
                 .WriteBytes(Summary<uint8_t>(one.server, *guild))
                 .Write<uint8_t>(mayApply ? 2 : 1));
}

void Apply(Visitor& one, PacketReader& in) {
    enum : uint8_t { kSent = 1, kCant, kIsFull = 4 };
    const auto serial = in.Read<int32_t>();
    Guild* guild = FindGuild(one.server, serial);
    const bool waits = guild && HasApplied(*guild, one.Id());  // a client forgets it with its list
    // The order matters: someone who already waits is told kSent even if the guild has filled up
    // since, while a newcomer gets kIsFull once 50 are waiting.
    const uint8_t result = !guild || GuildOf(one)                                           ? kCant
                           : waits                                                          ? kSent
                           : guild->IsFull() || guild->applicants.size() >= kMostApplicants ? kIsFull
                                                                                            : kSent;
    one.Send(kGuilds, 65, PacketWriter().Write<int32_t>(serial).Write<uint8_t>(result));
    // A repeated application ends here with its answer, so nobody stands in the list twice.
    if (result != kSent || waits) return;
    guild->applicants.push_back(GuildCard::Of(*one.character));
    // Goes to all members in the game; SendApplicants itself passes over those who may not answer.
    for (Visitor* member : MembersInGame(one.server, *guild)) SendApplicants(*member, *guild);
}

// One applicant, or all with 0.
void Decide(Visitor& one, int32_t id, bool agrees) {
    constexpr uint8_t kIsFull = 3, kMayNotInvite = 7;
    Guild* guild = GuildOf(one);
    if (!guild || !MayAnswer(*guild, one))
        return one.Send(kGuilds, 15, PacketWriter().Write<uint8_t>(kMayNotInvite));
    // Runs over a copy, because Forget erases from the guild's own list within the loop.
    for (const GuildCard& applicant : std::vector(guild->applicants)) {
        if (id != 0 && applicant.id != id) continue;
        // When all are accepted and one cannot join, the loop stops there: those before are
        // members, while this one and the rest keep waiting.
        if (agrees && !JoinGuild(one.server, *guild, applicant))
            return one.Send(kGuilds, 15, PacketWriter().Write<uint8_t>(kIsFull));
        Forget(one.server, *guild, applicant.id);
        // Only a refused applicant who is in the game hears of it.
        if (Visitor* refused = one.server.Find(applicant.id); refused && !agrees)
            SayInChat(*refused, GTransWordsFunc::GetString(guild->name, false) + "沒有答應你的申請。");
    }
    // Reached only when the whole list was worked through, as the failure above returns earlier.
    if (id == 0) SendToGuild(one.server, *guild, 68);
}

void AnswerOne(Visitor& one, PacketReader& in) {
    in.Skip(sizeof(int32_t));
    // An id of 0 must not get through, since Decide takes it to mean all applicants.
    if (const auto id = in.Read<int32_t>()) Decide(one, id, in.Read<bool>());
}

void AnswerAll(Visitor& one, PacketReader& in) {
    in.Skip(sizeof(int32_t));
    Decide(one, 0, in.Read<bool>());
}

const Answers kAnswers{
    {39, 55, Recommend}, {39, 56, Apply}, {39, 57, AnswerOne}, {39, 58, AnswerAll}, {39, 59, Search}};

}  // namespace

std::vector<const Guild*> GuildsByWins(GameServer& server, size_t most) {
    std::vector<const Guild*> guilds;
    for (const Guild& guild : AllGuilds(server)) guilds.push_back(&guild);
    // Most wins first; guilds with equally many keep their order from AllGuilds, so the ranking
    // does not jump about between calls.
    std::ranges::stable_sort(guilds, std::greater(),
                             [&](const Guild* guild) { return ArenaWinsOf(server, *guild); });
    // The smaller of the two sizes, as growing the list would fill it with null pointers. Those in
    // it point to the server's guilds and hold only as long as these stay in place.
    guilds.resize(std::min(guilds.size(), most));
    return guilds;
}

void SendGuildRanking(Visitor& to) {
    PacketWriter out;
    for (const Guild* guild : GuildsByWins(to.server)) out.WriteBytes(Summary<uint8_t>(to.server, *guild));
    to.Send(kGuilds, 70, out);
}

// The newest first: a client need not read on behind one whom it knows.
void SendApplicants(Visitor& to, Guild& guild) {
    // Sends nothing at all for an empty list or to a member without the right to answer.
    if (guild.applicants.empty() || !MayAnswer(guild, to)) return;
    // One byte is enough for the count, as Apply stops at kMostApplicants.
    PacketWriter out = PacketWriter().Write<uint8_t>(guild.applicants.size());
    for (auto one = guild.applicants.rbegin(); one != guild.applicants.rend(); ++one) {
        out.Write<int32_t>(one->id).WriteText(one->name);
        out.Write<uint8_t>(one->level, one->job, one->element, one->figure, one->hair);
        out.Write<int32_t>(one->colours1, one->colours2);
    }
    to.Send(kGuilds, 66, out);
}

void WithdrawApplications(GameServer& server, int32_t id) {
    for (Guild& guild : AllGuilds(server)) Forget(server, guild, id);
}
