/*
 * Keeps timers sorted by the time at which they are due, and runs them while the clock is moved
 * forward. During each call the clock shows that timer's own time, not the end of the advance.
 */
#include "sample/server/Clock.h"

#include <algorithm>

#include "engine/core/Log.h"

constexpr double kLeast = 0.001;  // seconds; a timer that keeps asking for itself must not stop the clock

ServerClock::Timer ServerClock::Add(double seconds, double every, std::function<void()> call) {
    m_due.emplace(m_now + std::max(seconds, kLeast),
                  Entry{++m_last, every, std::make_shared<decltype(call)>(std::move(call))});
    return m_last;
}

ServerClock::Timer ServerClock::Every(double seconds, std::function<void()> call) {
    return Add(seconds, std::max(seconds, kLeast), std::move(call));
}

// A timer that runs once has left the map before its call, so cancelling it from within does
// nothing.
void ServerClock::Cancel(Timer timer) {
    std::erase_if(m_due, [&](const auto& due) { return due.second.timer == timer; });
}

void ServerClock::Advance(double seconds) {
    const double end = m_now + seconds;
    while (!m_due.empty() && m_due.begin()->first <= end) {
        auto due = m_due.extract(m_due.begin());
        m_now = due.key();
        const auto call = due.mapped().call;
        // A repeating timer goes back in before its call, so that the call can cancel it. With a
        // period of 2, Advance(5) from 0 calls at 2 and 4 and leaves the next for 6.
        if (due.mapped().every > 0) {
            due.key() += due.mapped().every;
            m_due.insert(std::move(due));
        }
        Log::Guard("timer", *call);
    }
    m_now = end;
}
