// Dungeons: a party opens one, starts it, and has a copy of its scene until its minutes are over. What
// happens in there stands in events/dungeon.txt.
#include "sample/server/pvp/Dungeons.h"

#include "client/base/data/CSceneDataManager.h"
#include "client/base/types/GTransWordsFunc.h"
#include "sample/server/Fields.h"
#include "sample/server/GameServer.h"
#include "sample/server/events/EventRules.h"
#include "sample/server/events/Events.h"
#include "sample/server/fight/Fight.h"
#include "sample/server/fight/Fights.h"
#include "sample/server/pvp/Adventurers.h"
#include "sample/server/social/Guilds.h"
#include "sample/server/social/SocialTeams.h"

namespace {

// Runs dungeons under message type 85, from a waiting party to the closing of its scene copy.
// Create or SendList opens a Dungeon, Join admits members, and Start sets its timer; a nonzero
// clock is what tells running from waiting in all of this code. While it runs, fights report to
// NoteFallen and then to CountBeaten, which ticks off the targets, and Tick counts down the
// minutes until Close. DungeonOf finds the dungeon that somebody belongs to, Around the one whose
// scene he stands in, and the two can differ.
constexpr uint8_t kType = 85;
constexpr int kFirstCopy = 61501, kCopies = 10, kPerPage = 4, kMinutesToLeave = 10, kLastMinutes = 5;
constexpr uint16_t kOutside[] = {105, 540, 440};

enum Told : uint8_t {
    kList = 1,
    kResult,
    kJoinResult,
    kDetail,
    kStatus,
    kMembers,
    kJoined,
    kOpened,
    kTime,
    kKills,
    kClosed,
    kLeft,
    kRunning
};
// Join sends kLevelTooLow, kCooperates and kFailed as well, mixed with JoinResult, so their values
// must stay apart from the ones there.
enum Result : uint8_t {
    kCreated,
    kNoCopyFree,
    kLevelTooLow,
    kWon = 4,
    kOpenerLeft = 8,
    kTimeIsUp,
    kCooperates = 14,
    kFailed = 255
};
enum JoinResult : uint8_t { kWelcome, kFull, kHasBegun = 3, kCalledOff };
enum Status : uint8_t { kBelongs = 1, kHasLeft, kStarted, kWasRemoved };

// Used twice: residents wait this long before they count a win, and a fallen enemy can't be fought
// again within this time.
constexpr double kPlayersAreBack = 8;  // seconds after the end of a fight

struct Target {
    uint16_t npc;
    int need, done = 0;
    // Starts 8 seconds before zero, so fellAt + kPlayersAreBack is 0 and a target that never fell
    // isn't taken for one that just did.
    double fellAt = -kPlayersAreBack;

    bool FallsIn(const FightOutcome& outcome) const {
        // The whole number has to fall in one won fight. For {12004, 3}, two beaten give 2 >= 3,
        // which is false, and they aren't carried over to the next fight.
        return outcome.result == FightOutcome::Won && std::ranges::count(outcome.beaten, npc) >= need;
    }
};

struct Dungeon {
    uint16_t scene;
    int32_t opener;
    PacketText message;
    // In the order of joining. Whoever logs out of a running dungeon stays in here, so an id may
    // have no visitor.
    std::vector<int32_t> members;
    // Clients get the position as the row number, and row 0 has messages of its own in TellTargets
    // and CountBeaten, so the order can't be changed freely.
    std::vector<Target> targets{{12005, 1}, {12004, 3}, {12003, 1}};  // the last enemy first
    std::set<int32_t> rewarded;
    // 0 while the party waits. Start sets it and Close cancels it.
    ServerClock::Timer clock = 0;  // while it runs
    int minutes = 0;

