#pragma once
// Reads templates: XML in which each element is an object. docs/templates.md tells how to write one.
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/SceneObject.h"

class Atlas;
class SoundClip;
class Texture;
class XmlText;

// Where the things come from that a template names. What is missing is empty.
class ResourceSource {
public:
    virtual ~ResourceSource() = default;
    virtual Ref<Atlas> GetAtlas(std::string_view name) const = 0;
    virtual std::shared_ptr<Texture> Picture(std::string_view name) const = 0;
    virtual std::shared_ptr<SoundClip> Sound(std::string_view name) const = 0;

    struct Xml {
        std::string place, text;
    };
    virtual std::optional<Xml> FindXml(std::string_view name) const = 0;  // a template to be used in others
    virtual std::vector<Xml> Styles() const = 0;                          // the nearest ones first
};

namespace TemplateReader {

// A template object of that name, to be copied. Mistakes are logged with file and line, and cost what they
// concern; a text that is no XML gives nothing.
Ref<SceneObject> Read(const XmlText& xml, const std::string& name, const ResourceSource& source);

}  // namespace TemplateReader
