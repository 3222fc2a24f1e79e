#pragma once
// Numbers that come from outside or must fit into a narrow field.
#include <charconv>
#include <concepts>
#include <limits>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>

#include "client/base/types/TextParts.h"

// A decimal number with an optional sign and white space around it. Nothing when the text is anything else,
// or a number that T can't hold.
template <class T>
    requires(std::integral<T> || std::floating_point<T>)
std::optional<T> ParseNumber(std::string_view text) {
    text = Trim(text);
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    T value{};
    const char* end = text.data() + text.size();
    const auto [stop, error] = std::from_chars(text.data(), end, value);
    if (error != std::errc() || stop != end) return std::nullopt;
    return value;
}

// The value in a narrower type; one that doesn't fit throws.
template <std::integral To, std::integral From>
constexpr To Narrow(From value) {
    if (!std::in_range<To>(value)) throw std::out_of_range("number out of range: " + std::to_string(value));
    return static_cast<To>(value);
}

// The same, but a value that doesn't fit becomes the nearest one that does.
template <std::integral To, std::integral From>
constexpr To Limit(From value) {
    if (std::in_range<To>(value)) return static_cast<To>(value);
    return std::cmp_less(value, 0) ? std::numeric_limits<To>::min() : std::numeric_limits<To>::max();
}

namespace g_Func {

// A number with how many characters it has before it: 123 is "3123".
inline std::string IntToLengthStr(int value) {
    const std::string text = std::to_string(value);
    return std::to_string(text.size()) + text;
}

// "127.0.0.1" as one number, negative from 128.0.0.0 on.
inline std::optional<int32_t> IpToLong(std::string_view address) {
    uint32_t value = 0;
    for (int part = 0; part < 4; ++part) {
        const auto byte = ParseNumber<uint8_t>(CutStrBeforeKey(address, "."));
        if (!byte) return std::nullopt;
        value = value << 8 | *byte;
    }
    return address.empty() ? std::optional(static_cast<int32_t>(value)) : std::nullopt;
}

}  // namespace g_Func
