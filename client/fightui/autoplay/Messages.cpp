/*
 * Hands three incoming messages to automatic play: the stop goes through its form, the other two
 * to its manager.
 */
#include "client/base/net/IncomingMessages.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/fightui/autoplay/CAutoPlayManager.h"
#include "client/fightui/autoplay/CUI_AutoPlayForm.h"

namespace {

void Stop(PacketReader&) {
    constexpr int kStoppedByServer = 1709335;
    // Asked before the stop below, so that the player is told only if automatic play was running.
    if (CAutoPlayManager::Works()) Tell(kStoppedByServer);
    Form<CUI_AutoPlayForm>()->DoStopWork(/*bSendGS=*/false);
}

}  // namespace

const IncomingMessages kMessages{
    {23, 79, Stop},
    {23, {140, 4}, CAutoPlayManager::RevRepairEquip},
    {33, 2, To(&CAutoPlayManager::RevServerFlag), kAlso},
};
