/*
 * Keeps opacity bytes for the textures made here in a shared map, keyed by address.
 */
#include "engine/draw/WhiteTexture.h"

#include <unordered_map>

static auto& g_alphas =
    *new std::unordered_map<const Texture*, std::vector<uint8_t>>;  // textures may end after all statics

TexturePtr WhiteTexture::Make(int width, int height) {
    TexturePtr texture = Texture::Create(width, height);
    g_alphas[texture.get()].resize(size_t(texture->Width()) * size_t(texture->Height()));
    return texture;
}

std::vector<uint8_t>* WhiteTexture::AlphaOf(const Texture& texture) {
    const auto found = g_alphas.find(&texture);
    return found == g_alphas.end() ? nullptr : &found->second;
}

// Must run before the address is used again, or AlphaOf would find the old bytes for a new
// texture.
void WhiteTexture::Forget(const Texture& texture) { g_alphas.erase(&texture); }
