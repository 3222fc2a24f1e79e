#pragma once
// One firework on a copy of a template "FireWorks_…": a flare flies up and bursts. Afterwards the object
// hides itself, and can be shot again.
#include "engine/core/SceneObject.h"

class COneFireWorks final : public Component {
public:
    enum Kind : uint8_t { kBanger = 1, kBigBanger, kHeart, kHappyNew };

    void ShowFireWork(Vec3 position);

    bool IsFinished = true;
    uint8_t BombKind = kBanger;
    uint8_t BombIdx = 0;  // which of a banger's five explosions; 0 leaves it to chance

private:
    void OnCreate() override;
    void ShowExplode();
    void Finish();
    void HideAll();
};
