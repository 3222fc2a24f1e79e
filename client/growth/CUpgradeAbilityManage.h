#pragma once
// By how much items have raised the player's attack, defence, magic attack, magic defence and speed.
#include <array>
#include <cstdint>

#include "client/base/app/CBaseManage.h"

class PacketReader;

class CUpgradeAbilityManage final : public CBaseManage {
public:
    static constexpr int C_MaxAbilityValue = 200;

    const std::array<int, 5>& Levels() const { return m_levels; }  // in that order
    void UseAbilityUpgradeItem(int slot, bool forPet);

    void RevAbilityValue(PacketReader& in);
    static void RevMsg(PacketReader& in);
    void ResetOnLogout() override { m_levels = {}; }

private:
    std::array<int, 5> m_levels{};
};
