#pragma once
// A text of a binary table. It lies there as it came, in Big5, and is decoded when somebody asks for it: most
// texts are never shown. Valid as long as the table.
#include <string>
#include <string_view>

class TableText {
public:
    constexpr TableText() = default;
    explicit constexpr TableText(const char* big5) : m_big5(big5) {}  // zero-terminated

    std::string Str() const;  // as the player reads it, in simplified characters
    operator std::string() const { return Str(); }
    std::string_view Big5() const { return m_big5 ? std::string_view(m_big5) : std::string_view(); }
    bool empty() const { return !m_big5 || !*m_big5; }

private:
    const char* m_big5 = nullptr;
};
