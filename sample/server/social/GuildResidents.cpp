// The guilds of the town: two of residents, who take in whoever applies and say yes to every office, and the
// one that the rich account leads, where her deputy does so while she is away.
#include "client/base/types/GTransWordsFunc.h"
#include "sample/server/GameServer.h"
#include "sample/server/social/Guilds.h"

using namespace gTeamConst;
using namespace GTransWordsFunc;

namespace {

constexpr uint8_t kGuilds = 39, kChat = 2, kGuildChannel = 6, kYes = 1;
constexpr double kThinks = 1.5;            // seconds
constexpr int32_t kFirstAway = 9'000'001;  // the numbers of members who never come into the game

struct Founding {
    const char *name, *bulletin;
    int wins;                            // of the first member; the others have fewer
    std::vector<const char*> residents;  // the first one who isn't the chief is a deputy
    std::vector<const char*> away;
};
const Founding kOfResidents[] = {
    {"青禾同心會",
     "新來的先到井邊打個招呼。想進森林，就私聊“組隊”！",
     30,
     {"鐵山", "林風", "阿福", "海棠"},
     {"石頭", "春分", "阿笛", "穀雨"}},
    {"星湖釣友", "魚不咬鉤的時候，就看星星。", 24, {"墨白", "雲舒"}, {"白露", "小舟"}},
};
const Founding kOfRich{"金穗商會",
                       "有買有賣，大家發財。寶箱每周都要裝滿！",
                       6,
                       {"晚晴", "小桃", "青竹"},
                       {"算盤", "立夏", "阿秤"}};

struct Rich : GuildCard {};  // is prepared before the residents have moved in
struct Away {
    int32_t count = 0;
};

void AddAway(GameServer& server, Guild& guild, const PacketText& name) {
    const int n = server.State<Away>().count++;
    GuildCard card{.id = kFirstAway + n, .name = name};
    card.level = static_cast<uint8_t>(9 + n * 17 % 60);
    card.element = static_cast<uint8_t>(1 + n % 4);
    card.figure = static_cast<uint8_t>(3 + n % 2);
    card.hair = static_cast<uint8_t>(n / 2 % 4);
    card.colours1 += (n % 5 - 2) * 100'000 + (n / 5 % 5 - 2) * 10'000 + (n / 25 % 4 - 1) * 1'000;
    JoinGuild(server, guild, card);
}

void Found(GameServer& server, const GuildCard& chief, const Founding& founding) {
    Guild& guild = FoundGuild(server, chief, ToLocalStr(founding.name));
    guild.bulletin = ToLocalStr(founding.bulletin);
    for (const char* name : founding.residents)
        if (Visitor* one = server.Find(ToLocalStr(name)))
            JoinGuild(server, guild, GuildCard::Of(*one->character));
    if (guild.members.size() > 1) SetGuildRank(server, guild, guild.members[1].id, Org_SubChief);
    for (const char* name : founding.away) AddAway(server, guild, ToLocalStr(name));
    for (int n = 0; GuildMember & member : guild.members) {
        member.isNew = false;
        if (n > 0 || chief.wins == 0) member.earlierWins = founding.wins - n * founding.wins / 12;
        member.chestWins = ++n * 5 % 6;  // the chief has won five times today
        guild.chestWins += member.chestWins;
    }
}

void Start(GameServer& server) {
    for (const Founding& founding : kOfResidents)
        if (Visitor* chief = server.Find(ToLocalStr(founding.residents.front())))
            Found(server, GuildCard::Of(*chief->character), founding);
    Found(server, server.State<Rich>(), kOfRich);
}

template <uint8_t answerKind>
void Agree(Visitor& one, PacketReader& in) {
    one.After(kThinks, [asker = in.Read<int32_t>()](Visitor& resident) {
        resident.Ask(kGuilds, answerKind, PacketWriter().Write<int32_t>(asker).Write<uint8_t>(kYes));
    });
}

bool Leads(Visitor& one) { return GuildOf(one) && GuildOf(one)->Chief().id == one.Id(); }

// A deputy leaves it to the chief, unless he is away a minute later.
void TakeApplicants(Visitor& one, PacketReader&) {
    constexpr double kWaitsForChief = 60;
    if (!GuildOf(one) || GuildOf(one)->applicants.empty()) return;
    one.After(Leads(one) ? 2 * kThinks : kWaitsForChief, [](Visitor& resident) {
        const Guild* guild = GuildOf(resident);
        if (guild && MembersInGame(resident.server, *guild).front() == &resident)
            resident.Ask(kGuilds, 58, PacketWriter().Write<int32_t>(resident.Id()).Write<bool>(true));
    });
}

// The first resident of the guild answers a player.
void AnswerInChat(Visitor& one, PacketReader& in) {
    const Visitor* speaker = one.server.Find(in.Read<int32_t>());
    if (!speaker || speaker->IsResident() || !GuildOf(one)) return;
    const auto members = MembersInGame(one.server, *GuildOf(one));
    if (*std::ranges::find_if(members, &Visitor::IsResident) == &one)
        one.After(kThinks, [](Visitor& resident) {
            resident.Ask(kChat, kGuildChannel, Unicode_StrToChar("在呢，有事就喊我！"));
        });
}

void FoundByCommand(Visitor& one, CommandWords& words) {
    if (GuildOf(one)) throw std::runtime_error("he has a guild");
    FoundGuild(one.server, GuildCard::Of(*one.character), words.Text());
}

Guild& GuildOfNamed(Visitor& one, CommandWords& words) {
    Visitor* member = one.server.Find(words.Text());
    if (!member || !GuildOf(*member)) throw std::runtime_error("there is no such member of a guild");
    return *GuildOf(*member);
}

void JoinByCommand(Visitor& one, CommandWords& words) {
    if (!JoinGuild(one.server, GuildOfNamed(one, words), GuildCard::Of(*one.character)))
        throw std::runtime_error("he can't join");
}

void ApplyByCommand(Visitor& one, CommandWords& words) {
    one.Ask(kGuilds, 56, PacketWriter().Write<int32_t>(GuildOfNamed(one, words).serial, one.Id()));
}

void FillByCommand(Visitor& one, CommandWords&) {
    Guild* guild = GuildOf(one);
    if (!guild) throw std::runtime_error("he has no guild");
    FillGuild(one.server, *guild);
}

const On kStart{Hooks::Start, Start};
const On kRich{Hooks::PrepareRich,
               [](Visitor& one) { one.server.State<Rich>() = {GuildCard::Of(*one.character)}; },
               /*after the arena*/ 10};
const Reactions kReactions{{39, 3, Agree<3>},        {39, 18, Agree<14>},
                           {39, 19, Agree<13>},      {39, 61, TakeApplicants},  // the chief may have left
                           {39, 66, TakeApplicants}, {2, 6, AnswerInChat}};
// guild-found NAME, guild-join MEMBER, guild-apply MEMBER, guild-fill (up to 100 members)
const Commands kCommands{{"guild-found", FoundByCommand},
                         {"guild-join", JoinByCommand},
                         {"guild-apply", ApplyByCommand},
                         {"guild-fill", FillByCommand}};

}  // namespace

void FillGuild(GameServer& server, Guild& guild) {
    while (std::ssize(guild.members) < OrgMember_Max) {
        AddAway(server, guild, ToLocalStr("旅人" + std::to_string(guild.members.size())));
        if (guild.Count(Org_SubChief) < OrgSubChief_Max)
            SetGuildRank(server, guild, guild.members.back().id, Org_SubChief);
    }
}
