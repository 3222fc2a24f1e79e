#pragma once
// Finds what a script of the driver names, as a player would see it. What can't be found or reached throws
// std::runtime_error with a reason for people.
#include <string>
#include <string_view>

#include "engine/core/SceneObject.h"

namespace Target {

// By a path as World::Find takes it, or by one that leaves out steps, as long as it means one object only.
// Shown objects come before hidden ones. Empty when there is none.
Ref<SceneObject> Find(std::string_view path);
bool IsShown(Ref<SceneObject> object);
Ref<SceneObject> FindShown(std::string_view path);

// The pixel in the middle of what a path names, or at a point "x,y" of the screen in design units.
Vec2 Place(std::string_view pathOrPoint);
// The same, but a press there has to reach the object.
Vec2 PlaceToPress(std::string_view pathOrPoint);
// Any file of a program may add places of its own,
// which are written NAME:REST. Its function answers the pixel.
struct Places {
    struct Row {
        const char* name;
        Vec2 (*find)(std::string_view rest);
    };
    Places(std::initializer_list<Row> rows);
};
Vec2 PixelOf(Vec2 world);
Rect PixelsOf(const SceneObject& object);  // y grows downwards, so `bottom` is the smaller one

std::string TextOf(const SceneObject& object);  // as it is printed, without marks
// Whether it is the one that a script names. It may go on behind that once longer ones are accepted.
bool IsText(std::string_view text, std::string_view wanted);
void AcceptLongerTexts();

}  // namespace Target
