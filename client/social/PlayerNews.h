#pragma once
// Flying notices about another player: its name, in which no mark counts, with message texts around it.
#include <string_view>

void TellOfPlayer(std::string_view name, int after);
void TellOfPlayer(int before, std::string_view name, int after);
