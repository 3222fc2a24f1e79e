#pragma once
// What the files that run events share; features need only Events.h.
#include "client/base/data/events/SceneEvents.h"
#include "sample/server/events/Events.h"

// The event in which a visitor is.
struct RunningEvent {
    const SceneEvents* scene = nullptr;   // null while there is none
    uint16_t person = 0;                  // by its index
    const TCondition* current = nullptr;  // the case whose results are run
    size_t next = 0;
    enum class Waits { Client, Answer, Server } waits{};
    uint16_t menu = 0;  // that is open, or was answered last
    uint8_t answer = 0;
    bool won = false;
    bool leaves = false;            // its last step has taken the player to another scene
    const TFight* fight = nullptr;  // that is about to begin
    double endedAt = -1;            // by the server's clock
};

// Whether the conditions of the case that begins at this index hold.
bool CaseHolds(Visitor& one, const TEvent& event, size_t first = 0);
Then RunEventAction(Visitor& one, uint16_t line);

// Tells the client which people are there for this player, and in which state: all, or what has changed.
void SendPeople(Visitor& one);
void UpdatePeople(Visitor& one);
