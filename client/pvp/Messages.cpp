#include "client/base/net/MessageTable.h"
#include "client/pvp/dungeon/CDuplicationManager.h"

MessageRows ArenaMessages();
MessageRows RankingsMessages();
MessageRows SiegeMessages();
MessageRows BossMessages();

MessageRows PvpMessages() {
    MessageRows rows{
        {85, 10, To(&CDuplicationManager::RevDupKillNum)},
    };
    for (const auto& part : {ArenaMessages(), RankingsMessages(), SiegeMessages(), BossMessages()})
        rows.insert(rows.end(), part.begin(), part.end());
    return rows;
}
