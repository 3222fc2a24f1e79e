#include "engine/core/Routine.h"

#include "engine/core/World.h"

bool Routine::Advance() {
    if (!m_handle || m_handle.done()) return false;
    auto& promise = m_handle.promise();
    if (promise.ready && !promise.ready()) return true;
    promise.ready = nullptr;
    m_handle.resume();
    if (promise.error) std::rethrow_exception(std::exchange(promise.error, nullptr));
    return !m_handle.done();
}

void Seconds::await_suspend(Routine::Handle handle) {
    const double due = World::Time() + seconds;
    const uint64_t frame = World::FrameCount();
    handle.promise().ready = [due, frame] {
        return World::FrameCount() > frame && World::Time() >= due - 1e-9;
    };
}
