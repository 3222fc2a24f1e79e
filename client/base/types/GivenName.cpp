#include "client/base/types/GivenName.h"

#include "engine/text/Label.h"

std::string GivenName::Escaped(std::string_view typed) { return EscapeMarks(typed); }

GivenName GivenName::OfTable(std::string text) {
    GivenName name;
    name.m_shown = std::move(text);
    return name;
}

std::string GivenName::Typed() const { return StripMarks(m_shown); }
