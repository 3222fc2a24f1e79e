#pragma once
// What a fighter may be told to do, and to whom.
#include "engine/core/Ref.h"

class CFightUnit;
struct COneSkillData;

namespace CommandRules {

inline constexpr int kTooTired = 80123, kWrongTarget = 60072, kUnsuitable = 80121, kNoItems = 1709363,
                     kNotInThisBody = 1400130;

bool Stands(Ref<CFightUnit> unit);  // is there, and neither fallen nor fled
bool IsAttack(const COneSkillData& skill);
bool IsMagic(const COneSkillData& skill);  // of an attack: as strong as the fighter's magic, not his arm
bool IsForEnemies(const COneSkillData& skill);
bool CanPay(const CFightUnit& unit, const COneSkillData& skill);
// A player in another body only strikes, catches and flees.
bool IsBeyondBody(const CFightUnit& unit, uint16_t skill);
// Under a spell of forgetting only attacks and the common commands are left.
bool IsForgetful(const CFightUnit& unit);
bool IsUnforgettable(const COneSkillData& skill);

// The text that tells why a command can't aim there, 0 when it can. The plain attack is the skill of zeros.
int WhyNotTarget(const CFightUnit& unit, const COneSkillData& skill, const CFightUnit& target);

// What a unit shows while a target is chosen. Those that are Barred take no taps.
enum class Mark { None, Barred, Enemy, Friend };
Mark MarkOf(const CFightUnit& unit, const COneSkillData& skill, const CFightUnit& target);

bool FieldForbidsItems();  // as the mark on the button tells
bool ForbidsItems();       // also in some battles of guilds

}  // namespace CommandRules
