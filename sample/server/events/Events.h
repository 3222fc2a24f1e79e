#pragma once
// Runs the events of sample/content/events (docs/events.md). A feature adds steps and conditions of its own
// from any file:
//
//   const EventActions kBank{{"open-bank", [](Visitor& one, CommandWords&) {    // do open-bank
//       one.Send(29, 5);
//       return Then::WaitForClient;
//   }}};
//   const EventTests kTeam{{"in-team", [](Visitor& one, CommandWords&) { … }}};  // if is in-team
#include "sample/server/Commands.h"
#include "sample/server/Hooks.h"

struct SceneEvents;
struct TSurface;

// How the event goes on after an action. One that throws is logged with its line, and ends it.
enum class Then {
    GoOn,
    WaitForClient,  // until its form closes and ends its EventTurn, or ContinueEvent is called
    WaitForServer,  // until ContinueEvent or EndEvent is called; the player can't walk meanwhile
    End,
};

struct EventActions {
    struct Row {
        const char* name;
        Then (*run)(Visitor&, CommandWords&);
    };
    EventActions(std::initializer_list<Row> rows);
};

struct EventTests {
    struct Row {
        const char* name;
        bool (*holds)(Visitor&, CommandWords&);
    };
    EventTests(std::initializer_list<Row> rows);
};

bool IsInEvent(const Visitor& one);
void ContinueEvent(Visitor& one);  // both do nothing outside an event
void EndEvent(Visitor& one);
void SetEventWon(Visitor& one, bool won);  // for `if won`, after a contest of a feature's own
const TSurface* EventMenu(Visitor& one);   // the menu or store that is open; null for none

// The people, doors and events where somebody is.
const SceneEvents& EventsAround(Visitor& one);
// The lines of the events that name an action or a test that nobody has added.
std::vector<std::string> UnknownEventActions(GameServer& server);

namespace Hooks {
// May change under which number the events of somebody's scene are found, as for a copy of a dungeon.
inline constinit Hook<void(Visitor&, uint16_t& number)> EventsOfScene;
}  // namespace Hooks
