/*
 * Answers what the own player may do and which other players are drawn, and puts item colours into
 * palettes. The answers are worked out anew at each call from the player, the managers and the
 * data tables; nothing is stored here. Managers and the player can be absent, so they are tested
 * before use.
 */
#include "client/chars/PlayerRules.h"

#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/app/ServerSettings.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/rules/RoleRules.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/rules/TrafficRules.h"
#include "client/base/types/gRoleConst.h"
#include "client/base/types/gSkillConst.h"
#include "client/base/types/gTransportationConst.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Refusals.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/events/CEventManage.h"
#include "client/items/TEquip.h"
#include "client/pvp/dungeon/CDuplicationManager.h"
#include "client/social/friends/CFriendManager.h"
#include "client/social/guild/COrganManager.h"
#include "client/social/team/CTeamManager.h"
#include "client/vehicles/CH_TrafficTool.h"

using gRoleConst::Equip_Body;

// The checks go from the general to the particular: the setting that shows everyone counts even
// before there is an own player, then a started dungeon shows everyone in it, and only then do the
// ties between the two players matter.
bool gGameRuleFunc::CanShowThisPlayer(Ref<CBasePlayer> player) {
    if (!player) return false;
    const auto server = Manager<ServerSettings>();
    if (server && server->AlwaysShowOtherPlayer()) return true;
    const auto me = QZ::InGamePlayer();
    if (!me) return false;
    if (me->DupStatus.Status == gDuplication::DupStatus_Start) return true;
    const int id = player->ID();
    // For a team leader the friends and the guild are asked a second question, so a leader can be
    // drawn who is neither a friend nor a member himself.
    const bool leads = player->m_TeamStatus == E_TeamStatus::Leader;
    if (const auto friends = Manager<CFriendManager>();
        friends && (friends->IsFriend(id) || (leads && friends->IsFriendLeader(id))))
        return true;
    if (const auto guild = Manager<COrganManager>();
        guild && (guild->FindMember(id) || (leads && guild->IsMemberLeaderID(id))))
        return true;
    // The cape at the end is why an equipment change can alter the answer; RevEquip_OtherPlayer
    // compares it before and after.
    return player == me || CTeamManager::IsInPlayerTeam(id) || id == me->MarryId || player->bIsBridal ||
           (player->m_byTraOrgIdx != 0 && player->m_bUseTraOrg) || player->IsEquipedShowBodyCape();
}

// Needs a player; only an empty slot is caught here.
uint16_t gGameRuleFunc::GetEquipShowID(Ref<CBasePlayer> player, int slot) {
    const auto worn = player->Equip.at(slot);
    return worn ? worn->ShowID() : 0;
}

void gGameRuleFunc::TakeItemColors(rPallet& pallet, uint8_t sex, int item, int slot) {
    const COneItemData& data = DataMgrs::ItemData->GetOneItem(item);
    // Sex counts from 1 and picks the column: 2 reads codes[1] of each list. A sex outside the
    // range leaves the palette untouched.
    if (sex < 1 || sex > data.TopColorNo.size()) return;
    int group = 0;
    // The order of the lists sets the group numbers: top 1, middle 2, bottom 3, weapon 4.
    for (const auto& codes : {data.TopColorNo, data.MiddleColorNo, data.BottomColorNo, data.WeaponColorNo})
        pallet.SeparatePatt(codes[sex - 1], ++group, slot);
}

bool gGameRuleFunc::CheckInitialEquip() {
    const auto me = QZ::InGamePlayer();
    // Only the clothes are compared, against those that belong to the player's sex and head style;
    // other slots don't count.
    return me && me->Equip[Equip_Body]->ID() == GetInintialEquip(Equip_Body, me->OwnSex(), me->HeadStyle);
}

bool gGameRuleFunc::CheckSpecSkill(E_WeaponKind weapon, uint16_t skill, std::span<const uint8_t> flags) {
    // The first skill has the extra condition of the starting clothes; the weapon has to fit for
    // every skill.
    if (CheckNewSkill(skill) == gSkillConst::FirstSkill && !CheckInitialEquip()) return false;
    return IsForWeapon(flags, weapon);
}

bool gGameRuleFunc::IsInWaterScene() {
    const auto me = QZ::InGamePlayer();
    const auto& scenes = DataMgrs::SceneData;
    return me && scenes && scenes->GetLandType(me->SceneNum()) == E_LandType::InWater;
}

bool gGameRuleFunc::IsForbidTrans() {
    constexpr int kInEvent = 1200128, kKeepsStall = 1200129, kInVehicle = 1200132, kFishes = 1200130,
                  kGathers = 1200134;
    const auto me = QZ::InGamePlayer();
    // Without a player travel counts as forbidden, and no reason is told.
    if (!me) return true;
    const auto events = Manager<CEventManage>();
    // The whole list is evaluated before Refuse is called, so each entry must be able to stand
    // alone; hence the test of events inside its own entry.
    return Refuse({
        {me->War_Style() != E_WarType::War_None, Texts::kInFight},
        {IsSpecTransRestrainScene(me->SceneNum()), Texts::kNoTravelFromHere},
        {events && events->DoingEvent(), kInEvent},
        {me->KeepsStall(), kKeepsStall},
        {me->isTrafficTool() != E_TrafficUse::None, kInVehicle},
        {me->isDoFishing, kFishes},
        {me->m_bisAutoGather, kGathers},
    });
}

bool gGameRuleFunc::CanDoTransmi() {
    const auto me = QZ::InGamePlayer();
    if (!me || !me->m_cTraffic) return false;
    const int place = me->m_cTraffic->m_byItemIdx;
    // The vehicle must lie in one of the places 1 to 50; any other index means that there is none
    // to use.
    if (place < 1 || place > 50) return false;
    const CThing& vehicle = *me->Thing[place];
    // Durable counts what is used up, so it is taken from the full amount, and Firing is added.
    // With 1000 in full, 400 used and 50 in Firing, 650 is left; it must be more than the fuel of
    // a trip, not equal to it. The sum is done in 64 bits so that it can go below zero.
    return int64_t{GetTrafficDurable(me->TrafficID())} - vehicle.Durable + vehicle.Firing >
           gTransportationConst::C_TransmiFuel;
}
