/*
 * Routes the incoming messages of group 186, by their second number, to the CCooperateFightManager
 * method that reads them.
 */
#include "client/base/net/IncomingMessages.h"
#include "client/pvp/cooperate/CCooperateFightManager.h"

// The page hands this same table to SedMessage when it sends, so requests and answers share it.
const IncomingMessages kMessages{
    {186, 2, To(&CCooperateFightManager::RevMsg)},
    {186, 3, To(&CCooperateFightManager::RevMemberInfo)},
    {186, 6, To(&CCooperateFightManager::RevAskFreshMemberInfo)},
    {186, 9, To(&CCooperateFightManager::RevTeamList)},
    {186, 10, To(&CCooperateFightManager::RevRewardInfo)},
    {186, 11, To(&CCooperateFightManager::RevRewardStatus)},
    {186, 12, To(&CCooperateFightManager::RevAskFreshListInfo)},
    {186, 13, To(&CCooperateFightManager::RevLeaveTeam)},
    {186, 14, To(&CCooperateFightManager::RevCooperateEventFightData)},
    {186, 15, To(&CCooperateFightManager::RevFightCountInfo)},
    {186, 16, To(&CCooperateFightManager::RevCantChangePet)},
};
