#pragma once
// A balloon that rises from a player to the upper edge of the map, and ends there.
#include "engine/core/SceneObject.h"

class CBasePlayer;

class COneBlessBallon final : public Component {
public:
    static void SetBlessBallon(Ref<CBasePlayer> player);  // the first one waits for its template

private:
    void OnFrame() override;
};
