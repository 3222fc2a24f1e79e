#pragma once
// Wild beasts that fall upon who walks in the forest, at the lake and before the cave.

// server.State<Wilds>(). They sleep in tours and tests, until `server wilds-wake`.
struct Wilds {
    bool awake = false;
};
