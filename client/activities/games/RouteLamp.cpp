/*
 * Moves a lamp round a ring of numbered cells: RunTo works out how many steps reach the goal, and
 * Step, called once a frame, takes them one by one while it shortens or lengthens the pause.
 */
#include "client/activities/games/RouteLamp.h"

#include <algorithm>

constexpr int kFewestSteps = 50, kMostSteps = 70, kSlowSteps = 5;
constexpr int kFirstPause = 500, kPauseChange = 100, kBlinkTime = 300;  // milliseconds

void RouteLamp::RunTo(int goal) {
    // With both cells from 1 to 20 this ends at 50 to 70 steps: from 18 to 3 gives 45, raised to
    // 65, and Ahead(65) is 3.
    RunStep = goal - CurrentPos + 3 * kCells;
    if (RunStep > kMostSteps) RunStep -= kCells;
    if (RunStep < kFewestSteps) RunStep += kCells;
    CountStep = 0;
    m_pause = kFirstPause;
    m_nextStep.Set(m_pause);
}

void RouteLamp::Skip() {
    if (!IsRunning()) return;
    CurrentPos = Ahead(RunStep - 1);
    RunStep = 1;
}

void RouteLamp::Stop() {
    CurrentPos = Ahead(RunStep);
    RunStep = 0;
}

bool RouteLamp::Step() {
    if (m_nextBlink.Every(kBlinkTime)) m_blinkOn = !m_blinkOn;
    if (!IsRunning() || !m_nextStep.Every(m_pause)) return false;
    if (CountStep < kSlowSteps) {
        ++CountStep;
        m_pause = std::max(0, m_pause - kPauseChange);
    } else if (RunStep <= kSlowSteps) {
        m_pause += kPauseChange;
    }
    CurrentPos = Ahead(1);
    --RunStep;
    return true;
}
