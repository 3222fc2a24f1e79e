#pragma once
// Small steps of laying out a form, for parts that a template may lack.
#include "client/types/RBorder.h"
#include "engine/core/SceneObject.h"

class Widget;

RBorder BorderOf(Ref<Widget> sprite);  // of its picture; none without one
// How far a bar is filled by a value of a most.
inline float FillOf(int value, int most) {
    return most > 0 ? static_cast<float>(value) / static_cast<float>(most) : 0;
}

void SetX(Ref<Component> part, float x);
void SetY(Ref<Component> part, float y);
