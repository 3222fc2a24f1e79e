/*
 * Brings textures into graphics memory. Those whose spot lies on a page share large arrays,
 * numbered as in m_pages; others get an array of their own. Arrange makes room or closes gaps,
 * Upload sends the changed rows, and Tidy ages textures and deletes arrays that nobody uses. A
 * texture's spot decides where it lies, so giving up a spot is what frees or moves it. All of this
 * needs a current context.
 */
#include "engine/draw/TextureMemory.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <limits>
#include <utility>

#include "engine/draw/Frame.h"
#include "engine/draw/PictureBudget.h"
#include "engine/draw/Texture.h"
#include "engine/draw/TextureSpot.h"
#include "engine/draw/WhiteTexture.h"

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

// Filtering mixes neighbours, and the colour of clear ones mustn't count. Two parts are multiplied at once,
// and divided by 255 with rounding, since a figure has millions of pixels.
Texture::Pixel Multiplied(Texture::Pixel pixel) {
    // Each part has 16 bits to itself. For 200 with alpha 128: 25600 + 128 = 25728, plus 25728 >>
    // 8 = 100 is 25828, and >> 8 gives 100, as 200 * 128 / 255 is 100.4. The largest sum, 65153 +
    // 254, still fits into 16 bits, so red never spills into blue.
    const auto parts = [&](uint32_t two) {
        const uint32_t product = two * pixel.a + 0x800080;
        return (product + (product >> 8 & 0xFF00FF)) >> 8 & 0xFF00FF;
    };
    const uint32_t redBlue = parts(pixel.r | uint32_t(pixel.b) << 16), green = parts(pixel.g);
    return {uint8_t(redBlue), uint8_t(green), uint8_t(redBlue >> 16), pixel.a};
}

Texture::Pixel Grey(uint8_t alpha) { return {alpha, alpha, alpha, alpha}; }  // a white one, multiplied

}  // namespace

TextureMemory::TextureMemory() {
    // Raises the count that textures compare with, so that each is uploaded in full again.
    Texture::ForgetUploads();
    // The old spots describe arrays of an earlier memory.
    for (const Texture* texture : Texture::All()) texture->GiveUpSpot();
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    m_pages.resize(size_t(std::max(TextureSpot::ArrayCount(), 1)));
}

TextureMemory::~TextureMemory() {
    // Arrays not yet made have the name 0, which glDeleteTextures ignores.
    glDeleteTextures(static_cast<int>(m_pages.size()), m_pages.data());
    for (const OwnArray& own : m_own) glDeleteTextures(1, &own.name);
}

void TextureMemory::Tidy(double secondsPassed) {
    // What nobody sees gives way at once to what finds no room.
    if (PictureBudget::IsShort()) secondsPassed = PictureBudget::kKeptUnseen;
    for (const Texture* texture : Texture::All()) texture->Age(secondsPassed);
    // Runs after the ageing, so that spots given up just now free their arrays in the same call.
    std::erase_if(m_own, [](const OwnArray& own) {
        if (own.spot.expired()) glDeleteTextures(1, &own.name);
        return own.spot.expired();
    });
    m_wasTidied = true;
}

void TextureMemory::MakeRoom(const Frame& frame) {
    const auto shown = frame.Shown();
    const int arrays = static_cast<int>(m_pages.size());
    for (const Texture* texture : Texture::All()) {
        if (!texture->HasSpot()) continue;
        // What isn't shown lets go at once if it has a file. What is shown but was placed in an
        // array beyond the present ones gives up its spot, to be placed again in the room just
        // won; nothing has been uploaded there yet.
        if (!shown.contains(texture))
            texture->Age(std::numeric_limits<double>::infinity());
        else if (texture->Spot()->Array() >= arrays)
            texture->GiveUpSpot();
    }
    // Also for what comes with later frames, so that room is made only once.
    for (const Texture* texture : shown) texture->Spot();
    // Never fewer than before, as cutting off names here would lose arrays that still have to be
    // deleted; CloseGaps does that.
    m_pages.resize(size_t(std::max(TextureSpot::ArrayCount(), arrays)));
    m_mostFilled = std::max(m_mostFilled, TextureSpot::FilledPages());
}

// Into a gap of an earlier array, if there is one.
void TextureMemory::MoveForward(const Texture& texture) {
    const auto from = texture.Spot();  // keeps its place until it is copied
    const int marginX = from->MarginX(), marginY = from->MarginY();
    const unsigned pages = m_pages[size_t(from->Array())];
    // The temporary spot shows which array a new one would get. If that isn't an earlier one, or
    // the old array was never made, the texture stays.
    if (!pages || TextureSpot(texture.Width(), texture.Height()).Array() >= from->Array()) return;
    texture.GiveUpSpot();
    const TextureSpot& to = *texture.Spot();
    // The copy goes from the read framebuffer, which CloseGaps binds, to the array bound here.
    BindPages(to.Array());
    glFramebufferTextureLayer(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, pages, 0, from->Page());
    // Margins move along: 100 × 50 with margins of 1 copies 102 × 52, starting one texel before
    // the spot.
    glCopyTexSubImage3D(kTarget, 0, to.X() - marginX, to.Y() - marginY, to.Page(), from->X() - marginX,
                        from->Y() - marginY, texture.Width() + 2 * marginX, texture.Height() + 2 * marginY);
    if (from->IsFilled()) to.MarkFilled();
}

