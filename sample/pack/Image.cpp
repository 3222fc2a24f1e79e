#include "sample/pack/Image.h"

#include <png.h>

#include <stdexcept>

std::vector<uint8_t> EncodePng(const Image& image) {
    png_image head{};
    head.version = PNG_IMAGE_VERSION;
    head.width = image.width;
    head.height = image.height;
    head.format = PNG_FORMAT_RGBA;
    head.flags = PNG_IMAGE_FLAG_FAST;
    std::vector<uint8_t> file(PNG_IMAGE_PNG_SIZE_MAX(head));
    png_alloc_size_t size = file.size();
    if (!png_image_write_to_memory(&head, file.data(), &size, 0, image.pixels.data(), 0, nullptr)) {
        throw std::runtime_error(head.message);
    }
    file.resize(size);
    return file;
}
