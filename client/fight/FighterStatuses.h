#pragma once
// The lasting statuses of a fighter (seals, poison, shields, boosts), and how they show: icons, a colour, a
// size, a looping motion. Nothing expires here; the server sets and removes them.
#include <array>

#include "client/fight/FightTypes.h"

class CFightUnit;

class FighterStatuses {
public:
    static constexpr int C_MaxStateField = 5;
    // As the server's message numbers them. AttUp has ten places, counted from 1.
    enum Kind : uint8_t { Seal = 1, Vary, Faint, Spec, AttUp, RState, RState2, Faint2 };
    struct Status {
        uint8_t value = 0;  // gSkillConst::FightState, the HitStatus of its skill; 0 is none
        uint16_t skill = 0;
    };

    explicit FighterStatuses(CFightUnit& unit) : m_unit(unit) {}

    const Status& Of(Kind kind) const { return m_families.at(kind); }
    // The skills that it is under, five at most and without gaps.
    const std::vector<uint16_t>& StateSkillID() const { return m_StateSkillID; }
    bool HasState(uint16_t skill) const;

    void RestoreStatus(uint16_t skill, uint8_t kind, uint8_t place);  // by message; skill 0 removes
    void Apply(uint16_t skill, TOneAttrInfo& entry);                  // by an action
    void Dispel(uint8_t value);

private:
    void Set(Status& status, uint16_t skill, bool mayReplace = true);
    void SetRecovery(Status& status, uint16_t skill);
    void Remove(Status& status);
    void RemoveWithLook(Status& status);
    bool Cancels(Status& opposite, uint8_t value);
    void AddStateField(uint16_t skill);
    void DeleteStateField(uint16_t skill);
    void ShowIcon(uint16_t skill, bool shown);
    void ShowColor();

    CFightUnit& m_unit;
    std::array<Status, 9> m_families;  // by Kind
    std::array<Status, 11> m_AttUp;
    std::vector<uint16_t> m_StateSkillID;
    uint16_t m_wStatusColorID = 0;  // the skill whose colour holds
};
