/*
 * Tells a team's leader from its members; 0 is neither.
 */
#pragma once
#include <cstdint>

enum class E_TeamStatus : uint8_t { None, Leader, Member };
