#pragma once
// White all over, as letters are, and clear at first. Only how opaque it is stays in memory, a quarter.
#include <cstdint>
#include <vector>

#include "engine/draw/Texture.h"

namespace WhiteTexture {

TexturePtr Make(int width, int height);
std::vector<uint8_t>* AlphaOf(const Texture& texture);  // row by row; null for others
void Forget(const Texture& texture);                    // it ends

}  // namespace WhiteTexture
