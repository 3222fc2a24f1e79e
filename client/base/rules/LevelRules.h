#pragma once
// Levels, experience, life and spirit. The coefficients come from the formula table; without it the answers
// are 0. The degree tells how often a character was reborn: from 1 on, another curve and other limits hold.
#include <cstdint>

namespace gGameRuleFunc {

constexpr int CalcTrueLv(int level, int degree) { return degree >= 1 ? level + 100 * degree : level; }
int GetMaxLv(int degree);
int GetMaxExp(int degree);

int GetUpExp(int level, int degree);                     // what a level takes
double GetNeedTExp(int level, int degree);               // what all levels up to this one take
float GetExpBarPercent(int exp, int level, int degree);  // of the way to the next level, from 0 to 1
// The level that the experience is good for. Looks upwards from `nowLv`.
int GetLv(int exp, int degree, int nowLv);

int GetSkillUpExp(int level);
int GetSkillLvNeedExp(int level);

// By the true level; the bonuses come from equipment, a hot spring and the pet that is ridden.
int CalcMaxHp(int level, int con, int equipBonus, int springBonus, int rideBonus);
int CalcMaxSp(int level, int wis, int equipBonus, int springBonus, int rideBonus);

// Enhancing collects points: each level takes one more than the last.
int GetEnhanceLevel(uint16_t points);
int GetCurrentLevelEnhahceLv(uint16_t points);  // those that count for the next level

// Ten VIP levels make a grade; the steps within it are 0 to 9.
constexpr int GetVIPLevelKind(uint8_t level) { return level == 0 ? 0 : (level - 1) / 10 + 1; }
constexpr int GetVIPLevelNum(uint8_t level) { return level == 0 ? 0 : (level - 1) % 10; }

}  // namespace gGameRuleFunc
