#pragma once
#include <malloc.h>

// What is in use. The size of the process also holds what the allocator keeps after a change of scene.
inline double HeapMB() {
    const auto heap = mallinfo2();
    return static_cast<double>(heap.uordblks + heap.hblkhd) / (1 << 20);
}
