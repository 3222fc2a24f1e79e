/*
 * Ties each kind of arena message, numbered under 183 like C_Type_PK in the manager, to the
 * CPkManager method that reads its fields from the PacketReader, so a new kind needs a row here
 * besides its method.
 */
#include "client/base/net/IncomingMessages.h"
#include "client/pvp/arena/CPkManager.h"

const IncomingMessages kMessages{
    {183, 1, To(&CPkManager::NewPlayerInQueue)},
    {183, 2, To(&CPkManager::OldPlayerLeaveQueue)},
    {183, 3, To(&CPkManager::LoginRevInfo)},
    {183, 4, To(&CPkManager::RevChangePKStatus)},
    {183, 5, To(&CPkManager::RevMyVictoryCount)},
    {183, 7, To(&CPkManager::RevTop100Rank)},
    {183, 8, To(&CPkManager::RevNearByRank)},
    {183, 10, To(&CPkManager::RevNotInRank)},
    {183, 11, To(&CPkManager::RevServerGetDaliyReward)},
    {183, 12, To(&CPkManager::RevEnergy)},
    {183, 13, To(&CPkManager::RevPK_Today_10Rank)},
    {183, 17, To(&CPkManager::RevOffLineFightFlag)},
    {183, 18, To(&CPkManager::RevTotalWinNum)},
    {183, 26, To(&CPkManager::RevReviewPersonalInfo)},
    {183, 27, To(&CPkManager::RevReviewTop100OrganList)},
};
