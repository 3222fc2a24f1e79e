/*
 * Routes five server messages, keyed by a pair of numbers, to the packing box and the two bank
 * forms. Only the first handler reads its packet; for the others the pair says enough.
 */
#include "client/base/net/IncomingMessages.h"
#include "client/base/ui/UIHandle.h"
#include "client/items/forms/CUI_BankForm.h"
#include "client/items/forms/CUI_MoneyBankForm.h"
#include "client/items/forms/CUI_PackingBox.h"

const IncomingMessages kMessages{
    {23, 107, [](PacketReader& in) { Form<CUI_PackingBox>()->RevResult(in); }},
    {29, 5, [](PacketReader&) { Form<CUI_MoneyBankForm>()->OpenInEvent(); }},
    {29, 6, [](PacketReader&) { Form<CUI_BankForm>()->OpenInEvent(); }},
    {30, 6, [](PacketReader&) {}},  // only ends the bank form's request
    {30, 7, [](PacketReader&) { Form<CUI_BankForm>()->RevSaved(); }},
};
