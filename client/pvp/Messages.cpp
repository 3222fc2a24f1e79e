#include "client/base/net/MessageTable.h"
#include "client/pvp/CWorldBossManage.h"
#include "client/pvp/dungeon/CDuplicationManager.h"

MessageRows ArenaMessages();

MessageRows PvpMessages() {
    MessageRows rows{
        {85, 10, To(&CDuplicationManager::RevDupKillNum)},

        {189, 21, To(&CWorldBossManage::RevBossHpPercentage)},
    };
    for (const auto& part : {ArenaMessages()}) rows.insert(rows.end(), part.begin(), part.end());
    return rows;
}
