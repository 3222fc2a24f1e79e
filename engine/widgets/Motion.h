#pragma once
// Movements started by code, in real time. They rest while their target is hidden, and end silently with it.
// The last step delivers the exact end value before `done` is called; what the callbacks do, also starting
// the next movement, is safe.
#include <vector>

#include "engine/core/SceneObject.h"

namespace Motion {

// A number or point from one value to another at so many units a second; it moves nothing itself.
void Value(Ref<SceneObject> target, Vec3 from, Vec3 to, float speed, Action<Vec3> update, Callback done = {},
           Callback start = {});

// Along a smooth curve through all points, in local coordinates, at constant speed.
void Path(Ref<SceneObject> target, std::vector<Vec3> points, float speed, Callback done = {},
          Callback update = {}, Callback start = {});
float PathLength(const std::vector<Vec3>& points);  // of the same curve

// Shakes it by up to `amount` and puts it back exactly, also when started again while shaking.
void Shake(Ref<SceneObject> target, Vec3 amount, float seconds);

void Stop(Ref<SceneObject> target);  // all of them, without a callback
// With a `done` to come, or a Tween on it or below that has handlers for its end.
bool IsMoving(Ref<SceneObject> target);

// A frame's step towards a goal, slower and slower, at the end exactly onto it.
constexpr float kStrength = 8;  // the part of the way that it would take in a second at its first speed
Vec3 EaseTowards(Vec3 from, Vec3 goal, float strength = kStrength);

}  // namespace Motion
