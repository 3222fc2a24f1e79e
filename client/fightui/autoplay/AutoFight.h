#pragma once
// Chooses a command by the player's rules, in the place of the player.

class CFightUI;

// For the unit whose turn it is. False when no command was sent.
bool AutoSetToFight(CFightUI& screen);
