/*
 * Answers from the loaded skills which icon, shape or first skill belongs to a number or a look.
 * HandleAddOne also fills Key_To_Id, the way from a key to a skill.
 */
#include "client/base/data/CSkillDataManager.h"

#include "client/base/rules/RoleRules.h"
#include "client/base/rules/RoleTables.h"
#include "client/base/types/gSkillConst.h"

std::string CSkillDataManager::GetSkillPicName(uint16_t id, bool own) const {
    // The pictures of commands are written with a capital.
    const bool command = id == 10001 || id == 60021 || id == 60041;
    return fmt::format("{}con_sk{}{}", command ? 'I' : 'i', GetSkillIcon(id), own ? 's' : 'g');
}

uint8_t CSkillDataManager::GetRange(uint16_t id, uint8_t level) const {
    if (!Exists(id)) return 0;
    const COneSkillData& skill = FindOne(id);
    // Four bands of levels, the last one taking the remainder: with LvLimit 10 a quarter is 2, and
    // the bands end at 2, 4, 6 and 10. Kinds are stored from 1 and returned from 0.
    const int quarter = skill.LvLimit / 4;
    if (level <= quarter) return skill.RangeKind1 - 1;
    if (level <= 2 * quarter) return skill.RangeKind2 - 1;
    if (level <= 3 * quarter) return skill.RangeKind3 - 1;
    return level <= skill.LvLimit ? skill.RangeKind4 - 1 : 0;
}

int CSkillDataManager::FindRoleFirstSkill(uint8_t sex, uint8_t head) {
    const int look = gGameRuleFunc::GetInitialEquipIdx(sex, head);
    return look ? gRoleConst::Looks[look].FirstSkill : 99999;
}

uint16_t CSkillDataManager::RoleFirstSkill_To_CommonFirstSkill(uint16_t id) {
    return gGameRuleFunc::CheckNewSkill(id) == gSkillConst::FirstSkill ? gSkillConst::FirstSkill : 0;
}

void CSkillDataManager::HandleAddOne(const COneSkillData& skill) {
    // A key outside the array is passed over; the skill can still be found by its ID.
    if (Add(skill.ID, skill) && skill.Key < Key_To_Id.size()) Key_To_Id[skill.Key] = skill.ID;
}
