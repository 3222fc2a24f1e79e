/*
 * Looks up by name the object that carries the managers.
 */
#include "client/base/app/Managers.h"

#include "engine/core/World.h"

Ref<SceneObject> Managers::Root() { return World::Find("Game"); }