bool TextureMemory::CloseGaps() {
    // Leaves at least one page over: with 4 pages an array, 8 filled pages give 8 / 4 + 1 = 3
    // arrays.
    const int filled = TextureSpot::FilledPages(), enough = filled / TextureSpot::kArrayPages + 1;
    std::vector<const Texture*> last;
    // They don't always fit into the gaps, so it is tried again only after some have gone.
    if (filled < m_mostFilled && enough < TextureSpot::ArrayCount()) {
        m_mostFilled = filled;
        for (const Texture* texture : Texture::All())
            if (texture->HasSpot() && texture->Spot()->Array() >= enough) last.push_back(texture);
        // The widest come first, and the highest among equals, while the gaps are still large.
        std::ranges::sort(last, std::greater(), [](const Texture* texture) {
            return std::pair(texture->Width(), texture->Height());
        });
        unsigned reader;
        glGenFramebuffers(1, &reader);
        glBindFramebuffer(GL_READ_FRAMEBUFFER, reader);
        for (const Texture* texture : last) MoveForward(*texture);
        // Deleting a bound framebuffer also unbinds it.
        glDeleteFramebuffers(1, &reader);
    }
    m_mostFilled = std::max(m_mostFilled, filled);

    const auto used = static_cast<size_t>(std::max(TextureSpot::ArrayCount(), 1));
    // Only arrays at the end can go, since spots refer to the others by number; one always stays.
    for (; m_pages.size() > used; m_pages.pop_back()) glDeleteTextures(1, &m_pages.back());
    // True also when the textures tried found no better place.
    return !last.empty();
}

bool TextureMemory::Arrange(const Frame& frame) {
    const bool lacksPages = TextureSpot::ArrayCount() > static_cast<int>(m_pages.size());
    if (lacksPages) MakeRoom(frame);
    // True when places may have changed. Gaps are closed at most once after each Tidy; when pages
    // were lacking, the flag stays set for a later call.
    return lacksPages || (std::exchange(m_wasTidied, false) && CloseGaps());
}

int TextureMemory::Megabytes() const {
    const auto made = m_pages.size() - size_t(std::ranges::count(m_pages, 0u));
    size_t texels = made * TextureSpot::kArrayPages * kSide * kSide;
    for (const OwnArray& own : m_own) texels += own.texels;
    // Shifting by 20 turns bytes into megabytes: an own array of 1024 × 1024 with 4 bytes a texel
    // adds 4.
    return static_cast<int>(texels * sizeof(Texture::Pixel) >> 20);
}

// Found by the spot, not the texture: once a texture has a new spot it gets a new array, and Tidy
// deletes the old one. An expired spot locks to null and matches nothing.
unsigned& TextureMemory::Own(const Texture& texture) {
    for (OwnArray& own : m_own)
        if (own.spot.lock() == texture.Spot()) return own.name;
    const int width = texture.Width(), height = texture.Height();
    return m_own.emplace_back(texture.Spot(), MakeArray(width, height, 1), size_t(width) * size_t(height))
        .name;
}

void TextureMemory::BindPages(int array) {
    m_pages.resize(std::max(m_pages.size(), size_t(array) + 1));  // overlays come after Arrange
    unsigned& name = m_pages[size_t(array)];
    // Made at first use, so a numbered array costs no memory before something is bound to it.
    if (!name) name = MakeArray(kSide, kSide, TextureSpot::kArrayPages);
    glBindTexture(kTarget, name);
}

void TextureMemory::Bind(const Texture& texture) { glBindTexture(kTarget, Own(texture)); }

void TextureMemory::Upload(const Texture& texture) {
    // This clears the record of changes, so everything it returns has to be sent below.
    const Texture::Rows rows = texture.TakeChanges();
    if (rows.top >= rows.bottom) return;
    const TextureSpot& spot = *texture.Spot();
    spot.OnPage() ? BindPages(spot.Array()) : Bind(texture);

    const auto* white = WhiteTexture::AlphaOf(texture);
    const int marginX = spot.MarginX(), marginY = spot.MarginY(), width = texture.Width() + 2 * marginX;
    // Large pictures go in strips to keep the buffer small: a width of 1024 with its margins gives
    // 65536 / 1024 = 64 rows at once. A wider row than that still goes as one.
    const int end = rows.bottom + marginY, most = std::max(kStripTexels / width, 1);
    for (int top = rows.top - marginY, height; top < end; top += height) {
        height = std::min(end - top, most);
        m_strip.resize(size_t(width) * size_t(height));
        auto to = m_strip.begin();
        for (int y = top; y < top + height; ++y) {
            // Rows in the margins repeat the nearest real one, so row -1 is a copy of row 0. When
            // only a middle part changed, the rows next to it are simply sent again.
            const int row = std::clamp(y, 0, texture.Height() - 1);
            const ptrdiff_t first = ptrdiff_t(row) * texture.Width(), last = first + texture.Width() - 1;
            // Repeats the first and last texel, so that filtering at the edge doesn't mix in a
            // neighbour on the page. It adds just one on each side, so marginX has to be 0 or 1.
            const auto copy = [&](const auto& from, const auto& multiplied) {
                if (marginX) *to++ = multiplied(from[first]);
                to = std::transform(&from[first], &from[last] + 1, to, multiplied);
                if (marginX) *to++ = multiplied(from[last]);
            };
            // Pixels waits here if the picture is still being decoded.
            white ? copy(*white, Grey) : copy(texture.Pixels(), Multiplied);
        }
        // top starts at -marginY for the first rows, which puts the margin above the spot.
        glTexSubImage3D(kTarget, 0, spot.X() - marginX, spot.Y() + top, spot.Page(), width, height, 1,
                        GL_RGBA, GL_UNSIGNED_BYTE, m_strip.data());
    }
    spot.MarkFilled();
    // Comes last, since the strips read the pixels; they stay if nothing could give them again.
    texture.DropPixels();
}
