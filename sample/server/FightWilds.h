#pragma once
// Wild beasts that fall upon who walks in the forest, at the lake and before the cave.

class Visitor;

// server.State<Wilds>(). They sleep in tours and tests, until `server wilds-wake`.
struct Wilds {
    bool awake = false;
};

bool HasJustFled(const Visitor&);  // and is left to catch his breath
