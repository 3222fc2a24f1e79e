/*
 * Checks that UTF-8 text survives writing and reading, that places are counted in characters
 * rather than bytes, and that damaged text is still read to its end.
 */
#include <gtest/gtest.h>

#include <vector>

#include "engine/text/Utf8.h"

namespace {

std::u32string Decoded(std::string_view text) {
    std::u32string characters;
    // Next moves at past what it has read. It has to do so on bad bytes too, or this loop would
    // not end.
    for (size_t at = 0; at < text.size();) characters += Utf8::Next(text, at);
    return characters;
}

TEST(Utf8, ReadsWhatItWrites) {
    const std::u32string characters = {0,     'a',    0x7F,    0x80,  0x7FF,   0x800,
                                       U'漢', 0xFFFF, 0x10000, U'😀', 0x10FFFF};
    std::string text;
    for (const char32_t character : characters) Utf8::Append(text, character);
    EXPECT_EQ(Decoded(text), characters);
    EXPECT_EQ(Utf8::Count(text), 11);
    // The six characters before it take 1 + 1 + 1 + 2 + 2 + 3 = 10 bytes.
    EXPECT_EQ(text.substr(Utf8::Offset(text, 6), 3), "漢");
    EXPECT_EQ(Utf8::Offset(text, 12), text.size());
}

TEST(Utf8, TakesAnyBytes) {
    // Each byte that can't be used gives a U+FFFD of its own, so three bad bytes give three.
    const struct {
        std::string_view text;
        std::u32string characters;
    } cases[] = {
        {"\xE6\xBC", U"\uFFFD\uFFFD"},    // ends within a character
        {"\xE6z\xBC", U"\uFFFDz\uFFFD"},  // broken off
        {"\xC0\x80", U"\uFFFD\uFFFD"},    // longer than needed
        {"\xE0\x80\xAF", U"\uFFFD\uFFFD\uFFFD"},
        {"\xED\xA0\x80", U"\uFFFD\uFFFD\uFFFD"},  // half of a surrogate pair
        {"\xF4\x90\x80\x80", U"\uFFFD\uFFFD\uFFFD\uFFFD"},
        {"\xFF\xF0", U"\uFFFD\uFFFD"},
    };
    for (const auto& c : cases) EXPECT_EQ(Decoded(c.text), c.characters) << c.text;
    std::string text;
    Utf8::Append(text, 0xD800);
    EXPECT_EQ(text, "\uFFFD");
}

}  // namespace
