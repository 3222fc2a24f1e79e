/*
 * Routes the messages numbered under 189: most go straight to the manager, while 13 and 16 go to
 * its `teams` member, and 16 passes nothing on from the packet.
 */
#include "client/base/net/IncomingMessages.h"
#include "client/pvp/boss/CWorldBossManage.h"

using M = CWorldBossManage;

const IncomingMessages kMessages{
    {189, 1, To(&M::RevGetRankInfo)},
    {189, 3, To(&M::RevOpenForm)},
    {189, 4, To(&M::RevSaveInfo)},
    {189, 7, To(&M::RevBossSetting)},
    {189, 8, To(&M::RevActiveStatus)},
    {189, 9, To(&M::RevMsg)},
    {189, 13, [](PacketReader& in) { Manager<M>()->teams.RevTeamInfo(in); }},
    {189, 15, To(&M::RevAddCount)},
    {189, 16, [](PacketReader&) { Manager<M>()->teams.AskAgain(); }},
    {189, 21, To(&M::RevBossHpPercentage)},
    {189, 22, To(&M::RevQuickFight)},
};
