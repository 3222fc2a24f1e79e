#pragma once
// How much life the boss has left that everybody fights together, while he can be fought.
#include "client/base/ui/CBaseView.h"
#include "client/base/ui/Watch.h"

class Label;
class Sprite;

class BossPanel final : public CBaseView {
    void OnCreate() override;
    void OnFrame() override;

    Ref<SceneObject> m_Panel_bossHp;
    Ref<Sprite> BossHp_Bar;
    Ref<Label> BossHp;
    Watch<uint8_t> m_percent;
};
