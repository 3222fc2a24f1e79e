// The engine's headers that nearly every file of the client uses. A change to one of them compiles all anew.
#include "cmake/standard.h"
#include "engine/core/Component.h"
#include "engine/core/Log.h"
#include "engine/core/Math.h"
#include "engine/core/Routine.h"
#include "engine/core/SceneObject.h"
#include "engine/core/World.h"
