/*
 * Numbers the elements from 1 in one byte; 0 is none.
 */
#pragma once
#include <cstdint>

enum class E_ElementType : uint8_t { None, Earth, Water, Fire, Wind, Dark };
