#pragma once
// Checked references. A Ref reads as empty from the moment its target is destroyed, wherever it is kept.
#include <compare>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <stdexcept>
#include <typeinfo>
#include <vector>

class Tracked;

// Thrown when an empty Ref is used. Whoever called the faulty code logs it and goes on.
class MissingObject : public std::runtime_error {
public:
    explicit MissingObject(const std::type_info& type);
};

namespace detail {

struct RefSlot {
    Tracked* target;
    uint32_t generation;
};
extern std::vector<RefSlot> g_refSlots;

// Slot and generation of a target; never given out twice. 0 is nobody.
uint64_t RefId(const Tracked* target);

inline Tracked* RefTarget(uint64_t id) {
    const auto slot = static_cast<uint32_t>(id);
    const RefSlot& entry = g_refSlots[slot];
    return entry.generation == static_cast<uint32_t>(id >> 32) ? entry.target : nullptr;
}

[[noreturn]] void ThrowMissing(const std::type_info& type);

}  // namespace detail

// Whatever a Ref can point to: scene objects, components, records.
class Tracked {
public:
    Tracked();
    virtual ~Tracked();
    Tracked(const Tracked&) = delete;
    Tracked& operator=(const Tracked&) = delete;

    bool Alive() const { return m_id != 0; }

protected:
    void EndRefs();  // from here on every Ref to this reads as empty

private:
    friend uint64_t detail::RefId(const Tracked*);
    uint64_t m_id;
};

template <class T>
class Ref {
public:
    using RefTarget = T;

    constexpr Ref() = default;
    constexpr Ref(std::nullptr_t) {}
    Ref(const T* target) : m_id(detail::RefId(target)) {}
    template <class U>
        requires(!std::same_as<U, T> && std::convertible_to<U*, T*>)
    Ref(const Ref<U>& other) : m_id(other.Id()) {}

    explicit operator bool() const { return detail::RefTarget(m_id) != nullptr; }
    T* Get() const { return static_cast<T*>(detail::RefTarget(m_id)); }
    T* operator->() const { return &**this; }
    T& operator*() const {
        Tracked* target = detail::RefTarget(m_id);
        if (!target) detail::ThrowMissing(typeid(T));
        return static_cast<T&>(*target);
    }

    // The identity of the target, which outlives it: a key for maps.
    uint64_t Id() const { return m_id; }
    static Ref FromId(uint64_t id) {
        Ref ref;
        ref.m_id = id;
        return ref;
    }

    friend bool operator==(const Ref& a, const Ref& b) { return a.m_id == b.m_id; }
    friend auto operator<=>(const Ref& a, const Ref& b) { return a.m_id <=> b.m_id; }
    friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }

private:
    uint64_t m_id = 0;
};

template <class T>
struct std::hash<Ref<T>> {
    size_t operator()(const Ref<T>& ref) const noexcept { return std::hash<uint64_t>()(ref.Id()); }
};
