#pragma once
// The pet that the player chose, in place of a remembered place: it reads as empty once that pet has left or
// become another one.
#include <cstdint>

#include "engine/core/Ref.h"

class CFollowNpc;

class ChosenPet {
public:
    ChosenPet() = default;
    explicit ChosenPet(int place);  // with the own player, from 1

    Ref<CFollowNpc> Pet() const;
    uint8_t Place() const { return Pet() ? m_place : 0; }
    explicit operator bool() const { return Place() != 0; }
    bool HasLeft() const { return m_place && !Pet(); }
    bool WearsSomething() const;

private:
    Ref<CFollowNpc> m_pet;
    int32_t m_npc = 0;
    uint8_t m_place = 0;
};
