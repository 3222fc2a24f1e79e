#pragma once
// Fixed tables about characters, pets and their equipment. Rows count from 1; row 0 is empty.
#include <array>
#include <cstdint>

template <int Rows, int Columns>
using Table = std::array<std::array<uint16_t, Columns>, Rows>;

namespace gRoleConst {

// The looks of new characters, by ChooseRole, and the skill that each of them once began with.
struct Look {
    uint8_t Sex = 0, HeadStyle = 0;
    uint16_t FirstSkill = 0;
};
extern const std::array<Look, 20> Looks;

// What a new character of each look wears, by equipment slot, and its attribute points in columns 1 to 5.
extern const Table<20, 7> InitialEquip;
extern const Table<20, 6> InitialAttr;

// The careers of pets: NPC number, the one it becomes, unused, mark of its rebirth, cut-scene of the change.
extern const Table<29, 5> PetArray;

// Items that several pets may use or wear: the item, then the NPC numbers of the pets.
extern const Table<15, 5> PublicItemToFNpc;
extern const Table<12, 4> PublicEquipToFNpc;

// The magic spars by strengthening level: column 1 is the item, column 2 its value.
extern const Table<17, 3> EquipAttrValueAry;

// What an attribute bonus adds, by its place in the attribute word (3 to 7) and its kind.
extern const Table<8, 6> AttrAddPlusAry;

// By potential level, how far an attribute may rise above its usual limit.
inline constexpr std::array<uint16_t, 13> PotentialAry{0, 1, 2, 3, 4, 6, 9, 13, 18, 24, 31, 39, 48};
// Broken equipment that can be repaired.
inline constexpr std::array<uint16_t, 16> CBrokenEquipIDList{10062, 11098, 12069, 13064, 14063, 15051,
                                                             0,     17066, 18062, 19055, 20039, 21120,
                                                             22125, 23105, 24090, 25044};
// Kinds of NPCs that always take steps.
inline constexpr std::array<uint8_t, 3> Npc_ForceStepKind{6, 9, 10};

}  // namespace gRoleConst

namespace gGameSysConst {

// What a pet's rebirth costs, by its grow key: NPC number, mark, price in stars.
extern const Table<51, 3> GrowNpcRebornVal;

}  // namespace gGameSysConst
