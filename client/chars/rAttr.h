#pragma once
// What its equipment adds to a player or a pet.
#include <cstdint>

enum class E_AttrKind : uint8_t;

struct rAttr {
    int32_t EAtkEx = 0, EDefEx = 0, ESpdEx = 0, EMAtkEx = 0, EMDefEx = 0, EMHpEx = 0, EMSpEx = 0;

    void SetBonus(E_AttrKind kind, int value);  // other kinds change nothing
};

// The field that a table of pairs names for an attribute; null when it names none.
template <class Table>
auto FieldOf(const Table& table, E_AttrKind kind) -> decltype(table[0].second) {
    for (const auto& [one, field] : table)
        if (one == kind) return field;
    return nullptr;
}

enum class E_EquipState { None, Equip, TakeOff };

// Tells the player what it has changed that an item was put on or taken off.
void ShowEquipChange(int item, E_EquipState state, const rAttr& before, const rAttr& now);
