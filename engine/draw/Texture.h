#pragma once
// A picture in graphics memory, shared by all that draw from it. Its size is known at once; the pixels are
// uploaded when it is first drawn, so that programs without a display can load pictures too.
#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

#include "engine/core/Math.h"
#include "engine/draw/PixelMemory.h"

class Texture;
class TextureSpot;
class ValueSource;
using TexturePtr = std::shared_ptr<Texture>;

class Texture {
public:
    struct Pixel {
        uint8_t r = 0, g = 0, b = 0, a = 0;
        constexpr bool operator==(const Pixel&) const = default;
    };
    using Picture = std::vector<Pixel, PixelMemory<Pixel>>;  // row by row from the top

    static TexturePtr Create(int width, int height);  // clear
    static TexturePtr Create(int width, int height, Pixel fill);
    // Figures leave some memory to all others, however many there are, and their rare poses are decoded only
    // when they are first drawn.
    enum class Shows { Anything, Figure, RarePoses };
    // From the bytes of a PNG or JPEG file. Nothing, with a logged error at `place`, when they are no picture
    // or one of more than 8192 pixels a side. While there is a display, pixels are decoded in the background.
    static TexturePtr Decode(std::span<const uint8_t> file, std::string_view place,
                             Shows shows = Shows::Anything);
    ~Texture();

    int Width() const { return m_width; }
    int Height() const { return m_height; }
    bool IsOfFigure() const { return m_shows != Shows::Anything; }
    const Picture& Pixels() const;  // waits for them
    bool HasPixels() const;         // already; else they will come from a worker
    // Writes a part and uploads it with the next frame. What lies outside is left out.
    void Write(int x, int y, int width, int height, std::span<const Pixel> pixels);

    // For drawing: where it lies in graphics memory, and the rows that have to be brought there.
    const std::shared_ptr<const TextureSpot>& Spot() const;
    struct Rows {
        int top = 0, bottom = 0;
    };
    bool IsUploaded() const { return m_changed.top >= m_changed.bottom && m_memory == g_memory; }
    Rows TakeChanges() const;
    void DropPixels() const;  // when the file can give them again
    void MarkDrawn() const { m_idle = 0; }
    // Counts the time for which it hasn't been drawn. After a while only its file is kept, if it has one.
    void Age(double seconds) const;
    bool HasSpot() const { return m_spot != nullptr; }
    void GiveUpSpot() const { m_spot = nullptr; }  // for whoever moves it to the next one that Spot gives
    static const std::unordered_set<const Texture*>& All();
    static void ForgetUploads() { ++g_memory; }      // graphics memory starts, or starts anew
    static uint64_t Changes() { return g_changes; }  // of all textures

private:
    Texture(int width, int height);
    struct Decoding;
    bool Take(Picture pixels) const;

    int m_width, m_height;
    mutable Picture m_pixels;  // empty while only the file has them
    mutable std::shared_ptr<const std::vector<uint8_t>> m_file;
    mutable std::shared_ptr<Decoding> m_decoding;
    std::string m_place;  // of the file
    Shows m_shows = Shows::Anything;
    mutable std::shared_ptr<const TextureSpot> m_spot;
    mutable Rows m_changed;
    mutable unsigned m_memory = 0;  // into which it was uploaded
    mutable double m_idle = 0;      // seconds
    inline static unsigned g_memory = 1;
    inline static uint64_t g_changes = 0;
};

// In templates a texture is a name of the resources.
void ReadValueOf(std::string_view name, const ValueSource& source,
                 const std::function<void(TexturePtr)>& set);
std::string WriteValueOf(const TexturePtr& texture);
