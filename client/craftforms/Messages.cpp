/*
 * Ties the server's crafting messages, all of group 23, to their handlers. Where a pair stands in
 * second place, its second number picks the case, as in 210 with 1 for a new level and 2 for a
 * failure.
 */
#include "client/base/net/IncomingMessages.h"
#include "client/base/ui/UIHandle.h"
#include "client/craftforms/CUI_ComPoundForm.h"
#include "client/craftforms/CUI_EquipmentInheritFurnaceForm.h"
#include "client/craftforms/CUI_SewingKitForm.h"
#include "client/craftforms/CraftResults.h"
#include "client/craftforms/LookBoxes.h"

// The look boxes send their request as 105, yet their answers come as 109 and 223; an incoming 105
// belongs to the sewing kit.
const IncomingMessages kMessages{
    {23, 13, To(&CUI_ComPoundForm::RevMixMsg)},
    {23, 77, To(&CUI_ComPoundForm::RevMagciSparInlay)},
    {23, 105, [](PacketReader& in) { Form<CUI_SewingKitForm>()->RevResult(in); }},
    {23, 109, [](PacketReader& in) { Form<CUI_MagicBox>()->RevResult(in); }},
    {23, 143, CDismantleManager::RevDismantle},
    {23, {210, 1}, CSmithingManager::RevReinForceSuccess},
    {23, {210, 2}, CSmithingManager::RevFail},
    {23, {214, 1}, CConfuseStoneManager::RevResult},
    {23, {214, 5}, CConfuseStoneManager::ResultOnEquipedEquipment},
    {23, {216, 1}, CSmithingManager::RevEnhaceSuccess},
    {23, {216, 2}, CSmithingManager::RevFail},
    {23, 223, [](PacketReader& in) { Form<CUI_SeparateBox>()->RevResult(in); }},
    {23, 225, [](PacketReader& in) { Form<CUI_EquipmentInheritFurnaceForm>()->RevResult(in); }},
};
