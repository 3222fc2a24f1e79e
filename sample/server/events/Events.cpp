// The course of an event: a trigger starts it, and each request of the client brings its next results.
#include "sample/EventScript.h"
#include "sample/server/GameServer.h"
#include "sample/server/Journey.h"
#include "sample/server/events/EventRules.h"
#include "sample/server/events/Missions.h"
#include "sample/server/fight/Fights.h"
#include "sample/server/items/Things.h"
#include "sample/server/social/SocialChat.h"
#include "sample/server/social/SocialTeams.h"

using namespace EveConst;
using Waits = RunningEvent::Waits;

namespace {

constexpr uint8_t kEvents = 20;
// kEnds is 8 and kAnswered 9, counted on from kChangesScene, so a new name between them would
// change what is sent.
enum Kind { kResult = 1, kChangesScene = 7, kEnds, kAnswered, kBagIsFull = 51 };
constexpr E_RunResultType kJump{21}, kAction{22};

RunningEvent& Running(const Visitor& one) { return one.State<RunningEvent>(); }

// The client asks for the next result when it is done with what it shows.
void LetClientGoOn(Visitor& one) {
    // A fight may finish after its event is over; then there is nothing to continue.
    if (!IsInEvent(one)) return;
    Running(one).waits = Waits::Client;
    one.Send(kEvents, kAnswered);
}

// Sends one result and stops the loop of ContinueEvent without ending the event. What may resume
// it depends on `waits`: Client accepts GoOn, Answer needs Answer first, and Server needs
// LetClientGoOn.
Then Show(Visitor& one, const TResult& result, Waits waits = Waits::Client) {
    Running(one).waits = waits;
    PacketWriter out;
    out.Write<uint8_t>(0).Write<uint16_t>(result.ResultGroupNo);
    out.Write<uint8_t>(result.ResultNo, result.ResultType, result.ResultClass)
        .Write<uint16_t>(result.Parameter);
    out.Write<uint8_t>(result.ParameterStyle)
        .Write<int32_t>(result.ResultValue)
        .Write<uint16_t>(result.ResultMeanNo);
    one.Send(kEvents, kResult,
             out.Write<uint8_t>(Running(one).current->ConditionNo).Write<uint16_t>(0, 0, 0, 0));
    return Then::WaitForServer;
}

bool GivesItem(const TResult& result) {
    return result.ResultType == E_RunResultType::ModifyValue && result.ResultClass == Class_Item &&
           result.ParameterStyle == 1;
}

// This one, and all that follow it at once:
// who comes again for the last of them would get the first ones twice.
bool HasRoomForAll(Visitor& one, const TResult& first) {
    // ContinueEvent has already moved `next` past the first result. For item, item, gold, item,
    // the check covers the first two and stops at the gold.
    std::vector<std::pair<uint16_t, int>> things{{first.Parameter, first.ResultValue}};
    const auto& results = Running(one).current->ResultArray;
    for (size_t next = Running(one).next; next < results.size() && GivesItem(results[next]); ++next)
        things.emplace_back(results[next].Parameter, results[next].ResultValue);
    return HasRoomFor(one, things);
}

// What can't be given or taken ends the event, so that no reward is lost and none comes for nothing.
Then Change(Visitor& one, const TResult& result) {
    const bool gives = result.ParameterStyle == 1;
    const auto goOnIf = [](bool worked) { return worked ? Then::GoOn : Then::End; };
    switch (result.ResultClass) {
        case Class_Item:
            if (!gives) return goOnIf(Take(one, result.Parameter, result.ResultValue));
            if (HasRoomForAll(one, result) && Give(one, result.Parameter, result.ResultValue))
                return Then::GoOn;
            one.Send(kEvents, kBagIsFull);
            return Then::End;
        case Class_Gold:
            if (!gives) return goOnIf(TakeGold(one, result.ResultValue));
            // Gold above the limit is dropped and the event goes on: somebody 10 below it who is
            // due 50 gets 10.
            GiveGold(one, std::min(result.ResultValue, kMostGold - one.character->gold));
            return Then::GoOn;
        case Class_Mission:
            if (result.ResultMeanNo == EventScript::kFinish)
                FinishMission(one, result.Parameter);
            else
                SetMissionStep(one, result.Parameter, result.ResultValue);
            return Then::GoOn;
        default:
            // Other classes change nothing on the server; the client is just shown the result.
            return Show(one, result);
    }
}

// Goes on in the event named by ParameterStyle, with the first case that holds from Parameter on,
// counted from 1: 3 starts at index 2. A Parameter of 0 wraps round to a huge index, so the loop
// doesn't run and the event ends.
Then Jump(Visitor& one, const TResult& result) {
    const TEvent& event = Running(one).scene->NPCEventArray.at(result.ParameterStyle);
    for (size_t index = result.Parameter - 1u; index < event.ConditionArray.size(); ++index) {
        if (!CaseHolds(one, event, index)) continue;
        Running(one).current = &event.ConditionArray[index];
        Running(one).next = 0;
        return Then::GoOn;
    }
    return Then::End;
}

Then Travel(Visitor& one, const FC_TransScene& to) {
    constexpr int kFollowTheLeader = 1802004;
    // Only the leader may take the team away; for anybody else the event ends before something has
    // moved.
    if (&LeaderOf(one) != &one) return ShowText(one, kFollowTheLeader), Then::End;
    // Must be set before the move, because LeftScene ends an event that doesn't have it. Arrived
    // ends this one in the new scene.
    Running(one).leaves = true;
    Running(one).waits = Waits::Client;
    one.Send(kEvents, kChangesScene);
    one.MoveTo(to.EveFileName, Narrow<uint16_t>(to.PlayerAppearX), Narrow<uint16_t>(to.PlayerAppearY));
    return Then::WaitForServer;
}

Then Perform(Visitor& one, const TResult& result) {
    RunningEvent& event = Running(one);
    // While a result is being performed, requests to go on are refused. Show, Travel and
    // LetClientGoOn change this where the client has its turn.
    event.waits = Waits::Server;
    if (result.ResultType == kJump) return Jump(one, result);
    if (result.ResultType == kAction) return RunEventAction(one, result.Parameter);
    switch (result.ResultType) {
        case E_RunResultType::ModifyValue:
            return Change(one, result);
        case E_RunResultType::ChangeScene:
            return Travel(one, event.scene->SceneInfoArray.at(result.Parameter));
        case E_RunResultType::MenuSelect:
            // Kept for two uses: EventMenu finds the open menu by it, and a later condition
            // compares it together with the answer.
            event.menu = result.ResultMeanNo;
            return Show(one, result, Waits::Answer);
        case E_RunResultType::Fight:
            // Only noted here; BeginFight starts it when the EventFight hook is called. Until the
            // fight is done, GoOn has no effect.
            event.fight = &event.scene->FightArray.at(result.ResultMeanNo);
            return Show(one, result, Waits::Server);
        default:
            return Show(one, result);
    }
}

// The first of these events that is started in that way, and whose conditions hold.
bool Start(Visitor& one, const std::vector<uint8_t>& slots, bool FEventHappenState::* how,
           uint16_t person = 0) {
    // `how` picks the flag for the kind of trigger. Only the first case of an event can start it;
    // later ones are reached by Jump.
    const SceneEvents& scene = EventsAround(one);
    for (const uint8_t slot : slots) {
        const TEvent& event = scene.NPCEventArray.at(slot);
        if (!(event.EventWhenHappen.*how) || !CaseHolds(one, event)) continue;
        // Replaces the whole record, so no menu, answer or result of a fight is left from an
        // earlier event.
        Running(one) = {&scene, person, &event.ConditionArray[0]};
        // May run the event to its end at once, so the true below means that it was started, not
        // that it still runs.
        ContinueEvent(one);
        return true;
    }
    return false;
}

// --- Triggers. The client waits for each until it is told that the event is over.

void Trigger(Visitor& one, PacketReader& in) {
    // Kinds up to kBumpNpc are about people, higher ones about doors. Kind 8 has no name here: it
    // isn't a tap, so it counts as stepping into a door's area.
    enum { kTapNpc = 1, kBumpNpc, kTapDoor = 4 };
    if (IsInEvent(one)) return;  // one of ours has crossed it, and will end both
    const SceneEvents& scene = EventsAround(one);
    const auto index = in.Read<uint16_t>();
    const bool tapped = in.Kind() == kTapNpc || in.Kind() == kTapDoor;
    const bool follows = &LeaderOf(one) != &one;  // who leads opens the doors
    // A follower may still tap a door, but stepping into its area is refused.
    if (IsOnTheWay(one) || (follows && !tapped && in.Kind() > kBumpNpc)) return one.Send(kEvents, kEnds);
    bool started = false;
    Log::Guard("events", [&] {
        using How = FEventHappenState;
        if (in.Kind() <= kBumpNpc && scene.Role(index))
            started = Start(one, scene.Role(index)->EventNo,
                            tapped ? &How::OnClickObject : &How::OnStrokeObject, index);
        else if (in.Kind() > kBumpNpc && scene.DoorArray.contains(index))
            started = Start(one, scene.DoorArray.at(index).EventNo,
                            tapped ? &How::OnClickObject : &How::OnIntoObjectArea);
    });
    if (!started) one.Send(kEvents, kEnds);
}

void Walked(Visitor& one) {
    if (one.IsResident() || IsFighting(one)) return;
    // IsInEvent is asked again for each mine, so that one which has started an event keeps the
    // others quiet while it runs. The chance is rolled only where the player stands inside.
    for (const auto& [slot, mine] : EventsAround(one).MineArray)
        if (!IsInEvent(one) && mine.Contains(TPoint{one.character->x, one.character->y}.ToV2()) &&
            one.server.Chance("events").Percent(mine.OccurPercent))
            Start(one, mine.EventNo, &FEventHappenState::OnIntoObjectArea);
}

void Arrived(Visitor& one) {
    // Comes before SendPeople, so that conditions are checked without the old event. With `leaves`
    // set, EndEvent skips its own update, as all people are sent next anyway.
    if (Running(one).leaves) EndEvent(one);
    SendPeople(one);
    if (IsInEvent(one)) return;
    std::vector<uint8_t> all;
    for (const auto& [slot, event] : EventsAround(one).NPCEventArray)
        all.push_back(static_cast<uint8_t>(slot));
    Start(one, all, &FEventHappenState::OnSerStrokeObject);
}

// --- Requests within an event

void GoOn(Visitor& one, PacketReader& in) {
    // If an event ended at 10.00, a request at 10.02 is dropped quietly, while one at 10.05 is
    // noted as unanswered. Within an event that waits for something else, the request is ignored.
    constexpr double kCrossing = 0.03;  // seconds: the client hears of the end a frame later
    if (IsInEvent(one) && Running(one).waits == Waits::Client)
        ContinueEvent(one);
    else if (!IsInEvent(one) && one.server.clock.Now() > Running(one).endedAt + kCrossing)
        one.server.unanswered.emplace(in.Type(), in.Kind());
}

void Answer(Visitor& one, PacketReader& in) {
    // There is a menu only while an answer is awaited, so a second answer is ignored. This just
    // stores the choice; the next GoOn continues the event.
    if (!EventMenu(one)) return;
    Running(one).answer = in.Read<uint8_t>();
    Running(one).waits = Waits::Client;
}

bool BeginFight(Visitor& one) {
    // Taken out of the record as it is read, so the same fight can't begin twice.
    const TFight* fight = std::exchange(Running(one).fight, nullptr);
    if (!fight) return false;
    FightPlan plan{.style = E_WarType::War_Event, .mayJoin = !fight->bCantJoin};
    for (const TEnemy& enemy : fight->EnemyArray)
        plan.enemies.push_back(Fighter::Beast(one.server, enemy.NPCID));
    plan.done = [](Visitor& fighter, const FightOutcome& outcome) {
        // The result must be stored before the client goes on, since the next step may jump to a
        // case that asks whether the fight was won.
        SetEventWon(fighter, outcome.result == FightOutcome::Won);
        LetClientGoOn(fighter);
    };
    // Without a fight nothing would call LetClientGoOn, and the event would stay at Waits::Server.
    if (!StartFight(one, std::move(plan))) EndEvent(one);
    return true;
}

void LeftScene(Visitor& one) {
    // An event that has sent the player away itself must last until Arrived; leaving in another
    // way ends it here.
    if (!Running(one).leaves) EndEvent(one);
}

const Answers kAnswers{{20, 1, Trigger}, {20, 2, Trigger}, {20, 4, Trigger},
                       {20, 8, Trigger}, {20, 6, GoOn},    {20, 9, Answer}};
const On kWalk{Hooks::Walk, Walked, 10};
const On kArrive{Hooks::Arrive, Arrived, 10};
const On kFight{Hooks::EventFight, BeginFight};
const On kPeace{Hooks::IsLeftInPeace, IsInEvent};
const On kLeave{Hooks::LeaveScene, LeftScene};

}  // namespace

