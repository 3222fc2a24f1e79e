/*
 * Connects the server's messages with the functions that handle them. The table at the end pairs a
 * main number and a kind with a handler, mostly a method of a manager or of the player. The short
 * handlers before it are for messages that need only a few lines. Several of them use the local
 * player without a test, so he must be in the game when their messages arrive.
 */
#include "client/base/app/QZ.h"
#include "client/base/data/COneSkillData.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/IncomingMessages.h"
#include "client/base/net/PacketReader.h"
#include "client/base/types/gString.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Notices.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Boosts.h"
#include "client/chars/CChangeBodyManager.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Courier.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Identity.h"
#include "client/chars/Picnic.h"
#include "client/chars/PlayerNotices.h"
#include "client/chars/Players.h"
#include "client/chars/Training.h"
#include "client/chars/Vip.h"
#include "client/chars/looks/CUI_ChangeName.h"
#include "client/hud/CUI_HotKeyForm.h"

namespace {

// Makes a handler that keeps the flag, so that one function serves two rows of the table. The
// packet isn't read, since the row already decides the value.
MessageHandler EnoughPlayTime(bool enough) {
    return [enough](PacketReader&) { QZ::InGamePlayer()->isEnoughPlayTime = enough; };
}

// Only when the player is meant, whose number the message brings.
MessageHandler SayToMe(int text) {
    // The text is captured by value because the handler lives on in the table after this call has
    // returned.
    return [=](PacketReader& in) {
        if (IsMe(in.Read<int32_t>())) Tell(text);
    };
}

// One of the five attributes has gone up, or down, by a point.
void SayPoint(PacketReader& in) {
    constexpr int kMore = 80159, kLess = 80160;
    // One byte holds both attribute and direction: 0 to 4 are gains, 9 to 13 losses, and the
    // remainder by 9 is the attribute. So 11 is a loss for attribute 2, named by text 80163, and 3
    // a gain for attribute 3, named by 80164.
    const int change = in.Read<uint8_t>(), attribute = change % 9;
    constexpr std::array kRefusals{1500038, 1500110, 1500111, Texts::kBagHasNoRoom};  // 5 to 8
    // Must come before the texts are put together, as these values would be taken for attributes.
    // 5 gives the first refusal and 8 the last.
    if (change >= 5 && change <= 8) return Tell(kRefusals[change - 5]);
    // 14 would give attribute 5, which doesn't exist.
    if (change > 13) return;
    Tell(gString::STR(80161 + attribute) + gString::STR(change < 9 ? kMore : kLess) + "1");
    Coins();
}

// The experience that fights bring no longer counts, or counts again.
void StopExperience(PacketReader& in) {
    constexpr int kNoLongerCounts = 1200713, kCountsAgain = 1200715;
    // The first byte only decides whether the player is told, the second what changes. The flag is
    // set even when nothing is said.
    const bool tells = in.Read<uint8_t>() == 2, stops = in.Read<uint8_t>() == 1;
    if (tells) Tell(stops ? kNoLongerCounts : kCountsAgain);
    QZ::InGamePlayer()->IsUseStopExp = stops;
}

// From a seat in a house.
void GetUp(PacketReader& in) {
    // Uses ForgetSeat and not UnsitInHome, so that an order from the server isn't answered with a
    // message about getting up.
    if (const auto player = ReadPlayer(in)) player->ForgetSeat();
}

void LeaveSpring(PacketReader&) { QZ::InGamePlayer()->UnDobathSpring(); }

void ForgetSkills(PacketReader& in) {
    constexpr int kLearnAgain = 80611;
    const auto player = QZ::InGamePlayer();
    std::string names;
    // Ends at the announced count or at the end of the packet, whichever comes first.
    for (int left = in.Read<uint16_t>(); left > 0 && !in.AtEnd(); --left) {
        const COneSkillData& skill = DataMgrs::SkillData->FindOne(in.Read<uint16_t>());
        // The number has been read by now, so skipping an unknown skill doesn't shift the ones
        // after it.
        if (skill.ID == 0 || skill.Key >= player->Skill.size()) continue;
        player->SetAttr(E_AttrKind::Skill, 0, skill.ID);
        names += std::string(skill.Name) + "\n";
    }
    // If no skill was taken, neither the hot keys nor the player need to hear of it.
    if (names.empty()) return;
    Form<CUI_HotKeyForm>()->RefresHotImg();
    Tell(gString::STR(kLearnAgain) + names);
}

}  // namespace

