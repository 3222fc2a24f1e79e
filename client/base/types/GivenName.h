#pragma once
// A name that somebody has chosen, such as a player's, a pet's or a guild's. Its brackets are no marks.
// Labels and notices get Shown(), and texts that are filled in take the name itself; what was typed is only
// had by asking for it.
#include <concepts>
#include <string>
#include <string_view>

#include "client/base/types/Format.h"

class GivenName {
public:
    GivenName() = default;
    template <std::convertible_to<std::string_view> Text>
    GivenName(const Text& typed) : m_shown(Escaped(typed)) {}
    static GivenName OfTable(std::string text);  // whose marks count

    const std::string& Shown() const { return m_shown; }
    operator FormatValue() const { return m_shown; }
    std::string Typed() const;  // to compare, send and edit
    bool empty() const { return m_shown.empty(); }
    bool operator==(const GivenName&) const = default;

private:
    static std::string Escaped(std::string_view typed);

    std::string m_shown;
};
