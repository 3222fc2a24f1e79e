#pragma once
// The server's time. It moves only when it is told to, so that it can keep step with a client that runs fast.
#include <cstdint>
#include <functional>
#include <map>
#include <memory>

class ServerClock {
public:
    using Timer = uint64_t;  // 0 is none

    explicit ServerClock(double date) : m_firstDate(date) {}

    double Now() const { return m_now; }                         // seconds since the start
    double Date() const { return m_firstDate + m_now / 86400; }  // as messages carry it; see OleDate.h

    // Calls come in the order of their times, and never within the call that asks for them.
    Timer After(double seconds, std::function<void()> call) { return Add(seconds, 0, std::move(call)); }
    Timer Every(double seconds, std::function<void()> call);
    void Cancel(Timer timer);

    void Advance(double seconds);
    void TurnDay() { ++m_firstDate; }  // without the hours in between

private:
    struct Entry {
        Timer timer;
        double every;
        std::shared_ptr<std::function<void()>> call;  // outlives a timer that cancels itself
    };
    Timer Add(double seconds, double every, std::function<void()> call);

    double m_firstDate, m_now = 0;
    Timer m_last = 0;
    std::multimap<double, Entry> m_due;
};
