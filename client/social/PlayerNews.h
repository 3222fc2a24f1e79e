#pragma once
// Flying notices about another player: its name with message texts around it.

class GivenName;

void TellOfPlayer(const GivenName& name, int after);
void TellOfPlayer(int before, const GivenName& name, int after);
