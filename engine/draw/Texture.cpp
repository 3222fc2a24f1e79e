/*
 * Keeps a picture as file bytes, as pixels or as both, and moves between these as needed.
 * HasPixels starts decoding on a worker, and Pixels waits for it or does the work itself. Write
 * records changed rows, which TakeChanges hands to the uploader once. Age lets go of what the file
 * can give again. Much of this happens in const methods on mutable fields, so const doesn't mean
 * that a texture stays as it is.
 */
#include "engine/draw/Texture.h"

#include <atomic>
#include <cmath>
#include <utility>

#include "engine/core/Log.h"
#include "engine/core/Worker.h"
#include "engine/draw/PictureBudget.h"
#include "engine/draw/PictureFile.h"
#include "engine/draw/TextureSpot.h"
#include "engine/draw/WhiteTexture.h"
#include "engine/resource/LastRead.h"

namespace {

constexpr int kLargest = 8192;  // pixels a side

auto& g_all = *new std::unordered_set<const Texture*>;  // textures may end after all statics

size_t TexelsOf(const Texture& texture) { return size_t(texture.Width()) * size_t(texture.Height()); }

}  // namespace

// Done by whoever comes first: a worker, or the one who needs the pixels.
struct Texture::Decoding {
    explicit Decoding(std::shared_ptr<const std::vector<uint8_t>> aFile) : file(std::move(aFile)) {}
    void Run() {
        // The exchange lets exactly one caller decode; others return at once and have to wait for
        // done.
        if (begun.exchange(true)) return;
        Log::Guard("picture", [&] { pixels = PictureFile::Decode(*file); });
        // Set after the pixels are written, since whoever sees it true may take them.
        done = true;
        done.notify_all();
    }
    const std::shared_ptr<const std::vector<uint8_t>> file;
    Picture pixels;
    std::atomic<bool> begun = false, done = false;
};

TexturePtr Texture::Create(int width, int height) {
    // Sizes are limited, not refused: 0 × 9000 becomes 1 × 8192. The pixels stay empty until
    // Pixels makes clear ones.
    return TexturePtr(new Texture(std::clamp(width, 1, kLargest), std::clamp(height, 1, kLargest)));
}

TexturePtr Texture::Create(int width, int height, Pixel fill) {
    TexturePtr texture = Create(width, height);
    texture->m_pixels.assign(TexelsOf(*texture), fill);
    return texture;
}

TexturePtr Texture::Decode(std::span<const uint8_t> file, std::string_view place, Shows shows) {
    // The size is checked before anything is decoded, so a huge picture costs no memory for its
    // pixels.
    const PictureFile::Size size = PictureFile::SizeOf(file);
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
    auto needed = PictureFile::Needed(file);
    if (needed.empty()) {
        Log::Error(place, "the picture can't be read");
        return nullptr;
    }
    texture->m_file = std::make_shared<const std::vector<uint8_t>>(std::move(needed));
    // g_memory starts at 1 and grows with ForgetUploads, so more than 1 means that graphics memory
    // has been started. HasPixels is called only to begin the decoding.
    if (g_memory > 1 && shows != Shows::RarePoses) texture->HasPixels();  // they will be drawn
    return texture;
}

Texture::Texture(int width, int height) : m_width(width), m_height(height) { g_all.insert(this); }
Texture::~Texture() {
    PictureBudget::Release(*this);
    WhiteTexture::Forget(*this);
    // All gives out bare addresses, so a texture that ends must not stay in the set.
    g_all.erase(this);
}

const std::unordered_set<const Texture*>& Texture::All() { return g_all; }

void Texture::Age(double seconds) const {
    // MarkDrawn sets m_idle to 0, so a texture drawn since the last call survives this one,
    // however long the time. Infinity overrides that and lets go at once.
    const bool wasUnseen = m_idle > 0 || std::isinf(seconds);  // all the time since the last call
    m_idle += seconds;
    // Without a file nothing could bring the pixels back, so such textures keep everything.
    if (!wasUnseen || m_idle < PictureBudget::kKeptUnseen || !m_file) return;
    m_spot = nullptr;
    // A job still waiting at the worker then finds its weak pointer empty and does nothing.
    m_decoding = nullptr;
    // g_memory is at least 1, so 0 makes TakeChanges report every row next time.
    m_memory = 0;
    DropPixels();
    PictureBudget::Release(*this);
}

