#pragma once
// The player's VIP level: the way to the next one, the item that leads there, rewards, and the light.
#include <vector>

#include "client/base/ui/Watch.h"
#include "client/hud/system/SystemPanels.h"

class VipPanel final : public SystemPanel {
    void OnCreate() override;
    void OnOpen() override;
    void OnFrame() override;
    void ShowProgress(int level, int used, const std::vector<int>& thresholds);
    void UseVIPItem();
    void GetVIPReward();
    void SwitchLight();

    Watch<int, int, std::vector<int>> m_progress;
    Watch<uint16_t, int> m_item;
    Watch<uint8_t> m_light;
    PendingRequest m_reward{{35, 18}, kRefusalText};
};
