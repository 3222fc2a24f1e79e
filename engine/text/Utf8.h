#pragma once
// Characters of UTF-8 text. A byte that belongs to no
// character counts as one, U+FFFD, so any bytes can be walked.
#include <cstddef>
#include <string>
#include <string_view>

namespace Utf8 {

constexpr char32_t kWrong = 0xFFFD;

// The character at `at`, which must lie within the text, and moves `at` behind it.
char32_t Next(std::string_view text, size_t& at);
void Append(std::string& text, char32_t character);

int Count(std::string_view text);
size_t Offset(std::string_view text,
              int character);  // its first byte; the end of the text when it isn't there

}  // namespace Utf8
