#pragma once
// The sample world as the build has packed it, once for all tests. Tests must not change it.
#include <string>

#include "tests/Folders.h"

inline std::string ServedFolder() { return BuildPath("world/served"); }
