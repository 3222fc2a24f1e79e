/*
 * Ties messages 1 to 14 of group 187 to the methods of the siege manager that handle them.
 */
#include "client/base/net/IncomingMessages.h"
#include "client/pvp/siege/COrgOccupiedBattleMgr.h"

using M = COrgOccupiedBattleMgr;

// Number 13 is the odd one: its handler is a request, so the message is answered by sending
// something back.
const IncomingMessages kMessages{
    {187, 1, To(&M::RevStateInfo)},        {187, 2, To(&M::RevStateAllOrgScoreInfo)},
    {187, 3, To(&M::RevMakingItemResult)}, {187, 4, To(&M::RevJoinFightResult)},
    {187, 5, To(&M::RevLeaveTeamResult)},  {187, 6, To(&M::RevActivityStatus)},
    {187, 7, To(&M::RevGetRewardResult)},  {187, 8, To(&M::RevFightResult)},
    {187, 9, To(&M::RevInFight)},          {187, 10, To(&M::RevShowMsg)},
    {187, 11, To(&M::RevActivityResult)},  {187, 12, To(&M::RevActivityOpenStatue)},
    {187, 13, To(&M::C_SSendMd5Check)},    {187, 14, To(&M::RevState4RankList)},
};
