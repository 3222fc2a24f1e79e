#pragma once
// A name that people choose: a player's, a pet's. Its brackets are no marks. Labels and notices get Shown(), and
// texts that are filled in take the name itself; as it was typed, it is only had by asking for that.
#include <concepts>
#include <string>
#include <string_view>

#include "client/base/types/Format.h"

class GivenName {
public:
    GivenName() = default;
    template <std::convertible_to<std::string_view> Text>
    GivenName(const Text& typed) : GivenName(Escaped(typed)) {}
    static GivenName OfTable(std::string text) { return GivenName(Ready{std::move(text)}); }  // marks count

    const std::string& Shown() const { return m_shown; }
    operator FormatValue() const { return m_shown; }
    std::string Typed() const;  // to compare, send and edit
    bool empty() const { return m_shown.empty(); }
    bool operator==(const GivenName&) const = default;

private:
    struct Ready {
        std::string text;
    };
    explicit GivenName(Ready ready) : m_shown(std::move(ready.text)) {}
    static Ready Escaped(std::string_view typed);

    std::string m_shown;
};
