#include "engine/core/Allowance.h"

#include <dlfcn.h>

#include <algorithm>
#include <exception>
#include <limits>
#include <new>

namespace {

constexpr int64_t kAll = 256 << 20;  // bytes; no file of the sample world takes a tenth of it
constexpr int64_t kEach = 64;        // that an allocation counts besides its own, for the time it takes

thread_local int64_t t_left = std::numeric_limits<int64_t>::max();
thread_local bool t_throws = false;

struct UsedUp final : std::bad_alloc {
    const char* what() const noexcept override { return "asks for too much"; }
};

// What cleans up after the exception still gets its memory.
void Count(size_t bytes) {
    t_left -= static_cast<int64_t>(std::min<size_t>(bytes, 1ull << 50)) + kEach;
    if (t_left < 0 && t_throws && std::uncaught_exceptions() == 0) throw UsedUp();
}

// The library's own, or the sanitizer's, so that its `delete` still goes with it.
template <class New>
New Original(const char* name) {
    return reinterpret_cast<New>(dlsym(RTLD_NEXT, name));
}

}  // namespace

Allowance::Allowance(Ends ends) : m_outerLeft(t_left), m_outerThrows(t_throws) {
    t_left = kAll;
    t_throws = ends == Ends::AtOnce;
}

Allowance::~Allowance() {
    t_left = m_outerLeft;
    t_throws = m_outerThrows;
}

void Allowance::Check() const {
    if (t_left < 0) throw UsedUp();
}

void Allowance::Spend(size_t bytes) { Count(bytes); }

// All other forms of `new` come here.
void* operator new(size_t bytes) {
    static const auto original = Original<void* (*)(size_t)>("_Znwm");
    Count(bytes);
    return original(bytes);
}
void* operator new(size_t bytes, std::align_val_t alignment) {
    static const auto original = Original<void* (*)(size_t, std::align_val_t)>("_ZnwmSt11align_val_t");
    Count(bytes);
    return original(bytes, alignment);
}
