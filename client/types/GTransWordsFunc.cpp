/*
 * Carries text between packet bytes and strings, either as Big5 with an optional change of script
 * or as UTF-16 with the low byte first.
 */
#include "client/types/GTransWordsFunc.h"

#include "client/types/Utf16.h"

std::string GTransWordsFunc::GetString(std::span<const uint8_t> big5, bool bTranslationSimplified) {
    const std::string text = GBig5Fun::GetString(big5);
    return bTranslationSimplified ? GBig5Fun::ToStringSimplified(text) : text;
}

PacketText GTransWordsFunc::ToLocalStr(std::string_view text, bool bTranslationTraditional) {
    // Changed to traditional characters before encoding, because those are what Big5 covers.
    return GBig5Fun::GetBytes(bTranslationTraditional ? GBig5Fun::ToStringTraditional(text)
                                                      : std::string(text));
}

std::string GTransWordsFunc::Unicode_CharToStr(const PacketText& utf16) {
    std::u16string units;
    const std::span<const uint8_t> bytes = utf16;
    // An odd byte at the end is dropped: 5 bytes give 2 units.
    for (size_t at = 0; at + 1 < bytes.size(); at += 2)
        units += static_cast<char16_t>(bytes[at] | bytes[at + 1] << 8);
    return FromUtf16(units);
}

PacketText GTransWordsFunc::Unicode_StrToChar(std::string_view text) {
    PacketText packet;
    for (const char16_t unit : ToUtf16(text)) {
        // "A" becomes the bytes 0x41 and 0x00.
        packet.bytes += static_cast<char>(unit);
        packet.bytes += static_cast<char>(unit >> 8);
    }
    return packet;
}
