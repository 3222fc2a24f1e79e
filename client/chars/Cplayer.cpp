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

void Cplayer::SetSceneNum(uint16_t scene) {
    BeforeSceneNum = SceneNum();
    CBasePlayer::SetSceneNum(scene);
    if (scene != BeforeSceneNum) TellInfoChange();
}

void Cplayer::CheckSpring() { isSpringGround = gGameRuleFunc::CheckIsSpringGround(SceneNum()); }

void Cplayer::RevHaveInnScene(PacketReader& in) {
    if (const auto flag = in.Read<uint8_t>()) HasInnScene = flag == 1;
}
