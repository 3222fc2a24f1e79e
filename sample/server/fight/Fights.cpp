// Starting fights, and what clients ask about them.
#include "sample/server/fight/Fights.h"

#include <algorithm>

#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/RoleRules.h"
#include "sample/server/Commands.h"
#include "sample/server/Fields.h"
#include "sample/server/GameServer.h"
#include "sample/server/Switches.h"
#include "sample/server/events/Events.h"
#include "sample/server/fight/Fight.h"
#include "sample/server/items/Things.h"
#include "sample/server/social/SocialChat.h"

using enum E_WarType;

namespace {

// Refusals start at 1 because 0 means that the request went through; AskForFight sends only the
// others, as one byte.
enum Refusal : uint8_t { kNotNow = 1, kMayNotJoin, kOtherIsBusy, kOver };

const COneSceneData& SceneOf(Visitor& one) {
    return one.server.Table<CSceneDataManager>().FindOne(one.character->scene);
}

// Scene 104 counts as the lake only for a leader who is in an event; at other times it is judged
// by its land type like any scene. Land that is neither outskirts nor cave becomes a meadow.
FightGround GroundOf(Visitor& leader) {
    using enum FightGround;
    constexpr uint16_t kLake = 104;
    if (leader.character->scene == kLake && IsInEvent(leader))
        return LakeAtNight;  // its story waits for dark
    const auto land = static_cast<E_LandType>(SceneOf(leader).LandType);
    return land == E_LandType::Outskirts ? Wood : land == E_LandType::Cave ? Cave : Meadow;
}

// Those who are busy stay behind.
std::vector<Visitor*> PartyOf(Visitor& leader) {
    std::vector<int32_t> mates;
    Hooks::GatherParty(leader, mates);
    // The leader always comes first, so a party is never empty, and Attend relies on that order.
    // The count below drops ids that the hooks add twice, and the leader's own.
    std::vector<Visitor*> party{&leader};
    for (const int32_t id : mates)
        if (Visitor* mate = leader.server.Find(id);
            mate && CanFight(*mate) && mate->SharesSceneWith(leader) && !std::ranges::count(party, mate))
            party.push_back(mate);
    return party;
}

// --- Watching, joining and challenging. Each answers with why not, or 0.

int Attend(Visitor& one, E_WarType how, int32_t id) {
    const Visitor* other = one.server.Find(id);
    // Somebody who has gone and somebody in another scene give the same answer as a fight that has
    // ended.
    if (!other || !other->SharesSceneWith(one)) return kOver;
    const Fighting part = other->State<Fighting>();
    // Only those who take part can lead others in: a watcher has a fight too, but no side to join.
    if (!part.fight || part.style == War_Guest) return kOver;
    if (how == War_Guest) {
        part.fight->Watch(one);
        return 0;
    }
    // The switch is asked after watching has been dealt with, so it keeps away helpers but not
    // watchers.
    if (!other->character->State<Switches>().joiningFights) return kMayNotJoin;
    // PartyOf puts the asker first. If his own Join fails, the loop ends before any mate has been
    // tried; once he is in, a mate who can't join is passed over and the answer is still 0.
    for (Visitor* mate : PartyOf(one))
        if (!part.fight->Join(*mate, part.left) && mate == &one) return kMayNotJoin;
    return 0;
}

// A challenge is a game: nobody stays hurt, and nobody gains.
void TellWhoWon(Visitor& one, const FightOutcome& outcome) {
    // Runs for each one who took part, with the outcome of that one's side, so the two sides read
    // different texts. Who fled reads nothing.
    constexpr int kYou = 1709600, kTheOther = 1709601;
    if (outcome.result != FightOutcome::Fled)
        ShowText(one, outcome.result == FightOutcome::Won ? kYou : kTheOther);
}

// Both sides bring their parties: the other's is listed here by ids, the challenger's is gathered
// by StartFight. Should somebody be in both, as when one challenges a mate of the own party,
// StartFight returns false and the answer is kNotNow.
int ChallengePlayer(Visitor& one, int32_t id) {
    Visitor* other = one.server.Find(id);
    if (!other || other == &one || !other->SharesSceneWith(one)) return kNotNow;
    if (!other->character->State<Switches>().challenges) return kNotNow;
    if (!CanFight(*other) || Hooks::IsLeftInPeace(*other)) return kOtherIsBusy;
    FightPlan plan{.style = War_PkPlayers, .rewards = false, .harms = false, .done = TellWhoWon};
    for (const Visitor* opponent : PartyOf(*other)) plan.opponents.push_back(opponent->Id());
    return StartFight(one, std::move(plan)) ? 0 : kNotNow;
}

// The fighter is made from the record's own ID and not from the client's number, which is wider
// than the 16 bits that Beast takes.
int ChallengeNpc(Visitor& one, int32_t number) {
    const COneNpcData& npc = one.server.Table<CNpcDataManager>().FindOne(number);
    if (!gGameRuleFunc::TakesChallenge(npc.ID, npc.CanPk)) return kNotNow;
    const bool started = StartFight(one, {.enemies = {Fighter::Beast(one.server, npc.ID)},
                                          .style = War_PkMapNPC,
                                          .rewards = false,
                                          .harms = false,
                                          .done = TellWhoWon});
    return started ? 0 : kNotNow;
}

void AskForFight(Visitor& one, PacketReader& in) {
    const auto how = static_cast<E_WarType>(in.Read<uint8_t>());
    const auto target = in.Read<int32_t>();
    // The lowest bit of LimitType forbids challenges in a scene: 5 has it, 4 has not. Watching and
    // joining stay possible there.
    const bool mayChallenge = !(SceneOf(one).LimitType & 1);
    // CanFight comes first, so that even watching needs somebody who is free. A style that no
    // branch names ends as kNotNow.
    const int refusal = !CanFight(one)                         ? kNotNow
                        : how == War_Guest || how == War_Join  ? Attend(one, how, target)
                        : how == War_PkPlayers && mayChallenge ? ChallengePlayer(one, target)
                        : how == War_PkMapNPC && mayChallenge  ? ChallengeNpc(one, target)
                                                               : kNotNow;
    if (refusal) one.Send(11, 3, PacketWriter().Write<uint8_t>(refusal));
}

// --- In a fight

Cell ReadCell(PacketReader& in) { return {in.Read<uint8_t>(), in.Read<uint8_t>()}; }

// Serves kinds 1 and 2 of message 50, which have the same layout; the kind decides whether the
// number is a skill or an item, and the other one stays 0.
void Command(Visitor& one, PacketReader& in) {
    // Braces evaluate their parts from left to right, so ReadCell takes the column first and then
    // the row. With parentheses that order would not be certain.
    const Cell actor = ReadCell(in);
    FightCommand command{.target = ReadCell(in)};
    (in.Kind() == 1 ? command.skill : command.item) = in.Read<uint16_t>();
    in.Skip(2);
    command.itemPlace = in.Read<uint8_t>();
    command.fromPicnicBox = in.Read<bool>();
    if (const auto fight = one.State<Fighting>().fight) fight->Command(one, actor, command);
}

// One message says both.
void StopWatchingOrBeginEventFight(Visitor& one, PacketReader&) {
    // Three cases: without a fight the client waits for that of an event, a watcher leaves, and
    // for one who takes part nothing happens, so this message is no way to flee.
    const Fighting part = one.State<Fighting>();
    if (!part.fight)
        Hooks::EventFight(one);
    else if (part.style == War_Guest)
        part.fight->Leave(one);
}

// Clients also say that no replay plays when they come back from a real fight.
void TellOfReplay(Visitor& one, PacketReader& in) {
    // While this is true CanFight refuses, so a client that has begun a replay must report its end
    // before it can fight again.
    one.State<Fighting>().replays = in.Read<bool>();
    Fight::ComeBack(one);
}

void Desert(Visitor& one) {
    if (const auto fight = one.State<Fighting>().fight) fight->Leave(one);
}

// The place comes from the client, so what lies there is compared with the smoke ball before
// anything is used up. Watchers and those outside fights keep theirs.
void ThrowSmokeBall(Visitor& one, PacketReader& in) {
    constexpr uint16_t kSmokeBall = 34164;
    const auto place = in.Read<uint8_t>();
    const Fighting part = one.State<Fighting>();
    if (!part.fight || part.style == War_Guest || one.character->ItemAt(place) != kSmokeBall) return;
    UseOnce(one, place);
    part.fight->Leave(one);
}

// server fight 12001 12002
void FightBeasts(Visitor& one, CommandWords& words) {
    // Without any numbers the plan has no enemies; StartFight then returns false and the command
    // throws.
    FightPlan plan{.mayCatch = true};
    while (!words.AtEnd())
        plan.enemies.push_back(Fighter::Beast(one.server, Narrow<uint16_t>(words.Number())));
    if (!StartFight(one, std::move(plan))) throw std::runtime_error("the fight can't begin");
}

// expect server last-fight won
using LastResult = std::optional<FightOutcome::Result>;
// The results index kResults, so the words must keep the order of FightOutcome::Result: Fled is 2
// and gives "fled".
void CheckLastFight(Visitor& one, CommandWords& words) {
    constexpr const char* kResults[] = {"won", "lost", "fled"};
    const LastResult last = one.State<LastResult>();
    const std::string was = last ? kResults[*last] : "never fought";
    if (words.Word() != was) throw std::runtime_error("the player has " + was);
}

const Answers kAnswers{{11, 1, StopWatchingOrBeginEventFight},
                       {11, 2, AskForFight},
                       {11, 252, TellOfReplay},
                       {50, 1, Command},
                       {50, 2, Command},
                       {77, kNoKind, ThrowSmokeBall}};
// Lower orders run earlier, so the fight is left before hooks of a higher order deal with the
// change of scene.
const On kLeaveScene{Hooks::LeaveScene, Desert, /*order=*/-10};
const On kLeaveGame{Hooks::LeaveGame, Fight::ComeBack, /*order=*/-10};
const On kRemember{Hooks::AfterFight, [](Visitor& one, const FightOutcome& outcome) {
                       one.State<LastResult>() = outcome.result;
                   }};
const Commands kCommands{{"fight", FightBeasts},
                         {"last-fight", CheckLastFight},
                         {"leave-fight", [](Visitor& one, CommandWords&) { Desert(one); }}};

}  // namespace

