#include "client/actions/CFollowNpc.h"

#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/rules/LevelRules.h"
#include "client/base/types/SceneHelpers.h"
#include "client/chars/CBasePlayer.h"
#include "client/chars/CombatValues.h"
#include "client/items/TEquip.h"

void CFollowNpc::OnCreate() {
    Hum_Kind = E_HumKind::FollowNpc;
    Faith = 60;
    for (uint8_t slot = 0; slot < Equips.size(); ++slot) {
        Equips[slot] = Record::Make<TEquip>();
        Equips[slot]->DoEquipInit(slot);
    }
}

void CFollowNpc::OnDestroy() { g_Func::DestroyAll(Equips); }

void CFollowNpc::DoFNpcInit(uint8_t byIdx, Ref<CBasePlayer> cMaster, uint8_t byFollowNpcNum) {
    m_byIndex = byIdx;
    m_cMaster = cMaster;
    PosOrder = byFollowNpcNum;
}

int CFollowNpc::GetAttr(E_AttrKind kind) const {
    switch (kind) {
        case E_AttrKind::Element:
            return Element;
        case E_AttrKind::Hp:
            return HP;
        case E_AttrKind::Sp:
            return SP;
        case E_AttrKind::Int:
            return Int;
        case E_AttrKind::Str:
            return Stg;
        case E_AttrKind::Con:
            return Con;
        case E_AttrKind::Agi:
            return Agi;
        case E_AttrKind::Wis:
            return Wis;
        case E_AttrKind::Job:
            return static_cast<int>(Job);
        case E_AttrKind::Lv:
            return Lv;
        case E_AttrKind::Exp:
            return Exp;
        case E_AttrKind::Degree:
            return Degree;
        case E_AttrKind::TrueLv:
            return gGameRuleFunc::CalcTrueLv(Lv, Degree);
        case E_AttrKind::MaxHp:
            return m_iMaxHP;
        case E_AttrKind::MaxSp:
            return m_iMaxSP;
        default:
            return CombatValue(kind, {gGameRuleFunc::CalcTrueLv(Lv, Degree),
                                      Element,
                                      Job,
                                      {Stg, Con, Int, Wis, Agi},
                                      {EAtkEx, EDefEx, EMAtkEx, EMDefEx, ESpdEx}});
    }
}

bool CFollowNpc::HaveExtraSkill(int skill) const { return BringsSkill(Equips, EquipSkillIDList, skill); }

uint8_t CFollowNpc::GetSkillLv(int skill) const {
    const int place = DataMgrs::NpcData->FindNpcSkill(ID, skill);
    return place ? Skills.at(place).Lv : 0;
}
