#pragma once
// Memory for the pixels of a picture. It isn't cleared first, and for a large picture it comes in the
// system's huge pages where there are some: the first touch of each small page takes longer than decoding
// what lies on it.
#include <sys/mman.h>

#include <cstddef>
#include <new>

template <class Pixel>
struct PixelMemory {
    using value_type = Pixel;
    static constexpr std::size_t kHugePage = 2 << 20;

    Pixel* allocate(std::size_t count) {
        const std::size_t bytes = count * sizeof(Pixel);
        void* memory = ::operator new(bytes, Alignment(count));
        if (bytes >= kHugePage) madvise(memory, bytes, MADV_HUGEPAGE);
        return static_cast<Pixel*>(memory);
    }
    void deallocate(Pixel* pixels, std::size_t count) { ::operator delete(pixels, Alignment(count)); }
    void construct(Pixel*) {}  // who makes room without a value fills it
    bool operator==(const PixelMemory&) const = default;

private:
    static std::align_val_t Alignment(std::size_t count) {
        return std::align_val_t(count * sizeof(Pixel) >= kHugePage ? kHugePage : alignof(std::max_align_t));
    }
};