// Somebody whose fight is over still counts until `back` is cleared, which keeps a second fight
// from starting too early. A replay doesn't count here, only in CanFight.
bool IsFighting(const Visitor& one) { return one.State<Fighting>().fight || one.State<Fighting>().back; }
bool CanFight(const Visitor& one) {
    return one.IsInScene() && !IsFighting(one) && !one.State<Fighting>().replays;
}

// The result doesn't depend on `waits`, which only silences the text, so a caller can ask again
// and again without repeating it. Residents never hold up a team, and an empty team needn't wait.
bool MustWait(const std::vector<Visitor*>& team, bool waits) {
    constexpr int kSomebodyIsBusy = 1709012;
    const bool must = std::ranges::any_of(
        team, [](Visitor* one) { return !one->IsResident() && Hooks::IsLeftInPeace(*one); });
    if (must && !waits)
        for (Visitor* one : team) ShowText(*one, kSomebodyIsBusy);
    return must;
}

void SpendTurn(Visitor& one) {
    if (const auto fight = one.State<Fighting>().fight) fight->SpendTurn(one);
}

void RecordWorn(Visitor& one, bool isPet, int place, uint16_t item) {
    if (const auto fight = one.State<Fighting>().fight)
        fight->Send(11, 252, About(one).Write<bool>(isPet).Write<uint8_t>(place).Write<uint16_t>(item));
}
void ChangePetInFight(Visitor& one) {
    if (const auto fight = one.State<Fighting>().fight) fight->ChangePet(one);
}

