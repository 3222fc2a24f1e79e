/*
 * Sets up and takes down the local player's record and answers small questions about it. OnCreate
 * fills the lists of things with empty records, which the searches by place rely on, and OnDestroy
 * destroys the same lists. Changes that others watch go out through InfoChanged, as SetSceneNum
 * does for a new scene.
 */
#include "client/chars/Cplayer.h"

#include <algorithm>

#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketReader.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/types/SceneHelpers.h"
#include "client/base/types/gGameSysConst.h"
#include "client/base/ui/UIHandle.h"
#include "client/items/CBankThing.h"
#include "client/items/TEquip.h"

using namespace gGameSysConst;

namespace {

// The highest place of each list. OnCreate and OnDestroy both walk this table, so a list left out
// here gets neither records nor cleanup. BankThing holds another type and is handled beside it.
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
    // One more than the count, because places start at 1: 50 gives the indexes 0 to 50, and 0 gets
    // a record as well.
    places.resize(count + 1);
    for (auto& place : places) place = Record::Make<T>();
}

uint8_t PlaceOf(const Things& places, uint16_t item) {
    // Asking for item 0 ends at once with 0 instead of finding an empty place. Of several equal
    // items the first counts. The counter has 8 bits, so a list may have at most 255 entries.
    for (uint8_t place = 1; item != 0 && place < places.size(); ++place)
        if (places[place]->ID() == item) return place;
    return 0;
}

}  // namespace

Ref<Cplayer> Cplayer::Instance() { return QZ::InGamePlayer(); }

CallbackList& Cplayer::InfoChanged() {
    // Made at the first call and kept until the program ends, so listeners can register before
    // there is a player.
    static CallbackList list;
    return list;
}

void Cplayer::TellInfoChange() const {
    // A Cplayer that isn't the one in the game changes silently.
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
    // Must be read before the base class overwrites it. Going from 3 to 7 leaves 3 here; setting 7
    // again leaves 7, and nobody is told.
    BeforeSceneNum = SceneNum();
    CBasePlayer::SetSceneNum(scene);
    if (scene != BeforeSceneNum) TellInfoChange();
}

void Cplayer::CheckSpring() {
    isSpringGround = gGameRuleFunc::CheckIsSpringGround(SceneNum());
    m_IsShowHum = true;
}

void Cplayer::RevHaveInnScene(PacketReader& in) {
    // 1 sets it, 0 leaves it as it was, and other values clear it.
    if (const auto flag = in.Read<uint8_t>()) HasInnScene = flag == 1;
}

// --- What other features ask

uint8_t Cplayer::Checktransceiver2() const { return CItemDataManager::istransceiver(Equip.back()->ID()); }

uint8_t Cplayer::FindBluePrintFromBookCase(uint16_t wID) const { return PlaceOf(BookCaseSpace, wID); }
uint8_t Cplayer::FindBluePrintFromBookDesk(uint16_t wID) const { return PlaceOf(BookDeskSpace, wID); }

uint8_t Cplayer::GetMyGetStateBoxStatusList(int iIdx) const {
    // Index 0 is unused; it and anything outside 1 to 5 answer 0.
    return iIdx >= 1 && iIdx < std::ssize(m_GetStateBoxStatusList) ? m_GetStateBoxStatusList[iIdx] : 0;
}

void Cplayer::SetMyGetStateBoxStatusList(int iIdx, uint8_t byVal) {
    if (iIdx >= 1 && iIdx < std::ssize(m_GetStateBoxStatusList)) m_GetStateBoxStatusList[iIdx] = byVal;
}

void Cplayer::SendUnMarryFur() {
    // The bath ends here in either case, while the server is told just when MarryId isn't 0.
    SetDoLoveBath(false);
    if (MarryId != 0) Manager<CConnect>()->SedMessage(45, 8, PacketWriter().Write<int32_t>(ID()));
}
