/*
 * Works out one combat value from level, base points, equipment and ride. The kind picks a row of
 * kRules, and the same index picks the entries in Base, Equip and Ride. The row's member pointers
 * then fetch the weights from the current formula record. The sum is rounded first, a career's
 * share is rounded and added on its own, and the result never falls below 0.
 */
#include "client/base/rules/CombatValues.h"

#include <algorithm>
#include <cmath>

#include "client/base/data/CFormulaDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/types/E_AttrKind.h"
#include "client/base/types/E_CareerType.h"
#include "client/base/types/E_ElementType.h"

namespace {

struct Rule {
    double COneFormulaData::*base, COneFormulaData::*level, COneFormulaData::*equip,
        COneFormulaData::*element;
    E_ElementType strongIn;
    E_CareerType careers[2];    // that get a tenth more
    float darkBase, darkLevel;  // for players of that element, whom the table doesn't tell
};

// The rows must keep the order of E_AttrKind from Atk on, which is also that of the arrays in
// CombatStats. Dark numbers that are left out are 0, which switches the dark rule off for that
// row.
constexpr Rule kRules[] = {
    {&COneFormulaData::aW1,
     &COneFormulaData::aW2,
     &COneFormulaData::aW3,
     &COneFormulaData::aW4,
     E_ElementType::Fire,
     {E_CareerType::Asn}},
    {&COneFormulaData::aW5,
     &COneFormulaData::aW6,
     &COneFormulaData::aW7,
     &COneFormulaData::aW8,
     E_ElementType::Earth,
     {E_CareerType::Samurai}},
    {&COneFormulaData::aW9,
     &COneFormulaData::aW10,
     &COneFormulaData::aW11,
     &COneFormulaData::aW12,
     E_ElementType::Fire,
     {E_CareerType::Sage},
     2.2f,
     0.8f},
    {&COneFormulaData::aW13,
     &COneFormulaData::aW14,
     &COneFormulaData::aW15,
     &COneFormulaData::aW16,
     E_ElementType::Earth,
     {E_CareerType::Clergyman},
     2.5f,
     0.5f},
    {&COneFormulaData::aW17,
     &COneFormulaData::aW18,
     &COneFormulaData::aW19,
     &COneFormulaData::aW20,
     E_ElementType::Wind,
     {E_CareerType::Knight, E_CareerType::Prophet}},
};

// By default halves go to the even neighbour: 2.5 gives 2 and 3.5 gives 4.
int Round(float value) { return static_cast<int>(std::nearbyint(double{value})); }

}  // namespace

// The server counts in single precision and in this order.
int CombatValue(E_AttrKind kind, const CombatStats& stats) {
    // A kind before Atk wraps round to a huge number, so the one comparison below catches both
    // ends.
    const auto i = static_cast<size_t>(kind) - static_cast<size_t>(E_AttrKind::Atk);
    if (i >= std::size(kRules) || !DataMgrs::FormulaData) return 0;
    const Rule& rule = kRules[i];
    const auto weight = [&](double COneFormulaData::* w) {
        return static_cast<float>(DataMgrs::FormulaData->Current().*w);
    };
    const auto level = static_cast<float>(stats.Level), base = static_cast<float>(stats.Base[i]),
               equip = static_cast<float>(stats.Equip[i]), ride = static_cast<float>(stats.Ride[i]);

    const auto element = static_cast<E_ElementType>(stats.Element);
    const bool dark = stats.IsPlayer && element == E_ElementType::Dark && rule.darkBase > 0;
    const float strong = element == rule.strongIn || dark ? weight(rule.element) * level : 0;
    const float grown = weight(rule.level) * level + weight(rule.base) * base;
    // In the dark branch `strong` stays out of the sum and counts only for the career share below.
    // Magic attack at level 10 with base 20 and equipment 5 is 8 + ((44 + 20) + 5) = 77.
    const float sum = dark ? rule.darkLevel * level + ((base * rule.darkBase + 2 * level) + equip)
                           : strong + (grown + weight(rule.equip) * equip);
    int value = Round(ride + sum);
    // Rows with one career have a zero in the second place; the test for None keeps a character
    // without a career from matching it. Equipment and ride don't enter the share.
    if (stats.Job != E_CareerType::None && std::ranges::count(rule.careers, stats.Job))
        value += Round(0.1f * (strong + grown));
    return std::max(value, 0);
}
