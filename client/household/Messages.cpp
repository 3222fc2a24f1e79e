/*
 * Ties the number pairs of incoming messages to the household code that reads them. A row leads to
 * a method of a manager or form, to a fixed text through Say, or, for a piano note, to a lambda
 * that reads one byte. Some handlers are wrapped in InHouseOnly, while those for camps and door
 * plates are not. With kAnyKind the second number does not choose the handler.
 */
#include "client/base/net/IncomingMessages.h"
#include "client/base/ui/Notices.h"
#include "client/house/CUtensilManage.h"
#include "client/household/CCampManager.h"
#include "client/household/CMaidManager.h"
#include "client/household/CUI_BlackBoard.h"
#include "client/household/CUI_PianoForm.h"
#include "client/household/pets/CIdleNpcInHouseManager.h"
#include "client/household/storage/CStorageManager.h"
#include "client/household/storage/CUI_ApronForm.h"

// A pair need not mean the same in both directions. The piano form sends its key as 62, 57, but an
// incoming 62, 57 is a storage result, and the notes to be played arrive as 23, 161.
const IncomingMessages kMessages{
    {23, 144, To(&CUI_ApronForm::RevChoice)},
    {23, 161, [](PacketReader& in) { CUI_PianoForm::PlayPianoSound(in.Read<uint8_t>()); }},
    {23, 218, To(&CStorageManager::RevExpBox)},
    {62, 7, InHouseOnly(To(&CStorageManager::RevGarage))},
    {62, 11, To(&CStorageManager::AddGarageItem)},
    {62, 13, InHouseOnly(To(&CStorageManager::DelGarageItemIdx))},
    {62, 41, InHouseOnly(To(&CStorageManager::RevCupboardItem))},
    {62, 42, InHouseOnly(To(&CStorageManager::RevCupboardItemGone))},
    {62, 43, InHouseOnly(To(&CIdleNpcInHouseManager::RevPutOnBed))},
    {62, 44, InHouseOnly(To(&CIdleNpcInHouseManager::RevTakenFromBed))},
    {62, 45, To(&CCampManager::RevNoDoorplate)},
    {62, 46, To(&CCampManager::RevDoorplates)},
    {62, 47, InHouseOnly(To(&CStorageManager::RevCarCaseItem))},
    {62, 48, InHouseOnly(To(&CStorageManager::RevCarCaseItemGone))},
    {62, 51, InHouseOnly(To(&CStorageManager::RevOpenCarCase))},
    {62, 54, InHouseOnly(To(&CUI_ApronForm::RevOpen))},
    {62, 55, InHouseOnly(To(&CUI_ApronForm::RevExhibit))},
    {62, 57, To(&CStorageManager::RevMutiBoxResult)},
    {62, 63, InHouseOnly(To(&CIdleNpcInHouseManager::RevPetOnBed))},
    {65, 1, To(&CCampManager::RevNewCamp)},
    {65, 2, Say(80351)},
    {65, 3, To(&CCampManager::RevOldCamp)},
    {65, 4, To(&CCampManager::RevPlayersCloseCamp)},
    {65, 5, Say(80356)},
    {65, 6, Say(80357)},
    {65, 8, Say(80362)},
    {65, 14, To(&CCampManager::RevChangCamp)},
    {65, 15, To(&CIdleNpcInHouseManager::RevGSPacket)},
    {72, kAnyKind, To(&CUI_BlackBoard::RevMsgs)},
    {76, kAnyKind, To(&CMaidManager::RevMaidCommand)},
};
