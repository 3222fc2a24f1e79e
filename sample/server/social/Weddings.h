#pragma once
// Marriages: the officiant asks a team of two, holds the ceremony, and parts them again if they wish.
#include <cstdint>

class Visitor;

int32_t SpouseOf(Visitor& one);  // 0 for none
