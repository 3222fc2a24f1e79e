/*
 * Ties the server's messages of the dungeon group to the CDuplicationManager methods that read
 * them.
 */
#include "client/base/net/IncomingMessages.h"
#include "client/pvp/dungeon/CDuplicationManager.h"

// The 85 has to agree with gDuplication::kMessages, under which the requests go out. The manager's
// pending request for joining names 3 and 5 as well, so renumbering those means changing both
// places.
const IncomingMessages kMessages{
    {85, 1, To(&CDuplicationManager::RevInitList)},
    {85, 2, To(&CDuplicationManager::RevMsg)},
    {85, 3, To(&CDuplicationManager::DupDetailRevMsg)},
    {85, 4, To(&CDuplicationManager::RevDupDetail)},
    {85, 5, To(&CDuplicationManager::RevPlayerDupStatus)},
    {85, 6, To(&CDuplicationManager::RevMemberList)},
    {85, 7, To(&CDuplicationManager::RevMemberAddOne)},
    {85, 8, To(&CDuplicationManager::RevListAddOne)},
    {85, 9, To(&CDuplicationManager::RevDupRemainTime)},
    {85, 10, To(&CDuplicationManager::RevDupKillNum)},
    {85, 11, To(&CDuplicationManager::RevListDelOne)},
    {85, 12, To(&CDuplicationManager::RevMemberDelOne)},
    {85, 13, To(&CDuplicationManager::RevDupStartNum)},
    {85, 20, To(&CDuplicationManager::RevDupblockList)},
};
