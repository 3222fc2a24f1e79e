#pragma once
// A number or word that flies up from a fighter, and then ends.
#include <vector>

#include "engine/core/SceneObject.h"

class COneDynaminNum final : public Component {
public:
    static void Describe(Description<COneDynaminNum>& type);
    void Fly(std::vector<Vec3> path, float speed);

private:
    void OnTweenComplete();
    void End() { Destroy(&Object()); }

    float m_stays = 0;  // seconds at the end of its way, for the eye to catch up
};
