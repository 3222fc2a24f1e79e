/*
 * Moves the balloon straight to y 0, two units a frame, and then destroys its whole object.
 */
#include "client/activities/sky/COneBlessBallon.h"

#include "engine/core/SceneObject.h"

constexpr float kStep = 2;  // a frame

void COneBlessBallon::OnFrame() {
    const Vec3 place = Object().Position(), target(place.x, 0, place.z);
    Object().SetPosition(MoveTowards(place, target, kStep));
    if (Object().Position() == target) Destroy(&Object());
}
