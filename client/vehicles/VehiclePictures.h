#pragma once
// The pictures of a vehicle, for its figure and for forms that show one.
#include <string>

#include "client/vehicles/CH_TrafficTool.h"
#include "engine/core/Callback.h"

class Sprite;

namespace VehiclePictures {

// Gives the sprite that atlas, now or when it has come, and calls `done` then. Meanwhile it shows nothing.
void Fetch(Ref<Sprite> sprite, int picture, VehicleSkin skin = {}, Action<Ref<Sprite>> done = {});
// Shows it from the front left, in the middle of the sprite's parent and no larger than a square box.
void Fit(Ref<Sprite> sprite, float box);

}  // namespace VehiclePictures
