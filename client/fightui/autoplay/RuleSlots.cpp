/*
 * Decides which actions fit into which slot of a rule set, and at whom they may be aimed. Each row
 * of kSlots ties a picture on the page to a field of the rules and to two tests, one for items and
 * one for skills, which WhyNot applies. The target checks all start from AimOf, which reduces an
 * item or skill to one kind of target; OnlyTarget then settles the cases that leave no choice. The
 * functions keep no state and change nothing in the rules.
 */
#include "client/fightui/autoplay/RuleSlots.h"

#include <optional>

#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/E_AttrKind.h"
#include "client/base/types/gItemConst.h"
#include "client/base/types/gSkillConst.h"
#include "client/fight/FightTypes.h"

using Aim = E_TargetType;
using Rules = rAdvSettingInfo;

namespace {

enum Ability { kRestores = 25, kRevives = 118, kRestoresToo = 123, kBottle = 151 };

bool NoItem(const COneItemData&) { return false; }
bool Revives(const COneItemData& item) { return item.SpecialAbility == kRevives; }

bool Restores(const COneItemData& item) {
    // Tested first, so that an item with one of these abilities is refused even if it also raises
    // Hp or Sp.
    if (Revives(item) || item.SpecialAbility == kBottle) return false;
    for (size_t i = 0; i < item.Attribute.size(); ++i) {
        const auto kind = static_cast<E_AttrKind>(item.Attribute[i]);
        // Values are measured from kNoChange, so only a larger one adds Hp or Sp.
        if ((kind == E_AttrKind::Hp || kind == E_AttrKind::Sp) && item.Value[i] > gItemConst::kNoChange)
            return true;
    }
    return item.SpecialAbility == kRestores || item.SpecialAbility == kRestoresToo;
}

Aim AimOf(const COneSkillData& skill) { return static_cast<Aim>(skill.TargetKind); }
bool ForTheLiving(const COneSkillData& skill) { return skill.FightWay != gSkillConst::AtkM_life; }
bool FightsOn(const COneSkillData& skill) {
    return AimOf(skill) == Aim::Enemy || skill.ID == gSkillConst::C_Skill_Def;
}
bool ForEveryRound(const COneSkillData& skill) { return FightsOn(skill) || AimOf(skill) == Aim::All; }
// Skills with the FightWay that ForTheLiving turns away are welcome here, beside attacks and
// defence.
bool AfterAFall(const COneSkillData& skill) { return FightsOn(skill) || !ForTheLiving(skill); }

// Each instance is a plain function for one field, so a constexpr table can hold it and it works
// on whichever copy of the rules it is given.
template <auto list, int index>
rAutoPlaySkillInfo& Entry(Rules& rules) {
    return (rules.*list)[index];
}
template <auto field>
rAutoPlaySkillInfo& Field(Rules& rules) {
    return rules.*field;
}

// clang-format off
constexpr RuleSlot kSlots[] = {
    {"Spr_UseSkill_1",       nullptr,          Entry<&Rules::IDList_Order, 0>,     NoItem,   ForEveryRound, RuleSlot::kOnlyAttacks},
    {"Spr_UseSkill_2",       nullptr,          Entry<&Rules::IDList_Order, 1>,     NoItem,   ForEveryRound, RuleSlot::kOnlyAttacks},
    {"Spr_RoundDo_1",        "Btn_RoundList1", Entry<&Rules::IDList_Round, 0>,     Restores, ForTheLiving},
    {"Spr_RoundDo_2",        "Btn_RoundList2", Entry<&Rules::IDList_Round, 1>,     Restores, ForTheLiving},
    {"Spr_RoundDo_3",        "Btn_RoundList3", Entry<&Rules::IDList_Round, 2>,     Restores, ForTheLiving},
    {"Spr_WhenHpLess",       nullptr,          Field<&Rules::ID_LessThanHP>,       Restores, ForTheLiving},
    {"Spr_WhenSpLess",       nullptr,          Field<&Rules::ID_LessThanSP>,       Restores, ForTheLiving},
    {"Spr_WhenHpLess_Enemy", "Btn_ToWhoList",  Field<&Rules::ID_LessThanHP_Enemy>, NoItem,   ForTheLiving,  RuleSlot::kNotHere, true},
    {"Spr_WhenDied",         nullptr,          Field<&Rules::ID_OnDie>,            Revives,  AfterAFall},
};
// clang-format on

// Items are for friends. Nothing for no action, and for an unknown skill.
std::optional<Aim> AimOf(const rAutoPlaySkillInfo& action) {
    if (action && action.EIDKind == E_IDKind::Item) return Aim::Partner;
    // An ID of 0 in the data found marks an unknown skill.
    const COneSkillData& skill = DataMgrs::SkillData->FindOne(action.ID);
    return action && skill.ID ? std::optional(AimOf(skill)) : std::nullopt;
}

// Where there is no choice.
std::optional<E_ToWho> OnlyTarget(std::optional<Aim> aim, bool ofPet) {
    if (aim == Aim::Enemy) return E_ToWho::EnemySide;
    // An empty aim differs from both values, so it ends here with no fixed target.
    if (aim != Aim::Me && aim != Aim::OnlyPartner) return {};
    // Me is the owner of the rules and OnlyPartner the other one. In the player's rules Me gives
    // Player and OnlyPartner FollowNpc; in the pet's rules it is the reverse.
    return (aim == Aim::Me) == ofPet ? E_ToWho::FollowNpc : E_ToWho::Player;
}

}  // namespace

