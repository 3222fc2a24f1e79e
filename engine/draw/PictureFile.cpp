#include "engine/draw/PictureFile.h"

#include <SDL2/SDL_image.h>
#include <png.h>
#include <zlib.h>

#include <algorithm>
#include <memory>
#include <string_view>

namespace {

unsigned Number(std::span<const uint8_t> file, size_t at, int bytes) {
    unsigned value = 0;
    for (int i = 0; i < bytes; ++i) value = value << 8 | (at + i < file.size() ? file[at + i] : 0);
    return value;
}

bool IsPng(std::span<const uint8_t> file) { return Number(file, 0, 4) == 0x89504E47; }

// The parts that show, if all are there and have their checksums. Texts would be unpacked, too, and a few
// bytes may hold megabytes.
std::vector<uint8_t> NeededPng(std::span<const uint8_t> file) {
    constexpr std::string_view kColors[] = {"tRNS", "gAMA", "cHRM", "sRGB", "iCCP"};
    constexpr size_t kLongest = 4096;  // of these; a usual colour profile has 3,000 bytes
    std::vector<uint8_t> needed;
    needed.reserve(file.size());
    needed.assign(file.begin(), file.begin() + 8);
    for (size_t at = 8; at + 12 <= file.size();) {
        const size_t length = Number(file, at, 4), end = at + 12 + length;
        if (end > file.size()) return {};
        const std::string_view kind(reinterpret_cast<const char*>(&file[at + 4]), 4);
        const bool matters = !(kind[0] & 0x20);
        if (matters && crc32_z(0, &file[at + 4], length + 4) != Number(file, end - 4, 4)) return {};
        if (matters || (length < kLongest && std::ranges::count(kColors, kind)))
            needed.insert(needed.end(), file.begin() + at, file.begin() + end);
        if (kind == "IEND") return needed;
        at = end;
    }
    return {};
}

// Whether a JPEG file has all parts, and doesn't take far longer to read than to fetch. They have no
// checksums, and the end may be missing.
bool IsWholeJpeg(std::span<const uint8_t> file) {
    constexpr uint8_t kScan = 0xDA, kEnd = 0xD9, kFill = 0xFF;
    constexpr int kMostScans = 100;  // each goes over the whole picture
    const auto goesOn = [](uint8_t kind) { return kind == 0 || (kind & 0xF8) == 0xD0; };
    int scans = 0;
    for (size_t at = 2; at + 4 <= file.size() && scans <= kMostScans;) {
        const uint8_t kind = file[at + 1];
        if (file[at] != 0xFF || kind < 0xC0 || goesOn(kind)) return false;
        if (kind == kEnd) break;
        at += kind == kFill ? 1 : 2 + Number(file, at + 2, 2);
        if (kind != kScan) continue;
        ++scans;
        while (at + 1 < file.size() && (file[at] != 0xFF || goesOn(file[at + 1]))) ++at;
    }
    return scans > 0 && scans <= kMostScans;
}

// Nothing when the file is damaged.
Texture::Picture DecodePng(std::span<const uint8_t> file) {
    png_image head{};
    head.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&head, file.data(), file.size())) return {};
    head.format = PNG_FORMAT_RGBA;
    Texture::Picture pixels(size_t(head.width) * size_t(head.height));
    if (!png_image_finish_read(&head, nullptr, pixels.data(), 0, nullptr)) return {};
    return pixels;
}

struct FreeSurface {
    void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, FreeSurface>;

// JPEG, and PNG of 16 bits, which the way above takes for linear light and jumbles when it is interlaced.
Texture::Picture DecodeOthers(std::span<const uint8_t> file) {
    [[maybe_unused]] static const int ready = IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG);
    // By name, or what only begins like a JPEG could be read as a drawing of any size.
    SDL_RWops* const bytes = SDL_RWFromConstMem(file.data(), static_cast<int>(file.size()));
    Surface surface(IsPng(file) ? IMG_LoadPNG_RW(bytes) : IMG_LoadJPG_RW(bytes));
    SDL_RWclose(bytes);
    if (surface) surface.reset(SDL_ConvertSurfaceFormat(surface.get(), SDL_PIXELFORMAT_RGBA32, 0));
    if (!surface) return {};
    const auto* first = static_cast<const Texture::Pixel*>(surface->pixels);
    return Texture::Picture(first, first + size_t(surface->w) * size_t(surface->h));
}

}  // namespace

PictureFile::Size PictureFile::SizeOf(std::span<const uint8_t> file) {
    constexpr uint32_t kHeader = 0x49484452;  // "IHDR"; the decoder would also find it further on
    if (IsPng(file))
        return Number(file, 12, 4) == kHeader ? Size{Number(file, 16, 4), Number(file, 20, 4)} : Size{};
    if (Number(file, 0, 3) != 0xFFD8FF) return {};
    for (size_t at = 2; at + 9 < file.size() && file[at] == 0xFF; at += 2 + Number(file, at + 2, 2)) {
        const uint8_t kind = file[at + 1];
        // The decoder goes on elsewhere after what has no length, and may find another size there.
        const bool hasLength =
            kind >= 0xC0 && (kind < 0xD0 || kind > 0xDA) && kind != 0xFF && Number(file, at + 2, 2) >= 2;
        if (!hasLength) return {};
        const bool startsFrame = kind >= 0xC0 && kind <= 0xCF && kind != 0xC4 && kind != 0xC8 && kind != 0xCC;
        if (startsFrame) return {Number(file, at + 7, 2), Number(file, at + 5, 2)};
    }
    return {};
}

std::vector<uint8_t> PictureFile::Needed(std::span<const uint8_t> file) {
    if (IsPng(file)) return NeededPng(file);
    return IsWholeJpeg(file) ? std::vector(file.begin(), file.end()) : std::vector<uint8_t>();
}

Texture::Picture PictureFile::Decode(std::span<const uint8_t> file) {
    const bool isFine = Number(file, 24, 1) > 8;  // the bits of a PNG
    return IsPng(file) && !isFine ? DecodePng(file) : DecodeOthers(file);
}
