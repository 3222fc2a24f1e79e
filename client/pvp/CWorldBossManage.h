/*
 * Keeps the boss's status and health percentage as the last message gave them, for others to read.
 * Both are 0 until one arrives and again after logout.
 */
#pragma once
// The boss that all players of a server fight together.
#include <cstdint>

#include "client/base/app/CBaseManage.h"

class PacketReader;

class CWorldBossManage final : public CBaseManage {
public:
    // The 0 from before the first message has no name here.
    enum Status : uint8_t { CanBeFought = 1, CanClaimRewards = 2 };
    uint8_t mbyBossActiveStart() const { return m_byBossActiveStart; }
    uint8_t BossHpPercentage() const { return m_byBossHpPercentage; }

    static void C_SSendGetWorldBossHp();
    void RevBossHpPercentage(PacketReader& in);

private:
    void ResetOnLogout() override { m_byBossActiveStart = m_byBossHpPercentage = 0; }

    uint8_t m_byBossActiveStart = 0, m_byBossHpPercentage = 0;
};
