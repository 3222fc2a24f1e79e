#pragma once
// Small steps on texts.
#include <string>
#include <string_view>

// Without white space at its ends, also that of Chinese keyboards.
constexpr std::string_view Trim(std::string_view text) {
    for (size_t before = text.npos; text.size() < before;) {
        before = text.size();
        for (const std::string_view white : {" ", "\t", "\r", "\n", "\v", "\f", "\u3000"}) {
            if (text.starts_with(white)) text.remove_prefix(white.size());
            if (text.ends_with(white)) text.remove_suffix(white.size());
        }
    }
    return text;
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
