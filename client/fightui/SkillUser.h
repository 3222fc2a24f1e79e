#pragma once
// Who uses skills: the player, or one of the player's pets. Answers what the fight screen and the lists of
// skills ask of either.
#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "engine/core/Ref.h"

class CFollowNpc;
class TEquip;
enum class E_WeaponKind;

class SkillUser {
public:
    static SkillUser Player() { return {}; }
    static SkillUser Pet(Ref<CFollowNpc> pet);
    static SkillUser Fighter(uint16_t npc);  // the pet that fights, or with 0 the player

    bool Has(uint16_t skill) const;                 // learned, lent by what is worn, or what everybody can do
    int Level(uint16_t skill) const;                // 0 when it isn't learned
    std::vector<uint16_t> EquipmentSkills() const;  // each once, in the order of putting on
    E_WeaponKind Weapon() const;
    bool IsWeaponBroken() const;

    // What some pets wear gives one of their skills another name, or another area.
    std::string NameOf(uint16_t skill) const;
    int AreaOf(uint16_t skill) const;

    // The skill that stands for the first ones of all looks becomes the player's own; others stay.
    static uint16_t AsShown(uint16_t skill);
    static std::span<const uint8_t> WeaponsFor(uint16_t skill);  // from 1, as IsForWeapon reads them
    static bool IsWeapon(E_WeaponKind kind);  // or the bare hand; one may hold other things
    static bool Suits(E_WeaponKind weapon, uint16_t skill);
    bool MayUse(uint16_t firstSkill) const;  // with what is in the hand

private:
    Ref<TEquip> Worn(int slot) const;
    uint16_t WornId(int slot) const;

    bool m_isPet = false, m_fights = false;
    Ref<CFollowNpc> m_pet;
};
