#pragma once
// What a character pays with besides gold. Each function tells the client, and does all or nothing.
// Tours: `server points 500`, `server purple 20` and `server bonus 80` set them.
#include <cstdint>

class Visitor;

struct Balances {
    int64_t points = 100, purple = 20, bonus = 0;
};
Balances& BalancesOf(Visitor& one);

void GivePoints(Visitor& to, int64_t amount);
bool TakePoints(Visitor& from, int64_t amount);
void GivePurple(Visitor& to, int64_t amount);
bool TakePurple(Visitor& from, int64_t amount);
void GiveBonus(Visitor& to, int64_t amount);
