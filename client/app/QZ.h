#pragma once
// What every part of the client reaches for: the scene's roots, the clock of the frame, templates, downloads,
// sounds. Managers are asked for by type (Managers.h), forms likewise (client/ui/UIHandle.h).
#include <string>
#include <string_view>

#include "engine/core/SceneObject.h"

class Camera;

namespace QZ {

// True once the game ends or starts anew; until the new start nothing is created on demand any more.
bool GameClosed();
void SetGameClosed(bool closed);

Ref<SceneObject> GameRootObj();  // "UI Root": the world
Ref<SceneObject> FormRoot();     // "UI Root_Form": the forms above it
Ref<SceneObject> CameraObj();
Ref<Camera> MainCamera();

// A copy of a template under a parent, or beside the camera without one. Looks among the downloaded
// templates, then among those that ship with the client; empty when neither has it.
Ref<SceneObject> InstanceGameObject(std::string_view name, Ref<SceneObject> parent);

}  // namespace QZ
