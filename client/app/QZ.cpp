#include "client/app/QZ.h"

#include "engine/core/World.h"
#include "engine/draw/Camera.h"
#include "engine/resource/Resources.h"

namespace {
bool g_gameClosed = false;
}

bool QZ::GameClosed() { return g_gameClosed; }
void QZ::SetGameClosed(bool closed) { g_gameClosed = closed; }

Ref<SceneObject> QZ::GameRootObj() { return World::Find("UI Root"); }
Ref<SceneObject> QZ::FormRoot() { return World::Find("UI Root_Form"); }

Ref<SceneObject> QZ::CameraObj() {
    if (const auto camera = World::Find("UI Root/Camera")) return camera;
    return World::Find("UI Root_Form/Camera");
}

Ref<Camera> QZ::MainCamera() {
    const auto object = CameraObj();
    return object ? object->Get<Camera>() : nullptr;
}

Ref<SceneObject> QZ::InstanceGameObject(std::string_view name, Ref<SceneObject> parent) {
    return Resources::Make("Prefabs/" + std::string(name), parent ? parent : CameraObj());
}
