// What the own player and his pets put on and take off, and the skills that come with it.
#include <algorithm>

#include "client/actions/CFollowNpc.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/gRoleConst.h"
#include "client/base/types/gSkillConst.h"
#include "client/base/ui/Tell.h"
#include "client/chars/Cplayer.h"
#include "client/chars/PlayerRules.h"
#include "client/items/CThingManage.h"
#include "client/items/TEquip.h"

using namespace gRoleConst;
using CThingManage::ThingAt;

namespace {

constexpr int kPlayerLacksSkill = 72156, kPetLacksSkill = 72155;

// Places count from 1. An item with a FitType of 0 is not worn, and the callers turn it away by
// this test.
bool IsWornPlace(int place) { return place >= 1 && place <= MaxEquip; }

// What is worn carries no wear of vehicles and no bound item.
ThingState AsWorn(ThingState state) {
    // The state came in by value, so the thing in the bag or on the body keeps its own numbers.
    state.Durable = state.Firing = state.GetItemID = 0;
    return state;
}

// Takes the places by value, because it strikes out those whose piece is broken. The list of the
// player or pet has to stay whole, as a piece that is mended must count again.
bool BringsWorkingSkill(const std::array<Ref<TEquip>, 7>& worn, std::vector<int> places, int skill) {
    std::erase_if(places, [&](int place) { return worn.at(place)->Damage >= CBaseThing::kBroken; });
    return BringsSkill(worn, places, skill);
}

}  // namespace

// EquipSkillIDList holds the places of pieces with a skill, not the ids of skills. The count keeps
// a place from being listed twice when a piece is put on over another.
void Cplayer::FitEquip(int wItemID, const ThingState& state, bool bShowAtt) {
    const COneItemData& item = DataMgrs::ItemData->GetOneItem(wItemID);
    if (!IsWornPlace(item.FitType)) return;
    CBasePlayer::FitEquip(wItemID, AsWorn(state), bShowAtt);
    if (item.SkillLink && std::ranges::count(EquipSkillIDList, item.FitType) == 0)
        EquipSkillIDList.push_back(item.FitType);
}

void Cplayer::RemoveEquipSkillID(int iFitType) { std::erase(EquipSkillIDList, iFitType); }

bool Cplayer::ItemIdxToEquip(uint8_t byThingIdx, uint8_t byThingInsIdx) {
    const uint16_t id = CThingManage::IdAt(byThingIdx);
    const uint8_t place = DataMgrs::ItemData->GetFitType(id);
    // Tested before anything moves: if the place is taken, the old piece needs a slot to go to.
    // Otherwise the new item would already have left the bag when UnFitEquip refuses.
    if (!IsWornPlace(place) || (Equip[place]->ID() && !ThingAt(byThingInsIdx))) return false;
    // A copy, because DelItemIdx may empty the slot before FitEquip needs the state.
    const ThingState state = *Thing[byThingIdx];
    DelItemIdx(byThingIdx, 1);
    // On an empty place this returns false and changes nothing, so the result isn't looked at.
    UnFitEquip(place, byThingInsIdx);
    FitEquip(id, state, /*bShowAtt=*/true);
    return true;
}

bool Cplayer::UnFitEquip(uint8_t byEquIdx, uint8_t byThingIdx) {
    if (!IsWornPlace(byEquIdx) || !Equip[byEquIdx]->ID() || !ThingAt(byThingIdx)) return false;
    TEquip& worn = *Equip[byEquIdx];
    // Id and state are copied into the bag while the place still holds them.
    AddItem(worn.ID(), 1, AsWorn(worn), byThingIdx);
    // It has covered the clothes, which get their colours back.
    const uint16_t clothes = Equip[Equip_Body]->ShowID();
    if (IsChangeShow(worn.ID()) == Equip_Body && clothes)
        gGameRuleFunc::TakeItemColors(Pallet, Sex, clothes, Equip_Body);
    RemoveEquipSkillID(byEquIdx);
    // Comes last, since the steps above still read the id and state from this same object.
    worn.Clear();
    return true;
}

// The old piece of the pet goes into the slot the new one came from, so the new one has to leave
// the bag first. The state is cleared by AsWorn here, which for the player happens in his
// FitEquip.
bool Cplayer::ItemIdxToEquipFNpc(uint8_t byFIdx, uint8_t byThingIdx) {
    // An index beyond the array counts as no pet, and a place inside it may be empty, too.
    const auto pet = byFIdx < aryFollowNpc.size() ? aryFollowNpc[byFIdx] : nullptr;
    const uint16_t id = CThingManage::IdAt(byThingIdx);
    const uint8_t place = DataMgrs::ItemData->GetFitType(id);
    if (!pet || !pet->ID || !IsWornPlace(place)) return false;
    const ThingState state = AsWorn(*Thing[byThingIdx]);
    DelItemIdx(byThingIdx, 1);
    UnFitEquipFNpc(byFIdx, place, byThingIdx);
    pet->FitEquip_FNpc(id, state);
    pet->ShowFitEquipInfo(id, E_EquipState::Equip);
    return true;
}

