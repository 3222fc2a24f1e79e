/*
 * Ties the server's messages about exchange cards and lost property to their handlers: lists go to
 * the two managers, results are told to the player, and one message opens the exchange form.
 */
#include "client/base/net/IncomingMessages.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/craftforms/services/CLostPropertyManager.h"
#include "client/craftforms/services/CUI_ExchangeCardForm.h"

const IncomingMessages kMessages{
    {23, {108, 2}, To(&CExchangeCardManager::RevExchangeCardInfo)},
    {23, {108, 3}, CExchangeCardManager::RevMsg},
    {23, {108, 4}, [](PacketReader& in) { Form<CUI_ExchangeCardForm>()->Open(in.Read<uint8_t>()); }},

    {86, 1, To(&CLostPropertyManager::UpdateInfo)},
    {86, 2, CLostPropertyManager::ShowBuyMsg},
    {86, {3, 1}, [](PacketReader&) { Tell(1300146); }},
    {86, {3, 2}, [](PacketReader&) { Tell(1300148); }},
};
