#pragma once
// PNG and JPEG files, which come from outside and may be damaged, or ask for more than they seem to.
#include <cstdint>
#include <span>
#include <vector>

#include "engine/draw/Texture.h"

namespace PictureFile {

struct Size {
    unsigned width = 0, height = 0;
};
Size SizeOf(std::span<const uint8_t> file);  // as its head tells; zeros when it is no picture
// Of a file that has a size, the parts that decoding takes; empty when it is damaged or incomplete.
std::vector<uint8_t> Needed(std::span<const uint8_t> file);
Texture::Picture Decode(std::span<const uint8_t> file);  // empty when it can't be read

}  // namespace PictureFile
