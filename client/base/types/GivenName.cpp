#include "client/base/types/GivenName.h"

#include "engine/text/Label.h"

GivenName::GivenName(std::string_view typed) : m_shown(EscapeMarks(typed)) {}

GivenName GivenName::OfTable(std::string_view text) {
    GivenName name;
    name.m_shown = text;
    return name;
}

std::string GivenName::Typed() const { return StripMarks(m_shown); }
