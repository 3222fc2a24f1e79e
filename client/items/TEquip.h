#pragma once
// What a player or a pet wears in one place.
#include <array>
#include <span>

#include "client/items/CThing.h"

class TEquip final : public CThing {
public:
    uint8_t Equip_Kind = 0;  // the place, gRoleConst::EquipSlot

    void DoEquipInit(uint8_t kind) {
        Equip_Kind = kind;
        Clear();
    }
    void CopyFrom(Ref<TEquip> source) {
        CThing::CopyFrom(source);
        if (source) Equip_Kind = source->Equip_Kind;
    }
};

// Whether the item in one of these places brings the skill.
bool BringsSkill(const std::array<Ref<TEquip>, 7>& worn, std::span<const int> places, int skill);
