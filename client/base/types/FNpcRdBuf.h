#pragma once
// A pet as the server sends it: its number, its name, and then a block of bytes with the other fields.
#include <array>
#include <cstdint>
#include <tuple>

#include "client/base/types/GivenName.h"
#include "client/base/types/ItemRecords.h"
#include "client/base/types/Numbers.h"

// A skill of a player or a pet.
struct rdSkillInfo {
    uint8_t Lv = 0;
    int32_t Exp = 0;

    void SetLv(int iLv) { Lv = Narrow<uint8_t>(iLv); }
    void SetExp(int iExp, bool bJustAdd) { Exp = Limit<int32_t>(bJustAdd ? int64_t{Exp} + iExp : iExp); }
    auto Fields() { return std::tie(Lv, Exp); }
};

struct FNpcRdBuf {
    uint16_t ID = 0;
    GivenName Name;
    uint16_t HP = 0, SP = 0, Stg = 0, Con = 0, Int = 0, Wis = 0, Agi = 0;
    uint8_t Lv = 0;
    int32_t Exp = 0;
    uint16_t SkillPot = 0;
    uint8_t Died = 0, Faith = 0;
    std::array<rdSkillInfo, 4> Skill{};
    std::array<rEquipBuf, 7> Equip{};
    uint8_t CanGrow = 0;
    uint16_t ConjureGrow = 0;
    uint8_t SublimeCount = 0, SportExp = 0;
    uint16_t UseUpStats = 0;
    uint8_t Degree = 0, PotentialEnergy = 0;
    uint16_t m_wModelingID = 0;  // a look that is not its own
    std::array<uint8_t, 30> YuBe{};

    uint16_t ModelingID() const { return m_wModelingID != 0 ? m_wModelingID : ID; }
    // What follows the name, whose length varies: 357 bytes.
    auto Fields() {
        return std::tie(HP, SP, Stg, Con, Int, Wis, Agi, Lv, Exp, SkillPot, Died, Faith, Skill, Equip,
                        CanGrow, ConjureGrow, SublimeCount, SportExp, UseUpStats, Degree, PotentialEnergy,
                        m_wModelingID, YuBe);
    }
};

// A pet that rests in a piece of furniture.
struct rSaveInFurFNpcBuf {
    uint16_t FurIdx = 0;
    uint8_t FurFnpcIdx = 0;  // the place in it
    FNpcRdBuf saveFNpcData;
};
