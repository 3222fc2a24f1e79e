#pragma once
// What pictures may take, since a few bytes may ask for gigabytes.
#include <cstddef>
#include <cstdint>
#include <span>

class Texture;

namespace PictureBudget {

inline constexpr size_t kMostTexels = 256 << 20;  // of all unpacked files at once, which is a gigabyte
inline constexpr size_t kMostOfABundle = 48 << 20;

size_t Texels(std::span<const uint8_t> file);  // as its head tells; 0 when it is no picture

// Whether there is room for it. It is then counted until it is gone or only its file is left.
bool Covers(const Texture& picture);

// Of one without a file that is white all over, as letters are: only how opaque it is stays in memory, a
// quarter, and its pixels are made from that when somebody asks for them.
void KeepOnlyAlpha(const Texture& white);

}  // namespace PictureBudget
