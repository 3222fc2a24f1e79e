// The guild chest. A week begins on Thursday;
// wins count for five days, and the last two are for taking the reward.
#include <algorithm>
#include <cmath>

#include "sample/server/GameServer.h"
#include "sample/server/items/Things.h"
#include "sample/server/pvp/Arena.h"
#include "sample/server/social/Guilds.h"

using namespace gTeamConst;

namespace {

constexpr uint8_t kGuilds = 39;
// Ascending totals of guild wins, so LevelOf can count those reached, and their number, three, is
// the highest level.
constexpr int kWinsForLevel[] = {10, 30, 60};
constexpr int kLastDayToCollect = 5, kHoursOfWeek = 7 * 24;
constexpr uint16_t kReward = 33003;
constexpr int kRewardsForLevel = 2;

struct Week {
    int64_t hoursTold = 0;
};

// Whole hours since the midnight that opens a Thursday, so weeks divide evenly by 168. A date of
// 12.5 gives 7.5 * 24 = 180 hours: week 1, hour 12.
int64_t HoursOf(GameServer& server) {
    constexpr int kFirstThursday = 5;  // of the calendar
    return static_cast<int64_t>(std::floor((server.clock.Date() - kFirstThursday) * 24));
}
// Days run from 1 to 7: hour 130 gives 130 / 24 + 1 = day 6, and hour 180 is 12 hours into its
// week, so day 1.
int DayOf(GameServer& server) { return static_cast<int>(HoursOf(server) % kHoursOfWeek / 24 + 1); }
PacketText Time(GameServer& server) {
    return PacketWriter().Write<uint8_t>(DayOf(server), HoursOf(server) % 24);
}

// Reaching a threshold exactly is enough: 9 wins give level 0, 30 give 2, and 60 or more give 3.
int LevelOf(const Guild& guild) {
    return static_cast<int>(
        std::ranges::count_if(kWinsForLevel, [&](int wins) { return guild.chestWins >= wins; }));
}

// Wins stop counting after day 5, or as soon as the guild reaches level 3. AddGuildWin and
// TakeChest both ask here, so the chest opens at the moment it stops filling.
bool IsCollecting(GameServer& server, const Guild& guild) {
    return DayOf(server) <= kLastDayToCollect && LevelOf(guild) < std::ssize(kWinsForLevel);
}

void Tick(GameServer& server) {
    const int64_t now = HoursOf(server), before = std::exchange(server.State<Week>().hoursTold, now);
    if (now == before) return;
    // Comparing week numbers, not looking for hour 0, notices the new week even if ticks were
    // missed around midnight.
    const bool isNewWeek = now / kHoursOfWeek != before / kHoursOfWeek;
    for (Guild& guild : AllGuilds(server)) {
        SendToGuild(server, guild, isNewWeek ? 74 : 75, Time(server));
        if (!isNewWeek) continue;
        guild.chestWins = 0;
        for (GuildMember& member : guild.members) {
            member.chestWins = 0;
            member.isNew = member.hasTakenChest = false;
        }
        // SendGuildChest lists the wins of the whole guild, so it has to wait until the last
        // member is reset.
        for (Visitor* member : MembersInGame(server, guild)) SendGuildChest(*member, guild);
    }
}

void TakeChest(Visitor& one, PacketReader&) {
    constexpr uint8_t kIsTaken = 6, kNotNow = 7, kBagIsFull = 25;
    Guild* guild = GuildOf(one);
    if (!guild) return;
    GuildMember& member = *guild->Find(one.Id());
    // Two pieces a level: 35 guild wins are level 2, so 4 pieces. The member must also have won at
    // least once himself.
    const int count = kRewardsForLevel * LevelOf(*guild);
    if (member.hasTakenChest || member.isNew || member.chestWins == 0 || count == 0 ||
        IsCollecting(one.server, *guild))
        return one.Send(kGuilds, 29,
                        PacketWriter().Write<uint8_t>(member.hasTakenChest ? kIsTaken : kNotNow));
    // The chest is marked as taken after Give succeeds, so a member with a full bag can make room
    // and ask again.
    if (!Give(one, kReward, count)) return one.Send(kGuilds, 15, PacketWriter().Write<uint8_t>(kBagIsFull));
    member.hasTakenChest = true;
    one.Send(kGuilds, 73, PacketWriter().Write<uint8_t>(1));
    one.Send(kGuilds, 76, PacketWriter().Write<uint8_t>(1).Write<uint16_t>(kReward).Write<uint8_t>(count));
}

const On kStart{Hooks::Start, [](GameServer& server) {
                    // Without this the first tick would compare with hour 0, take the difference
                    // for a new week and wipe the wins.
                    server.State<Week>().hoursTold = HoursOf(server);
                    server.clock.Every(60, [&server] { Tick(server); });
                }};
const Answers kAnswers{{39, 60, TakeChest}};
const Commands kCommands{
    {"guild-win", [](Visitor& one, CommandWords& words) { AddGuildWin(one, words.Number(1)); }}};

}  // namespace

int ArenaWinsOf(Visitor& one) {
    Guild* guild = GuildOf(one);
    return one.character->State<ArenaRecord>().wins + (guild ? guild->Find(one.Id())->earlierWins : 0);
}

int ArenaWinsOf(GameServer& server, const GuildMember& member) {
    Visitor* one = server.Find(member.id);
    // For somebody away, the wins on his card date from its last refresh.
    return one ? ArenaWinsOf(*one) : member.earlierWins + member.wins;
}

int ArenaWinsOf(GameServer& server, const Guild& guild) {
    int wins = 0;
    for (const GuildMember& member : guild.members) wins += ArenaWinsOf(server, member);
    return wins;
}

void AddGuildWin(Visitor& one, int wins) {
    Guild* guild = GuildOf(one);
    if (!guild) return;
    GuildMember& member = *guild->Find(one.Id());
    if (member.isNew || !IsCollecting(one.server, *guild)) return;
    // The guild's total is kept on its own: LeaveGuild removes a member without lowering it.
    member.chestWins += wins;
    guild->chestWins += wins;
    PacketWriter out = PacketWriter().Write<int32_t>(member.id).Write<uint16_t>(member.chestWins);
    SendToGuild(one.server, *guild, 71, out.Write<int32_t>(guild->chestWins).WriteBytes(Time(one.server)));
}

void SendGuildChest(Visitor& to, Guild& guild) {
    PacketWriter out, flags;
    out.Write<uint8_t>(std::size(kWinsForLevel));
    for (const int wins : kWinsForLevel) out.Write<uint16_t>(wins);
    out.Write<int32_t>(guild.chestWins);
    for (const GuildRank rank : {Org_Chief, Org_SubChief, Org_Staff}) {
        out.Write<uint8_t>(guild.Count(rank));
        flags.Write<uint8_t>(guild.Count(rank));
        for (const GuildMember& member : guild.members) {
            if (member.rank != rank) continue;
            out.Write<int32_t>(member.id).Write<uint16_t>(member.chestWins);
            // The flags are appended after the time and carry no ids, so they must follow the same
            // order as the members above.
            flags.Write<bool>(member.isNew);
        }
    }
    to.Send(kGuilds, 72, out.WriteBytes(Time(to.server)).WriteBytes(flags));
    // The receiver must belong to this guild, since Find gives null for others.
    to.Send(kGuilds, 73, PacketWriter().Write<bool>(guild.Find(to.Id())->hasTakenChest));
}
