#pragma once
// Takes texts apart. Parts are views of the text that they were taken from.
#include <span>
#include <string>
#include <string_view>

#include "engine/core/Text.h"

namespace g_Func {

// The part before the key; `text` keeps what follows it.
// Without the key that is all of it, and nothing is left.
constexpr std::string_view CutStrBeforeKey(std::string_view& text, std::string_view key) {
    const size_t at = text.find(key);
    const std::string_view before = text.substr(0, at);
    text = at == text.npos ? std::string_view() : text.substr(at + key.size());
    return before;
}

// The part after the key; `text` keeps what stands before it.
// Without the key that is nothing, and all is left.
constexpr std::string_view CutStrAfterKey(std::string_view& text, std::string_view key) {
    const size_t at = text.find(key);
    if (at == text.npos) return {};
    const std::string_view after = text.substr(at + key.size());
    text = text.substr(0, at);
    return after;
}

// The index of the first of the keys that occurs anywhere, or -1; `text` keeps what follows it, trimmed.
constexpr int OutKeyInStr(std::string_view& text, std::span<const std::string_view> keys) {
    for (size_t key = 0; key < keys.size(); ++key)
        if (const size_t at = text.find(keys[key]); at != text.npos) {
            text = Trim(text.substr(at + keys[key].size()));
            return static_cast<int>(key);
        }
    return -1;
}

}  // namespace g_Func

// The first line, whatever ends it; `text` keeps the others.
constexpr std::string_view NextLine(std::string_view& text) {
    std::string_view line = g_Func::CutStrBeforeKey(text, "\n");
    if (line.ends_with('\r')) line.remove_suffix(1);
    return line;
}

// With every occurrence replaced, from the first on; what was put in is not looked at again.
inline std::string ReplaceAll(std::string_view text, std::string_view what, std::string_view by) {
    std::string replaced;
    for (size_t at; !what.empty() && (at = text.find(what)) != text.npos;
         text.remove_prefix(at + what.size()))
        replaced.append(text.substr(0, at)).append(by);
    return replaced.append(text);
}
