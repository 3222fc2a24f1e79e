#pragma once
// The skills of players, pets and monsters.
#include "client/base/data/CDataBehaviour_Bytes.h"
#include "client/base/data/COneSkillData.h"

class CSkillDataManager final : public CDataBehaviour_Bytes<COneSkillData> {
public:
    const COneSkillData& FindOne(uint16_t id) const { return DataMap[id]; }
    bool Exists(uint16_t id) const { return DataMap.Has(id); }
    uint8_t GetFightWay(uint16_t id) const { return FindOne(id).FightWay; }
    uint8_t GetTargetKind(uint16_t id) const { return FindOne(id).TargetKind; }
    bool IsOnlyUseOnMySelf(uint16_t id) const { return GetTargetKind(id) == 3; }
    uint16_t GetSkillIcon(uint16_t id) const { return FindOne(id).GId; }
    std::string GetSkillPicName(uint16_t id,
                                bool own) const;  // the icon in the atlas of skills, bright or grey
    uint16_t FindIdByKey(int key) const {
        return key >= 0 && key < int(Key_To_Id.size()) ? Key_To_Id[key] : 0;
    }
    uint8_t GetRange(uint16_t id, uint8_t level) const;  // the shape that it hits

    // The skill with which a look begins; 99999 when there is no such one.
    static int FindRoleFirstSkill(uint8_t sex, uint8_t head);
    // The skill that stands for all those with which characters begin; 0 for others.
    static uint16_t RoleFirstSkill_To_CommonFirstSkill(uint16_t id);

private:
    void HandleAddOne(const COneSkillData& skill) override;

    std::array<uint16_t, 501> Key_To_Id{};
};
