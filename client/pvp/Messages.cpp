/*
 * Joins the message rows of six areas into one list, in the order named. A new area needs its
 * declaration here and a place in the loop.
 */
#include "client/base/net/MessageTable.h"

MessageRows ArenaMessages();
MessageRows RankingsMessages();
MessageRows DungeonMessages();
MessageRows CooperateMessages();
MessageRows SiegeMessages();
MessageRows BossMessages();

MessageRows PvpMessages() {
    MessageRows rows;
    for (const auto& part : {ArenaMessages(), RankingsMessages(), DungeonMessages(), CooperateMessages(),
                             SiegeMessages(), BossMessages()})
        rows.insert(rows.end(), part.begin(), part.end());
    return rows;
}
