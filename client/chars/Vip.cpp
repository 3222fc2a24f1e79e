/*
 * Takes in the server's messages on VIP levels, lights, items used and rewards. The values go into
 * the player's record, and a figure, if there is one, is refreshed after the record has changed. A
 * new level is also passed on to the lists of friends and guild members. Messages read through
 * ReadMe begin with an id and are dropped when it isn't the own player's.
 */
#include "client/chars/Vip.h"

#include "client/actions/CRoleAction.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/PacketReader.h"
#include "client/base/ui/Tell.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/social/friends/CFriendManager.h"
#include "client/social/guild/COrganManager.h"

using gString::STR;

namespace {

constexpr int kItemsUsed = 2000107, kLevelRose = 2000109, kRewardRefused = 2000110, kRewardTaken = 2000111,
              kVip = 2000114;
// Added to the number the server sends: 0 gives 365 days, and -300 gives 65.
constexpr double kDaysOfVip = 365;

// Empty when the message is about somebody else.
Ref<Cplayer> ReadMe(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    // This uses up the id, so the caller reads on right behind it.
    return player && player->IsMe(in.Read<int32_t>()) ? player : nullptr;
}

void SetLevel(CBasePlayer& player, uint8_t level) {
    player.VIPLevel = level;
    if (player.Role()) player.Role()->RefreshVIP();
}

}  // namespace

void Vip::ShowLight(CBasePlayer& player, bool shown) {
    player.ShowVIPLight = shown ? kLightShown : kLightHidden;
    if (player.Role()) player.Role()->RefreshVIPLight();
}

void Vip::RevVIPLevelList(PacketReader& in) {
    auto& list = Manager<CHumManage>()->m_VIPLevelList;
    list.clear();
    // The count isn't enough by itself: reading also ends when less than a whole number is left. A
    // count of 5 with eight bytes behind it gives two entries.
    for (int left = in.Read<int32_t>(); left > 0 && in.Left() >= 4; --left)
        list.push_back(in.Read<int32_t>());
}

void Vip::RevOneVIPLevel(PacketReader& in) {
    const int id = in.Read<int32_t>();
    const auto level = in.Read<uint8_t>();
    // Has to come before SetLevel, which overwrites the level compared here. An equal or lower
    // level is taken over without a message.
    if (const auto me = QZ::InGamePlayer(); me->IsMe(id) && level > me->VIPLevel)
        Tell(kLevelRose, STR(kVip), level);
    if (const auto player = FindPlayer(id)) SetLevel(*player, level);
    Manager<CFriendManager>()->UpdateFriendVIP(id, level);
    Manager<COrganManager>()->UpdateOneMemberVIP(id, level);
}

void Vip::RevVIPLightLevel(PacketReader& in) {
    // An entry has five bytes, four for the id and one for the level.
    for (int left = in.Read<int32_t>(); left > 0 && in.Left() >= 5; --left) {
        const auto player = ReadPlayer(in);
        // Read even when the player isn't known, or the next entry would begin one byte too early.
        const auto level = in.Read<uint8_t>();
        if (player) player->SetVIPLightLevel(level);
    }
}

void Vip::RevVIPShow(PacketReader& in) {
    if (const auto player = ReadPlayer(in)) ShowLight(*player, in.Read<bool>());
}

void Vip::RevVIPLevelUseItemSum(PacketReader& in) {
    const auto me = ReadMe(in);
    if (!me) return;
    // The new total is kept in any case; the line is told only if items were added.
    me->VIPLevelItemUsed = in.Read<int32_t>();
    if (const int added = in.Read<int32_t>(); added > 0)
        Tell(kItemsUsed, DataMgrs::ItemData->GetName(me->VIPItemID), added);
}

void Vip::RevLoginInitVIPLevelAndQuant(PacketReader& in) {
    const auto me = ReadMe(in);
    if (!me) return;
    me->VIPLevelItemUsed = in.Read<int32_t>();
    // Here the level takes four bytes, while RevOneVIPLevel gets it in one.
    const auto level = static_cast<uint8_t>(in.Read<int32_t>());
    me->VIPLevelTimeCountdown = in.Read<double>() + kDaysOfVip;
    me->GetVIPRewards = in.Read<uint8_t>();
    // Set without the news of a rise, since at login the level is only being filled in.
    SetLevel(*me, level);
}

void Vip::RevVIPTimeCountdown(PacketReader& in) {
    if (const auto me = ReadMe(in)) me->VIPLevelTimeCountdown = in.Read<int32_t>() + kDaysOfVip;
}

void Vip::RevGetVIPRewards(PacketReader& in) {
    constexpr uint8_t kTaken = 1, kRefused = 255;
    const auto me = QZ::InGamePlayer();
    const auto result = in.Read<uint8_t>();
    // A refusal is told and ends there. Only after a 1 is another byte read, which is kept and
    // named in the message; other results pass in silence.
    if (result == kRefused) Tell(kRewardRefused);
    if (result != kTaken) return;
    me->GetVIPRewards = in.Read<uint8_t>();
    Tell(kRewardTaken, STR(kVip) + std::to_string(me->GetVIPRewards));
}

void Vip::RevVIPItemID(PacketReader& in) { QZ::InGamePlayer()->VIPItemID = in.Read<uint16_t>(); }
