#pragma once
// The cloud on the map where a player fights who has no figure. A tap on it is one on the player.
#include "engine/core/SceneObject.h"

class CBasePlayer;

class CNoPlayerFightSmokeManage final : public Component {
public:
    static Ref<SceneObject> Make(Ref<CBasePlayer> player,
                                 Ref<SceneObject> map);  // empty without the template

private:
    void SetMainPlayer(Ref<CBasePlayer> player);
    void OnLateFrame() override;
};
