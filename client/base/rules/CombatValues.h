#pragma once
// Attack, defence, magic attack, magic defence and speed (E_AttrKind::Atk to Spd), by the formula table.
#include <array>
#include <cstdint>

enum class E_AttrKind : uint8_t;
enum class E_CareerType : uint8_t;

struct CombatStats {
    int Level = 0;  // with the rebirths
    uint8_t Element = 0;
    E_CareerType Job{};
    // For the five values in turn.
    std::array<int, 5> Base{};   // strength, constitution, intelligence, wisdom, agility
    std::array<int, 5> Equip{};  // what equipment adds
    std::array<int, 5> Ride{};   // and the pet that is ridden
    bool IsPlayer = false;       // for whom darkness has rules of its own
};

int CombatValue(E_AttrKind kind, const CombatStats& stats);