bool Cplayer::UnFitEquipFNpc(uint8_t byFIdx, uint8_t byEquIdx, uint8_t byThingIdx) {
    const auto pet = byFIdx < aryFollowNpc.size() ? aryFollowNpc[byFIdx] : nullptr;
    if (!pet || !IsWornPlace(byEquIdx) || !pet->Equips[byEquIdx]->ID() || !ThingAt(byThingIdx)) return false;
    const TEquip& worn = *pet->Equips[byEquIdx];
    // Before UnFitEquip_FNpc, as worn only refers to the piece the pet still has on.
    AddItem(worn.ID(), 1, AsWorn(worn), byThingIdx);
    pet->UnFitEquip_FNpc(byEquIdx);
    return true;
}

// The answer is the place whose look the item changes, or 0. The last three digits of the picture
// decide, for pictures from 2000 to 5999: 3232 gives the head, 4331 the body, 2377 the special
// place, and 6331 gives 0.
uint8_t Cplayer::IsChangeShow(int item) const {
    const int picture = DataMgrs::ItemData->GetEquipPic(Sex, item), within = picture % 1000;
    if (picture < 2000 || picture >= 6000) return 0;
    if (within == 232) return Equip_Head;
    if (within == 331) return Equip_Body;
    return (within >= 332 && within <= 335) || (within >= 375 && within <= 379) ? Equip_Spec : 0;
}

// Broken pieces aren't struck out here first, as they are for CheckOwnSkill.
bool Cplayer::HaveExtraSkill(int skill) const { return BringsSkill(Equip, EquipSkillIDList, skill); }

// A skill without a key counts as level 0, and Skill isn't touched for it.
uint8_t Cplayer::GetSkillLv(int skill) const {
    const int key = DataMgrs::SkillData->FindOne(static_cast<uint16_t>(skill)).Key;
    return key ? Skill.at(key).Lv : 0;
}

// For pets the number picks who is asked: 0 asks all of them, a number above 0 the one in that
// place, and a number outside the array owns nothing.
bool Cplayer::CheckOwnSkill(E_AdvSettingKind who, uint16_t skill, int pet, bool bShowMsg) const {
    const bool isPlayer = who == E_AdvSettingKind::Player || who == E_AdvSettingKind::Player_2;
    const auto petOwns = [&](Ref<CFollowNpc> one) {
        return one && (DataMgrs::NpcData->FindNpcSkill(one->ID, skill) ||
                       BringsWorkingSkill(one->Equips, one->EquipSkillIDList, skill));
    };
    bool owns = false;
    if (isPlayer) {
        // The first skill that belongs to his sex and head is looked up under the common id. Only
        // the local copy of skill changes.
        if (skill == CSkillDataManager::FindRoleFirstSkill(OwnSex(), HeadStyle))
            skill = gSkillConst::FirstSkill;
        // No skill at all and the bare hand need no learning. The rest has to be learned, or come
        // from a worn piece that isn't broken.
        owns = skill == 0 || skill == gSkillConst::C_Skill_Hand || std::ranges::count(SkillIDList, skill) ||
               BringsWorkingSkill(Equip, EquipSkillIDList, skill);
    } else if (pet == 0) {
        owns = std::ranges::any_of(aryFollowNpc, petOwns);
    } else if (pet > 0 && pet < std::ssize(aryFollowNpc)) {
        // An empty place answers without a message, even if one was asked for.
        if (!aryFollowNpc[pet]) return false;
        owns = skill == gSkillConst::C_Skill_Hand || petOwns(aryFollowNpc[pet]);
    }
    if (!owns && bShowMsg) Tell(isPlayer ? kPlayerLacksSkill : kPetLacksSkill);
    return owns;
}

void Cplayer::CheckCoolair(std::span<const uint16_t> furniture) {
    // Marks the check as done in the same step that tests it, so later calls keep the first result
    // until CoolairBeCheck is reset.
    if (std::exchange(CoolairBeCheck, true)) return;
    HaveCoolair = 0;
    // One fitting piece is enough, and later ones can't take the answer back.
    for (const uint16_t item : furniture) HaveCoolair |= DataMgrs::ItemData->isCoolAirTool(item);
}
