#include "client/base/net/MessageTable.h"
#include "client/pvp/CWorldBossManage.h"
#include "client/pvp/dungeon/CDuplicationManager.h"

MessageRows PvpMessages() {
    return {
        {85, 10, To(&CDuplicationManager::RevDupKillNum)},

        {189, 21, To(&CWorldBossManage::RevBossHpPercentage)},
    };
}
