#pragma once
// Reads templates: XML in which each element is an object. docs/templates.md tells how to write one.
#include <string>
#include <string_view>

#include "engine/core/SceneObject.h"

class ResourceSource;  // where the atlases and styles come from that a template names

namespace TemplateReader {

// A template object, to be copied. Mistakes are logged with file and line, and cost what they concern; a text that is
// no XML gives nothing.
Ref<SceneObject> Read(std::string_view xml, const std::string& place, const ResourceSource& source);

}  // namespace TemplateReader
