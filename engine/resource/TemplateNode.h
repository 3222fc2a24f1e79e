#pragma once
// A template before it becomes objects: its elements with all that styles, repeats and used templates add.
#include <functional>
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

    // The attribute with the components that the element brings; no file can write it.
    static constexpr const char* kParts = "<parts>";

    bool IsPart() const;  // a component of the surrounding object
    const Attribute* Find(std::string_view attribute) const;
    std::string Take(std::string_view attribute);  // removes it; empty when it isn't there
    void Set(std::string_view attribute, std::string_view value);
    void SetDefault(std::string_view attribute, std::string_view value);
    TemplateNode* Child(std::string_view name);

    // Adds what `over` says; it wins where both speak. Its children refine those of the same name.
    void Merge(const TemplateNode& over);
};

// Gives the root element of a template with everything put in place. It has read the styles and can do so for
// many. Mistakes cost what they concern, and are logged if it `tells`; what has no end throws.
std::function<TemplateNode(const XmlText&)> TemplateExpander(const ResourceSource& source, bool tells);