// A handler may stand in several rows: RevEquip_OtherPlayer serves 5/1, 5/2 and 5/29, so a change
// to it affects all three. Where the kind is a pair, as in {217, 1}, a further number tells
// messages of the same kind apart.
const IncomingMessages kMessages{
    {1, 1, To(&CHumManage::OtherPlayerLogOut)},
    {1, 4, To(&CHumManage::RevPlayerIDAccount)},
    {1, 32, Vip::RevVIPLevelList},

    {3, kNoKind, To(&CHumManage::LogInGame)},

    {4, kNoKind, To(&CHumManage::LogInGame)},

    {5, 0, To(&CHumManage::RevEquipAll)},
    {5, 1, To(&CHumManage::RevEquip_OtherPlayer)},
    {5, 2, To(&CHumManage::RevEquip_OtherPlayer)},
    {5, 3, To(&CHumManage::RevPlayerInfo)},
    {5, 4, To(&Cplayer::CheckSpring)},
    {5, 5, To(&CHumManage::RevBodyOff)},
    {5, 8, To(&CHumManage::RevPlayersOnState)},
    {5, 12, To(&CHumManage::RevBodyOffMaster)},
    {5, 13, To(&CHumManage::RevBookCaseData)},
    {5, 14, Boosts::UpdateExpDBUse},
    {5, 15, Boosts::RevLuckyGrassData},
    {5, 16, Boosts::UpdateSIUse},
    {5, 17, Boosts::RevExpPotionData},
    {5, 18, To(&CHumManage::UpLvDate)},
    {5, 21, To(&Cplayer::RevHaveInnScene)},
    {5, 23, To(&CHumManage::UpDateJob)},
    {5, 24, To(&CHumManage::RevBookDeskData)},
    {5, 25, PlayerNotices::RevMsg},
    {5, 26, SayToMe(1400079)},
    {5, 27, SayToMe(1400079)},
    {5, 29, To(&CHumManage::RevEquip_OtherPlayer)},
    {5, 30, Vip::RevVIPLightLevel},

    {6, 1, To(&CHumManage::RevOthetPlayersWalk)},

    {7, kNoKind, To(&CHumManage::ChangeMap)},

    {8, 1, To(&CHumManage::RevSerRoleStateMsg)},
    {8, 3, To(&CHumManage::RevSetAttr)},

    {10, 4, Identity::SetTitle},
    {10, 5, Identity::SetTitleData},
    {10, 6, Identity::PlayerReName},
    {10, 7, To(&CUI_ChangeName::RevReNameResult)},
    {10, 8, Identity::RevChangeCharacter},

    {12, kNoKind, To(&CHumManage::ChangeMap)},

    {15, 27, To(&CHumManage::RevTrafficOrgUse)},
    {15, 200, Boosts::RevMercenaryMsg},

    {23, 53, To(&CHumManage::RevColors)},
    {23, 57, PlayerNotices::RevCashGiftMsg},
    {23, 69, To(&CHumManage::RevFightNpcEquip)},
    {23, 70, To(&CHumManage::RevFightNpcUnfit)},
    {23, 76, GetUp},
    {23, 103, To(&CHumManage::RevColors)},
    {23, 106, Training::RevTrainMsg},
    {23, 119, Boosts::RevAttrAddPlusResult},
    {23, 122, To(&Cplayer::RevFishingEnds)},
    {23, 123, To(&Cplayer::RevFishingBegins)},
    {23, 135, PlayerNotices::RevExpItemMsg},
    {23, 137, To(&Cplayer::RevGatherers)},
    {23, 138, To(&Cplayer::RevGatherers)},
    {23, 179, To(&CUI_ChangeName::RevOpen)},
    {23, 204, StopExperience},
    {23, 206, SayPoint},
    {23, 207, To(&CChangeBodyManager::RevServerMsg)},
    {23, 208, Boosts::RevUseMagicBottle},
    {23, 215, Boosts::RevWoodManExpTime},
    {23, {217, 1}, Picnic::RevSaveToPicnicBox},
    {23, {217, 2}, Picnic::RevClearFood},
    {23, {217, 3}, Picnic::RevEatFood},

    {24, 1, To(&Cplayer::RevAddMission)},
    {24, 2, To(&Cplayer::RevDelMission)},
    {24, 4, To(&Cplayer::RevFreeMission)},
    {24, 5, To(&Cplayer::RevBitMission)},
    {24, 6, To(&Cplayer::RevInitMission)},
    {24, 7, To(&Cplayer::RevInitBitMission)},

    {25, 21, Courier::ReBadoDeliver},
    {25, {44, 1}, EnoughPlayTime(false)},
    {25, {44, 2}, EnoughPlayTime(true)},

    {32, 2, To(&CHumManage::RevPose)},

    {35, 12, Vip::RevOneVIPLevel},
    {35, 15, Vip::RevVIPLevelUseItemSum},
    {35, 16, Vip::RevLoginInitVIPLevelAndQuant},
    {35, 17, Vip::RevVIPTimeCountdown},
    {35, 18, Vip::RevGetVIPRewards},
    {35, 19, Vip::RevVIPItemID},

    {62, 59, PlayerNotices::RevMusicCenterInfo},

    {67, 5, ForgetSkills},

    {74, 3, Boosts::RevReserveExpData},

    {92, kAnyKind, Vip::RevVIPShow},
    {121, kAnyKind, LeaveSpring},
};
