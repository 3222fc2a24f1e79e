#include "client/chars/Cplayer.h"

#include <algorithm>

#include "client/base/data/CSkillDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/rules/LevelRules.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gGameSysConst.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/CombatValues.h"
#include "client/items/CBankThing.h"
#include "client/items/TEquip.h"

using namespace gGameSysConst;

namespace {

constexpr std::pair<Things Cplayer::*, int> kPlaces[] = {
    {&Cplayer::Thing, 50},
    {&Cplayer::Storage50Space, 50},
    {&Cplayer::StoreBoxSpace, 10},
    {&Cplayer::PotionBoxSpace, 10},
    {&Cplayer::MedicalBoxSpace, 10},
    {&Cplayer::BookCaseSpace, 10},
    {&Cplayer::BookDeskSpace, 10},
    {&Cplayer::PledgeBoxSpace, 25},
    {&Cplayer::PicnicBoxSpace, 15},
    {&Cplayer::ExpBoxSpace, 10},
    {&Cplayer::ExpressSpace, 4},
    {&Cplayer::TradeItemOwnSpace, 3},
    {&Cplayer::TradeItemOtherSpace, 3},
};

template <class T>
void MakeThings(std::vector<Ref<T>>& places, int count) {
    places.resize(count + 1);
    for (auto& place : places) place = Record::Make<T>();
}

int32_t Within(int64_t amount, int most) {
    return static_cast<int32_t>(std::clamp<int64_t>(amount, 0, most));
}

bool Change(int32_t& purse, int64_t amount, int most) {
    const int64_t sum = purse + amount;
    if (sum < 0 || (amount > 0 && sum > most)) return false;
    purse = static_cast<int32_t>(sum);
    return true;
}

}  // namespace

void Cplayer::OnCreate() {
    CBasePlayer::OnCreate();
    Hum_Kind = E_HumKind::Player;
    for (const auto& [places, count] : kPlaces) MakeThings(this->*places, count);
    MakeThings(BankThing, 50);
    for (const auto& place : Thing)
        place->DoBaseThingInit(Callback::Do(this, UIHandle::DoUpdateThingsItemImage));
}

void Cplayer::OnDestroy() {
    CBasePlayer::OnDestroy();
    for (const auto& [places, count] : kPlaces) g_Func::DestroyAll(this->*places);
    g_Func::DestroyAll(BankThing);
    g_Func::DestroyAll(showPlayerNpc);
}

int Cplayer::GetAttr(E_AttrKind kind) const {
    switch (kind) {
        case E_AttrKind::Element:
            return Element;
        case E_AttrKind::Hp:
            return Hp;
        case E_AttrKind::Sp:
            return Sp;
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
            return Lv();
        case E_AttrKind::Exp:
            return Exp;
        case E_AttrKind::SkillPot:
            return SkillPot;
        case E_AttrKind::AttrPot:
            return AttrPot;
        case E_AttrKind::Degree:
            return Degree;
        case E_AttrKind::TrueLv:
            return gGameRuleFunc::CalcTrueLv(Lv(), Degree);
        case E_AttrKind::Honor:
            return Honor;
        case E_AttrKind::KillNum:
            return KillNum;
        case E_AttrKind::MaxHp:
            return MaxHp();
        case E_AttrKind::MaxSp:
            return MaxSp();
        default:
            break;
    }
    CombatStats stats{gGameRuleFunc::CalcTrueLv(Lv(), Degree),
                      Element,
                      Job,
                      {Stg, Con, Int, Wis, Agi},
                      {EAtkEx, EDefEx, EMAtkEx, EMDefEx, ESpdEx}};
    if (isRiding()) stats.Ride = {RideAtkEx, RideDefEx, RideMAtkEx, RideMDefEx, RideSpdEx};
    stats.IsPlayer = true;
    return CombatValue(kind, stats);
}

uint8_t Cplayer::FindItem(uint16_t aItemId, uint8_t aSeekIdx) const {
    for (size_t i = aSeekIdx + 1; i < Thing.size(); ++i)
        if (Thing[i]->ID() == aItemId && Thing[i]->Quant() > 0) return static_cast<uint8_t>(i);
    return 0;
}

int Cplayer::GetItemQuant(uint16_t wItemID) const {
    int sum = 0;
    for (const auto& thing : Thing)
        if (thing->ID() == wItemID) sum += thing->Quant();
    return sum;
}

bool Cplayer::AddGold(int iVal) { return Change(m_iGold, iVal, C_MaxGold); }
bool Cplayer::DelGold(int iVal) { return Change(m_iGold, -int64_t{iVal}, C_MaxGold); }
bool Cplayer::AddBankGold(int iVal) { return Change(BankGold, iVal, C_MaxBankGold); }
bool Cplayer::DelBankGold(int iVal) { return Change(BankGold, -int64_t{iVal}, C_MaxBankGold); }
bool Cplayer::AddSaleGold(int iVal) { return Change(SaleGold, iVal, C_MaxSaleGold); }
bool Cplayer::DelSaleGold(int iVal) { return Change(SaleGold, -int64_t{iVal}, C_MaxSaleGold); }
void Cplayer::AddATMGold(int iVal) { ATMGold = Within(int64_t{ATMGold} + iVal, C_MaxATMGold); }
void Cplayer::DelATMGold(int iVal) { ATMGold = Within(int64_t{ATMGold} - iVal, C_MaxATMGold); }

bool Cplayer::HaveExtraSkill(int skill) const { return BringsSkill(Equip, EquipSkillIDList, skill); }

uint8_t Cplayer::GetSkillLv(int skill) const {
    const int key = DataMgrs::SkillData->FindOne(static_cast<uint16_t>(skill)).Key;
    return key ? Skill.at(key).Lv : 0;
}

void Cplayer::SetSceneNum(uint16_t scene) {
    BeforeSceneNum = SceneNum();
    CBasePlayer::SetSceneNum(scene);
}
