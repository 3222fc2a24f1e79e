/*
 * Decides which commands a unit may give and which units they may be aimed at. The functions keep
 * no state: they look at the units and the skill they are given, and some ask the fight's manager
 * or the player. WhyNotTarget judges a chosen target and gives a text's number, while MarkOf gives
 * the sign for a unit before the choice. Both use WhyNotWhom for the question of sides, so a
 * change there alters both.
 */
#include "client/fightui/CommandRules.h"

#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/COneSkillData.h"
#include "client/base/types/IsOneOf.h"
#include "client/base/types/gSkillConst.h"
#include "client/chars/Cplayer.h"
#include "client/fight/CFightManager.h"
#include "client/fight/CFightUnit.h"
#include "client/pvp/siege/COrgOccupiedBattleMgr.h"

using namespace gSkillConst;

namespace {

constexpr int kFallen = 40085, kNotAnEnemy = 40033, kNotAFriend = 60024, kOnlySelf = 60030;

bool ReachesFallen(const COneSkillData& skill) {
    return skill.FightWay == AtkM_life || skill.FightWay == AtkM_RState2;
}

int WhyNotWhom(const CFightUnit& unit, const COneSkillData& skill, const CFightUnit& target) {
    // A unit is a friend of itself by this test. Partner therefore allows the unit itself, and
    // OnlyPartner has to exclude it.
    const bool isSelf = &unit == &target, isFriend = unit.FightPartyKind() == target.FightPartyKind();
    switch (static_cast<E_TargetType>(skill.TargetKind)) {
        case E_TargetType::Enemy:
            return isFriend ? kNotAnEnemy : 0;
        case E_TargetType::Partner:
            return isFriend ? 0 : kNotAFriend;
        case E_TargetType::Me:
            return isSelf ? 0 : kOnlySelf;
        case E_TargetType::NotMe:
            return isSelf ? CommandRules::kWrongTarget : 0;
        case E_TargetType::OnlyPartner:
            return isSelf || !isFriend ? CommandRules::kWrongTarget : 0;
        // Kinds without a case of their own, All among them, may be aimed at anybody.
        default:
            return 0;
    }
}

}  // namespace

bool CommandRules::Stands(Ref<CFightUnit> unit) { return unit && !unit->IsDead(); }

bool CommandRules::IsAttack(const COneSkillData& skill) {
    return skill.FightWay == AtkM_ja || skill.FightWay == AtkM_am;
}

bool CommandRules::IsMagic(const COneSkillData& skill) { return skill.AtkKind == 3; }

// A skill that may be aimed at either side is for enemies only if it does harm.
bool CommandRules::IsForEnemies(const COneSkillData& skill) {
    // For skills that may be aimed at All or NotMe these ways of fighting decide. One for Enemy
    // needs no such test, and the skill of zeros is refused by its ID.
    constexpr uint8_t kHarms[] = {AtkM_ja, AtkM_am, AtkM_EmyAdd, AtkM_EmyDis, AtkM_EmyAdd2};
    const auto whom = static_cast<E_TargetType>(skill.TargetKind);
    const bool anybody = whom == E_TargetType::All || whom == E_TargetType::NotMe;
    return skill.ID &&
           (whom == E_TargetType::Enemy || (anybody && std::ranges::count(kHarms, skill.FightWay)));
}

bool CommandRules::CanPay(const CFightUnit& unit, const COneSkillData& skill) {
    // Having exactly the price is enough: 30 SP pay for a skill that costs 30.
    return Manager<CFightManager>()->GetFighterAttr(unit.Col(), unit.Row(), E_AttrKind::Sp) >= skill.ReduceSP;
}

bool CommandRules::IsBeyondBody(const CFightUnit& unit, uint16_t skill) {
    const auto me = QZ::InGamePlayer();
    // Concerns the player's own unit alone, not pets or other players. The 0 in the list is the
    // plain attack, which has no skill.
    return me && me->BodyOffId && unit.NPCID() == 0 && me->IsMe(unit.PID()) &&
           !IsOneOf(skill, {0, C_Skill_Hand, C_Skill_Catch, C_Skill_Esc});
}

bool CommandRules::IsForgetful(const CFightUnit& unit) {
    return unit.FaintStatus() == Faint_BlankSkill || unit.Faint2Status() == Faint_BlankSkill;
}

bool CommandRules::IsUnforgettable(const COneSkillData& skill) {
    constexpr uint8_t kLeft[] = {AtkM_ja, AtkM_am, AtkM_def, AtkM_catch, AtkM_Esc, AtkM_Item, AtkM_RState};
    return std::ranges::count(kLeft, skill.FightWay);
}

int CommandRules::WhyNotTarget(const CFightUnit& unit, const COneSkillData& skill, const CFightUnit& target) {
    // The order decides which text is told: first whether the target has fallen, then the cost,
    // then the side. A skill of AtkM_life on a standing target gives kWrongTarget even when the
    // unit couldn't pay for it.
    if (target.IsDead() && !ReachesFallen(skill)) return kFallen;
    if (!target.IsDead() && skill.FightWay == AtkM_life) return kWrongTarget;
    if (!CanPay(unit, skill)) return kTooTired;
    return WhyNotWhom(unit, skill, target);
}

CommandRules::Mark CommandRules::MarkOf(const CFightUnit& unit, const COneSkillData& skill,
                                        const CFightUnit& target) {
    const bool isFriend = unit.FightPartyKind() == target.FightPartyKind();
    // Fallen targets match skills that reach the fallen, and standing ones match the rest. The
    // cost isn't looked at here, so a marked target can still be refused by WhyNotTarget.
    const bool matches = target.IsDead() == ReachesFallen(skill) && !WhyNotWhom(unit, skill, target);
    switch (static_cast<E_TargetType>(skill.TargetKind)) {
        case E_TargetType::Enemy:
            if (isFriend) return Mark::None;
            // AtkM_RState2 counts among the skills for the fallen, so a standing enemy doesn't
            // match; the second test marks him all the same.
            return matches || skill.FightWay == AtkM_RState2 ? Mark::Enemy : Mark::Barred;
        case E_TargetType::Partner:
        case E_TargetType::OnlyPartner:
            return !isFriend ? Mark::None : matches ? Mark::Friend : Mark::Barred;
        case E_TargetType::All:
        case E_TargetType::NotMe:
            // Such a skill gives the same mark on both sides, so a friend can show Mark::Enemy
            // too.
            return matches ? Mark::Enemy : Mark::Barred;
        case E_TargetType::Me:
            return &unit == &target ? Mark::Friend : Mark::None;
    }
    return Mark::None;
}

bool CommandRules::FieldForbidsItems() {
    using enum E_FWSType;
    const E_FWSType field = Manager<CFightManager>()->FFWarType();
    // Compares by the order of the enum: a kind of fight put between these two values is forbidden
    // items as well.
    return (field >= FWS_SerWorldPK && field <= FWS_CooperateEventFight) || field == FWS_WorldBossFight;
}

bool CommandRules::ForbidsItems() {
    // The button's mark follows FieldForbidsItems alone, so in a state battle fought solo the
    // command is refused without the mark.
    return FieldForbidsItems() ||
           (Manager<CFightManager>()->FFWarType() == E_FWSType::FWS_StateBattle &&
            Manager<COrgOccupiedBattleMgr>()->m_iClickStateIdx == COrgOccupiedBattleMgr::kSoloState);
}
