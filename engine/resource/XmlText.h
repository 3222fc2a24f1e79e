#pragma once
// A parsed XML text that knows its lines, for messages.
#include <pugixml.hpp>
#include <string>
#include <string_view>
#include <vector>

class XmlText {
public:
    static constexpr size_t kMostBytes = 4 << 20;
    // What is no XML, or has more bytes, is logged and has an empty root.
    XmlText(std::string_view text, std::string place);
    pugi::xml_node Root() const { return m_document.document_element(); }
    std::string Place(const pugi::xml_node& node) const;  // "file:line"

private:
    std::string PlaceOf(ptrdiff_t offset) const;
    std::string m_place;
    std::vector<size_t> m_lineEnds;
    pugi::xml_document m_document;
};
