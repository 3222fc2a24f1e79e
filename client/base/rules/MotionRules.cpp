/*
 * Compares the length of a path with half the straight distance between its ends.
 */
#include "client/base/rules/MotionRules.h"

#include "engine/widgets/Motion.h"

float gGameRuleFunc::GetTweenCurveSpeedRationV3(const std::vector<Vec3>& path) {
    if (path.empty()) return 1;
    const float half = (path.back() - path.front()).Length() / 2;
    // Ends less than 2 apart give 1, which avoids dividing by almost nothing.
    return half >= 1 ? Motion::PathLength(path) / half : 1;
}