// All checks come before the Fight is made, so a refusal leaves no half-begun fight behind.
bool StartFight(Visitor& leader, FightPlan plan) {
    if (!CanFight(leader)) return false;
    const std::vector<Visitor*> party = PartyOf(leader);
    std::vector<Visitor*> opponents;
    // Opponents are treated more strictly than the leader's mates: PartyOf drops a busy mate, but
    // one opponent who is missing, busy, listed twice or in the leader's party calls off
    // everything. The ids 7 and 7 are refused, for example.
    for (const int32_t id : plan.opponents) {
        Visitor* one = leader.server.Find(id);
        if (!one || !CanFight(*one) || std::ranges::count(party, one) || std::ranges::count(opponents, one))
            return false;
        opponents.push_back(one);
    }
    if (opponents.empty() && plan.enemies.empty()) return false;
    // OfScene is 0 and the default of a plan, so a ground that the caller has chosen stays.
    if (plan.ground == FightGround::OfScene) plan.ground = GroundOf(leader);
    // By the leader's name, so that a fight goes the same way however many others there have been.
    std::seed_seq seed{leader.server.Chance("fights of " + leader.character->name.bytes).Roll(0, 1 << 30)};
    // The plan is moved away here, so nothing may read it afterwards. No pointer to the fight is
    // kept in this function either: after Begin it lives only as long as somebody else holds it.
    std::make_shared<Fight>(leader.server, std::move(plan), seed)->Begin(party, opponents);
    return true;
}
