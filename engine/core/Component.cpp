/*
 * Turns a component's own switch and the state of its object into hook calls, and keeps delayed
 * calls and routines in the lists of World::S(). SetEnabled leads to UpdateActive, which compares
 * with what the hooks were last told. Entries in the shared lists carry their owner, by which a
 * component finds its own again.
 */
#include "engine/core/Component.h"

#include "engine/core/WorldState.h"

Component::~Component() = default;

const std::string& Component::ClassText() const { return m_type->Name(); }

void Component::SetEnabled(bool enabled) {
    if (m_enabled == enabled) return;
    m_enabled = enabled;
    UpdateActive();
}

bool Component::Active() const { return m_active; }

void Component::UpdateActive() {
    const bool active = Alive() && m_enabled && m_object->m_active;
    if (active == m_active) return;
    // Set before the hook runs, so that a hook which calls SetEnabled compares with the new state.
    m_active = active;
    // Hiding and showing again before the start doesn't queue it twice.
    if (active && !m_started && !m_waitsForStart) {
        m_waitsForStart = true;
        World::S().toStart.push_back(this);
    }
    Log::Guard(ClassText(), [&] { active ? OnEnable() : OnDisable(); });
}

void Component::Schedule(Callback call, double seconds, double every) {
    auto& s = World::S();
    // A negative delay counts as none: -1 asked at time 10 is due at 10.
    s.delayed.push_back({++s.delayedOrder, this, std::move(call), s.time + std::max(seconds, 0.0), every});
}

void Component::CancelScheduled(MethodKey method) {
    // A call made by Action::Do has an empty method key and stays; CancelAllDelayed goes by owner
    // and takes it too.
    std::erase_if(World::S().delayed, [&](const auto& entry) { return entry.call.Calls(this, method); });
}

bool Component::IsScheduled(MethodKey method) const {
    const auto& delayed = World::S().delayed;
    return std::any_of(delayed.begin(), delayed.end(),
                       [&](const auto& entry) { return entry.call.Calls(this, method); });
}

void Component::CancelAllDelayed() {
    std::erase_if(World::S().delayed, [&](const auto& entry) { return entry.owner == Ref<Component>(this); });
}

RoutineHandle Component::Run(Routine routine) { return World::RunRoutine(*this, std::move(routine)); }

void Component::StopRoutines() {
    // Only the flag drops; the entry stays, so the list keeps its shape for a loop that is running
    // over it.
    for (auto& running : World::S().routines)
        if (running.owner == Ref<Component>(this)) *running.going = false;
}
