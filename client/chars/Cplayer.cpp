#include "client/chars/Cplayer.h"

#include <algorithm>

#include "client/base/app/QZ.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/PacketReader.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gGameSysConst.h"
#include "client/base/ui/UIHandle.h"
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

Ref<Cplayer> Cplayer::Instance() { return QZ::InGamePlayer(); }

CallbackList& Cplayer::InfoChanged() {
    static CallbackList list;
    return list;
}

void Cplayer::TellInfoChange() const {
    if (this == Instance().Get()) InfoChanged()();
}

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
    if (scene != BeforeSceneNum) TellInfoChange();
}

void Cplayer::CheckSpring() { isSpringGround = gGameRuleFunc::CheckIsSpringGround(SceneNum()); }

void Cplayer::RevHaveInnScene(PacketReader& in) {
    if (const auto flag = in.Read<uint8_t>()) HasInnScene = flag == 1;
}
