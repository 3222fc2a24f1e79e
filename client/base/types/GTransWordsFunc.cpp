/*
 * Turns the bytes of packets and files into UTF-8 texts and back, in three encodings. Big5 is left
 * to GBig5Fun, with a change of script on request: after decoding when reading, before encoding
 * when writing. UTF-16 and plain single bytes are handled here.
 */
#include "client/base/types/GTransWordsFunc.h"

#include "client/base/types/Utf16.h"
#include "engine/text/Utf8.h"

std::string GTransWordsFunc::GetString(std::span<const uint8_t> big5, bool bTranslationSimplified) {
    const std::string text = GBig5Fun::GetString(big5);
    return bTranslationSimplified ? GBig5Fun::ToStringSimplified(text) : text;
}

static bool IsUtf8(std::string_view text) {
    for (size_t at = 0; at < text.size();) {
        const size_t begin = at;
        // A text may really contain the replacement character, written EF BF BD. Only when other
        // bytes lead to kWrong is the text not UTF-8.
        if (Utf8::Next(text, at) == Utf8::kWrong && text.substr(begin, at - begin) != "\xEF\xBF\xBD")
            return false;
    }
    return true;
}

std::string GTransWordsFunc::GetFileText(std::string_view file) {
    if (!IsUtf8(file)) return GetString({reinterpret_cast<const uint8_t*>(file.data()), file.size()});
    return std::string(file.substr(file.starts_with("\xEF\xBB\xBF") ? 3 : 0));
}

std::optional<PacketText> GTransWordsFunc::ToPlainBytes(std::string_view text) {
    PacketText plain;
    for (size_t at = 0; at < text.size();) {
        const char32_t character = Utf8::Next(text, at);
        // é is E9 and fits; 中 is 4E2D and makes the whole text fail. An empty text gives empty
        // bytes, not nullopt.
        if (character > 0xFF) return std::nullopt;
        plain.bytes += static_cast<char>(character);
    }
    return plain;
}

std::string GTransWordsFunc::FromPlainBytes(const PacketText& plain) {
    std::string text;
    // Unsigned, or bytes from 80 up could turn negative and name other characters.
    for (const unsigned char byte : plain.bytes) Utf8::Append(text, byte);
    return text;
}

PacketText GTransWordsFunc::ToLocalStr(std::string_view text, bool bTranslationTraditional) {
    return GBig5Fun::GetBytes(bTranslationTraditional ? GBig5Fun::ToStringTraditional(text)
                                                      : std::string(text));
}

std::string GTransWordsFunc::Unicode_CharToStr(const PacketText& utf16) {
    std::u16string units;
    const std::span<const uint8_t> bytes = utf16;
    // Low byte first: 2D 4E is 4E2D. An odd byte at the end is ignored.
    for (size_t at = 0; at + 1 < bytes.size(); at += 2)
        units += static_cast<char16_t>(bytes[at] | bytes[at + 1] << 8);
    return FromUtf16(units);
}

PacketText GTransWordsFunc::Unicode_StrToChar(std::string_view text) {
    PacketText packet;
    for (const char16_t unit : ToUtf16(text)) {
        packet.bytes += static_cast<char>(unit);
        packet.bytes += static_cast<char>(unit >> 8);
    }
    return packet;
}
