/*
 * Looks up the gear, skills and names that go with a look, a weapon, a career or an NPC, and finds
 * neighbours in a grid. A look is a row number in gRoleConst::Looks, and the same number picks the
 * row in InitialEquip, so both tables must keep the same order. A look that isn't found is 0,
 * whose row is empty.
 */
#include "client/base/rules/RoleRules.h"

#include <algorithm>
#include <array>

#include "client/base/app/Managers.h"
#include "client/base/app/ServerSettings.h"
#include "client/base/rules/RoleTables.h"
#include "client/base/types/E_CareerType.h"
#include "client/base/types/E_WeaponKind.h"
#include "client/base/types/gRoleConst.h"
#include "client/base/types/gSkillConst.h"

using namespace gRoleConst;
using namespace gSkillConst;

int gGameRuleFunc::GetInitialEquipIdx(uint8_t sex, uint8_t headStyle) {
    // The search starts behind the empty row 0, or sex 0 with head style 0 would match it. The
    // distance is taken from begin(), so it is the row number itself.
    const auto look = std::find_if(Looks.begin() + 1, Looks.end(), [=](const Look& candidate) {
        return candidate.Sex == sex && candidate.HeadStyle == headStyle;
    });
    return look == Looks.end() ? 0 : static_cast<int>(look - Looks.begin());
}

uint16_t gGameRuleFunc::GetInintialEquip(int slot, uint8_t sex, uint8_t headStyle) {
    const auto& worn = InitialEquip[GetInitialEquipIdx(sex, headStyle)];
    return slot >= 0 && slot < static_cast<int>(worn.size()) ? worn[slot] : 0;
}

void gGameRuleFunc::GetSexAndHeadStyle(uint8_t look, uint8_t& sex, uint8_t& headStyle) {
    if (look < Girl_Skirt || look > Lady_Waiter) return;
    sex = Looks[look].Sex;
    headStyle = Looks[look].HeadStyle;
}

bool gGameRuleFunc::isFirstSkill(int skill) {
    // 0 is ruled out first, because the empty row 0 holds it as its first skill.
    return skill != 0 && std::any_of(Looks.begin(), Looks.end(),
                                     [skill](const Look& look) { return look.FirstSkill == skill; });
}

uint16_t gGameRuleFunc::CheckNewSkill(uint16_t skill) {
    return isFirstSkill(skill) ? uint16_t{FirstSkill} : skill;
}

bool gGameRuleFunc::IsForWeapon(std::span<const uint8_t> flags, E_WeaponKind weapon) {
    // By E_WeaponKind, from Empty to Gun.
    static constexpr std::array<uint8_t, 12> kFlags{2, 1, 1, 1, 4, 3, 1, 2, 1, 2, 3, 5};
    if (flags.empty()) return false;
    const auto kind = static_cast<size_t>(weapon);
    // A kind beyond the twelve, such as Bazooka, is allowed whatever the flags say, as long as
    // there are some.
    if (kind >= kFlags.size()) return true;
    // Empty is 0 and needs flags[2] to be 1; with two flags that element is missing, and the
    // answer is no.
    return kFlags[kind] < flags.size() && flags[kFlags[kind]] == 1;
}

uint16_t gGameRuleFunc::GetNormalSkill(E_WeaponKind weapon, int byHumKind) {
    const auto byFigure = [byHumKind](uint16_t own, uint16_t changed) -> uint16_t {
        // Just bows, guns and bazookas depend on the figure; for them a byHumKind other than 0 and
        // 1 gives no skill.
        return byHumKind == 0 ? own : byHumKind == 1 ? changed : 0;
    };
    switch (weapon) {
        case E_WeaponKind::Empty:
            return C_Skill_Hand;
        case E_WeaponKind::Knife:
        case E_WeaponKind::Sword:
        case E_WeaponKind::Claw:
        case E_WeaponKind::Axe:
            return C_Skill_Sword;
        case E_WeaponKind::Spear:
            return C_Skill_Spear;
        case E_WeaponKind::Cane:
        case E_WeaponKind::Magic:
            return C_Skill_Cane;
        case E_WeaponKind::Fist:
        case E_WeaponKind::Stick:
            return C_Skill_Stick;
        case E_WeaponKind::Bow:
            return byFigure(C_Skill_Bow_2, C_Skill_NPCBow);
        case E_WeaponKind::Gun:
            return byFigure(C_Skill_Gun, C_Skill_NPCGun);
        case E_WeaponKind::Bazooka:
            return byFigure(C_Skill_Bazooka, C_Skill_NPCBazooka);
    }
    return 0;
}

std::span<const uint16_t> gGameRuleFunc::GetCareerEquip(E_CareerType career) {
    // The rows are static, so the span that is returned stays valid after the call.
    static constexpr std::array<uint16_t, 5> kEquip[] = {
        {22198, 21190, 23144, 24152, 10069},  // Asn
        {22199, 21191, 23145, 24153, 10047},  // Samurai
        {22200, 21192, 23146, 24154, 12063},  // Knight
        {22201, 21193, 23147, 24155, 14061},  // Sage
        {22202, 21194, 23148, 24156, 14062},  // Clergyman
        {22203, 21195, 23149, 24157, 14105},  // Prophet
        {15077, 21731, 22933, 23396, 24450},  // Dragon
    };
    // Career 0 wraps round to a huge index and so fails the range test, like one above 7.
    const size_t index = static_cast<size_t>(career) - 1;
    return index < std::size(kEquip) ? kEquip[index] : std::span<const uint16_t>();
}

std::string gGameRuleFunc::IsActivityExchangeNpc(uint16_t npc) {
    const auto server = Manager<ServerSettings>();
    if (!server || npc == 0) return {};
    for (const rActivityExchange& exchange : server->ActivityExchangeInfo())
        if (exchange.NpcID == npc) return exchange.Name();
    return {};
}

int gGameRuleFunc::GetNearIdx(int cell, int rows, int columns, int direction) {
    constexpr int kColumns = 5;
    if (direction == 5) return cell;
    if (direction < 1 || direction > 9 || cell < 1) return 0;
    const int row = (cell - 1) / kColumns, column = (cell - 1) % kColumns;
    // The numbers go up by five a row even if fewer columns are in use: with three columns, cell 4
    // lies outside.
    if (row >= rows || column >= columns) return 0;
    const int toRow = row + (direction - 1) / 3 - 1, toColumn = column + (direction - 1) % 3 - 1;
    // Cell 7 is row 1, column 1; direction 1 leads to row 0, column 0, which is cell 1. Testing
    // the column keeps cell 5 from running on to cell 6 when it goes right.
    const bool inside = toRow >= 0 && toRow < rows && toColumn >= 0 && toColumn < columns;
    return inside ? toRow * kColumns + toColumn + 1 : 0;
}