bool Texture::Take(Picture pixels) const {
    // Also refuses the empty result of a failed decoding, as a texture has at least one pixel.
    if (pixels.size() != size_t(m_width) * size_t(m_height)) return false;
    m_pixels = std::move(pixels);
    return true;
}

const Texture::Picture& Texture::Pixels() const {
    // Such a texture stores only alpha; its white pixels are built anew at each call.
    if (const auto* alpha = WhiteTexture::AlphaOf(*this)) {
        m_pixels.resize(alpha->size());
        std::ranges::transform(*alpha, m_pixels.begin(), [](uint8_t a) { return Pixel{255, 255, 255, a}; });
    }
    if (m_pixels.empty() && !m_file) m_pixels.assign(TexelsOf(*this), Pixel());
    if (!m_pixels.empty()) return m_pixels;
    // Takes over what HasPixels began, or decodes right here.
    const auto decoding =
        m_decoding ? std::exchange(m_decoding, nullptr) : std::make_shared<Decoding>(m_file);
    decoding->Run();  // unless a worker has begun
    decoding->done.wait(false);
    if (!Take(std::move(decoding->pixels))) {
        Log::Error(m_place, "the picture can't be read");
        m_pixels.assign(size_t(m_width) * size_t(m_height), Pixel());
        // Without the file the failure isn't repeated, and DropPixels keeps the clear pixels.
        m_file = nullptr;
    }
    return m_pixels;
}

bool Texture::HasPixels() const {
    // Without a file Pixels has nothing to wait for, so this counts as ready.
    if (!m_pixels.empty() || !m_file) return true;
    if (!m_decoding) {
        // Asked before Covers, so that the error is logged only for a texture that the budget
        // didn't know yet.
        const bool isAsked = PictureBudget::Knows(*this);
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
    // The result stays in m_decoding until Pixels fetches it.
    return m_decoding->done;
}

void Texture::DropPixels() const {
    if (m_file || WhiteTexture::AlphaOf(*this)) m_pixels = Picture();  // assigning {} would keep the memory
}

const std::shared_ptr<const TextureSpot>& Texture::Spot() const {
    if (!m_spot) m_spot = std::make_shared<TextureSpot>(m_width, m_height);
    return m_spot;
}

Texture::Rows Texture::TakeChanges() const {
    // After graphics memory has started anew, all rows count as changed.
    if (std::exchange(m_memory, g_memory) != g_memory) m_changed = {0, m_height};
    // Leaves an empty range behind, so the caller has to upload what it gets.
    return std::exchange(m_changed, {});
}

void Texture::Write(int x, int y, int width, int height, std::span<const Pixel> pixels) {
    // With x = -2 and a width of 5, columns 0 to 2 are written, from the third column of the
    // source on. The source must still hold the whole width × height.
    const int left = std::max(x, 0), right = std::min(x + width, m_width);
    const int top = std::max(y, 0), bottom = std::min(y + height, m_height);
    if (left >= right || top >= bottom || pixels.size() < size_t(width) * size_t(height)) return;
    const auto alpha = WhiteTexture::AlphaOf(*this);
    // Fetches the rest of the picture while the file is still there.
    if (!alpha) Pixels();
    m_file = nullptr;  // which no longer tells the truth
    for (int row = top; row < bottom; ++row) {
        const auto from = pixels.begin() + static_cast<ptrdiff_t>(row - y) * width + (left - x);
        const auto to = static_cast<ptrdiff_t>(row) * m_width + left;
        if (!alpha)
            std::copy_n(from, right - left, m_pixels.begin() + to);
        else
            std::transform(from, from + (right - left), alpha->begin() + to,
                           [](const Pixel& pixel) { return pixel.a; });
    }
    ++g_changes;
    // An empty range must not take part in the minimum, or its 0 would pull in all rows from the
    // top.
    const bool isClean = m_changed.top >= m_changed.bottom;
    // One range covers all writes: rows 2 to 4 and then 10 to 12 give 2 to 12.
    m_changed = {isClean ? top : std::min(m_changed.top, top),
                 isClean ? bottom : std::max(m_changed.bottom, bottom)};
}
