#pragma once
// The field of a fight, and what an action does to its targets. The field has four columns and four rows,
// counted from 1; columns 1 and 2 are the left side.
#include <cstdint>
#include <vector>

#include "client/base/types/E_AttrKind.h"

enum class E_FightPartyKind { None, Right, Left };

// The command of a round. LastChoose repeats the one before.
enum class E_FightChoose {
    None,
    NormalAttack,
    SkillAttack,
    Guard,
    Grab,
    Esacape,
    Auto,
    Item,
    ChangeMemeber,
    LastChoose
};

// Whom a skill may aim at: its TargetKind.
enum class E_TargetType : uint8_t { Enemy, Partner, All, Me, NotMe, OnlyPartner };

struct FightCell {
    uint8_t Col = 0, Row = 0;

    constexpr bool OnField() const { return Col >= 1 && Col <= 4 && Row >= 1 && Row <= 4; }
    constexpr int Key() const { return Col * 10 + Row; }
    constexpr E_FightPartyKind Side() const {
        return Col < 3 ? E_FightPartyKind::Left : E_FightPartyKind::Right;
    }
    constexpr bool operator==(const FightCell&) const = default;
};

struct TOneAttrInfo {
    E_AttrKind AttrKind{};
    int32_t FreeValue = 0;
    uint8_t Sign = 0;  // 1 and 2 take away

    constexpr int64_t Change() const { return Sign == 1 || Sign == 2 ? -int64_t{FreeValue} : FreeValue; }
};

struct TOneTargetInfo : FightCell {
    enum Reaction : uint8_t { ByResult, Guards, Dodges, StandsStill };

    uint8_t AttackResult = 0;  // 0: it had no effect
    uint8_t BeHitAct = ByResult;
    std::vector<TOneAttrInfo> AttrInfo;
};
