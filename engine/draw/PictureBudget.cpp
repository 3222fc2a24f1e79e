/*
 * Keeps the tally of texels granted to unpacked pictures: one map from texture to whether it got
 * room, and one sum over those that did. Asking enters a picture even when it is refused, so the
 * refusal stays visible until a later ask succeeds or the picture is released.
 */
#include "engine/draw/PictureBudget.h"

#include <algorithm>
#include <unordered_map>

#include "engine/draw/PictureFile.h"

namespace {

// Those from files that want to be unpacked, and whether there was room for them.
auto& g_unpacked = *new std::unordered_map<const Texture*, bool>;  // textures may end after all statics
size_t g_texels = 0;                                               // of the latter

size_t TexelsOf(const Texture& texture) { return size_t(texture.Width()) * size_t(texture.Height()); }

}  // namespace

size_t PictureBudget::Texels(std::span<const uint8_t> file) {
    const PictureFile::Size size = PictureFile::SizeOf(file);
    return size_t(size.width) * size.height;
}

bool PictureBudget::Covers(const Texture& picture, bool standsOut) {
    bool& isCounted = g_unpacked[&picture];
    // Both limits apply to the same sum: of 256 Mi texels in all, figures may fill it up to 224
    // Mi.
    const size_t most = picture.IsOfFigure() && !standsOut ? kMostWithFigures : kMostTexels;
    if (!isCounted && g_texels + TexelsOf(picture) <= most) {
        isCounted = true;
        g_texels += TexelsOf(picture);
    }
    return isCounted;
}

bool PictureBudget::IsShort() {
    return std::ranges::any_of(g_unpacked, [](const auto& one) { return !one.second; });
}

bool PictureBudget::Knows(const Texture& picture) { return g_unpacked.contains(&picture); }

void PictureBudget::Release(const Texture& picture) {
    const auto known = g_unpacked.find(&picture);
    if (known == g_unpacked.end()) return;
    // A refused picture was never added, and taking it off would make the unsigned sum wrap.
    if (known->second) g_texels -= TexelsOf(picture);
    g_unpacked.erase(known);
}
