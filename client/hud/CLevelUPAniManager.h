#pragma once
// An emblem that rises and fades when a fight has brought the player, or a pet, to a new level.
#include "client/base/ui/CBaseForm.h"

class CLevelUPAniManager final : public CBaseForm {
public:
    // 1 for the player, in the middle of the screen; smaller for a pet, at the figure of the one that fights.
    // Appear then plays it, from the beginning each time.
    void SetSize(float size) { ShowSize = size; }

private:
    std::string MyObjName() const override { return "Panel_LevelUP"; }
    bool CanBeAllClose() const override { return false; }
    void OnCreateDo() override {}
    void OnAppearDo() override;

    float ShowSize = 1;
};
