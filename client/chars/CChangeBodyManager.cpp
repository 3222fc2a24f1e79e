/*
 * Lets the local player take on another body, switch between the two and ask how long it lasts.
 * Requests go out as message 23/114 with a leading Request byte, and sending one changes nothing
 * here: IsChangeStus is written when the server answers through RevServerMsg. That stored state
 * then decides what the next use or switch asks for.
 */
#include "client/chars/CChangeBodyManager.h"

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/Times.h"
#include "client/base/types/gString.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/hud/PowerUpList.h"
#include "client/items/CThingManage.h"
#include "client/items/SlotLock.h"
#include "client/map/CMap.h"

namespace {

enum Body : uint8_t { Own = 0, Changed = 1, Held = 2 };  // Held: the own one, while the time goes on
enum Request : uint8_t { UseTool = 1, AskTime = 2, TakeChanged = 3, TakeOwn = 4 };

constexpr int kNotHere = 1300105, kNotWithStall = 90243;

void Send(Request request) {
    Manager<CConnect>()->SedMessage(23, 114, PacketWriter().Write<uint8_t>(request));
}

bool IsNoPlace(const Cplayer& player) {
    return player.SceneNum() == 10085 || player.SceneNum() == 10079 || player.NowFloorIdx == 4;
}

// Why the player can't deal with another body now; 0 when nothing is in the way.
int Refusal(const Cplayer& player) {
    constexpr int kBathes = 1400131, kOnWater = 1400135, kInVehicle = 1400133, kRides = 1400134,
                  kSits = 1400170;
    const TPoint place = TPoint::Round(player.LocalPos());
    return FirstReason({
        {QZ::IsFighting(), Texts::kInFight},
        {player.isDoBathinHome || player.isDoBathSpring, kBathes},
        {CMap::GetMapBlock(place.x, place.y) == E_Block::Water, kOnWater},
        {player.isTrafficTool() == E_TrafficUse::Use, kInVehicle},
        {player.isRiding(), kRides},
        {player.mSitHomeIdx != 0, kSits},
        {IsNoPlace(player), kNotHere},
    });
}

std::string TimeLeftText(int minutes) {
    constexpr int kTimeLeft = 1400121, kHours = 72196, kMinutes = 72255;
    return gString::STR(kTimeLeft) + g_Func::HoursAndMinutes(minutes, kHours, kMinutes);
}

void SetStatus(Cplayer& player, uint8_t state) {
    constexpr int kTexts[] = {1400128, 1400126, 1400127};
    // State 3 is kept as Held, just like 2, but lies past the end of kTexts and so is taken over
    // without a word. Anything above 3 leaves the player's state as it was.
    if (state > 3) return;
    player.IsChangeStus = std::min<uint8_t>(state, Held);
    if (state < std::size(kTexts)) Tell(kTexts[state]);
}

}  // namespace

void CChangeBodyManager::UseChangeTool(uint8_t byIdx) {
    constexpr int kReplaceBody = 1400132;
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    if (const int text = Refusal(*player)) return Tell(text);
    if (player->KeepsStall()) return Tell(kNotWithStall);
    if (CThingManage::IsClientLockCheck(byIdx, false) || !CThingManage::ThingIsIdle(byIdx)) return;
    // Holds its own copy of byIdx, since the question below may be answered after this method has
    // returned.
    const auto use = [byIdx] {
        SendTaking({byIdx}, 23, 114, PacketWriter().Write<uint8_t>(UseTool, byIdx), kHoldsAll);
    };
    // In the own body the tool is used at once. Changed and Held both have a body to lose, so the
    // player is asked first.
    if (player->IsChangeStus == Own) return use();
    Ask(gString::STR(kReplaceBody), SameThing(byIdx), Callback::Do(this, use));
}

void CChangeBodyManager::UnChangeBody() { Send(AskTime); }

void CChangeBodyManager::Acquire_Yes() {
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    // Only going back into the changed body is checked; leaving it for the own one is not refused
    // here.
    if (player->IsChangeStus == Held) {
        if (const int text = Refusal(*player)) return Tell(text);
        if (player->KeepsStall()) return Tell(kNotWithStall);
    }
    Send(player->IsChangeStus == Changed ? TakeOwn : TakeChanged);
}

void CChangeBodyManager::RevServerMsg(PacketReader& in) {
    constexpr int kNotices[] = {1400124, 1400125, 1400129, 1400130};
    const auto player = QZ::InGamePlayer();
    switch (in.Read<uint8_t>()) {
        case 1:
            return SetStatus(*player, in.Read<uint8_t>());
        case 2:
            if (const auto minutes = in.Read<uint16_t>())
                PowerUpList::Tell(E_PowerType::BodyOff, TimeLeftText(minutes));
            return;
        case 3:
            // Notices count from 1: a 1 gives index 0 and text 1400124, a 4 gives 1400130. A 0
            // becomes -1, as the subtraction is done in int, and is dropped like a 5.
            if (const int notice = in.Read<uint8_t>() - 1; notice >= 0 && notice < int{std::size(kNotices)})
                Tell(kNotices[notice]);
    }
}
