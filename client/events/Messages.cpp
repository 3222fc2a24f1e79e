/*
 * Ties the numbers of incoming messages about events, NPCs and things in the scene to the code
 * that handles them. A row gives the group and the number, with a second number in braces where
 * one message has several cases, and then a manager's method, a free function or a text to tell.
 * The numbers are those the server sends; the client uses the same pairs for its own messages, so
 * 16, 1 arrives as a quiz question and goes out as the answer to it.
 */
#include "client/base/data/CTalkDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/IncomingMessages.h"
#include "client/base/net/PacketReader.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Notices.h"
#include "client/base/ui/Tell.h"
#include "client/events/CEventManage.h"
#include "client/events/CGroundGoodManager.h"
#include "client/events/EventQuestions.h"
#include "client/events/NowScene.h"
#include "client/events/cutscene/CMovieObjDataManager.h"
#include "client/events/guide/CMissionGuideManager.h"

namespace {

// The byte is a reason. 1 to 4 have texts of their own, and any other value, 0 included, gets the
// general one, so the player is told something even for a reason that has no case here.
void WhyNothingHappens(PacketReader& in) {
    constexpr int kInVehicle = 60060, kRides = 72186, kInTeam = 72215, kBodyChanged = 1400164,
                  kNotNow = 72185;
    switch (in.Read<uint8_t>()) {
        case 1:
            return Tell(kInVehicle);
        case 2:
            return Tell(kRides);
        case 3:
            return Tell(kInTeam);
        case 4:
            return Tell(kBodyChanged);
        default:
            return Tell(kNotNow);
    }
}

// Six messages share this handler, because the type of the result is read from the packet and not
// from the message number. Both handlers have to stand above the table: objects in one file are
// initialised in the order they are written, and the table takes its values from these.
const MessageHandler kResult = To(&CEventManage::RevNormalEventResult);
const MessageHandler kGoOn = To(&CEventManage::RevSerControlEveProcess);

}  // namespace

using namespace EventQuestions;
using namespace NowScene;

// A handler may serve several rows, as RevMapNpcHideTime does for 22, 3 and 22, 10, so a change to
// how it reads its packet touches each of those messages. A row with a plain text needs no handler
// of its own.
const IncomingMessages kMessages{
    {1, 11, To(&CMissionGuideManager::OnCompleteLoginInGame)},

    {16, 1, RevLightGuessQuestion},
    {16, 2, RevLightGuessAns},

    {20, 1, kResult},
    {20, 2, kResult},
    {20, 3, kResult},
    {20, 4, kResult},
    {20, 5, kResult},
    {20, 6, kResult},
    {20, 7, To(&CEventManage::RevEveChangeScene)},
    {20, 8, To(&CEventManage::RevSerEndEvent)},
    {20, 9, To(&CEventManage::RevAnswered)},
    {20, 10, kGoOn},
    {20, 11, kGoOn},
    {20, 12, To(&CEventManage::RevWait)},
    {20, 13, kGoOn},
    {20, 14, kGoOn},
    {20, 15, kGoOn},
    {20, 16, kGoOn},
    {20, 17, kGoOn},
    {20, 20, RevShowActiveTipMsg},
    {20, 21, Say(30116)},
    {20, 22, WithCoins(SayNumber(30075, 30077))},
    {20, 23, WithCoins(SayNumber(30076, 30077))},
    {20, 24, Say(30093)},
    {20, 25, Say(30094)},
    {20, 27, Say(30099)},
    {20, 30, Say(30107)},
    {20, 32, Say(30110)},
    {20, 35, Say(30117)},
    {20, 37, Say(30122)},
    {20, 39, Say(30125)},
    {20, 42, ResultMsg},
    {20, 43, Say(30178)},
    {20, 45, Say(80651)},
    {20, 46, To(&CEventManage::RevSetExceptKind)},
    {20, 47, WhyNothingHappens},
    {20, 48, To(&CMovieObjDataManager::ResetMovieState)},
    {20, 49, Say(80652)},
    {20, 50, Say(80653)},
    {20, 51, Say(80654, Texts::kComma, 80655)},
    {20, 52, Say(80654)},
    {20, 53, [](PacketReader&) { Tell(DataMgrs::TalkData->GetTalkMemo(31519)); }},
    {20, {56, 1}, SayInChat(1200118)},
    {20, {56, 2}, SayInChat(1200119)},
    {20, {56, 3}, Say(1200120)},
    {20, {56, 4}, Say(1200173)},
    {20, {56, 5}, SayInChat(1300369)},
    {20, {56, 6}, SayInChat(1300370)},
    {20, {58, 2}, To(&CEventManage::RevAnswered)},
    {20, {58, 4}, Say(1200455)},
    {20, 61, To(&CEventManage::RevEventBegins)},
    {20, 62, To(&CEventManage::RevEventFightBegins)},
    {20, {63, 1}, Say(2000101)},
    {20, {63, 2}, Say(2000102)},
    {20, {64, 1}, Say(2000103)},
    {20, {64, 2}, Say(2000104)},
    {20, {66, 1}, OfferGoldRandom},
    {20, {66, 2}, OfferPointRandom},
    {20, {66, 3}, Say(90419)},
    {20, {66, 4}, Say(90420)},

    {22, 1, RevMapNpcChangeStep},
    {22, 2, RevMapNpcMove},
    {22, 3, RevMapNpcHideTime},
    {22, 4, RevInitMNpcStatus},
    {22, 5, RevMapNpcTransPos},
    {22, 6, RevMapNpcShow},
    {22, 7, RevMapNpcEmotion},
    {22, 8, RevMapNpcPose},
    {22, 9, RevMapNpcPoseStep},
    {22, 10, RevMapNpcHideTime},
    {22, 11, RevMapNpcVisibleTime},
    {22, 12, RevChangeSignIcon},

    {23, 2, To(&CGroundGoodManager::RevDelGdThing)},
    {23, 3, To(&CGroundGoodManager::RevThrowThingToScene)},
    {23, 4, To(&CGroundGoodManager::RevInitSceneThing)},

    {24, 3, Say(30032)},

    {31, 1, RevInnResult},
    {31, 2, RevPlayerRestINN},

    {81, 1, To(&CGroundGoodManager::RevGrowInSpecFloor)},
    {81, 2, To(&CGroundGoodManager::RevClearSpecDoorItem)},
    {81, 4, To(&CGroundGoodManager::ClearSpecDoorItem)},
};