    bool IsWon() const {
        return std::ranges::all_of(targets, [](const Target& each) { return each.done >= each.need; });
    }
};

std::list<Dungeon>& All(GameServer& server) { return server.State<std::list<Dungeon>>(); }
const COneSceneData& SceneOf(GameServer& server, int scene) {
    return server.Table<CSceneDataManager>().FindOne(scene);
}

Dungeon* Find(GameServer& server, int scene) {
    const auto found = std::ranges::find(All(server), scene, &Dungeon::scene);
    return found == All(server).end() ? nullptr : &*found;
}

Dungeon* DungeonOf(Visitor& one) {
    for (Dungeon& dungeon : All(one.server))
        if (std::ranges::count(dungeon.members, one.Id())) return &dungeon;
    return nullptr;
}

Dungeon* Around(Visitor& one) { return Find(one.server, one.character->scene); }

std::vector<Visitor*> MembersOf(GameServer& server, const Dungeon& dungeon) {
    std::vector<Visitor*> members;
    for (const int32_t id : dungeon.members)
        if (Visitor* member = server.Find(id)) members.push_back(member);
    return members;
}

void Tell(GameServer& server, const Dungeon& dungeon, Told what, const PacketText& fields) {
    for (Visitor* member : MembersOf(server, dungeon)) member->Send(kType, what, fields);
}

void PutOutside(Visitor& one) {
    Character& at = *one.character;
    std::tie(at.scene, at.x, at.y) = std::tie(kOutside[0], kOutside[1], kOutside[2]);
}

// --- The list

std::vector<const Dungeon*> Waiting(GameServer& server) {
    std::vector<const Dungeon*> waiting;
    for (const Dungeon& dungeon : All(server))
        if (!dungeon.clock) waiting.push_back(&dungeon);
    return waiting;
}

int Pages(GameServer& server) {
    // Rounded up and never 0: 5 waiting give (5 + 3) / 4 = 2.
    return std::max<int>(1, static_cast<int>(Waiting(server).size() + kPerPage - 1) / kPerPage);
}

// The opener must be in the game. That holds for waiting dungeons, which close when he leaves, and
// those are the ones listed.
PacketText Listed(GameServer& server, const Dungeon& dungeon) {
    const Guild* guild = GuildOf(server, dungeon.opener);
    return PacketWriter()
        .Write<uint16_t>(dungeon.scene)
        .WriteText(server.Find(dungeon.opener)->character->name)
        .WriteText(dungeon.message)
        .Write<uint8_t>(dungeon.members.size())
        .WriteText(guild ? guild->name : PacketText());
}

PacketText RunningCount(GameServer& server) {
    return PacketWriter().Write<uint16_t>(All(server).size() - Waiting(server).size());
}

void SendPage(Visitor& to, int page) {
    const auto waiting = Waiting(to.server);
    page = std::clamp(page, 1, Pages(to.server));
    // With 6 waiting, page 2 starts at 4 and has min(4, 6 - 4) = 2 entries. As page has been
    // clamped, first can't lie beyond the end.
    const int first = (page - 1) * kPerPage,
              count = std::min<int>(kPerPage, static_cast<int>(waiting.size()) - first);
    PacketWriter out = ByteFields(Pages(to.server), page, count);
    for (int i = 0; i < count; ++i) out.WriteBytes(Listed(to.server, *waiting[first + i]));
    to.Send(kType, kList, out);
    to.Send(kType, kRunning, RunningCount(to.server));
}

void SendDetail(Visitor& to, PacketReader& in) {
    const Dungeon* dungeon = Find(to.server, in.Read<uint16_t>());
    if (!dungeon || dungeon->clock)
        return to.Send(kType, kJoinResult, ByteFields(dungeon ? kHasBegun : kCalledOff));
    // This count fits the rows below because whoever logs out loses his place in a waiting
    // dungeon.
    PacketWriter out = PacketWriter().Write<uint16_t>(dungeon->scene).Write<uint8_t>(dungeon->members.size());
    for (Visitor* member : MembersOf(to.server, *dungeon))
        out.WriteText(member->character->name).Write<int32_t>(member->Id());
    to.Send(kType, kDetail, out);
}

void SendMembers(Visitor& to) {
    const Dungeon* dungeon = DungeonOf(to);
    if (!dungeon) return;
    PacketWriter out = ByteFields(0, 0, 0, dungeon->members.size());
    for (const int32_t id : dungeon->members) out.Write<int32_t>(id);
    to.Send(kType, kMembers, out);
}

// --- Coming and going

PacketText Belonging(const Dungeon& dungeon) {
    return ByteFields(kBelongs, dungeon.clock ? 2 : 1)
        .Write<uint16_t>(dungeon.scene)
        .Write<uint8_t>(dungeon.members.size())
        .WriteText({})
        .Write<int32_t>(dungeon.opener);
}

void Admit(Dungeon& dungeon, Visitor& one) {
    // Has to come before the messages: SendMembers finds the dungeon through this entry, and the
    // number sent to everybody includes the new member.
    dungeon.members.push_back(one.Id());
    one.Send(kType, kStatus, Belonging(dungeon));
    SendMembers(one);
    one.server.SendToAll(
        kType, kJoined,
        ByteFields(0, dungeon.members.size()).Write<int32_t>(one.Id()).Write<uint16_t>(dungeon.scene));
}

// Null when all copies of that template are taken.
Dungeon* Open(Visitor& opener, size_t index, PacketText message) {
    GameServer& server = opener.server;
    for (int copy = 0; copy < kCopies; ++copy) {
        // Template 2, copy 3 is 61501 + 2 * 10 + 3 = 61524. kEvents turns the number back into the
        // template.
        const auto scene = static_cast<uint16_t>(kFirstCopy + index * kCopies + copy);
        if (Find(server, scene)) continue;
        Dungeon& dungeon = All(server).emplace_back(Dungeon{scene, opener.Id(), std::move(message)});
        // The opener is admitted before the announcement, so that Listed counts him.
        Admit(dungeon, opener);
        server.SendToAll(kType, kOpened, ByteFields(Pages(server)).WriteBytes(Listed(server, dungeon)));
        return &dungeon;
    }
    return nullptr;
}

// Takes out one person and leaves the dungeon standing; Leave and Close decide about its end. Only
// somebody who is in its scene gets moved.
void Release(Dungeon& dungeon, Visitor& one, Status why) {
    std::erase(dungeon.members, one.Id());
    one.Send(kType, kStatus, ByteFields(why));
    DismissAdventurer(one);
    if (one.character->scene == dungeon.scene) one.MoveTo(kOutside[0], kOutside[1], kOutside[2]);
}

// The order matters. The result is told while there are members to hear it, and the timer is
// cancelled before the entry goes, because Tick uses what Find returns without testing it. The
// reference is dead on return.
void Close(GameServer& server, Dungeon& dungeon, Result why) {
    Tell(server, dungeon, kResult, ByteFields(why));
    for (Visitor* member : MembersOf(server, dungeon)) Release(dungeon, *member, kHasLeft);
    // For a running dungeon, Start has sent kClosed already, with 1 instead of 2.
    if (!dungeon.clock) server.SendToAll(kType, kClosed, ByteFields(2).Write<uint16_t>(dungeon.scene));
    server.clock.Cancel(dungeon.clock);
    All(server).remove_if([&](const Dungeon& each) { return &each == &dungeon; });
}

void Leave(Visitor& one, Status why) {
    Dungeon* dungeon = DungeonOf(one);
    if (!dungeon) return;
    const bool opened = dungeon->opener == one.Id();
    Release(*dungeon, one, why);
    const auto isResident = [&](int32_t id) {
        const Visitor* member = one.server.Find(id);  // nobody while a player is out of the game
        return member && member->IsResident();
    };
    // A waiting dungeon ends with its opener. A running one goes on without him until only
    // residents are left. A player who has logged out isn't found, so he doesn't pass for a
    // resident and keeps it open for his return. An empty party passes all_of, so that closes too.
    if (dungeon->clock ? std::ranges::all_of(dungeon->members, isResident) : opened)
        return Close(one.server, *dungeon, kOpenerLeft);
    one.server.SendToAll(kType, kLeft,
                         ByteFields(dungeon->members.size())
                             .Write<int32_t>(one.Id())
                             .Write<uint16_t>(dungeon->scene)
                             .Write<bool>(opened));
}

void Expel(Visitor& opener, PacketReader& in) {
    const Dungeon* dungeon = Find(opener.server, in.Read<uint16_t>());
    Visitor* member = opener.server.Find(in.Read<int32_t>());
    // The opener can't expel himself, since Leave would then close the whole dungeon. Once it
    // runs, nobody can be expelled.
    if (dungeon && !dungeon->clock && dungeon->opener == opener.Id() && member && member != &opener &&
        DungeonOf(*member) == dungeon)
        Leave(*member, kWasRemoved);
}

// Two of them come to a player's, which leaves room for a friend.
void InviteAdventurer(Visitor& opener) {
    Dungeon* dungeon = DungeonOf(opener);
    // IsDupMis serves as the number of seats, and one stays free. With 4 seats the two calls see 1
    // + 1 and 2 + 1 and both may admit somebody; with 3 the second sees 2 + 1 >= 3 and returns.
    // The state is looked at anew because each call comes from a timer.
    if (!dungeon || dungeon->clock ||
        dungeon->members.size() + 1 >= SceneOf(opener.server, dungeon->scene).IsDupMis)
        return;
    if (Visitor* adventurer = HireAdventurer(opener.server)) Admit(*dungeon, *adventurer);
}

void Create(Visitor& one, PacketReader& in) {
    const auto& templates = one.server.Table<CSceneDataManager>().DungeonTemplates();
    const auto chosen = std::ranges::find(templates, in.Read<uint16_t>());
    // Open stands last because it is the one step that changes something, and by then the other
    // reasons to refuse are ruled out. The distance from begin() is the index from which it works
    // out the scene number.
    const Result result = chosen == templates.end() || DungeonOf(one)                      ? kFailed
                          : IsInCooperativeTeam(one)                                       ? kCooperates
                          : one.character->level < SceneOf(one.server, *chosen).DupLimitLv ? kLevelTooLow
                          : Open(one, chosen - templates.begin(), in.ReadText())           ? kCreated
                                                                                           : kNoCopyFree;
    one.Send(kType, kResult, ByteFields(result));
    if (result == kCreated)
        for (const double seconds : {1.5, 3.0}) one.After(seconds, InviteAdventurer);
}

// A resident starts his own soon after a player has come.
void Join(Visitor& one, PacketReader& in) {
    Dungeon* dungeon = Find(one.server, in.Read<uint16_t>());
    // Scene 0 just gives the reference something to bind to when there is no dungeon. Its fields
    // are read only after the first case below has dealt with that.
    const auto& scene = SceneOf(one.server, dungeon ? dungeon->scene : 0);
    const int result = !dungeon                                    ? int{kCalledOff}
                       : dungeon->clock                            ? int{kHasBegun}
                       : DungeonOf(one)                            ? int{kFailed}
                       : IsInCooperativeTeam(one)                  ? int{kCooperates}
                       : one.character->level < scene.DupLimitLv   ? int{kLevelTooLow}
                       : dungeon->members.size() >= scene.IsDupMis ? int{kFull}
                                                                   : int{kWelcome};
    one.Send(kType, kJoinResult, ByteFields(result));
    if (result != kWelcome) return;
    Admit(*dungeon, one);
    // Looked up afresh, as the player may have left within the 4 seconds. 7 is the number of Start
    // in kAnswers. If several players have joined, the later requests change nothing, because
    // Start ignores a running dungeon.
    one.After(4, [](Visitor& player) {
        const Dungeon* joined = DungeonOf(player);
        Visitor* opener = joined ? player.server.Find(joined->opener) : nullptr;
        if (opener && opener->IsResident()) opener->Ask(kType, 7);
    });
}

// The list is never empty for long.
void SendList(Visitor& to, PacketReader&) {
    constexpr const char* kMessages[] = {"缺个会治疗的", "新手也欢迎！", "速战速决", "一起去听歌吧",
                                         "带够饭团了"};
    // Tops the list up to five waiting: with 3 there, i takes 3 and 4, and two residents open one
    // each with those messages. They all use template 0, so Open fails when its ten copies are
    // taken, and the resident is dismissed again.
    for (size_t i = Waiting(to.server).size(); i < std::size(kMessages); ++i) {
        Visitor* opener = HireAdventurer(to.server);
        if (opener && !Open(*opener, 0, GTransWordsFunc::Unicode_StrToChar(kMessages[i])))
            DismissAdventurer(*opener);
    }
    SendPage(to, 1);
}

// --- While it runs

void Tick(GameServer& server, uint16_t scene) {
    Dungeon& dungeon = *Find(server, scene);
    // With a limit of 30, the 30th tick brings minutes to 0. The return is needed because dungeon
    // no longer exists after Close.
    if (--dungeon.minutes <= 0) return Close(server, dungeon, kTimeIsUp);
    Tell(server, dungeon, kTime, ByteFields(1).Write<int32_t>(dungeon.minutes));
    if (dungeon.minutes == kLastMinutes) Tell(server, dungeon, kTime, ByteFields(2));
}

void TellTargets(Visitor& to, const Dungeon& dungeon) {
    // Sends the whole state in the form that CountBeaten uses for news: first the target, then, if
    // it has fallen, its count with an empty name. For 12004 the bytes are 3, 1, 3 and, once
    // beaten, 1, 1, 3.
    for (size_t row = 0; const Target& target : dungeon.targets) {
        to.Send(kType, kKills,
                (row == 0 ? ByteFields(4) : ByteFields(3, row, target.need)).Write<uint16_t>(target.npc));
        if (target.done)
            to.Send(kType, kKills,
                    (row == 0 ? ByteFields(2, 1) : ByteFields(1, row, target.done)).WriteText({}));
        ++row;
    }
}

struct Visit {
    bool begun = false;
};

// Who has lost his line, or logged out, finds the way in open until the time is up.
void ComeBack(Visitor& one) {
    const Dungeon* dungeon = DungeonOf(one);
    // exchange comes before the test for a dungeon, so the first arrival is used up in either
    // case, and whoever joins one later isn't greeted here. kStarted can be sent without a look at
    // the clock, since nobody keeps his place in a waiting dungeon when he logs out.
    if (std::exchange(one.State<Visit>().begun, true) || !dungeon) return;
    one.Send(kType, kStatus, Belonging(*dungeon));
    one.Send(kType, kStatus, ByteFields(kStarted));
    SendMembers(one);
    TellTargets(one, *dungeon);
    one.Send(kType, kTime, ByteFields(1).Write<int32_t>(dungeon->minutes));
}

void Start(Visitor& opener, PacketReader&) {
    GameServer& server = opener.server;
    Dungeon* dungeon = DungeonOf(opener);
    // Only the opener gets past this, and only once, as a second request finds the clock set.
    if (!dungeon || dungeon->clock || dungeon->opener != opener.Id()) return;
    dungeon->minutes = SceneOf(server, dungeon->scene).DupLimitTime;
    // From here on the dungeon counts as running, so RunningCount and the other messages have to
    // come after it. The timer keeps the scene number rather than the pointer, and Tick looks it
    // up each minute.
    dungeon->clock = server.clock.Every(60, [&server, scene = dungeon->scene] { Tick(server, scene); });
    Tell(server, *dungeon, kStatus, ByteFields(kStarted));
    for (Visitor* member : MembersOf(server, *dungeon)) TellTargets(*member, *dungeon);
    server.SendToAll(kType, kClosed, ByteFields(1).Write<uint16_t>(dungeon->scene));
    Tell(server, *dungeon, kRunning, RunningCount(server));
}

void Enter(Visitor& one, PacketReader&) {
    const Dungeon* dungeon = DungeonOf(one);
    if (!dungeon || !dungeon->clock || !CanFight(one)) return;
    if (&LeaderOf(one) == &one)  // only the party gets in, and he'd bring his whole team along
        for (Visitor* mate : TeamOf(one))
            if (DungeonOf(*mate) != dungeon) LeaveTeam(*mate);
    const auto& scene = SceneOf(one.server, dungeon->scene);
    constexpr int kApart = 50;  // or one friend would hide the other
    const auto members = MembersOf(one.server, *dungeon);
    // The third member found has place 2 and arrives at DupEnterX + 100.
    const auto place = static_cast<int>(std::ranges::find(members, &one) - members.begin());
    one.MoveTo(dungeon->scene, scene.DupEnterX + place * kApart, scene.DupEnterY);
}

// Who of the party is free, while the player is in his dungeon.
std::vector<Visitor*> CompanyOf(Visitor& player) {
    // Empty for residents and outside of dungeons, so the hooks that build on it do nothing there.
    const Dungeon* dungeon = player.IsResident() ? nullptr : Around(player);
    if (!dungeon) return {};
    auto company = MembersOf(player.server, *dungeon);
    std::erase_if(company, [](Visitor* member) { return IsFighting(*member); });
    return company;
}

// The residents go with the first of the players who is there.
void Follow(Visitor& player) {
    const auto company = CompanyOf(player);
    const auto isThere = [&](Visitor* member) {
        return !member->IsResident() && member->SharesSceneWith(player);
    };
    // If two players are there, only the one who joined earlier draws the residents, or they would
    // be pulled to and fro between the two. While he fights, CompanyOf leaves him out and the next
    // one takes over.
    if (const auto first = std::ranges::find_if(company, isThere);
        first == company.end() || *first != &player)
        return;
    for (int place = 0; Visitor * member : company)
        if (member->IsResident()) BringAlong(*member, player, place++);
}

// Residents come from anywhere, players only to a fight that they see, and not out of a talk or a trade.
void FightTogether(Visitor& player, std::vector<int32_t>& mates) {
    constexpr int kInSight = 450;
    const Character& at = *player.character;
    for (Visitor* member : CompanyOf(player)) {
        const Character& there = *member->character;
        // A square, not a circle: 450 away on both axes still counts, 451 on one of them doesn't.
        const bool sees = std::abs(at.x - there.x) <= kInSight && std::abs(at.y - there.y) <= kInSight;
        if (member->IsResident() || (sees && !Hooks::IsLeftInPeace(*member))) mates.push_back(member->Id());
    }
}

// Null can mean no dungeon, no such target or one already beaten. That is why dungeon-rid-of asks
// Around as well; inside a dungeon it is also true for an npc that is no target at all.
Target* TargetOf(Visitor& one, int npc) {
    Dungeon* dungeon = Around(one);
    if (!dungeon) return nullptr;
    const auto found = std::ranges::find(dungeon->targets, npc, &Target::npc);
    return found == dungeon->targets.end() || found->done >= found->need ? nullptr : &*found;
}

// Two may speak to the same enemy at once: the second joins the first, or finds the enemy beaten.
bool JoinFight(Visitor& one) {
    // A reference to the event's own pointer, so setting it to null after joining clears it in the
    // event too.
    const TFight*& wanted = one.State<RunningEvent>().fight;
    const Dungeon* dungeon = Around(one);
    if (!wanted || !dungeon || !CanFight(one)) return false;
    const uint16_t enemy = wanted->EnemyArray.at(0).NPCID;
    for (Visitor* member : MembersOf(one.server, *dungeon)) {
        const auto fight = member->SharesSceneWith(one) ? member->State<Fighting>().fight : nullptr;
        // Join stands last because it changes something. If it fails, the search goes on with the
        // next member.
        if (fight && std::ranges::count(fight->Fighters(), enemy, &Fighter::id) &&
            fight->Join(one, false, E_WarType::War_Event)) {
            wanted = nullptr;
            return true;
        }
    }
    // done is set only when the winners are back, and fellAt covers the time until then: an enemy
    // that fell at 100 counts as beaten until 108. The event then ends, and true is returned just
    // as after joining.
    const auto target = std::ranges::find(dungeon->targets, enemy, &Target::npc);
    const bool isBeaten =
        target != dungeon->targets.end() &&
        (target->done >= target->need || one.server.clock.Now() < target->fellAt + kPlayersAreBack);
    if (isBeaten) EndEvent(one);
    return isBeaten;
}

// The party hears of it when the winners are back. Until then nobody else is to fight the same enemy.
void NoteFallen(Visitor& one, const FightOutcome& outcome) {
    if (Dungeon* dungeon = Around(one))
        for (Target& target : dungeon->targets)
            if (target.FallsIn(outcome)) target.fellAt = one.server.clock.Now();
}

// Whoever of the party wins, also when he who began the fight has fled.
void CountBeaten(Visitor& one, const FightOutcome& outcome) {
    Dungeon* dungeon = Around(one);
    if (!dungeon) return;
    for (size_t row = 0; Target & target : dungeon->targets) {
        // Winners of one fight come here one by one. The first swaps done from 0 to 3 and gets 0 <
        // 3; the next gets 3 and is passed over, so the party hears of it once, with the first
        // one's name. FallsIn has to be tested first, or a lost fight would mark the target as
        // well.
        if (target.FallsIn(outcome) && std::exchange(target.done, target.need) < target.need) {
            Tell(one.server, *dungeon, kKills,
                 (row == 0 ? ByteFields(2, 1) : ByteFields(1, row, target.done))
                     .WriteText(one.character->name));
            for (Visitor* member : one.server.InScene(dungeon->scene)) UpdatePeople(*member);
            if (dungeon->IsWon()) {
                // Replaces the time that was left, whether that was more or less. Tick goes on
                // counting from here and closes the dungeon at 0.
                dungeon->minutes = kMinutesToLeave;
                Tell(one.server, *dungeon, kResult, ByteFields(kWon));
            }
        }
        ++row;
    }
}

const Answers kAnswers{{85, 1, SendList},
                       {85, 2, [](Visitor& one, PacketReader& in) { SendPage(one, in.Read<uint8_t>()); }},
                       {85, 3, Create},
                       {85, 4, SendDetail},
                       {85, 5, Join},
                       {85, 6, [](Visitor& one, PacketReader&) { Leave(one, kHasLeft); }},
                       {85, 7, Start},
                       {85, 9, Enter},
                       {85, 10, [](Visitor& one, PacketReader&) { SendMembers(one); }},
                       {85, 11, [](Visitor& one, PacketReader&) { SendMembers(one); }},
                       {85, 13, Expel}};

const EventTests kTests{
    {"in-dungeon", [](Visitor& one, CommandWords&) { return Around(one) != nullptr; }},
    {"dungeon-has",
     [](Visitor& one, CommandWords& words) { return TargetOf(one, words.Number()) != nullptr; }},
    {"dungeon-rid-of",
     [](Visitor& one, CommandWords& words) { return Around(one) && !TargetOf(one, words.Number()); }},
    {"dungeon-won", [](Visitor& one, CommandWords&) { return Around(one) && Around(one)->IsWon(); }},
    {"dungeon-rewarded",
     [](Visitor& one, CommandWords&) { return Around(one) && Around(one)->rewarded.contains(one.Id()); }}};
const EventActions kActions{{"dungeon-reward", [](Visitor& one, CommandWords&) {
                                 // Just notes the id for dungeon-rewarded to find. The set goes
                                 // with the dungeon, so a new one starts empty.
                                 if (Dungeon* dungeon = Around(one)) dungeon->rewarded.insert(one.Id());
                                 return Then::GoOn;
                             }}};
const On kFightEnds{Hooks::FightEnds, NoteFallen};
// Residents come back sooner than players, but leave the fame to them.
const On kFight{Hooks::AfterFight, [](Visitor& one, const FightOutcome& outcome) {
                    if (!one.IsResident()) return CountBeaten(one, outcome);
                    // If a player has been counted by then, the exchange in CountBeaten makes this
                    // call do nothing; if all of them fled, the resident's win still counts.
                    // outcome is captured as a copy because the call comes 8 seconds later.
                    one.After(kPlayersAreBack, [outcome](Visitor& later) { CountBeaten(later, outcome); });
                }};

const On kEvents{Hooks::EventsOfScene, [](Visitor& one, uint16_t& number) {
                     const auto& templates = one.server.Table<CSceneDataManager>().DungeonTemplates();
                     // 61524 gives 23 / 10 = 2, so all copies of template 2 share the events of
                     // one scene. The test against kFirstCopy is needed too: 61495 gives -6 / 10 =
                     // 0, which would pass for a valid index.
                     const auto index = static_cast<size_t>((number - kFirstCopy) / kCopies);
                     if (number >= kFirstCopy && index < templates.size()) number = templates[index];
                 }};
const On kEnter{Hooks::EnterScene, Follow, /*order=*/10};
const On kWalk{Hooks::Walk, Follow};
const On kParty{Hooks::GatherParty, FightTogether};
const On kFightOfEvent{Hooks::EventFight, JoinFight, /*order=*/-10};
// A compass or a spouse leads strangers only up to it.
const On kTravel{
    Hooks::Travel,
    [](Visitor& one) {
        const int scene = one.character->scene;
        const Dungeon* own = DungeonOf(one);
        if (scene >= kFirstCopy && SceneOf(one.server, scene).IsDupMis && !(own && own->scene == scene))
            PutOutside(one);
    },
    /*order=*/-30};
// He will wake up outside.
const On kLeaveGame{Hooks::LeaveGame, [](Visitor& one) {
                        // The position changes first, so Release no longer finds him in the scene
                        // and doesn't call MoveTo. Only a waiting dungeon is left for good, and it
                        // closes if it was his; in a running one he keeps his place for ComeBack.
                        if (Around(one)) PutOutside(one);
                        const Dungeon* dungeon = DungeonOf(one);
                        if (dungeon && !dungeon->clock) Leave(one, kHasLeft);
                    }};
const On kArrive{Hooks::Arrive, ComeBack};

}  // namespace

// Tells of membership, not of presence: true while the party still waits, and for a member who
// stands somewhere else.
bool IsInDungeon(Visitor& one) { return DungeonOf(one) != nullptr; }
