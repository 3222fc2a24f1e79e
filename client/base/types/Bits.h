#pragma once
// Bits as the game counts them: the lowest one is the first.
#include <cstdint>

namespace g_Func {

// 0 for a place outside 1 to 8.
constexpr int GetBitVal(int place, uint8_t byte) {
    return place >= 1 && place <= 8 ? byte >> (place - 1) & 1 : 0;
}

constexpr void SetBitVal(int place, bool value, uint8_t& byte) {
    if (place < 1 || place > 8) return;
    const int bit = 1 << (place - 1);
    byte = static_cast<uint8_t>(value ? byte | bit : byte & ~bit);
}

// Where a bit stands in an array of bytes that counts from 1, too; both are 0 for number 0.
struct BitPlace {
    int byte = 0, bit = 0;
};
constexpr BitPlace GetBitIdx(uint16_t number) {
    return number == 0 ? BitPlace{} : BitPlace{(number - 1) / 8 + 1, (number - 1) % 8 + 1};
}

// The group of so many bits at a place of a word, as a digit; 0 beyond its ends.
constexpr int AnalyseBit(int word, int bits, int place) {
    const int64_t shift = int64_t{bits} * (place - 1);
    return bits < 1 || bits > 30 || shift < 0 || shift > 31 ? 0 : (word >> shift) % (1 << bits);
}

}  // namespace g_Func
