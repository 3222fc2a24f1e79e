/*
 * Decides from strength, intelligence and element whether a career is open; element 5 shuts out
 * four of the careers and is the only one that opens Dragon.
 */
#pragma once
// Who may take up which career.
#include "client/base/types/E_CareerType.h"

namespace gGameRuleFunc {

constexpr bool SuitsCareer(E_CareerType career, int strength, int intelligence, int element) {
    const bool isDark = element == 5;
    switch (career) {
        case E_CareerType::Asn:
        case E_CareerType::Samurai:
            // Equal values pass this test and the reverse one below: 5 and 5 with element 1 suits
            // each career but Dragon.
            return strength >= intelligence && !isDark;
        case E_CareerType::Knight:
            return strength >= intelligence;
        case E_CareerType::Sage:
        case E_CareerType::Clergyman:
            return intelligence >= strength && !isDark;
        case E_CareerType::Prophet:
            return intelligence >= strength;
        case E_CareerType::Dragon:
            return isDark;
        default:
            return false;
    }
}

}  // namespace gGameRuleFunc
