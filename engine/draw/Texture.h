#pragma once
// A picture in graphics memory, shared by all that draw from it. Its size is known at once; the pixels are
// uploaded when it is first drawn, so that programs without a display can load pictures too.
#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Math.h"

class Texture;
class ValueSource;
using TexturePtr = std::shared_ptr<Texture>;

class Texture {
public:
    struct Pixel {
        uint8_t r = 0, g = 0, b = 0, a = 0;
        constexpr bool operator==(const Pixel&) const = default;
    };

    static TexturePtr Create(int width, int height);  // clear
    static TexturePtr Create(int width, int height, Pixel fill);
    // From the bytes of a PNG or JPEG file. Nothing, with a logged error at `place`, when they are no picture
    // or one of more than 8192 pixels a side.
    static TexturePtr Decode(std::span<const uint8_t> file, std::string_view place);
    ~Texture();

    int Width() const { return m_width; }
    int Height() const { return m_height; }
    const std::vector<Pixel>& Pixels() const { return m_pixels; }  // row by row from the top
    // Writes a part and uploads it with the next frame. What lies outside is left out.
    void Write(int x, int y, int width, int height, std::span<const Pixel> pixels);

    // For the renderer, with a current context: draws from it, after uploading what has changed.
    void Bind() const;
    static void ForgetUploads();  // the context goes, and all that was uploaded with it

private:
    Texture(int width, int height, Pixel fill)
        : m_width(width),
          m_height(height),
          m_pixels(size_t(width) * size_t(height), fill),
          m_changedBottom(height) {}
    int m_width, m_height;
    std::vector<Pixel> m_pixels;
    mutable int m_changedTop = 0, m_changedBottom;  // the rows to upload
    mutable unsigned m_uploaded = 0;                // its name in graphics memory
    mutable unsigned m_context = 0;                 // in which it has that name
};

// In templates a texture is a name of the resources.
void ReadValueOf(std::string_view name, const ValueSource& source,
                 const std::function<void(TexturePtr)>& set);
std::string WriteValueOf(const TexturePtr& texture);
