#pragma once
// On the main screen: the vehicle that the player drives, how long it will last, and its extra fuel.
#include "client/base/ui/CBaseView.h"
#include "client/base/ui/Watch.h"

class VehiclePanel final : public CBaseView {
    void OnCreate() override;
    void OnFrame() override;

    Ref<SceneObject> m_oTrafficStatusContainer;
    Watch<uint16_t, int32_t, uint16_t> m_shown;  // the item, its wear and its fuel
};
