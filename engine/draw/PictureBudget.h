#pragma once
// What pictures from files may take once they are unpacked, since a few bytes may ask for gigabytes.
#include <cstddef>
#include <cstdint>
#include <span>

#include "engine/draw/Texture.h"

namespace PictureBudget {

inline constexpr size_t kMostTexels = 256 << 20;  // of all at once, which is a gigabyte
inline constexpr size_t kMostWithFigures = kMostTexels / 8 * 7;
inline constexpr size_t kMostOfABundle = 48 << 20;
inline constexpr double kKeptUnseen = 30;  // seconds

size_t Texels(std::span<const uint8_t> file);  // as its head tells; 0 when it is no picture

// Whether there is room for it. It is then counted until it is gone or only its file is left. Figures leave
// some to others, unless they stand out of the crowd.
bool Covers(const Texture& picture, bool standsOut = false);
bool Knows(const Texture& picture);  // it was asked about since it was last released
bool IsShort();                      // some found none
void Release(const Texture& picture);

}  // namespace PictureBudget
