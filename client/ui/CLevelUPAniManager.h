#pragma once
// An emblem that rises and fades when a fight has brought the player, or a pet, to a new level.
#include "client/ui/CBaseForm.h"

class CLevelUPAniManager final : public CBaseForm {
public:
    void SetSize(float size) { ShowSize = size; }  // 1 for the player; smaller for a pet, at whose figure it rises

private:
    std::string MyObjName() const override { return "Panel_LevelUP"; }
    void OnCreateDo() override {}
    void OnShowStateChange() override;

    float ShowSize = 1;
};
