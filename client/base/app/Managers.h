#pragma once
// The managers are components of the root object "Game", which survives scene changes. Ask for one by its
// type; the answer is empty while it doesn't exist: before start-up, after the end, and in tests that need
// only some of them.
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
