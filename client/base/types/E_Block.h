#pragma once
#include <cstdint>

// What lies in one cell of a map's grid.
enum class E_Block : uint8_t { None = 0, Land = 1, Sea = 2, Water = 8, Sky = 16 };
