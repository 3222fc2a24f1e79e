/*
 * Ties the numbers of incoming messages to the code that handles them. To leads to a method of a
 * manager, static functions and lambdas stand there directly, and Say stands for a fixed text.
 */
#include "client/base/net/IncomingMessages.h"
#include "client/base/ui/Notices.h"
#include "client/base/ui/UIHandle.h"
#include "client/growth/CHangingNetManager.h"
#include "client/growth/CPetCareerManager.h"
#include "client/growth/CPetRebornManager.h"
#include "client/growth/CPotentialEnergyManager.h"
#include "client/growth/CUI_CareerForm.h"
#include "client/growth/CUpgradeAbilityManage.h"

// An entry {23, {213, 1}} narrows the second number by a third one. 184 belongs together with the
// request 184, 1 of CUpgradeAbilityManage: 2 stores levels, 3 only announces one. 79, 1 reads
// nothing from its packet and just opens the form.
const IncomingMessages kMessages{
    {23, 211, To(&CPetCareerManager::RevServerPacket)},
    {23, {213, 1}, To(&CPotentialEnergyManager::RevPotentialEnergyResult)},

    {66, 13, To(&CPetRebornManager::RevDelNpcId)},
    {66, 14, To(&CPetRebornManager::RevRebornList)},
    {66, 15, To(&CPetRebornManager::OpenRebornForm)},
    {66, 16, To(&CPetRebornManager::ShowPriestTalk)},

    {79, 1, [](PacketReader&) { Form<CUI_CareerForm>()->Open(); }},
    {79, 2, CUI_CareerForm::RevErrorMsg},

    {83, 2, Say(1400011)},
    {83, 3, Say(1400012)},
    {83, 4, Say(1400013)},
    {83, 5, Say(1400014)},

    {105, 1, To(&CHangingNetManager::RevGetInfo)},
    {105, 2, To(&CHangingNetManager::RevStartHangingNet)},
    {105, 3, To(&CHangingNetManager::RevReleaseHangingNet)},
    {105, 4, To(&CHangingNetManager::RevEventOpenFormMsg)},
    {105, 5, To(&CHangingNetManager::RevStatus)},
    {105, 6, To(&CHangingNetManager::RevErrorMsg)},
    {105, 7, To(&CHangingNetManager::RevAddExpMsg)},
    {105, 9, To(&CHangingNetManager::RevUseTransfer)},

    {184, 2, To(&CUpgradeAbilityManage::RevAbilityValue)},
    {184, 3, CUpgradeAbilityManage::RevMsg},
};
