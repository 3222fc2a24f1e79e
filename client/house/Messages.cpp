/*
 * Ties pairs of message numbers from the server to the code that reads them, for furniture,
 * shelves, pillars and the house form. Most entries lead straight to a method of a manager or
 * form; the two small readers here serve messages that only set a pattern or show a notice.
 */
#include "client/base/net/IncomingMessages.h"
#include "client/base/types/gString.h"
#include "client/base/ui/CFlyMsgManager.h"
#include "client/house/CPillarManage.h"
#include "client/house/CShelfManager.h"
#include "client/house/CUI_ChangeHouseForm.h"
#include "client/house/CUtensilManage.h"

namespace {

// Taking the field as a parameter lets one reader serve both floor and wall. The manager is looked
// up when a message arrives, not when the table is built.
MessageHandler SetPattern(uint16_t CUtensilManage::* pattern) {
    return InHouseOnly(
        [pattern](PacketReader& in) { *Manager<CUtensilManage>().*pattern = in.Read<uint16_t>(); });
}

void RevShelfNotice(PacketReader& in) {
    constexpr int kTexts[] = {90300, 90306, 90308, 90317, 90369, 90388, 1100019, 1100046};
    // The server counts the texts from 1: 3 shows 90308, while 0 or anything above 8 shows
    // nothing.
    if (const size_t which = in.Read<uint8_t>(); which >= 1 && which <= std::size(kTexts))
        Manager<CFlyMsgManager>()->AddMsg(gString::STR(kTexts[which - 1]));
}

}  // namespace

const IncomingMessages kMessages{
    {23, 73, To(&CUtensilManage::RevDoBathinHome)},
    {23, 74, To(&CUtensilManage::RevUnDoBathinHome)},
    {23, 75, To(&CUtensilManage::RevSitInHome)},
    {23, 158, To(&CUI_ChangeHouseForm::RevCantMsg)},
    {23, 159, To(&CUI_ChangeHouseForm::RevUseClay)},
    {23, 162, To(&CUtensilManage::RevSport)},

    {62, 1, InHouseOnly(To(&CUtensilManage::RevAddFur))},
    {62, 2, InHouseOnly(To(&CUtensilManage::RevDelFur))},
    {62, 3, InHouseOnly(To(&CUtensilManage::RevMoveFur))},
    {62, 4, InHouseOnly(To(&CUtensilManage::RevFurnitureList))},
    {62, 5, InHouseOnly(To(&CUtensilManage::RevPutInto))},
    {62, 14, SetPattern(&CUtensilManage::wFloorID)},
    {62, 15, SetPattern(&CUtensilManage::wWallID)},
    {62, 17, InHouseOnly(To(&CUtensilManage::RevBringUpFur))},
    {62, 21, To(&CShelfManager::RevShelfSellItem)},
    {62, 22, InHouseOnly(To(&CShelfManager::RevShelfRetrieveSellItem))},
    {62, 24, InHouseOnly(To(&CShelfManager::RevBuyShelfItem))},
    {62, 25, InHouseOnly(RevShelfNotice)},
    {62, 56, To(&CUtensilManage::RevSpecDoorMsg)},

    {64, kAnyKind, To(&CUtensilManage::RevMakeMsg)},

    {65, 7, To(&CUtensilManage::RevSetHomeOpenKind)},
    {65, 11, To(&CPillarManage::RevData)},
    {65, 13, To(&CPillarManage::RevAdjustPillar)},
};
