// Weddings and bless balloons.
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/IncomingMessages.h"
#include "client/base/ui/Notices.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/social/PlayerNews.h"
#include "client/social/wedding/CUI_BlessBallon.h"
#include "client/social/wedding/CUI_WeddingForm.h"
#include "client/social/wedding/CWeddingManager.h"

namespace {

// For messages that begin with a player. One who isn't known is passed over.
MessageHandler About(std::function<void(CBasePlayer&, PacketReader&)> handle) {
    // ReadPlayer takes the player off the front, so handle finds the reader at whatever follows.
    return [handle](PacketReader& in) {
        if (const auto player = ReadPlayer(in)) handle(*player, in);
    };
}

MessageHandler AboutMe(void (*handle)(Cplayer&, PacketReader&)) {
    // Without a player in the game the message is dropped, so a handler gets a reference and
    // needn't test for null. It is a plain function pointer, hence the lambdas in the table
    // capture nothing.
    return [handle](PacketReader& in) {
        if (const auto me = QZ::InGamePlayer()) handle(*me, in);
    };
}

MessageHandler SayAfterName(int text) {
    return About([text](CBasePlayer& player, PacketReader&) { TellOfPlayer(player.Name, text); });
}

MessageHandler SetLoveBath(bool bathes) {
    return About([bathes](CBasePlayer& player, PacketReader&) { player.SetDoLoveBath(bathes); });
}

void Place(CBasePlayer& player, PacketReader& in) {
    // These two bytes must be passed over to reach the coordinates. Destination and position then
    // get the same cell.
    in.Skip(sizeof(uint16_t));  // the scene
    player.DestX = in.Read<uint16_t>();
    player.DestY = in.Read<uint16_t>();
    player.SetMapXY({player.DestX, player.DestY});
}

// A bride and a groom are drawn even while other players are hidden.
void SetBridal(CBasePlayer& player, PacketReader& in) {
    const auto me = QZ::InGamePlayer();
    // The flag is set before the scene is filled, because it decides whether a hidden player is
    // drawn. Filling is needed only when both stand in one scene; when the bridal state ends, only
    // the flag changes.
    player.bIsBridal = in.Read<bool>();
    if (player.bIsBridal && me && player.SceneNum() == me->SceneNum())
        Manager<CHumManage>()->AddOtherPlayersAllToScene();
}

void TakePose(Cplayer& me, PacketReader& in) { me.SetPoseCode(in.Read<uint8_t>()); }

}  // namespace

// Two numbers pick the row, and its handler gets the reader. Numbers 3 and 25 both lead to
// RevSpouse. For bIsBridal there are two rows: 22 sets it on the player himself, 30 on one named
// in the message.
const IncomingMessages kMessages{
    {45, 1, To(&CUI_WeddingForm::SetMarryHum)},
    {45, 2, SayAfterName(1300097)},
    {45, 3, To(&CWeddingManager::RevSpouse)},
    {45, 6, To(&CWeddingManager::SetLineType)},
    {45, 9, AboutMe([](Cplayer& me, PacketReader& in) { me.MarryId = in.Read<int32_t>(); })},
    {45, 11, SayAfterName(1300099)},
    {45, 12, AboutMe(TakePose)},
    {45, 13, About(Place)},
    {45, 14, SetLoveBath(true)},
    {45, 15, SetLoveBath(false)},
    {45, 20, To(&CWeddingManager::RevMarriageNotice)},
    {45, 21, To(&CWeddingManager::RevCeremonyStep)},
    {45, 22, AboutMe([](Cplayer& me, PacketReader& in) { me.bIsBridal = in.Read<bool>(); })},
    {45, 23, To(&CUI_WeddingForm::SetDivorceHum)},
    {45, 24, To(&CWeddingManager::RevDivorceNotice)},
    {45, 25, To(&CWeddingManager::RevSpouse)},
    {45, 26, Say(1300234)},
    {45, 27, Say(1300235)},
    {45, 28, Say(1300230)},
    {45, 29, SayInChat(1300236)},
    {45, 30, About(SetBridal)},

    {23, 220, To(&CUI_BlessBallon::RevCommand)},
};
