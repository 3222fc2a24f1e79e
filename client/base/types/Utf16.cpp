/*
 * Converts between UTF-8 and UTF-16, where characters from U+10000 on take a pair of units.
 */
#include "client/base/types/Utf16.h"

#include "engine/text/Utf8.h"

std::u16string ToUtf16(std::string_view text) {
    std::u16string units;
    units.reserve(text.size());
    for (size_t at = 0; at < text.size();) {
        const char32_t character = Utf8::Next(text, at);
        // 0xD7C0 is 0xD800 less 0x40, which takes off the 0x10000 that pairs leave out: U+1F600
        // becomes D83D DE00.
        if (character >= 0x10000) units += static_cast<char16_t>(0xD7C0 + (character >> 10));
        units += static_cast<char16_t>(character < 0x10000 ? character : 0xDC00 | (character & 0x3FF));
    }
    return units;
}

std::string FromUtf16(std::u16string_view units) {
    std::string text;
    text.reserve(units.size() * 3);
    for (size_t at = 0; at < units.size(); ++at) {
        char32_t character = units[at];
        // The 0 at the end can't pass for a second half, so a lone first half stays single.
        const char32_t next = at + 1 < units.size() ? units[at + 1] : 0;
        if ((character & 0xFC00) == 0xD800 && (next & 0xFC00) == 0xDC00) {
            character = 0x10000 + ((character & 0x3FF) << 10) + (next & 0x3FF);
            ++at;
        }
        Utf8::Append(text, character);
    }
    return text;
}
