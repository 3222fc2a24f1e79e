#include "engine/draw/TextureMemory.h"

#include <epoxy/gl.h>

#include "engine/draw/Texture.h"
#include "engine/draw/TextureSpot.h"

namespace {

constexpr unsigned kTarget = GL_TEXTURE_2D_ARRAY;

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

// Filtering mixes neighbours, and the colour of clear ones mustn't count.
Texture::Pixel Multiplied(Texture::Pixel pixel) {
    const auto part = [&](unsigned value) { return static_cast<uint8_t>((value * pixel.a + 127) / 255); };
    return {part(pixel.r), part(pixel.g), part(pixel.b), pixel.a};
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

    const int marginX = spot.MarginX(), marginY = spot.MarginY();
    const int width = texture.Width() + 2 * marginX, height = rows.bottom - rows.top + 2 * marginY;
    std::vector<Texture::Pixel> pixels;
    pixels.reserve(size_t(width) * size_t(height));
    for (int y = rows.top - marginY; y < rows.bottom + marginY; ++y) {
        const int row = std::clamp(y, 0, texture.Height() - 1);
        const Texture::Pixel* from = &texture.Pixels()[size_t(row) * size_t(texture.Width())];
        if (marginX) pixels.push_back(Multiplied(from[0]));
        std::transform(from, from + texture.Width(), std::back_inserter(pixels), Multiplied);
        if (marginX) pixels.push_back(Multiplied(from[texture.Width() - 1]));
    }
    glTexSubImage3D(kTarget, 0, spot.X() - marginX, spot.Y() + rows.top - marginY, std::max(spot.Page(), 0),
                    width, height, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    texture.DropPixels();
}
