#pragma once
// Movements are started with engine/widgets/Motion.h.
#include <vector>

#include "engine/core/Math.h"

namespace gGameRuleFunc {

// Multiplied with a speed, it lets something follow a curve in the time that a straight way over half its
// span would take.
float GetTweenCurveSpeedRationV3(const std::vector<Vec3>& path);

}  // namespace gGameRuleFunc
