#pragma once
// The managers are components of the root object "Game", which survives scene changes. Ask for one by its
// type. All exist from start-up to the end, so only what also runs before or after it asks whether one does:
// what makes or ends a form or a map, which the packer tries out without a game.
#include "engine/core/SceneObject.h"

namespace Managers {

// The root object "Game".
Ref<SceneObject> Root();

}  // namespace Managers

template <class T>
Ref<T> Manager() {
    static Ref<T> found;
    if (!found)
        if (const auto root = Managers::Root()) found = root->template Get<T>();
    return found;
}
