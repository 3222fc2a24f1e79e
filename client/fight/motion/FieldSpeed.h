#pragma once
#include "client/base/app/QZ.h"

// Speeds of fights count in half the height of the screen; this makes units a second of them.
inline float FieldSpeed(double speed) {
    const auto world = QZ::GameRootObj();
    return static_cast<float>(world && world->Scale().x != 0 ? speed / world->Scale().x : speed);
}

// The same for those that stand in motions, of steps and lights.
inline float MotionSpeed(double speed) { return FieldSpeed(speed * 4.375); }
