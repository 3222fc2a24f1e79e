#pragma once
// Reads the list of pictures that makes a texture an atlas; docs/atlases.md tells how it is written.
#include <functional>
#include <string>
#include <string_view>

#include "engine/draw/Atlas.h"

class XmlText;

namespace AtlasReader {

// An atlas object of that name, outside the scene. `picture` finds the texture of a name, or logs why not.
// Nothing without a texture; other mistakes are logged and cost the picture that they concern.
Ref<Atlas> Read(const XmlText& xml, const std::string& name,
                const std::function<TexturePtr(std::string_view, Texture::Shows)>& picture);

}  // namespace AtlasReader
