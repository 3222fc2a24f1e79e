#pragma once
// Looks, equipment and skills of characters, and people with numbers of their own.
#include <cstdint>
#include <span>
#include <string>

#include "engine/core/Ref.h"

enum class E_CareerType : uint8_t;
enum class E_WeaponKind;

namespace gGameRuleFunc {

// Until it has its own number, a character is known by that of the account.
constexpr int RoleIdToAid(int id) { return id > 4500000 && id <= 9000000 ? id - 4500000 : id; }

// The look of a new character (gRoleConst::Looks), 0 for none, and what it wears in an equipment slot.
int GetInitialEquipIdx(uint8_t sex, uint8_t headStyle);
uint16_t GetInintialEquip(int slot, uint8_t sex, uint8_t headStyle);

// The sex and the face of the looks 1 to 13; others leave both as they are.
void GetSexAndHeadStyle(uint8_t look, uint8_t& sex, uint8_t& headStyle);

// Each look once had a first skill of its own. All are now one, gSkillConst::FirstSkill, which takes the
// clothes of the beginning.
bool isFirstSkill(int skill);
uint16_t CheckNewSkill(uint16_t skill);

// Whether a skill with these flags can be done with a weapon. They come from its motion, element 1 on:
// blades, blunt weapons and the bare hand, staffs, bows, guns.
bool IsForWeapon(std::span<const uint8_t> flags, E_WeaponKind weapon);
// The plain attack with a weapon; 0 for none.
// `byHumKind` is 0 for the player's own figure and 1 for a changed one.
uint16_t GetNormalSkill(E_WeaponKind weapon, int byHumKind);

// Equipment of these elements works as a set for one career each.
constexpr bool IsMagicSparDbSet(int element) { return element >= 7 && element <= 12; }
constexpr bool IsSetEquipMatchCareer(int element, E_CareerType career) {
    return IsMagicSparDbSet(element) && element - 6 == static_cast<int>(career);
}
// What a career is shown in, in the order in which it is put on.
std::span<const uint16_t> GetCareerEquip(E_CareerType career);

constexpr bool IsNpcElin(uint16_t npc) { return npc == 14230; }
constexpr bool IsNewNpcElin(uint16_t npc) { return npc == 31029; }
constexpr bool IsGatherMapNpc(uint16_t npc) {
    return npc == 19052 || (npc >= 19058 && npc <= 19061) || (npc >= 19069 && npc <= 19071);
}

// Two NPCs look like the players whom the server honours. Which of them this one is; -1 for all others.
constexpr int HonouredPlayer(int npc) { return npc == 12595 ? 0 : npc == 12602 ? 1 : -1; }
// Whether an NPC of the map takes a challenge, by its CanPk. With the honoured players it means the opposite.
constexpr bool TakesChallenge(int npc, uint8_t canPk) { return (canPk == 1) == (HonouredPlayer(npc) < 0); }

// What an NPC that exchanges things during an activity is called then; nothing for all others.
std::string IsActivityExchangeNpc(uint16_t npc);

// The neighbour of a cell in a grid of five columns, counted from 1. Directions lie as on a telephone: 1 is
// up and left, 5 the cell itself. 0 outside the grid.
int GetNearIdx(int cell, int rows, int columns, int direction);

}  // namespace gGameRuleFunc
