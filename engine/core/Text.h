#pragma once
// Small steps on texts.
#include <string>
#include <string_view>

// Without white space at its ends.
constexpr std::string_view Trim(std::string_view text) {
    constexpr std::string_view kWhite = " \t\r\n\v\f";
    const size_t first = text.find_first_not_of(kWhite);
    return first == text.npos ? std::string_view()
                              : text.substr(first, text.find_last_not_of(kWhite) - first + 1);
}

// With small letters in place of A to Z.
inline std::string Lower(std::string_view text) {
    std::string lower(text);
    for (char& c : lower)
        if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
    return lower;
}

// Behind the last "/": the name of a file.
constexpr std::string_view LastPart(std::string_view path) { return path.substr(path.rfind('/') + 1); }
