/*
 * Parses XML with pugixml and turns byte offsets into line numbers, using line ends collected
 * before parsing so that parse errors have them too.
 */
#include "engine/resource/XmlText.h"

#include <algorithm>

#include "engine/core/Log.h"

XmlText::XmlText(std::string_view text, std::string place) : m_place(std::move(place)) {
    if (text.size() > kMostBytes) {
        Log::Error(m_place, "is too large for a template or an atlas");
        return;
    }
    for (size_t at = text.find('\n'); at != text.npos; at = text.find('\n', at + 1)) m_lineEnds.push_back(at);
    const auto result = m_document.load_buffer(text.data(), text.size());
    if (result) return;
    Log::Error(PlaceOf(result.offset), "{}", result.description());
    // After an error pugixml keeps what it parsed so far; the root must be empty instead.
    m_document.reset();
}

std::string XmlText::Place(const pugi::xml_node& node) const { return PlaceOf(node.offset_debug()); }

std::string XmlText::PlaceOf(ptrdiff_t offset) const {
    const auto end = std::lower_bound(m_lineEnds.begin(), m_lineEnds.end(),
                                      static_cast<size_t>(std::max<ptrdiff_t>(offset, 0)));
    return fmt::format("{}:{}", m_place, end - m_lineEnds.begin() + 1);
}
