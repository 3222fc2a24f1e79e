#pragma once
// The queue of orders: their progress, and while nothing is made the order in which the player drags them.
#include <array>

#include "client/base/ui/CBaseView.h"
#include "client/base/ui/Watch.h"

class CComputerForm final : public CSingleView<CComputerForm> {
public:
    void FormAppear();
    void FormDisAppear() { Object().SetActive(false); }
    bool IsOpen() const { return Object().IsSelfActive(); }
    void OnFrame() override;

private:
    void OnCreate() override;
    void ShowRow(int row);
    void DoContinueMaking();
    void DoPauseMaking();

    std::array<Ref<SceneObject>, 6> SelectBtn;  // by the row of the order, from 1
    std::array<uint16_t, 6> m_pictures{};
    Watch<std::vector<uint8_t>> m_queue;
};
