/*
 * Builds a character from its look. The pair of figure and hair is searched for in a table, whose
 * row then picks the starting equipment and attributes; life and spirit are reckoned last, because
 * they depend on the attributes. A second way in adds a name and a position, and turns an
 * impossible look into an exception instead of an empty result.
 */
#include "sample/server/Character.h"

#include <fmt/format.h>

#include <algorithm>

#include "client/base/rules/LevelRules.h"
#include "client/base/rules/RoleTables.h"
#include "client/base/types/GBig5Fun.h"
#include "client/base/types/gRoleConst.h"

namespace {

// The looks to choose from: a body with a hair style, and their row in the start tables.
struct Look {
    uint8_t figure, hair, row;
};
using enum gRoleConst::RoleSex;
using enum gRoleConst::ChooseRole;
// No pair of figure and hair may stand here twice, as the search takes the first match. A pair
// that is missing can't be chosen: there is no woman with hair 3, for example.
constexpr Look kLooks[] = {
    {Role_Girl, 0, Girl_Skirt},    {Role_Girl, 1, Girl_Pants},   {Role_Boy, 0, Boy_Dog},
    {Role_Woman, 2, Lady_Student}, {Role_Woman, 1, Lady_Rancer}, {Role_Man, 0, Man_Tracer},
    {Role_Man, 1, Man_Bouncer},    {Role_Woman, 4, Lady_Violin}, {Role_Woman, 5, Lady_Kimono},
    {Role_Woman, 0, Lady_Sailor},  {Role_Woman, 6, Lady_Nurse},  {Role_Man, 2, Man_Mixer},
    {Role_Man, 3, Man_Worker},     {Role_Woman, 7, Lady_Noble},  {Role_Woman, 9, Lady_Dark},
    {Role_Man, 5, Man_Dark},       {Role_Man, 4, Man_Goddess},   {Role_Woman, 8, Lady_Goddess},
};

}  // namespace

std::optional<Character> Character::Begin(uint8_t figure, uint8_t hair) {
    const auto look = std::ranges::find_if(
        kLooks, [&](const Look& one) { return one.figure == figure && one.hair == hair; });
    if (look == std::end(kLooks)) return std::nullopt;
    Character made;
    made.figure = figure;
    made.hair = hair;
    // The first entry of the row is skipped here and for the attributes below, so slot 0 takes
    // entry 1.
    std::copy_n(gRoleConst::InitialEquip[look->row].begin() + 1, made.equipment.size(),
                made.equipment.begin());
    // The table holds what is added to a base of 1: an entry of 4 makes an attribute of 5.
    for (size_t i = 0; i < made.attributes.size(); ++i)
        made.attributes[i] = 1 + gRoleConst::InitialAttr[look->row][i + 1];
    made.Recover();
    return made;
}

Character Character::Named(const std::string& name, uint16_t scene, uint16_t x, uint16_t y, uint8_t figure,
                           uint8_t hair) {
    auto made = Begin(figure, hair);
    if (!made) throw std::invalid_argument(fmt::format("{}: figure {} has no hair {}", name, figure, hair));
    made->name = GBig5Fun::GetBytes(name);
    made->scene = scene;
    made->x = x;
    made->y = y;
    return std::move(*made);
}

// Uses level, degree, attributes and wornLimits as they are now, so it must run again after a
// change to one of them that should count. It also fills life and spirit up to the new limits.
void Character::Recover() {
    const int trueLevel = gGameRuleFunc::CalcTrueLv(level, degree);
    hp = maxHp = gGameRuleFunc::CalcMaxHp(trueLevel, attributes[kConstitution], wornLimits.hp, 0, 0);
    sp = maxSp = gGameRuleFunc::CalcMaxSp(trueLevel, attributes[kWisdom], wornLimits.sp, 0, 0);
}
