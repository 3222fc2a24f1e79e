#pragma once
// Between our texts and those of the server. Nearly all are Big5; what players say to each other is UTF-16.
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "client/base/types/GBig5Fun.h"
#include "client/base/types/PacketText.h"

namespace GTransWordsFunc {

std::string GetString(std::span<const uint8_t> big5, bool bTranslationSimplified = false);
// What a text file says, be it in UTF-8 or in Big5, without a byte-order mark.
std::string GetFileText(std::string_view file);
PacketText ToLocalStr(std::string_view text, bool bTranslationTraditional = false);

// Limits on what a player types are counted in Big5 bytes.
using GBig5Fun::CalcWarpPos;
using GBig5Fun::GetLength;

std::string Unicode_CharToStr(const PacketText& utf16);
PacketText Unicode_StrToChar(std::string_view text);

// Accounts and passwords travel unconverted, a byte for each character. Nothing when one doesn't fit a byte.
std::optional<PacketText> ToPlainBytes(std::string_view text);
std::string FromPlainBytes(const PacketText& plain);

}  // namespace GTransWordsFunc
