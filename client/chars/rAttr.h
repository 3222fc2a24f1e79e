#pragma once
// What its equipment adds to a player or a pet.
#include <cstdint>

struct rAttr {
    int32_t EAtkEx = 0, EDefEx = 0, ESpdEx = 0, EMAtkEx = 0, EMDefEx = 0, EMHpEx = 0, EMSpEx = 0;
};

enum class E_EquipState { None, Equip, TakeOff };

// Tells the player what it has changed that an item was put on or taken off.
void ShowEquipChange(int item, E_EquipState state, const rAttr& before, const rAttr& now);
