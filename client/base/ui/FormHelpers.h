#pragma once
// Small steps of laying out a form, for parts that a template may lack.
#include "client/base/types/RBorder.h"
#include "engine/core/SceneObject.h"

class Button;
class Label;
class Sprite;
class Widget;

RBorder BorderOf(Ref<Widget> sprite);  // of its picture; none without one

// Bars. The first one tells how far a value of a most fills them.
inline float FillOf(int value, int most) {
    return most > 0 ? static_cast<float>(value) / static_cast<float>(most) : 0;
}
void SetFill(Ref<Sprite> bar, float part);
// Writes in percent how much of the experience for the next level is there, and answers with that part.
float ShowExp(Ref<Label> label, int exp, int level, int degree);

void ShowOnOrOff(Ref<Button> button, bool on);  // gives it the pictures of a switch

Vec3 PlaceOnScreen(const SceneObject& figure);  // of the map, for what the forms show there

void SetX(Ref<Component> part, float x);
void SetY(Ref<Component> part, float y);
