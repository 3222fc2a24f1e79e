/*
 * Hands jobs to detached threads through one locked queue, which Add fills at the back and Run
 * empties from the front.
 */
#include "engine/core/Worker.h"

#include <thread>

#include "engine/core/Log.h"

void Worker::Add(std::function<void()> job) {
    const std::lock_guard guard(m_lock);
    m_jobs.push_back(std::move(job));
    for (; m_threads > 0; --m_threads) std::thread([this] { Run(); }).detach();
    m_wake.notify_one();
}

void Worker::Run() {
    for (;;) {
        std::unique_lock guard(m_lock);
        m_wake.wait(guard, [this] { return !m_jobs.empty(); });
        const auto job = std::move(m_jobs.front());
        m_jobs.pop_front();
        // Unlocked before the job runs, so that Add and the other threads needn't wait for its
        // end.
        guard.unlock();
        Log::Guard("worker", job);
    }
}
