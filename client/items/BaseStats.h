#pragma once
// The five attributes that points are spent on, in the order in which forms and choices list them.
#include <algorithm>

#include "client/base/rules/RoleTables.h"
#include "client/base/types/E_AttrKind.h"

namespace BaseStats {

struct Stat {
    E_AttrKind kind;
    const char* name;
};
inline constexpr Stat kAll[] = {{E_AttrKind::Str, "Str"},
                                {E_AttrKind::Con, "Con"},
                                {E_AttrKind::Int, "Int"},
                                {E_AttrKind::Wis, "Wis"},
                                {E_AttrKind::Agi, "Agi"}};

// What a level of potential adds to each, and how high one can get with it.
constexpr int PotentialBonus(size_t level) {
    return gRoleConst::PotentialAry[std::min(level, gRoleConst::PotentialAry.size() - 1)];
}
constexpr int Most(size_t potentialLevel) { return 602 + PotentialBonus(potentialLevel); }

}  // namespace BaseStats
