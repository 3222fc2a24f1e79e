#include "client/base/types/GivenName.h"

#include "client/base/types/TextParts.h"
#include "engine/text/Label.h"

// "#" begins the marks of messages, see TextRules.h; "[/s]" keeps it from that as it does a bracket.
GivenName::GivenName(std::string_view typed) : m_shown(ReplaceAll(EscapeMarks(typed), "#", "#[/s]")) {}

GivenName GivenName::OfTable(std::string_view text) {
    GivenName name;
    name.m_shown = text;
    return name;
}

std::string GivenName::Typed() const { return StripMarks(m_shown); }
