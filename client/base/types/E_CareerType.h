/*
 * Numbers the careers from 1 in one byte; 0 is none.
 */
#pragma once
#include <cstdint>

enum class E_CareerType : uint8_t { None, Asn, Samurai, Knight, Sage, Clergyman, Prophet, Dragon };
