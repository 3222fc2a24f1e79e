/*
 * Turns levels into experience, experience into levels, and level and points into the most life
 * and spirit. GetUpExp prices a single level, GetNeedTExp adds these prices up, and GetLv and
 * GetExpBarPercent compare experience with the sums. Skills have a pair of their own with another
 * curve. CalcMaxHp and CalcMaxSp share MostOf and differ only in the coefficients that they hand
 * to it.
 */
#include "client/base/rules/LevelRules.h"

#include <cmath>
#include <limits>

#include "client/base/data/CFormulaDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/Numbers.h"
#include "client/base/types/gRoleConst.h"

namespace {

const COneFormulaData* Formula() {
    const auto& table = DataMgrs::FormulaData;
    return table ? &table->Current() : nullptr;
}

int Rounded(double value) {  // what is too large, or no number, gives the largest one
    constexpr int kMost = std::numeric_limits<int>::max();
    // No number compares as less, so NaN ends in the last branch.
    return value < kMost ? RoundEven(std::max<double>(value, -kMost)) : kMost;
}

// The rules mix single and double precision, and the server counts with the same results.
float SinglePower(float base, double exponent) {
    // Both arguments are floats, which selects the single precision pow; the double one could
    // differ in the last digits.
    return static_cast<float>(std::pow(base, static_cast<float>(exponent)));
}

struct Coefficients {
    double perLevel, perPointAndLevel, exponent, perPoint;
    int base;
};

int MostOf(const Coefficients& c, int level, int points, int64_t bonuses) {
    // With perPoint 2, perLevel 3, perPointAndLevel 0.1, exponent 1 and base 100, level 10 and 20
    // points give 40 + 30 + 20 + 100 = 190.
    const double most = c.perPoint * points + c.perLevel * level +
                        c.perPointAndLevel * points * SinglePower(level, c.exponent) + c.base + bonuses;
    // Narrowing to float comes before rounding, so above 16777216 not every whole number can
    // result.
    return most > 0 ? Rounded(static_cast<float>(most)) : 0;
}

}  // namespace

int gGameRuleFunc::GetMaxLv(int degree) {
    return degree < 1 ? gRoleConst::Max_Lv() : gRoleConst::Max_FixLv1();
}

int gGameRuleFunc::GetMaxExp(int degree) {
    return degree < 1 ? gRoleConst::Max_Exp() : gRoleConst::Max_FixExp();
}

int gGameRuleFunc::GetUpExp(int level, int degree) {
    const auto* formula = Formula();
    if (!formula) return 0;
    if (degree == 0) return Rounded(formula->aExtraExp + std::pow(level, formula->aW31));
    // The fixed 50 also keeps pow from a negative base, which with a broken exponent gives NaN.
    // Level 1 takes 50 + 1 = 51.
    const double extra = level <= 150 ? 50 : std::pow(level - 150, 4.9);
    return Rounded(extra + std::pow(level, 3.3));
}

double gGameRuleFunc::GetNeedTExp(int level, int degree) {
    // A double, since the sum may outgrow an int.
    double sum = 0;
    for (int i = 1; i <= level; ++i) sum += GetUpExp(i, degree);
    return sum;
}

float gGameRuleFunc::GetExpBarPercent(int exp, int level, int degree) {
    // The price of the next level is 0 without the table, and then there must be no division.
    const int next = GetUpExp(level + 1, degree);
    return next == 0 ? 0 : static_cast<float>((exp - GetNeedTExp(level, degree)) / next);
}

int gGameRuleFunc::GetLv(int exp, int degree, int nowLv) {
    const int most = GetMaxLv(degree);
    double needed = GetNeedTExp(nowLv, degree);
    // `needed` covers all levels up to `level`, and the loop stops one level too far, hence the -
    // 1. With prices 10, 20 and 30, experience 35 and nowLv 1, it goes 10, 30, 60 and returns 2.
    // Running to most + 1 lets the highest level itself be returned.
    int level = nowLv;
    while (needed <= exp && level <= most) needed += GetUpExp(++level, degree);
    return level - 1;
}

int gGameRuleFunc::GetSkillUpExp(int level) {
    const auto* formula = Formula();
    // The first skill level is free.
    if (!formula || level == 1) return 0;
    return Limit<int>(int64_t{formula->aExtraExp} + Rounded(SinglePower(level, formula->aW31)));
}

int gGameRuleFunc::GetSkillLvNeedExp(int level) {
    int64_t sum = 0;
    for (int i = 1; i <= level; ++i) sum += GetSkillUpExp(i);
    return Limit<int>(sum);
}

int gGameRuleFunc::CalcMaxHp(int level, int con, int equipBonus, int springBonus, int rideBonus) {
    const auto* f = Formula();
    if (!f) return 0;
    // Widening the first bonus makes the whole addition 64 bits wide, so the three can't overflow
    // an int.
    return MostOf({f->aW32, f->aW33, f->aW34, f->aW35, f->aBaseHp}, level, con,
                  int64_t{equipBonus} + springBonus + rideBonus);
}

int gGameRuleFunc::CalcMaxSp(int level, int wis, int equipBonus, int springBonus, int rideBonus) {
    const auto* f = Formula();
    if (!f) return 0;
    return MostOf({f->aW36, f->aW37, f->aW38, f->aW39, f->aBaseSp}, level, wis,
                  int64_t{equipBonus} + springBonus + rideBonus);
}

int gGameRuleFunc::GetEnhanceLevel(uint16_t points) {
    // Level n takes n * (n + 1) / 2 points in all, that is 1, 3, 6, 10. Seven points make level 3,
    // and GetCurrentLevelEnhahceLv leaves 7 - 6 = 1.
    int level = 0;
    while ((level + 1) * (level + 2) / 2 <= points) ++level;
    return level;
}

int gGameRuleFunc::GetCurrentLevelEnhahceLv(uint16_t points) {
    const int level = GetEnhanceLevel(points);
    return points - level * (level + 1) / 2;
}
