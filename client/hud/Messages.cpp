/*
 * Ties the numbers of incoming messages to what is done with them. An entry hands the packet to a
 * member function, says a fixed text by its number, or, through SayText, says a text whose number
 * comes in the packet itself.
 */
#include "client/base/app/CSystemFlagManager.h"
#include "client/base/net/IncomingMessages.h"
#include "client/base/net/PacketReader.h"
#include "client/base/types/gString.h"
#include "client/base/ui/Notices.h"
#include "client/base/ui/Tell.h"
#include "client/hud/Announcements.h"
#include "client/hud/CGM_Func.h"
#include "client/hud/CUI_HotKeyForm.h"
#include "client/hud/HintMarks.h"
#include "client/hud/system/CUI_SystemForm.h"

namespace {

// Reads a signed 32-bit text number and says it only if gString contains it, so an unknown number
// shows nothing.
void SayText(PacketReader& in) {
    const int text = in.Read<int32_t>();
    if (gString::Contains(text)) Tell(text);
}

}  // namespace

// Inner braces add one more number to tell messages apart: {33, {1, 7}} says text 40296, while
// {33, 2} goes to RevServerFlag.
const IncomingMessages kMessages{
    {2, 15, To(&Announcements::AddSys2Msg)},

    {5, 18, To(&CUI_HotKeyForm::RefresHotImg), kAlso},

    {16, 3, To(&CGM_Func::RevGmResult)},
    {16, 6, To(&CGM_Func::RevLikeName)},
    {16, 9, To(&CGM_Func::RevSystemMessage)},
    {16, 12, To(&CGM_Func::RevBanSpeakList)},
    {16, 21, To(&CGM_Func::RevLockAccountList)},
    {16, 22, To(&CGM_Func::RevCheckAidServerId)},
    {16, 23, To(&CGM_Func::RevFuncResult)},

    {33, {1, 1}, Say(20700)},
    {33, {1, 2}, Say(20701)},
    {33, {1, 3}, Say(60025)},
    {33, {1, 4}, Say(60026)},
    {33, {1, 5}, Say(60036)},
    {33, {1, 6}, Say(60037)},
    {33, {1, 7}, Say(40296)},
    {33, {1, 8}, Say(40067)},
    {33, {1, 9}, Say(80452)},
    {33, {1, 10}, Say(35001)},
    {33, {1, 11}, Say(1400389)},
    {33, {1, 12}, Say(1400392)},
    {33, {1, 13}, Say(1500096)},
    {33, {1, 14}, SayText},
    {33, 2, To(&CSystemFlagManager::RevServerFlag)},

    {35, {5, 1}, Say(1500083)},
    {35, {5, 2}, Say(1500084)},
    {35, {5, 3}, Say(1500085)},
    {35, {5, 4}, Say(1500087)},
    {35, {5, 9}, To(&CUI_SystemForm::ClearSerialInput)},

    {40, 1, To(&CUI_HotKeyForm::ReceiveData)},

    {75, 13, To(&HintMarks::ShowShopHint)},
};
