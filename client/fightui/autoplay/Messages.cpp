#include "client/base/net/IncomingMessages.h"
#include "client/base/ui/UIHandle.h"
#include "client/fightui/autoplay/CAutoPlayManager.h"
#include "client/fightui/autoplay/CUI_AutoPlayForm.h"

const IncomingMessages kMessages{
    {23, 79, [](PacketReader&) { Form<CUI_AutoPlayForm>()->DoStopWork(/*bSendGS=*/false); }},
    {23, {140, 4}, CAutoPlayManager::RevRepairEquip},
    {33, 2, To(&CAutoPlayManager::RevServerFlag), kAlso},
};
