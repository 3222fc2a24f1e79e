#include "engine/core/Ref.h"

#include "engine/core/Type.h"
#include "engine/core/WorldState.h"

MissingObject::MissingObject(const std::type_info& type)
    : std::runtime_error("a missing or destroyed " + ClassName(type) + " was used") {}

namespace detail {

// Slot 0 is nobody's, so that an empty Ref needs no test of its own.
std::vector<RefSlot> g_refSlots{{nullptr, 0}};

namespace {
std::vector<uint32_t>& FreeSlots() {
    static auto* slots = new std::vector<uint32_t>;  // outlives every static object
    return *slots;
}
}  // namespace

uint64_t RefId(const Tracked* target) { return target ? target->m_id : 0; }

void ThrowMissing(const std::type_info& type) { throw MissingObject(type); }

}  // namespace detail

Tracked::Tracked() {
    auto& free = detail::FreeSlots();
    uint32_t slot;
    if (free.empty()) {
        slot = static_cast<uint32_t>(detail::g_refSlots.size());
        detail::g_refSlots.push_back({nullptr, 1});
    } else {
        slot = free.back();
        free.pop_back();
    }
    auto& entry = detail::g_refSlots[slot];
    entry.target = this;
    m_id = uint64_t{entry.generation} << 32 | slot;
}

size_t World::State::CountTracked() { return detail::g_refSlots.size() - 1 - detail::FreeSlots().size(); }

Tracked::~Tracked() { EndRefs(); }

void Tracked::EndRefs() {
    if (m_id == 0) return;
    const auto slot = static_cast<uint32_t>(m_id);
    auto& entry = detail::g_refSlots[slot];
    entry.target = nullptr;
    if (++entry.generation != 0)
        detail::FreeSlots().push_back(slot);  // a used-up slot is never given out again
    m_id = 0;
}
