#pragma once
// Chance as the rules put it.
#include "engine/core/Random.h"

namespace g_Func {

inline bool RandomBoolean() { return RandomInt(1, 2) == 1; }
inline bool RandomOneThird() { return RandomInt(1, 3) == 1; }
inline bool RandomQuarter() { return RandomInt(1, 4) == 1; }

}  // namespace g_Func
