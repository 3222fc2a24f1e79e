/*
 * Asks the server for the boss's health, keeps what it answers, and announces the defeat when the
 * percentage drops to 0.
 */
#include "client/pvp/CWorldBossManage.h"

#include "client/base/app/Managers.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketReader.h"
#include "client/base/ui/Tell.h"

void CWorldBossManage::C_SSendGetWorldBossHp() { Manager<CConnect>()->SedMessage(189, 21); }

void CWorldBossManage::RevBossHpPercentage(PacketReader& in) {
    constexpr int kDefeated = 1400964;
    // Taken before the member is overwritten: 5 followed by 0 is announced, 0 followed by 0 isn't.
    const uint8_t before = m_byBossHpPercentage;
    m_byBossHpPercentage = in.Read<uint8_t>();
    m_byBossActiveStart = in.Read<uint8_t>();
    const auto npc = in.Read<uint16_t>();
    if (before != 0 && m_byBossHpPercentage == 0) Tell(kDefeated, DataMgrs::NpcData->GetName(npc), 2);
}
