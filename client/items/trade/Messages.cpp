/*
 * Ties numbered server messages to the code that reads them: a pair of numbers leads to a handler
 * of the stalls, the trades or the transport form, which takes its fields from the packet.
 */
#include "client/base/app/Managers.h"
#include "client/base/app/TradeRules.h"
#include "client/base/net/IncomingMessages.h"
#include "client/base/ui/UIHandle.h"
#include "client/items/trade/CTradeItemManager.h"
#include "client/items/trade/CUI_TransportForm.h"
#include "client/items/trade/CUI_VenderForm.h"

namespace {

// The amount is stored before the form appears, so that the new value is in place when it opens;
// for other askers it is only stored.
void RevRemainSellValue(PacketReader& in) {
    Manager<TradeRules>()->SetRemainSellValue(in.Read<uint32_t>());
    if (E_WhoGetRemainSellValue{in.Read<uint8_t>()} == E_WhoGetRemainSellValue::VenderForm)
        Form<CUI_VenderForm>()->Appear();
}

}  // namespace

const IncomingMessages kMessages{
    {23, 30, To(&CVenderManager::RevSetVender)},
    {23, 31, To(&CVenderManager::RevOtherSetVender)},
    {23, 32, To(&CVenderManager::RevUnSetVender)},
    {23, 33, To(&CVenderManager::RevLookOtherVenderInfo)},
    {23, 34, To(&CVenderManager::RevMsg)},

    {25, 1, CTradeItemManager::RevStartTrade},
    {25, 2, CTradeItemManager::RevFail},
    {25, 3, CTradeItemManager::RevTradeInfo},
    {25, 20, [](PacketReader& in) { Form<CUI_TransportForm>()->RevDeliverMode(in); }},
    {25, 22, CUI_TransportForm::RevDeliverMsg},
    {25, 23, CUI_TransportForm::RevDeliverInfo},

    {62, 64, RevRemainSellValue},
};
