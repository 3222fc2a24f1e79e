#pragma once
// A template before it becomes objects: its elements with all that styles, repeats and used templates add.
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Math.h"

class ResourceSource;
class XmlText;

struct TemplateNode {
    struct Attribute {
        std::string name, value, place;  // file and line, for messages
    };
    std::string element, place;
    std::vector<Attribute> attributes;
    std::vector<TemplateNode> children;
    Vec2 shift;  // by repeats, on top of its place

    bool IsPart() const;  // a component of the surrounding object
    const Attribute* Find(std::string_view attribute) const;
    std::string Take(std::string_view attribute);  // removes it; empty when it isn't there
    void Set(std::string_view attribute, std::string_view value);
    void SetDefault(std::string_view attribute, std::string_view value);
    TemplateNode* Child(std::string_view name);

    // Adds what `over` says; it wins where both speak. Its children refine those of the same name.
    void Merge(const TemplateNode& over);
};

// The root element of a template with everything put in place. Mistakes are logged and cost what they
// concern; what has no end throws.
TemplateNode ExpandTemplate(const XmlText& xml, const ResourceSource& source);
// Whether it would throw, without a word about other mistakes.
// `left` shrinks by what it takes: many templates that end have to end together, too.
inline constexpr int64_t kMostNodesTogether = 1'000'000;
bool IsEndless(const XmlText& xml, const ResourceSource& source, int64_t& left);
