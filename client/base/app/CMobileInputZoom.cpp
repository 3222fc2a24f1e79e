/*
 * Turns the movement of two fingers into a pinned width of the picture, where a smaller width
 * means nearer.
 */
#include "client/base/app/CMobileInputZoom.h"

#include <algorithm>

#include "engine/draw/Screen.h"
#include "engine/input/Input.h"

namespace {
constexpr int kNearest = 560, kFarthest = 1400;  // the width of the picture in design units
}

void CMobileInputZoom::OnFrame() {
    const auto touches = Input::Touches();
    if (touches.size() < 2 || touches[0].phase == Input::Phase::Ended ||
        touches[1].phase == Input::Phase::Ended)
        return;
    const auto& right = touches[0].pixels.x > touches[1].pixels.x ? touches[0] : touches[1];
    const auto& upper = touches[0].pixels.y < touches[1].pixels.y ? touches[0] : touches[1];
    // The upper finger has the smaller y, so its way up is negative and is subtracted: 6 to the
    // right and 4 up make 10, and a width of 1000 becomes 980.
    const auto apart = static_cast<int>(right.moved.x - upper.moved.y);
    if (apart != 0) Screen::PinWidth(std::clamp(Screen::Width() - 2 * apart, kNearest, kFarthest));
}

void CMobileInputZoom::OnDestroy() { Screen::PinWidth(0); }
