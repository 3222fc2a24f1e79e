#pragma once
// Pixels in memory, row by row from the top, with colours that are not multiplied by their alpha.
#include <cstddef>
#include <cstdint>
#include <vector>

struct Image {
    struct Pixel {
        uint8_t r = 0, g = 0, b = 0, a = 0;
        constexpr bool operator==(const Pixel&) const = default;
    };

    struct Area {
        int x = 0, y = 0, width = 0, height = 0;
    };

    int width = 0, height = 0;
    std::vector<Pixel> pixels;

    Image() = default;
    Image(int w, int h) : width(w), height(h), pixels(std::size_t(w) * h) {}
    Pixel& At(int x, int y) { return pixels[std::size_t(y) * width + x]; }
    const Pixel& At(int x, int y) const { return pixels[std::size_t(y) * width + x]; }
    bool operator==(const Image&) const = default;
    Area Content() const;               // what isn't clear; no width when all is
    Image Cut(const Area& area) const;  // clear where it reaches beyond the right or the lower edge
};

std::vector<uint8_t> EncodePng(const Image& image);