// The scene is the only sign of a running event; endedAt, for one, keeps its value after the end.
bool IsInEvent(const Visitor& one) { return Running(one).scene != nullptr; }
void SetEventWon(Visitor& one, bool won) { Running(one).won = won; }

const TSurface* EventMenu(Visitor& one) {
    const RunningEvent& event = Running(one);
    return event.scene && event.waits == Waits::Answer ? &event.scene->SurfaceArray.at(event.menu) : nullptr;
}

// Performs results until one has to wait or the event ends. With gold, an item and a talk, one
// call gives the first two and stops at the talk; the next finds no result left and ends the
// event.
void ContinueEvent(Visitor& one) {
    Then then = Then::GoOn;
    // An action may end the event itself, as by taking the player away.
    while (IsInEvent(one) && then == Then::GoOn) {
        RunningEvent& event = Running(one);
        const auto& results = event.current->ResultArray;
        // Set beforehand, so the event ends when no result is left or Perform doesn't come to
        // return a value.
        then = Then::End;
        // `next` moves on before Perform runs, so that the 0 set by Jump stays.
        if (event.next < results.size())
            Log::Guard("events", [&] { then = Perform(one, results[event.next++]); });
    }
    if (then == Then::End) EndEvent(one);
    if (then == Then::WaitForClient) LetClientGoOn(one);
}

void EndEvent(Visitor& one) {
    if (!IsInEvent(one)) return;
    // Clears everything but the time of the end, which GoOn needs. The old record tells whether
    // the player is leaving; if not, the people are updated with the event already over.
    if (!std::exchange(Running(one), {.endedAt = one.server.clock.Now()}).leaves) UpdatePeople(one);
    one.Send(kEvents, kEnds);
}