std::span<const RuleSlot> RuleSlot::All() { return kSlots; }

int RuleSlot::WhyNot(E_IDKind kind, uint16_t id) const {
    if (kind == E_IDKind::Item) {
        const COneItemData& item = DataMgrs::ItemData->GetOneItem(id);
        // Here -1 means unknown, 0 that the item fits, and a positive number is the text of the
        // refusal.
        return !item.ID ? -1 : takesItem(item) ? 0 : kNotHere;
    }
    const COneSkillData& skill = DataMgrs::SkillData->FindOne(id);
    return kind != E_IDKind::SKill || !skill.ID ? -1 : takesSkill(skill) ? 0 : wrongSkill;
}

E_ToWho RuleSlot::PresetTarget(const rAutoPlaySkillInfo& action, bool ofPet) const {
    const auto aim = AimOf(action);
    // A slot without a target list keeps the target it was given, except for skills that only a
    // partner can receive.
    if (!targetList && aim != Aim::OnlyPartner) return action.EToWho;
    if (const auto only = OnlyTarget(aim, ofPet)) return *only;
    const bool forFriends = aim == Aim::Partner || aim == Aim::All;
    // An action for friends that was aimed at the enemies moves to the player, while one aimed at
    // the pet stays there unless friendIsPlayer is set.
    return forFriends && (friendIsPlayer || action.EToWho == E_ToWho::EnemySide) ? E_ToWho::Player
                                                                                 : action.EToWho;
}

bool RuleSlot::CheckCanSetTarget(const rAutoPlaySkillInfo& action, bool ofPet) {
    const auto aim = AimOf(action);
    if (const auto only = OnlyTarget(aim, ofPet)) return action.EToWho == *only;
    // Items and partner skills can't go to the enemies. Skills for all, and actions without a
    // known aim, accept every target.
    return aim != Aim::Partner || action.EToWho != E_ToWho::EnemySide;
}

bool RuleSlot::CheckCanSetCompareKind(E_SideType whose, const rAutoPlaySkillInfo& action, bool ofPet) {
    // A skill for the partner alone can't depend on the owner's own state: in the player's rules
    // Player is refused, in the pet's rules FollowNpc.
    return AimOf(action) != Aim::OnlyPartner || whose != (ofPet ? E_SideType::FollowNpc : E_SideType::Player);
}
