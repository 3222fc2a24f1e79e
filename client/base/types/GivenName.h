#pragma once
// A name that somebody has chosen, such as a player's, a pet's or a guild's: nothing in it is a mark.
#include <string>
#include <string_view>

class GivenName {
public:
    GivenName() = default;
    explicit GivenName(std::string_view typed);
    static GivenName OfTable(std::string_view text);  // whose marks are colours

    const std::string& Shown() const { return m_shown; }  // in labels and notices
    std::string Typed() const;                            // to compare, send and edit

    bool empty() const { return m_shown.empty(); }
    bool operator==(const GivenName&) const = default;

private:
    std::string m_shown;
};
