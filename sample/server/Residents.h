#pragma once
// The players without a line who fill the town: they stroll, sit about, show how they feel, and greet back.
#include <cstdint>

class Visitor;

// A resident who is held stays where he is, as during a trade or in a team.
void HoldResident(Visitor& resident, bool held);
// Lets him go straight there, as his client would; answers how many seconds that takes.
double WalkResident(Visitor& resident, int x, int y);
