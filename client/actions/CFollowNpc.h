#pragma once
// A pet that follows a player: its attributes, skills and equipment.
#include <array>
#include <vector>

#include "client/base/types/E_AttrKind.h"
#include "client/base/types/E_CareerType.h"
#include "client/base/types/FNpcRdBuf.h"
#include "client/chars/TBaseNpc.h"
#include "client/chars/rAttr.h"

class CBasePlayer;
class TEquip;

enum class E_ExtraPetState { None, HouseWork, Express, SearchItem, BeSelling, BeRiding };

class CFollowNpc final : public TBaseNpc, public rAttr {
public:
    uint8_t m_byIndex = 0;  // its place with its master, from 1
    uint8_t PosOrder = 0;   // and in the line in which they walk
    E_ExtraPetState m_eExtraState{};
    bool isStall = false;  // for sale

    uint8_t Element = 0;  // E_ElementType
    E_CareerType Job{};
    uint8_t Lv = 0, Degree = 0;
    int32_t Exp = 0, HP = 0, SP = 0, m_iMaxHP = 0, m_iMaxSP = 0;
    uint16_t Int = 0, Stg = 0, Con = 0, Agi = 0, Wis = 0;
    uint8_t Die = 0, Faith = 0, CanGrow = 0, SublimeCount = 0, SportExp = 0, PotentialEnergy = 0;
    uint16_t SkillPot = 0;
    uint16_t Atk = 0, Def = 0, MAtk = 0, MDef = 0, Spd = 0;  // as the server says

    std::array<rdSkillInfo, 4> Skills{};  // from 1
    std::array<Ref<TEquip>, 7> Equips;    // by gRoleConst::EquipSlot
    std::vector<int> EquipSkillIDList;    // the slots whose item brings a skill

    Ref<CBasePlayer> MyMaster() const { return m_cMaster; }
    // Made for a master, with its place there and the place in the line.
    void DoFNpcInit(uint8_t byIdx, Ref<CBasePlayer> cMaster, uint8_t byFollowNpcNum);

    int GetAttr(E_AttrKind kind) const;
    bool HaveExtraSkill(int skill) const;  // by what it wears
    uint8_t GetSkillLv(int skill) const;

private:
    void OnCreate() override;
    void OnDestroy() override;

    Ref<CBasePlayer> m_cMaster;
};
