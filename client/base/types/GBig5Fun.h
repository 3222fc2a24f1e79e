#pragma once
// Big5, the character set of the server and the data tables, and the two ways to write Chinese: texts arrive
// in traditional characters and are shown in simplified ones.
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "client/base/types/PacketText.h"

class Routine;

namespace GBig5Fun {

// Characters that Big5 lacks are left out.
PacketText GetBytes(std::string_view text);
// A zero byte ends the text, as in fields of a fixed width. What is no character reads as "?".
std::string GetString(std::span<const uint8_t> big5);

// How many bytes GetBytes gives.
int GetLength(std::string_view text);
int GetLength(char32_t character);  // 0, 1 or 2
constexpr bool IsChineseChar(char32_t character) { return character > 128 && character != 255; }

// Parts of a text counted in Big5 bytes. A character
// that is cut through leaves a "?" or what its halves mean.
std::string Substring(std::string_view text, int start, int count);
std::string Remove(std::string_view text, int start, int count);
// The last place up to `most` at which the bytes can be cut between two characters;
// -1 when `most` is below 1.
int CalcWarpPos(const PacketText& big5, int most);

std::string CutSysWord(std::string_view text);  // without control characters
bool isBIG5(std::string_view text);             // begins with a character of two bytes
int BIG5Offset(std::string_view text);          // its number in the order of Big5, or -1

// For showing; also replaces some words.
std::string ToStringSimplified(std::string_view text);
// For sending.
std::string ToStringTraditional(std::string_view text);

// More pairs of characters, place by place in two lists
// of the same length; the download server has them in files.
Routine LoadExtraTWword(std::string address);
Routine LoadExtraCNword(std::string address);
void AddTraditional(std::string_view characters);
void AddSimplified(std::string_view characters);
void Reset();  // only the built-in pairs

}  // namespace GBig5Fun
