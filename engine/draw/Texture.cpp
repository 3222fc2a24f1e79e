#include "engine/draw/Texture.h"

#include <SDL2/SDL_image.h>
#include <png.h>
#include <zlib.h>

#include <atomic>
#include <cmath>
#include <utility>

#include "engine/core/Log.h"
#include "engine/core/Worker.h"
#include "engine/draw/PictureBudget.h"
#include "engine/draw/TextureSpot.h"
#include "engine/resource/LastRead.h"

namespace {

constexpr int kLargest = 8192;  // pixels a side

auto& g_all = *new std::unordered_set<const Texture*>;  // textures may end after all statics
// Those from files that want to be unpacked, and whether there was room for them.
auto& g_unpacked = *new std::unordered_map<const Texture*, bool>;
size_t g_texels = 0;                                                             // of the latter
auto& g_alphas = *new std::unordered_map<const Texture*, std::vector<uint8_t>>;  // of white ones

size_t TexelsOf(const Texture& texture) { return size_t(texture.Width()) * size_t(texture.Height()); }

void GiveBack(const Texture& texture) {
    const auto known = g_unpacked.find(&texture);
    if (known == g_unpacked.end()) return;
    if (known->second) g_texels -= TexelsOf(texture);
    g_unpacked.erase(known);
}

struct Size {
    unsigned width = 0, height = 0;
};

unsigned Number(std::span<const uint8_t> file, size_t at, int bytes) {
    unsigned value = 0;
    for (int i = 0; i < bytes; ++i) value = value << 8 | (at + i < file.size() ? file[at + i] : 0);
    return value;
}

bool IsPng(std::span<const uint8_t> file) { return Number(file, 0, 4) == 0x89504E47; }

// Told by the head of the file, so that a small file can't ask for gigabytes. Zero when it is no picture.
Size SizeOf(std::span<const uint8_t> file) {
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

Texture::Picture DecodePixels(std::span<const uint8_t> file) {
    const bool isFine = Number(file, 24, 1) > 8;  // the bits of a PNG
    return IsPng(file) && !isFine ? DecodePng(file) : DecodeOthers(file);
}

}  // namespace

size_t PictureBudget::Texels(std::span<const uint8_t> file) {
    const Size size = SizeOf(file);
    return size_t(size.width) * size.height;
}

bool PictureBudget::Covers(const Texture& picture, bool standsOut) {
    bool& isCounted = g_unpacked[&picture];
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

TexturePtr PictureBudget::MakeWhite(int width, int height) {
    TexturePtr texture = Texture::Create(width, height);
    g_alphas[texture.get()].resize(TexelsOf(*texture));
    return texture;
}

const std::vector<uint8_t>* PictureBudget::AlphaOf(const Texture& texture) {
    const auto found = g_alphas.find(&texture);
    return found == g_alphas.end() ? nullptr : &found->second;
}

// Done by whoever comes first: a worker, or the one who needs the pixels.
struct Texture::Decoding {
    explicit Decoding(std::shared_ptr<const std::vector<uint8_t>> aFile) : file(std::move(aFile)) {}
    void Run() {
        if (begun.exchange(true)) return;
        Log::Guard("picture", [&] { pixels = DecodePixels(*file); });
        done = true;
        done.notify_all();
    }
    const std::shared_ptr<const std::vector<uint8_t>> file;
    Picture pixels;
    std::atomic<bool> begun = false, done = false;
};

TexturePtr Texture::Create(int width, int height) {
    return TexturePtr(new Texture(std::clamp(width, 1, kLargest), std::clamp(height, 1, kLargest)));
}

TexturePtr Texture::Create(int width, int height, Pixel fill) {
    TexturePtr texture = Create(width, height);
    texture->m_pixels.assign(TexelsOf(*texture), fill);
    return texture;
}

TexturePtr Texture::Decode(std::span<const uint8_t> file, std::string_view place, Shows shows) {
    const Size size = SizeOf(file);
    if (size.width == 0 || size.height == 0) {
        Log::Error(place, "this is no PNG or JPEG picture");
        return nullptr;
    }
    if (size.width > kLargest || size.height > kLargest) {
        Log::Error(place, "a picture of {} × {} pixels is too large", size.width, size.height);
        return nullptr;
    }
    const TexturePtr texture(new Texture(static_cast<int>(size.width), static_cast<int>(size.height)));
    texture->m_place = place;
    texture->m_shows = shows;
    auto needed = IsPng(file)         ? NeededPng(file)
                  : IsWholeJpeg(file) ? std::vector(file.begin(), file.end())
                                      : std::vector<uint8_t>();
    if (needed.empty()) {
        Log::Error(place, "the picture can't be read");
        return nullptr;
    }
    texture->m_file = std::make_shared<const std::vector<uint8_t>>(std::move(needed));
    if (g_memory > 1 && shows != Shows::RarePoses) texture->HasPixels();  // they will be drawn
    return texture;
}

Texture::Texture(int width, int height) : m_width(width), m_height(height) { g_all.insert(this); }
Texture::~Texture() {
    GiveBack(*this);
    g_alphas.erase(this);
    g_all.erase(this);
}

const std::unordered_set<const Texture*>& Texture::All() { return g_all; }

void Texture::Age(double seconds) const {
    const bool wasUnseen = m_idle > 0 || std::isinf(seconds);  // all the time since the last call
    m_idle += seconds;
    if (!wasUnseen || m_idle < PictureBudget::kKeptUnseen || !m_file) return;
    m_spot = nullptr;
    m_decoding = nullptr;
    m_memory = 0;
    DropPixels();
    GiveBack(*this);
}

bool Texture::Take(Picture pixels) const {
    if (pixels.size() != size_t(m_width) * size_t(m_height)) return false;
    m_pixels = std::move(pixels);
    return true;
}

const Texture::Picture& Texture::Pixels() const {
    if (const auto* alpha = PictureBudget::AlphaOf(*this)) {
        m_pixels.resize(alpha->size());
        std::ranges::transform(*alpha, m_pixels.begin(), [](uint8_t a) { return Pixel{255, 255, 255, a}; });
    }
    if (m_pixels.empty() && !m_file) m_pixels.assign(TexelsOf(*this), Pixel());
    if (!m_pixels.empty()) return m_pixels;
    const auto decoding =
        m_decoding ? std::exchange(m_decoding, nullptr) : std::make_shared<Decoding>(m_file);
    decoding->Run();  // unless a worker has begun
    decoding->done.wait(false);
    if (!Take(std::move(decoding->pixels))) {
        Log::Error(m_place, "the picture can't be read");
        m_pixels.assign(size_t(m_width) * size_t(m_height), Pixel());
        m_file = nullptr;
    }
    return m_pixels;
}

bool Texture::HasPixels() const {
    if (!m_pixels.empty() || !m_file) return true;
    if (!m_decoding) {
        const bool isAsked = g_unpacked.contains(this);
        if (!PictureBudget::Covers(*this)) {
            if (!isAsked) Log::Error(m_place, "there is no room for a picture of {} × {}", m_width, m_height);
            return false;
        }
        LastRead::Note(m_place);
        m_decoding = std::make_shared<Decoding>(m_file);
        static auto& worker = *new Worker(3);
        worker.Add([waiting = std::weak_ptr(m_decoding)] {
            if (const auto decoding = waiting.lock()) decoding->Run();  // somebody still wants it
        });
    }
    return m_decoding->done;
}

void Texture::DropPixels() const {
    if (m_file || g_alphas.contains(this)) m_pixels = Picture();  // assigning {} would keep the memory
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
    const auto alpha = g_alphas.find(this);
    if (alpha == g_alphas.end()) Pixels();
    m_file = nullptr;  // which no longer tells the truth
    for (int row = top; row < bottom; ++row) {
        const auto from = pixels.begin() + static_cast<ptrdiff_t>(row - y) * width + (left - x);
        const auto to = static_cast<ptrdiff_t>(row) * m_width + left;
        if (alpha == g_alphas.end())
            std::copy_n(from, right - left, m_pixels.begin() + to);
        else
            std::transform(from, from + (right - left), alpha->second.begin() + to,
                           [](const Pixel& pixel) { return pixel.a; });
    }
    ++g_changes;
    const bool isClean = m_changed.top >= m_changed.bottom;
    m_changed = {isClean ? top : std::min(m_changed.top, top),
                 isClean ? bottom : std::max(m_changed.bottom, bottom)};
}
