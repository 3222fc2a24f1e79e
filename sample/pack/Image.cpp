/*
 * Finds the part of a picture that isn't clear, cuts out rectangles and encodes pictures as PNG in
 * memory.
 */
#include "sample/pack/Image.h"

#include <png.h>

#include <algorithm>
#include <stdexcept>

Image::Area Image::Content() const {
    int left = width, top = height, right = -1, bottom = -1;
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            if (At(x, y).a == 0) continue;
            left = std::min(left, x), right = std::max(right, x);
            // Rows come from top to bottom, so the latest one is the lowest.
            top = std::min(top, y), bottom = y;
        }
    }
    return right < 0 ? Area{} : Area{left, top, right + 1 - left, bottom + 1 - top};
}

// The corner of the area must not be negative. Pixels that aren't copied stay clear.
Image Image::Cut(const Area& area) const {
    Image part(area.width, area.height);
    for (int y = 0; y < std::min(area.height, height - area.y); ++y)
        std::copy_n(pixels.begin() + std::size_t(area.y + y) * width + area.x,
                    std::clamp(width - area.x, 0, area.width),
                    part.pixels.begin() + std::size_t(y) * area.width);
    return part;
}

std::vector<uint8_t> EncodePng(const Image& image) {
    png_image head{};
    head.version = PNG_IMAGE_VERSION;
    head.width = image.width;
    head.height = image.height;
    head.format = PNG_FORMAT_RGBA;
    head.flags = PNG_IMAGE_FLAG_FAST;
    // An upper bound for the size; libpng reports the real one, to which the vector is cut below.
    std::vector<uint8_t> file(PNG_IMAGE_PNG_SIZE_MAX(head));
    png_alloc_size_t size = file.size();
    // A row stride of 0 means rows without gaps, as Image keeps them.
    if (!png_image_write_to_memory(&head, file.data(), &size, 0, image.pixels.data(), 0, nullptr)) {
        throw std::runtime_error(head.message);
    }
    file.resize(size);
    return file;
}
