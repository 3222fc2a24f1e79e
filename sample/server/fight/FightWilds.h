#pragma once
// Wild beasts that fall upon who walks in the forest, at the lake and before the cave.

class Visitor;

// server.State<Wilds>(). They sleep in tours and tests, until `server wilds-wake`.
struct Wilds {
    bool awake = false;
};

// Who is busy, catches his breath after a flight, or follows a leader: he meets what that one meets.
bool MeetsNoBeasts(Visitor&);
