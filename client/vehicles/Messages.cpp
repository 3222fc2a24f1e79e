/*
 * Connects the vehicle messages, each known by a pair of numbers, with the methods that handle
 * them. Most methods read the message's content, but AskUnlockList takes none and just starts a
 * new request.
 */
#include "client/base/net/IncomingMessages.h"
#include "client/base/ui/UIHandle.h"
#include "client/vehicles/CRepairVehicleManager.h"
#include "client/vehicles/CTrafficManage.h"
#include "client/vehicles/CTrafficOrgManager.h"
#include "client/vehicles/CUI_TrafficChangeForm.h"

// Several pairs may share a method: 15/12, 15/18 and 15/26 all end in RevThrowTraffic. The paint
// shop's price request also names 15/40 and 15/36, so a change of those pairs has to be made in
// its header too.
const IncomingMessages kMessages{
    {15, 10, To(&CTrafficManage::RevUseTraffic)},
    {15, 11, To(&CTrafficManage::RevUnuseTraffic)},
    {15, 12, To(&CTrafficManage::RevThrowTraffic)},
    {15, 13, To(&CTrafficManage::RevRecycleTraffic)},
    {15, 14, To(&CTrafficManage::RevTrafficDurable)},
    {15, 15, To(&CTrafficManage::RevTrafficBroken)},
    {15, 18, To(&CTrafficManage::RevThrowTraffic)},
    {15, 26, To(&CTrafficManage::RevThrowTraffic)},
    {23, 115, To(&CTrafficManage::RevUseTrafficToMe)},

    {15, 28, To(&CTrafficOrgManager::RevInviteBoardTraOrg)},
    {15, 29, To(&CTrafficOrgManager::RevAskBoardTraOrg)},
    {15, 30, To(&CTrafficOrgManager::RevMessage)},
    {15, 31, To(&CTrafficOrgManager::RevCrewInfo)},
    {15, 32, To(&CTrafficOrgManager::RevTrafficOrgManageInfo)},
    {15, 33, To(&CTrafficOrgManager::RevOneTraOrgInfo)},

    {15, 34, To(&CUI_TrafficChangeForm::RevUnlockedAryAndOpenForm)},
    {15, 35, To(&CUI_TrafficChangeForm::SuccessfullyUnlock)},
    {15, 36, To(&CUI_TrafficChangeForm::ShowFailedMsg)},
    {15, 37, To(&CUI_TrafficChangeForm::AskUnlockList)},
    {15, 39, To(&CUI_TrafficChangeForm::HandleCantUseTrafficChangeEvent)},
    {15, 40, To(&CUI_TrafficChangeForm::RevUnlockItemCost)},

    {23, 81, To(&CRepairVehicleManager::RevServerPacket)},
};
