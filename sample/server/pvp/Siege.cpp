// The siege of the five states. A herald at the town's gate begins and ends it, and whoever joins fights the
// doubles of residents from other guilds. Tours: `siege-begin`, `siege-end`, `siege-score STATE POINTS`.
#include <algorithm>

#include "client/base/data/COrgOccupiedBattleData.h"
#include "client/base/types/GTransWordsFunc.h"
#include "sample/server/GameServer.h"
#include "sample/server/events/Events.h"
#include "sample/server/fight/Fights.h"
#include "sample/server/items/Things.h"
#include "sample/server/social/Guilds.h"
#include "sample/server/social/SocialChat.h"
#include "sample/server/social/SocialTeams.h"

using GTransWordsFunc::ToLocalStr;

namespace {

constexpr uint8_t kSiege = 187;
// States are numbered from 1. In the solo state the best single player decides the owner, and Join
// lets in nobody with a team.
constexpr int kStates = 5, kSoloState = 4, kSoloRanks = 10;
constexpr int kForWin = 10, kForLoss = 2, kLossesThatScore = 10;
constexpr double kFindingEnemies = 5;     // seconds
constexpr int32_t kFirstFar = 9'500'001;  // the number of a guild from far away, and of its only member
// The position is the chest's number less one, its bit in Share::chests and its index in
// GiveChest's conditions, so all three must keep the same order.
constexpr std::pair<uint16_t, int> kChests[] = {
    {33003, 3}, {36010, 1}, {34238, 5}};  // cakes, a fire stone, star dust
// The numbers go to the client in answer to Join, where 0 stands for no refusal.
enum Refusal : uint8_t {
    kNoGuild = 1,
    kNotBegun = 5,
    kBusy = 6,
    kMateIsBusy = 7,
    kNotNow = 12,
    kOnlyAlone = 15
};
constexpr uint8_t kCalledOff = 4;  // a notice

// What somebody has done in a state.
struct Share {
    // LetOthersScore fills the first four fields by position, so their order matters.
    int32_t id = 0, guild = 0;
    PacketText name, guildName;
    int score = 0, wins = 0, losses = 0;
    // One bit for each chest already taken: the first and the third together make 5.
    uint8_t chests = 0;
};
struct Province {
    std::map<int32_t, Share> shares;
    // 0 while nobody owns it. Numbers from kFirstFar on are guilds that FindGuild need not know.
    int32_t owner = 0;
    PacketText ownerName, chief;
};
struct War {
    bool runs = false;
    // Clients send back the version they hold, and SendScores compares for equality alone.
    // Whatever changes a score in a siege must raise it, or they keep the old lists.
    uint16_t version = 1;  // of all scores
    std::array<Province, kStates> states;
};
struct Waiting {  // of a team's leader
    // 0 when no fight is being sought. Wherever the timer is cancelled or has run out for good,
    // the whole struct is reset, so the team list is empty at the next Join.
    ServerClock::Timer timer = 0;
    std::vector<int32_t> team;  // who wait, himself first
};

// The number counts from 1, and at() throws for one outside 1 to 5, so handlers ask IsState first
// for numbers that a client sends.
Province& StateOf(GameServer& server, int state) { return server.State<War>().states.at(state - 1); }
bool IsState(int state) { return state >= 1 && state <= kStates; }
int32_t SerialOf(Visitor& one) { return GuildOf(one) ? GuildOf(one)->serial : 0; }
// The first test matters for those without a guild: their serial is 0, the same as the owner of a
// state that nobody holds.
bool Owns(Visitor& one, const Province& state) { return state.owner && state.owner == SerialOf(one); }

// Makes an empty share on first use, and brings name and guild up to date on each call. Merely
// looking at the states does this too; such shares have no score, and Ranked leaves them out.
Share& ShareOf(Visitor& one, int state) {
    Share& share = StateOf(one.server, state).shares[one.Id()];
    share.id = one.Id();
    share.name = one.character->name;
    share.guild = SerialOf(one);
    if (share.guild) share.guildName = GuildOf(one)->name;
    return share;
}

std::vector<Share> Ranked(const std::map<int32_t, Share>& shares) {
    std::vector<Share> list;
    for (const auto& [id, share] : shares)
        if (share.score) list.push_back(share);
    // The map runs by id and the sort is stable, so of two with equal scores the lower id comes
    // first.
    std::ranges::stable_sort(list, std::greater(), &Share::score);
    return list;
}

// Each bears the name of its best member.
std::vector<Share> RankedGuilds(const Province& state) {
    // Shares come best first, so the one that opens a guild's entry is its best member's, and the
    // others add their scores to it. With A 30, B 20 and B 20, guild B leads with 40, which is why
    // the sums are ranked again.
    std::map<int32_t, Share> guilds;
    for (const Share& share : Ranked(state.shares))
        if (const auto [sum, isNew] = guilds.emplace(share.guild, share); !isNew)
            sum->second.score += share.score;
    // Those without a guild have gathered under 0 and do not count as one.
    guilds.erase(0);
    return Ranked(guilds);
}

// --- The phases

// The members of the town's guilds, but for their chiefs, and some guilds from far away.
void LetOthersScore(GameServer& server) {
    constexpr std::pair<const char*, const char*> kFarGuilds[] = {{"北嶺獵戶", "雪松"},
                                                                  {"白帆商隊", "海生"},
                                                                  {"赤岩鐵衛", "炎山"},
                                                                  {"月下茶會", "清歡"},
                                                                  {"風車同盟", "麥浪"}};
    constexpr const char* kStrongest[kStates] = {"金穗商會", "青禾同心會", "星湖釣友", "北嶺獵戶",
                                                 "金穗商會"};
    for (int number = 0; Province & state : server.State<War>().states) {
        const PacketText strongest = ToLocalStr(kStrongest[number++]);
        // Players' shares go too, with their chests, so everybody starts a new siege from nothing.
        state.shares.clear();
        int lead = 60;
        const auto add = [&](Share share, int most) {
            share.score = 2 * server.Chance("siege").Roll(1, most);
            // The lead goes to the first member added of the favoured guild, and exchange leaves 0
            // for the next. That guild then has at least 62, while six members of another reach 60
            // at most, and a far guild 30.
            if (share.guildName == strongest) share.score += std::exchange(lead, 0);
            state.shares[share.id] = share;
        };
        // Starts at 1 to pass over the first member and stops after six. Members who are in the
        // world as real players get nothing here, for they score by fighting.
        for (const Guild& guild : AllGuilds(server))
            for (size_t n = 1; n < std::min<size_t>(guild.members.size(), 7); ++n)
                if (const Visitor* one = server.Find(guild.members[n].id); !one || one->IsResident())
                    add({guild.members[n].id, guild.serial, guild.members[n].name, guild.name}, 5);
        for (int32_t id = kFirstFar; const auto& [guild, chief] : kFarGuilds) {
            add({id, id, ToLocalStr(chief), ToLocalStr(guild)}, 15);
            ++id;
        }
    }
}

void GiveStatesToTheBest(GameServer& server) {
    for (int number = 0; Province & state : server.State<War>().states) {
        // The number is raised before the test and so counts from 1, as kSoloState does.
        const auto best = ++number == kSoloState ? Ranked(state.shares) : RankedGuilds(state);
        // With no scores at all, the state stays with the owner it had.
        if (best.empty()) continue;
        state.owner = best[0].guild;
        state.ownerName = best[0].guildName;
        // The best member stands in as chief until RenewOwner puts the real one there. A far guild
        // keeps this name, that of its only member.
        state.chief = best[0].name;
    }
}

// Guilds change their chiefs, and end.
void RenewOwner(GameServer& server, Province& state) {
    // There are three cases: a guild that still exists gives its present chief, one that has ended
    // loses the state, and one from far away is left alone. The last needs the serials of real
    // guilds to stay below kFirstFar.
    if (const Guild* guild = FindGuild(server, state.owner))
        state.chief = guild->Chief().name;
    else if (state.owner < kFirstFar)
        state.owner = 0, state.ownerName = state.chief = {};
}

void SendStates(Visitor& to, bool open) {
    PacketWriter out;
    out.Write<uint8_t>(kStates).Write<bool>(open);
    for (int state = 1; state <= kStates; ++state) {
        const Share& share = ShareOf(to, state);
        out.Write<uint8_t>(share.chests).Write<uint16_t>(share.score, share.wins, share.losses);
    }
    out.Write<uint16_t>(1);
    for (int number = 0; Province & state : to.server.State<War>().states) {
        // Done just before writing, so that a new chief or an ended guild shows at once.
        RenewOwner(to.server, state);
        out.Write<uint8_t>(++number)
            .Write<uint32_t>(state.owner)
            .WriteText(state.ownerName)
            .WriteText(state.chief);
    }
    to.Send(kSiege, 1, out);
}

void SetPhase(GameServer& server, bool runs) {
    War& war = server.State<War>();
    // A second beginning while the siege runs stops here; otherwise it would wipe the scores. The
    // same holds for a second end.
    if (std::exchange(war.runs, runs) == runs) return;
    ++war.version;
    runs ? LetOthersScore(server) : GiveStatesToTheBest(server);
    for (Visitor* one : server.Players()) {
        // Runs for residents too, and for those who do not wait, whose timer is 0. No fight sought
        // in one phase may start in the next.
        server.clock.Cancel(std::exchange(one->State<Waiting>(), {}).timer);
        if (one->IsResident()) continue;
        one->Send(kSiege, 6, PacketWriter().Write<bool>(runs));
        if (!runs) one->Send(kSiege, 11);
        SendStates(*one, false);
    }
}

void Enter(Visitor& one) {
    if (one.IsResident()) return;
    one.Send(kSiege, 12, PacketWriter().Write<bool>(true));
    if (one.server.State<War>().runs) one.Send(kSiege, 6, PacketWriter().Write<bool>(true));
    SendStates(one, false);
}

// --- Scores, chests and making

void SendScores(Visitor& one, PacketReader& in) {
    const int number = in.Read<uint8_t>();
    if (!IsState(number)) return;
    const Province& state = StateOf(one.server, number);
    const uint16_t version = one.server.State<War>().version;
    auto players = Ranked(state.shares);
    // The solo state gets this list of single players in addition to the usual message below, not
    // in its place.
    if (number == kSoloState) {
        PacketWriter out;
        const int count = std::min<int>(static_cast<int>(players.size()), kSoloRanks);
        out.Write<uint8_t>(number, count);
        for (int i = 0; i < count; ++i) out.WriteText(players[i].name).Write<int32_t>(players[i].score);
        one.Send(kSiege, 14, out);
    }
    PacketWriter out;
    out.Write<uint16_t>(version).Write<uint8_t>(number);
    // A client that holds the current version gets just version and state back. One version serves
    // all five states, so a score in any of them makes the next answer a full one.
    if (in.Read<uint16_t>() == version) return one.Send(kSiege, 2, out);
    const auto guilds = RankedGuilds(state);
    out.Write<uint8_t>(guilds.size());
    for (const Share& guild : guilds)
        out.Write<uint32_t>(guild.guild).Write<uint16_t>(guild.score).WriteText(guild.guildName);
    // Somebody without a guild finds nothing, as RankedGuilds has removed serial 0.
    const auto mine = std::ranges::find(guilds, SerialOf(one), &Share::guild);
    out.Write<bool>(mine != guilds.end());
    if (mine != guilds.end())
        out.Write<uint16_t>(mine - guilds.begin() + 1, mine->score).WriteText(mine->guildName);
    // Erasing keeps the order, so the members of his own guild still stand best first.
    std::erase_if(players, [&](const Share& player) { return player.guild != SerialOf(one); });
    out.Write<uint8_t>(players.size());
    for (const Share& member : players)
        out.Write<int32_t>(member.id).Write<uint16_t>(member.score).WriteText(member.name);
    one.Send(kSiege, 2, out);
}

void GiveChest(Visitor& one, PacketReader& in) {
    const int state = in.Read<uint8_t>(), chest = in.Read<uint8_t>() - 1;
    // Chests are given between sieges, when owners are settled. The client counts them from 1, so
    // a 0 becomes -1 and is refused.
    if (!IsState(state) || chest < 0 || chest >= std::ssize(kChests) || one.server.State<War>().runs) return;
    Share& share = ShareOf(one, state);
    const bool earned[] = {share.score >= (state == kSoloState ? 30 : 10),
                           share.score > 0 && Owns(one, StateOf(one.server, state)), share.score >= 70};
    // Give comes last, after the tests for earned and not yet taken, and the bit is set only when
    // it succeeds. A chest that could not be given can be asked for again.
    if (earned[chest] && !(share.chests >> chest & 1) &&
        Give(one, kChests[chest].first, kChests[chest].second))
        share.chests |= static_cast<uint8_t>(1 << chest);
    // Sent after a refusal as well, with the chests as they stand.
    one.Send(kSiege, 7, PacketWriter().Write<uint8_t>(state, share.chests));
}

// That of this server's database, as its clients have it.
const std::vector<CMakingInfo>& MakingListOf(GameServer& server, int state) {
    auto& table = server.files.Table<COrgOccupiedBattleData>();
    // Server 1203 looks for the table's file name followed by 12.txt. Without such a file the
    // table stays as it is.
    if (const auto own =
            server.files.Data(table.DataFileName() + std::to_string(server.number / 100) + ".txt"))
        table.LoadDataFromTextResourceForSpecificDBData(std::string(own->begin(), own->end()));
    return table.GetOne(state);
}

// What it costs is gone also when it fails.
bool Make(Visitor& one, int state, int entry) {
    const War& war = one.server.State<War>();
    const auto& list = MakingListOf(one.server, state);
    if (war.runs || !IsState(state) || entry < 1 || entry > std::ssize(list)) return false;
    const bool owns = Owns(one, StateOf(one.server, state));
    const auto owned = std::ranges::count(war.states, SerialOf(one), &Province::owner);
    // An owner's terms depend on how many states his guild holds: with two, he makes things in
    // either of them on the terms for 2, and in any other state on those for 0.
    const CMakingInfo terms = list[entry - 1].ForOwnerOf(owns ? static_cast<int>(owned) : 0);
    const auto lacks = [&](const rMakingMaterial& need) { return CountOf(one, need.MID) < need.MQuant; };
    // The tests that take nothing come first and TakeGold last, so whoever is refused for want of
    // material or room keeps his gold.
    if ((terms.IsOrgItem == 1 && !owns) || std::ranges::any_of(terms.Materials(), lacks) ||
        !HasRoomFor(one, terms.MakingID, terms.MakingQuant) || !TakeGold(one, terms.MakingCost))
        return false;
    for (const rMakingMaterial& need : terms.Materials()) Take(one, need.MID, need.MQuant);
    // The chance is drawn once gold and materials are gone, and Give runs only if it succeeds.
    return one.server.Chance("siege").Percent(terms.MakingRate) &&
           Give(one, terms.MakingID, terms.MakingQuant);
}

void AnswerMaking(Visitor& one, PacketReader& in) {
    const auto state = in.Read<uint8_t>(), entry = in.Read<uint8_t>();
    const bool made = Make(one, state, entry);
    one.Send(kSiege, 3, PacketWriter().Write<uint8_t>(state, entry).Write<bool>(made));
}

// --- Fights

void SendToTeam(Visitor& one, uint8_t kind, const PacketText& fields) {
    for (Visitor* mate : TeamOf(one)) mate->Send(kSiege, kind, fields);
}

// As many as the team has, and as near to its leader's level as can be.
std::vector<Fighter> EnemiesOf(Visitor& leader) {
    auto others = leader.server.Players();
    std::erase_if(others, [&](Visitor* one) {
        return !one->IsResident() || !SerialOf(*one) || SerialOf(*one) == SerialOf(leader);
    });
    // For a leader of level 40, residents of 38, 45 and 41 come in the order 41, 38, 45.
    std::ranges::stable_sort(
        others, {}, [&](Visitor* one) { return std::abs(one->character->level - leader.character->level); });
    std::vector<Fighter> enemies;
    // Where fewer residents fit than the team has members, there are fewer enemies.
    for (size_t n = 0; n < std::min(others.size(), TeamOf(leader).size()); ++n)
        enemies.push_back(Fighter::Of(*others[n]));
    return enemies;
}

void CountFight(Visitor& one, int state, bool won) {
    War& war = one.server.State<War>();
    // The siege can end while a fight goes on; its result then leaves the shares alone.
    if (!war.runs) return SayInChat(one, "攻城戰已經結束，這一場不計分。");
    Share& share = ShareOf(one, state);
    ++(won ? share.wins : share.losses);
    // The loss is counted before this test, so the tenth still brings 2 points and the eleventh
    // none. Losses give 20 points at most.
    share.score += won ? kForWin : share.losses <= kLossesThatScore ? kForLoss : 0;
    ++war.version;
    one.Send(kSiege, 8,
             PacketWriter().Write<uint8_t>(won ? 1 : 2, state).Write<uint16_t>(share.wins, share.losses));
}

void Begin(Visitor& leader, int state, bool waits);

void BeginIn(Visitor& leader, double seconds, int state, bool waits = false) {
    // The timer is kept with the leader, where StopWaiting, CheckTeam and SetPhase find it to
    // cancel.
    leader.State<Waiting>().timer = leader.After(seconds, [=](Visitor& one) { Begin(one, state, waits); });
}

// Once all have finished their talks.
void Begin(Visitor& leader, int state, bool waits) {
    // While somebody is still busy talking, this tries again every second, with waits set from the
    // second try on.
    if (MustWait(TeamOf(leader), waits)) return BeginIn(leader, 1, state, true);
    // Cleared before the fight starts, so that a change of the team from here on no longer counts
    // as an end of waiting.
    leader.State<Waiting>() = {};
    SendToTeam(leader, 9, PacketWriter().Write<uint8_t>(state));
    const FightPlan plan{.enemies = EnemiesOf(leader),
                         .ground = FightGround::Castle,
                         .field = E_FWSType::FWS_StateBattle,
                         .mayJoin = false,
                         .rewards = false,
                         .harms = false,
                         .done = [state](Visitor& one, const FightOutcome& outcome) {
                             // Any result other than a win counts as a loss.
                             CountFight(one, state, outcome.result == FightOutcome::Won);
                         }};
    if (!StartFight(leader, plan)) SendToTeam(leader, 10, PacketWriter().Write<uint8_t>(kCalledOff, 0));
}

void Join(Visitor& one, PacketReader& in) {
    const int state = in.Read<uint8_t>();
    const auto team = TeamOf(one);
    const auto isStranger = [&](Visitor* mate) {
        return !SerialOf(*mate) || SerialOf(*mate) != SerialOf(one);
    };
    // The first reason that applies is the one sent. The leader stands first in the team, so only
    // he can ask, and not again while his timer runs.
    const int refusal = !one.server.State<War>().runs                                      ? kNotBegun
                        : !IsState(state) || team[0] != &one || one.State<Waiting>().timer ? kNotNow
                        : std::ranges::any_of(team, isStranger)                            ? kNoGuild
                        : state == kSoloState && team.size() > 1                           ? kOnlyAlone
                        : !CanFight(one)                                                   ? kBusy
                        : !std::ranges::all_of(team, [](Visitor* mate) { return CanFight(*mate); })
                            ? kMateIsBusy
                            : 0;
    const PacketText answer = PacketWriter().Write<uint8_t>(state, refusal);
    // A refusal goes to the one who asked, a consent to the whole team.
    if (refusal) return one.Send(kSiege, 4, answer);
    SendToTeam(one, 4, answer);
    BeginIn(one, kFindingEnemies, state);
    // Appends in the team's order, which CheckTeam later compares one by one.
    std::ranges::transform(team, std::back_inserter(one.State<Waiting>().team), &Visitor::Id);
}

// A member who stops waiting leaves the team, too: it would take him along.
void StopWaiting(Visitor& one) {
    // Sent while he is still in the team, so that he and his mates all hear it.
    SendToTeam(one, 5, PacketWriter().Write<int32_t>(one.Id()));
    one.server.clock.Cancel(std::exchange(one.State<Waiting>(), {}).timer);
    // For the leader himself this is the record just emptied, so its timer is 0 and he stays in
    // his team.
    Waiting& others = LeaderOf(one).State<Waiting>();
    // He must be off this list before LeaveTeam, or CheckTeam would find it different from the
    // team and end the waiting for the others.
    std::erase(others.team, one.Id());
    if (others.timer) LeaveTeam(one);
}

// Nobody waits any longer when the team has changed in another way.
void CheckTeam(Visitor& leader) {
    // A copy, because the leader's record is cleared before the loop below goes through the list.
    const Waiting waiting = leader.State<Waiting>();
    if (!waiting.timer || std::ranges::equal(waiting.team, TeamOf(leader), {}, {}, &Visitor::Id)) return;
    leader.server.clock.Cancel(waiting.timer);
    leader.State<Waiting>() = {};
    // Goes by the remembered ids rather than the present team, so those who have just left are
    // told as well, if they can still be found.
    for (const int32_t id : waiting.team)
        if (Visitor* one = leader.server.Find(id))
            one->Send(kSiege, 5, PacketWriter().Write<int32_t>(leader.Id()));
}

void SetScore(Visitor& one, CommandWords& words) {
    // The first number is the state and the second the points, so these two lines must keep their
    // order.
    Share& share = ShareOf(one, words.Number());
    share.score = words.Number();
    ++one.server.State<War>().version;
}

template <bool runs>
Then BlowTheHorn(Visitor& one, CommandWords&) {
    SetPhase(one.server, runs);
    return Then::GoOn;
}

// Plays one siege through without fights, so that states have owners and scores from the start
// while no siege runs.
const On kStart{Hooks::Start,
                [](GameServer& server) {
                    LetOthersScore(server);
                    GiveStatesToTheBest(server);
                },
                /*order=*/10};
const On kEnter{Hooks::EnterGame, Enter};
const On kLeave{Hooks::LeaveGame,
                [](Visitor& one) {
                    // The leader's timer tells whether the team waits, whoever of them leaves.
                    // Without this test a team that seeks no fight would be told of an end to its
                    // waiting.
                    if (LeaderOf(one).State<Waiting>().timer) StopWaiting(one);
                },
                /*order=*/-1};  // his team still hears it
const On kTeam{Hooks::TeamChanged, CheckTeam};
const Answers kAnswers{{187, 1, [](Visitor& one, PacketReader&) { SendStates(one, true); }},
                       {187, 2, SendScores},
                       {187, 3, AnswerMaking},
                       {187, 4, Join},
                       {187, 5, [](Visitor& one, PacketReader&) { StopWaiting(one); }},
                       {187, 7, GiveChest},
                       {187, 13, Ignore}};
const EventActions kActions{{"siege-begin", BlowTheHorn<true>}, {"siege-end", BlowTheHorn<false>}};
const EventTests kTests{
    {"siege-on", [](Visitor& one, CommandWords&) { return one.server.State<War>().runs; }}};
const Commands kCommands{{"siege-begin", [](Visitor& one, CommandWords&) { SetPhase(one.server, true); }},
                         {"siege-end", [](Visitor& one, CommandWords&) { SetPhase(one.server, false); }},
                         {"siege-score", SetScore}};

}  // namespace
