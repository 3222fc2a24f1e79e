#pragma once
// A wait that ends on the first frame at or after its time. It counts frames, so that no rounding adds one.
#include "engine/core/World.h"

class FrameTimer {
public:
    void Set(int milliseconds) { m_due = World::FrameCount() + (milliseconds * 60u + 999) / 1000; }
    bool IsOver() const { return World::FrameCount() >= m_due; }
    // Whether it is over; then it begins again.
    bool Every(int milliseconds) {
        if (!IsOver()) return false;
        Set(milliseconds);
        return true;
    }

private:
    uint64_t m_due = 0;
};
