#pragma once
// Spending the player's free attribute points. They are only set aside until he confirms, so the record
// always holds what the server has said.
#include <array>

#include "client/base/ui/CBaseView.h"
#include "client/base/ui/Watch.h"

class StatPoints final : public CBaseView {
public:
    void Close();  // without spending any
    void OnLateFrame() override;

private:
    using Pending = std::array<int, 5>;  // strength, constitution, intelligence, wisdom, agility

    void OnCreate() override;
    int SetAside() const;
    void OpenBigPointUI();
    void OnBtn_AbilityUpTagUp(int stat);
    void TakeBack(int stat);
    void ShowPreview();
    void ConfirmAddStates();
    void CancleAddStates();

    Pending m_AbilityUpValAry{};
    Watch<int, Pending, bool, bool> m_drawn;
};
