#include "client/base/types/GivenName.h"

#include "engine/text/Label.h"

GivenName::Ready GivenName::Escaped(std::string_view typed) { return {EscapeMarks(typed)}; }

std::string GivenName::Typed() const { return StripMarks(m_shown); }
