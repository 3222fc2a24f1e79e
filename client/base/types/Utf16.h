#pragma once
// Text in units of UTF-16, which some packets carry and some limits count. A unit that belongs to no
// character reads as U+FFFD.
#include <string>
#include <string_view>

std::u16string ToUtf16(std::string_view text);
std::string FromUtf16(std::u16string_view text);
