#pragma once
// Chance as the game needs it.

int RandomInt(int first, int last);  // any of the whole numbers between them, both included

namespace g_Func {

inline bool RandomBoolean() { return RandomInt(1, 2) == 1; }
inline bool RandomOneThird() { return RandomInt(1, 3) == 1; }
inline bool RandomQuarter() { return RandomInt(1, 4) == 1; }

}  // namespace g_Func
