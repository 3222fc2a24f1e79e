/*
 * Answers questions about skills from the loaded table, such as picture names and range by level,
 * and fills the key table as skills are added.
 */
#include "client/data/CSkillDataManager.h"

std::string CSkillDataManager::GetSkillPicName(uint16_t id, bool own) const {
    const bool command =
        id == 10001 || id == 60021 || id == 60041;  // their pictures are written with a capital
    return fmt::format("{}con_sk{}{}", command ? 'I' : 'i', GetSkillIcon(id), own ? 's' : 'g');
}

uint8_t CSkillDataManager::GetRange(uint16_t id, uint8_t level) const {
    if (!Exists(id)) return 0;
    const COneSkillData& skill = FindOne(id);
    // With LvLimit 10 a quarter is 2: levels up to 2 take the first range, 3 and 4 the second, 5
    // and 6 the third, 7 to 10 the fourth, and higher ones get 0.
    const int quarter = skill.LvLimit / 4;
    if (level <= quarter) return skill.RangeKind1 - 1;
    if (level <= 2 * quarter) return skill.RangeKind2 - 1;
    if (level <= 3 * quarter) return skill.RangeKind3 - 1;
    return level <= skill.LvLimit ? skill.RangeKind4 - 1 : 0;
}

uint16_t CSkillDataManager::RoleFirstSkill_To_CommonFirstSkill(uint16_t id) {
    const bool first = id == 15003 || (id >= 11075 && id <= 11078) || (id >= 11182 && id <= 11185) ||
                       id == 12036 || id == 12049 || id == 12051 || id == 12053 ||
                       (id >= 15038 && id <= 15041) || id == 15060 || id == 25396;
    return first ? 15003 : 0;
}

void CSkillDataManager::HandleAddOne(const COneSkillData& skill) {
    // A key outside the table is passed over, and a later skill with the same key takes the key
    // over.
    if (Add(skill.ID, skill) && skill.Key < Key_To_Id.size()) Key_To_Id[skill.Key] = skill.ID;
}
