#pragma once
// All lucky bags hold the same, with the chances that the mall shows.
#include <cstdint>
#include <utility>

class Visitor;

std::pair<uint16_t, int> DrawFromLuckyBag(Visitor& one);  // an item, and how many
