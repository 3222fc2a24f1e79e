#include "engine/draw/TextureMemory.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <limits>
#include <utility>

#include "engine/draw/Frame.h"
#include "engine/draw/Texture.h"
#include "engine/draw/TextureSpot.h"

namespace {

constexpr unsigned kTarget = GL_TEXTURE_2D_ARRAY;
constexpr int kSide = TextureSpot::kPageSide;  // a page takes 16 MB
constexpr int kStripTexels = 1 << 16;          // that are prepared at once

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

struct Area {
    int page = 0, x = 0, y = 0, width = 0, height = 0;
};

Area AreaOf(const Texture& texture) {  // with its margins
    const TextureSpot& spot = *texture.Spot();
    return {spot.Page(), spot.X() - spot.MarginX(), spot.Y() - spot.MarginY(),
            texture.Width() + 2 * spot.MarginX(), texture.Height() + 2 * spot.MarginY()};
}

// Copies from an old array, which ends with it, to the one that is bound.
class PageCopier {
public:
    explicit PageCopier(unsigned pages) : m_pages(pages) {
        glGenFramebuffers(1, &m_reader);
        glBindFramebuffer(GL_READ_FRAMEBUFFER, m_reader);
    }
    ~PageCopier() {
        glDeleteFramebuffers(1, &m_reader);
        glDeleteTextures(1, &m_pages);
    }
    void Copy(const Area& from, const Area& to) const {
        glFramebufferTextureLayer(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, m_pages, 0, from.page);
        glCopyTexSubImage3D(kTarget, 0, to.x, to.y, to.page, from.x, from.y, from.width, from.height);
    }

private:
    unsigned m_pages, m_reader = 0;
};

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

// While pages are copied they take their memory twice, so there are never more than are needed.
void TextureMemory::GrowPages() {
    const int count = std::max(TextureSpot::PageCount(), 1);
    const PageCopier copier(std::exchange(m_pages, MakeArray(kSide, kSide, count)));
    for (int page = 0; page < m_pageCount; ++page) copier.Copy({page, 0, 0, kSide, kSide}, {page});
    m_pageCount = m_mostFilled = count;
}

// Lays all textures close together, the largest first, in an array that just holds them.
void TextureMemory::Repack() {
    std::vector<std::pair<const Texture*, Area>> moved;
    for (const Texture* texture : Texture::All()) {
        if (!texture->HasSpot() || !texture->Spot()->OnPage()) continue;
        moved.emplace_back(texture, AreaOf(*texture));
        texture->GiveUpSpot();
    }
    std::ranges::sort(moved, std::greater(),
                      [](const auto& entry) { return std::pair(entry.second.width, entry.second.height); });
    for (const auto& [texture, from] : moved) texture->Spot();

    const int pagesBefore = std::exchange(m_pageCount, std::max(TextureSpot::PageCount(), 1));
    const PageCopier copier(std::exchange(m_pages, MakeArray(kSide, kSide, m_pageCount)));
    for (const auto& [texture, from] : moved)
        if (from.page < pagesBefore) copier.Copy(from, AreaOf(*texture));
}

void TextureMemory::Tidy(double secondsPassed) {
    for (const Texture* texture : Texture::All()) texture->Age(secondsPassed);
    std::erase_if(m_own, [](const OwnArray& own) {
        if (own.spot.expired()) glDeleteTextures(1, &own.name);
        return own.spot.expired();
    });
    // Textures don't always fit closer, so it is tried again only after some have gone.
    const int filled = TextureSpot::FilledPages();
    m_isLoose = filled < m_mostFilled && (filled + 1) * 3 <= m_pageCount * 2;
    m_mostFilled = m_isLoose ? filled : std::max(m_mostFilled, filled);
}

void TextureMemory::MakeRoom(const Frame& frame) {
    const auto shown = frame.Shown();
    for (const Texture* texture : Texture::All()) {
        if (!texture->HasSpot()) continue;
        if (!shown.contains(texture))
            texture->Age(std::numeric_limits<double>::infinity());
        else if (texture->Spot()->Page() >= m_pageCount)
            texture->GiveUpSpot();
    }
    // Also for what comes with later frames, so that the pages grow only once.
    for (const Texture* texture : shown) texture->Spot();
}

bool TextureMemory::Arrange(const Frame& frame) {
    const bool lacksPages = TextureSpot::PageCount() > m_pageCount;
    if (lacksPages) MakeRoom(frame);
    const bool isLoose = std::exchange(m_isLoose, false);
    if (isLoose)
        Repack();
    else if (TextureSpot::PageCount() > m_pageCount)
        GrowPages();
    return lacksPages || isLoose;
}

int TextureMemory::Megabytes() const {
    size_t texels = size_t(m_pageCount) * kSide * kSide;
    for (const OwnArray& own : m_own) texels += own.texels;
    return static_cast<int>(texels * sizeof(Texture::Pixel) >> 20);
}

unsigned& TextureMemory::Own(const Texture& texture) {
    for (OwnArray& own : m_own)
        if (own.spot.lock() == texture.Spot()) return own.name;
    const int width = texture.Width(), height = texture.Height();
    return m_own.emplace_back(texture.Spot(), MakeArray(width, height, 1), size_t(width) * size_t(height))
        .name;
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
