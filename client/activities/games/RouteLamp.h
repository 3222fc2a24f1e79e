#pragma once
// The lamp of the route board: it speeds up, runs round the board about three times, and slows down onto its
// goal. At rest it blinks.
#include "client/activities/games/FrameTimer.h"

class RouteLamp {
public:
    static constexpr int kCells = 20;  // numbered from 1

    explicit RouteLamp(int cell = 1) : CurrentPos(cell) {}
    int Cell() const { return CurrentPos; }
    bool IsRunning() const { return RunStep > 0; }
    bool IsLit() const { return IsRunning() || m_blinkOn; }

    void RunTo(int goal);
    void Skip();  // its next step is the last one
    void Stop();  // on its goal, now
    bool Step();  // once a frame; whether it has moved

private:
    int Ahead(int steps) const { return (CurrentPos - 1 + steps) % kCells + 1; }

    int CurrentPos;
    int RunStep = 0, CountStep = 0;  // steps left, and those taken while it speeds up
    int m_pause = 0;                 // milliseconds between two steps
    bool m_blinkOn = true;
    FrameTimer m_nextStep, m_nextBlink;
};
