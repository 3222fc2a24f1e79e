#pragma once
// A night at the inn: the screen grows dark, and the player lies in bed for as long as the lullaby plays.
#include "client/base/app/CBaseManage.h"
#include "engine/core/Routine.h"

class CEffectManager final : public CBaseManage {
public:
    void PlaySleepEffect();  // nothing while one plays
    void WakeUp() { Destroy(gObj_Black); }

private:
    void ResetOnLogout() override { WakeUp(); }
    Routine Sleep(Ref<SceneObject> night);

    Ref<SceneObject> gObj_Black;  // with all that is seen on it
};
