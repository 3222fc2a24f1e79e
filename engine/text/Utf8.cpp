/*
 * Reads and writes UTF-8 one character at a time. Count and Offset walk the text from its start
 * with Next, so they agree with it on what a broken byte counts, and take longer the further they
 * go.
 */
#include "engine/text/Utf8.h"

char32_t Utf8::Next(std::string_view text, size_t& at) {
    const auto byte = [&](size_t index) { return static_cast<unsigned char>(text[index]); };
    const unsigned char lead = byte(at++);
    if (lead < 0x80) return lead;
    const int more = lead >= 0xF0 ? 3 : lead >= 0xE0 ? 2 : 1;
    // Here at is just behind the lead byte, so a failure uses up only that one: E2 82 followed by
    // A gives kWrong twice, then A.
    if (lead < 0xC2 || lead > 0xF4 || text.size() - at < static_cast<size_t>(more)) return kWrong;
    // E2 82 AC starts with 2 from its lead, then becomes 0x82 and 0x20AC.
    char32_t character = lead & (0x3F >> more);
    for (int i = 0; i < more; ++i) {
        if ((byte(at + i) & 0xC0) != 0x80) return kWrong;
        character = character << 6 | (byte(at + i) & 0x3F);
    }
    // Refuses forms longer than needed, such as E0 80 AF for 0x2F.
    constexpr char32_t kLeast[] = {0, 0x80, 0x800, 0x10000};
    if (character < kLeast[more] || character > 0x10FFFF || (character >= 0xD800 && character < 0xE000))
        return kWrong;
    at += more;
    return character;
}

void Utf8::Append(std::string& text, char32_t character) {
    // Replaced before writing, so that Next can read back whatever is appended.
    if (character > 0x10FFFF || (character >= 0xD800 && character < 0xE000)) character = kWrong;
    const auto tail = [&](int shift) { text += static_cast<char>(0x80 | (character >> shift & 0x3F)); };
    if (character < 0x80) {
        text += static_cast<char>(character);
    } else if (character < 0x800) {
        text += static_cast<char>(0xC0 | character >> 6);
        tail(0);
    } else if (character < 0x10000) {
        text += static_cast<char>(0xE0 | character >> 12);
        tail(6);
        tail(0);
    } else {
        text += static_cast<char>(0xF0 | character >> 18);
        tail(12);
        tail(6);
        tail(0);
    }
}

int Utf8::Count(std::string_view text) {
    int count = 0;
    for (size_t at = 0; at < text.size(); ++count) Next(text, at);
    return count;
}

size_t Utf8::Offset(std::string_view text, int character) {
    size_t at = 0;
    while (character-- > 0 && at < text.size()) Next(text, at);
    return at;
}
