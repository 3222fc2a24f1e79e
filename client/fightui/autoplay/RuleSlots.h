#pragma once
// The nine places of a rule set that hold an action: what each of them takes, and whom it may aim at.
#include <span>

#include "client/fightui/autoplay/AutoPlaySettings.h"

struct COneItemData;
struct COneSkillData;

struct RuleSlot {
    static constexpr int kNotHere = 72148, kWrongTarget = 72149, kOnlyAttacks = 72150;

    const char* picture;     // its object in the editor
    const char* targetList;  // likewise; none where the rule itself says whom it is for
    rAutoPlaySkillInfo& (*In)(rAdvSettingInfo&);
    bool (*takesItem)(const COneItemData&);
    bool (*takesSkill)(const COneSkillData&);
    int wrongSkill = kNotHere;
    bool friendIsPlayer = false;  // a skill for friends begins with the player, whoever was the target before

    static std::span<const RuleSlot> All();

    // The text that refuses an action here; 0 when it is taken, -1 for what no table knows.
    int WhyNot(E_IDKind kind, uint16_t id) const;
    // The target with which an action begins; it has that of the last one.
    E_ToWho PresetTarget(const rAutoPlaySkillInfo& action, bool ofPet) const;

    static bool CheckCanSetTarget(const rAutoPlaySkillInfo& action, bool ofPet);
    static bool CheckCanSetCompareKind(E_SideType whose, const rAutoPlaySkillInfo& action, bool ofPet);
};
