#include "engine/draw/Texture.h"

#include <SDL2/SDL_image.h>

#include <utility>

#include "engine/core/Log.h"
#include "engine/draw/TextureSpot.h"

namespace {

constexpr int kLargest = 8192;  // pixels a side

struct Size {
    unsigned width = 0, height = 0;
};

// Told by the head of the file, so that a small file can't ask for gigabytes. Zero when it is no picture.
Size SizeOf(std::span<const uint8_t> file) {
    const auto number = [&](size_t at, int bytes) {
        unsigned value = 0;
        for (int i = 0; i < bytes; ++i) value = value << 8 | (at + i < file.size() ? file[at + i] : 0);
        return value;
    };
    if (number(0, 4) == 0x89504E47) return {number(16, 4), number(20, 4)};
    if (number(0, 3) != 0xFFD8FF) return {};
    for (size_t at = 2; at + 9 < file.size() && file[at] == 0xFF; at += 2 + number(at + 2, 2)) {
        const uint8_t kind = file[at + 1];
        const bool startsFrame = kind >= 0xC0 && kind <= 0xCF && kind != 0xC4 && kind != 0xC8 && kind != 0xCC;
        if (startsFrame) return {number(at + 7, 2), number(at + 5, 2)};
    }
    return {};
}

struct FreeSurface {
    void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, FreeSurface>;

// Nothing when the file is damaged.
std::vector<Texture::Pixel> DecodePixels(std::span<const uint8_t> file) {
    [[maybe_unused]] static const int ready = IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG);
    const Surface decoded(IMG_Load_RW(SDL_RWFromConstMem(file.data(), static_cast<int>(file.size())), 1));
    const Surface surface(decoded ? SDL_ConvertSurfaceFormat(decoded.get(), SDL_PIXELFORMAT_RGBA32, 0)
                                  : nullptr);
    if (!surface) return {};
    std::vector<Texture::Pixel> pixels(size_t(surface->w) * size_t(surface->h));
    for (int y = 0; y < surface->h; ++y) {
        const auto* row = static_cast<const uint8_t*>(surface->pixels) + ptrdiff_t(y) * surface->pitch;
        std::copy_n(reinterpret_cast<const Texture::Pixel*>(row), surface->w,
                    pixels.begin() + ptrdiff_t(y) * surface->w);
    }
    return pixels;
}

}  // namespace

TexturePtr Texture::Create(int width, int height) { return Create(width, height, {}); }

TexturePtr Texture::Create(int width, int height, Pixel fill) {
    const TexturePtr texture(new Texture(std::clamp(width, 1, kLargest), std::clamp(height, 1, kLargest)));
    texture->m_pixels.assign(size_t(texture->m_width) * size_t(texture->m_height), fill);
    return texture;
}

TexturePtr Texture::Decode(std::span<const uint8_t> file, std::string_view place) {
    const Size size = SizeOf(file);
    if (size.width == 0 || size.height == 0) {
        Log::Error(place, "this is no PNG or JPEG picture");
        return nullptr;
    }
    if (size.width > kLargest || size.height > kLargest) {
        Log::Error(place, "a picture of {} × {} pixels is too large", size.width, size.height);
        return nullptr;
    }
    auto pixels = DecodePixels(file);
    if (pixels.size() != size_t(size.width) * size.height) {
        Log::Error(place, "the picture can't be read: {}", SDL_GetError());
        return nullptr;
    }
    const TexturePtr texture(new Texture(static_cast<int>(size.width), static_cast<int>(size.height)));
    texture->m_pixels = std::move(pixels);
    texture->m_file.assign(file.begin(), file.end());
    return texture;
}

Texture::Texture(int width, int height) : m_width(width), m_height(height) {}
Texture::~Texture() = default;

const std::vector<Texture::Pixel>& Texture::Pixels() const {
    if (m_pixels.empty()) {
        m_pixels = DecodePixels(m_file);
        m_pixels.resize(size_t(m_width) * size_t(m_height));  // memory may be short
    }
    return m_pixels;
}

void Texture::DropPixels() const {
    if (!m_file.empty()) m_pixels = {};
}

const std::shared_ptr<const TextureSpot>& Texture::Spot() const {
    if (!m_spot) m_spot = std::make_shared<TextureSpot>(m_width, m_height);
    return m_spot;
}

Texture::Rows Texture::TakeChanges() const {
    if (std::exchange(m_memory, g_memory) != g_memory) m_changed = {0, m_height};
    return std::exchange(m_changed, {});
}

void Texture::Write(int x, int y, int width, int height, std::span<const Pixel> pixels) {
    const int left = std::max(x, 0), right = std::min(x + width, m_width);
    const int top = std::max(y, 0), bottom = std::min(y + height, m_height);
    if (left >= right || top >= bottom || pixels.size() < size_t(width) * size_t(height)) return;
    if (!m_file.empty()) {
        Pixels();
        m_file = {};  // which no longer tells the truth
    }
    for (int row = top; row < bottom; ++row)
        std::copy_n(pixels.begin() + static_cast<ptrdiff_t>(row - y) * width + (left - x), right - left,
                    m_pixels.begin() + static_cast<ptrdiff_t>(row) * m_width + left);
    ++g_changes;
    const bool isClean = m_changed.top >= m_changed.bottom;
    m_changed = {isClean ? top : std::min(m_changed.top, top),
                 isClean ? bottom : std::max(m_changed.bottom, bottom)};
}
