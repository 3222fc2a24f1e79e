#include "engine/draw/TextureMemory.h"

#include <epoxy/gl.h>

#include "engine/draw/Texture.h"
#include "engine/draw/TextureSpot.h"

namespace {

constexpr unsigned kTarget = GL_TEXTURE_2D_ARRAY;
constexpr int kStripTexels = 1 << 16;  // that are prepared at once

unsigned MakeArray(int width, int height, int layers) {
    unsigned name;
    glGenTextures(1, &name);
    glBindTexture(kTarget, name);
    glTexStorage3D(kTarget, 1, GL_RGBA8, width, height, layers);
    for (const unsigned filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
        glTexParameteri(kTarget, filter, GL_LINEAR);
    for (const unsigned way : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
        glTexParameteri(kTarget, way, GL_CLAMP_TO_EDGE);
    return name;
}

// Filtering mixes neighbours, and the colour of clear ones mustn't count. Two parts are multiplied at once,
// and divided by 255 with rounding, since a figure has millions of pixels.
Texture::Pixel Multiplied(Texture::Pixel pixel) {
    const auto parts = [&](uint32_t two) {
        const uint32_t product = two * pixel.a + 0x800080;
        return (product + (product >> 8 & 0xFF00FF)) >> 8 & 0xFF00FF;
    };
    const uint32_t redBlue = parts(pixel.r | uint32_t(pixel.b) << 16), green = parts(pixel.g);
    return {uint8_t(redBlue), uint8_t(green), uint8_t(redBlue >> 16), pixel.a};
}

}  // namespace

TextureMemory::TextureMemory() {
    Texture::ForgetUploads();
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    GrowPages();
}

TextureMemory::~TextureMemory() {
    glDeleteTextures(1, &m_pages);
    for (const OwnArray& own : m_own) glDeleteTextures(1, &own.name);
}

void TextureMemory::GrowPages() {
    const int count = TextureSpot::PageCount() + 1;  // each takes 16 MB
    const unsigned grown = MakeArray(TextureSpot::kPageSide, TextureSpot::kPageSide, count);
    unsigned reader;
    glGenFramebuffers(1, &reader);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, reader);
    for (int page = 0; page < m_pageCount; ++page) {
        glFramebufferTextureLayer(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, m_pages, 0, page);
        glCopyTexSubImage3D(kTarget, 0, 0, 0, page, 0, 0, TextureSpot::kPageSide, TextureSpot::kPageSide);
    }
    glDeleteFramebuffers(1, &reader);
    glDeleteTextures(1, &m_pages);
    m_pages = grown;
    m_pageCount = count;
}

unsigned& TextureMemory::Own(const Texture& texture) {
    for (OwnArray& own : m_own)
        if (own.spot.lock() == texture.Spot()) return own.name;
    std::erase_if(m_own, [](const OwnArray& own) {
        if (own.spot.expired()) glDeleteTextures(1, &own.name);
        return own.spot.expired();
    });
    return m_own.emplace_back(texture.Spot(), MakeArray(texture.Width(), texture.Height(), 1)).name;
}

void TextureMemory::BindPages() { glBindTexture(kTarget, m_pages); }
void TextureMemory::Bind(const Texture& texture) { glBindTexture(kTarget, Own(texture)); }

void TextureMemory::Upload(const Texture& texture) {
    const Texture::Rows rows = texture.TakeChanges();
    if (rows.top >= rows.bottom) return;
    const TextureSpot& spot = *texture.Spot();
    if (spot.Page() >= m_pageCount) GrowPages();
    spot.OnPage() ? BindPages() : Bind(texture);

    const int marginX = spot.MarginX(), marginY = spot.MarginY(), width = texture.Width() + 2 * marginX;
    const int end = rows.bottom + marginY, most = std::max(kStripTexels / width, 1);
    for (int top = rows.top - marginY, height; top < end; top += height) {
        height = std::min(end - top, most);
        m_strip.resize(size_t(width) * size_t(height));
        auto to = m_strip.begin();
        for (int y = top; y < top + height; ++y) {
            const int row = std::clamp(y, 0, texture.Height() - 1);
            const Texture::Pixel* from = &texture.Pixels()[size_t(row) * size_t(texture.Width())];
            if (marginX) *to++ = Multiplied(from[0]);
            to = std::transform(from, from + texture.Width(), to, Multiplied);
            if (marginX) *to++ = Multiplied(from[texture.Width() - 1]);
        }
        glTexSubImage3D(kTarget, 0, spot.X() - marginX, spot.Y() + top, std::max(spot.Page(), 0), width,
                        height, 1, GL_RGBA, GL_UNSIGNED_BYTE, m_strip.data());
    }
    texture.DropPixels();
}
