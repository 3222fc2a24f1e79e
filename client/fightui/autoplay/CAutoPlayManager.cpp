#include "client/fightui/autoplay/CAutoPlayManager.h"

#include "client/actions/CFollowNpc.h"
#include "client/base/app/CSystemFlagManager.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CItemDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketReader.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/types/Format.h"
#include "client/base/types/gString.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/Cplayer.h"
#include "client/chars/Players.h"
#include "client/fightui/CFightUI.h"
#include "client/growth/CHangingNetManager.h"
#include "client/items/CThing.h"
#include "client/items/CThingManage.h"
#include "client/items/TEquip.h"
#include "client/map/CMap.h"
#include "engine/resource/Settings.h"

using enum E_AutoFlags;

namespace {

constexpr const char *C_SaveKeyFmt = "QZF_AutoPlay_{0:G}", *kSetupsKey = "AutoPlay_{0:D}_Setups",
                     *kPKMarkKey = "AutoPlay_{0:D}_PKStatuc";
constexpr int kRepaired = 1400654, kWalksNoMore = 1709334;
constexpr size_t kBeforeFirstPoint = 2;
constexpr double kResumeAfter = 1;  // seconds

template <class Value>
void Store(const char* key, const Value& value) {
    if (MyId() < 1) return;
    Settings::Set(Format(key, MyId()), value);
    if (!Settings::Save()) Log::Warning("automatic play", "the settings can't be written");
}

// The player may have moved it while the form was open.
int FindTool(int lastSeen) {
    const auto holdsTool = [](int slot) { return DataMgrs::ItemData->IsAutoTool(CThingManage::IdAt(slot)); };
    for (int slot = 1; slot <= AutoPlaySettings::kLastSlot && !holdsTool(lastSeen); ++slot)
        if (holdsTool(slot)) return slot;
    return lastSeen;
}

}  // namespace

// --- Settings

void CAutoPlayManager::Load() {
    const int id = MyId();
    if (id < 1 || (m_isLoaded && id == m_owner)) return;
    if (std::exchange(m_owner, id) != id) {
        ClearReloginSetting();
        const int setups = Settings::GetInt(Format(kSetupsKey, id));  // bit by bit
        curPlayerSetupNum = setups & 1 ? 2 : 1;
        curPetSetupNum = setups & 2 ? 2 : 1;
        m_iAutoPlayThingIndex = m_beeScene = 0;
    }
    SetIsWorking(false);
    settings = AutoPlaySettings::ReadFromSave(Settings::GetString(Format(C_SaveKeyFmt, id)));
    m_isLoaded = true;
}

void CAutoPlayManager::Save() const {
    Store(kSetupsKey, (curPlayerSetupNum == 2 ? 1 : 0) + (curPetSetupNum == 2 ? 2 : 0));
    Store(C_SaveKeyFmt, settings.CombineAllToSaveStr());
}

// What the way back needs stays, for that leads over the login screen. Nothing can be sent any more, so the
// switch for challenges is put back at the next login.
void CAutoPlayManager::ResetOnLogout() {
    CancelDelayed(&CAutoPlayManager::DoStartAutoPlayWork);
    if (m_bIsWorking) m_hasWalked = settings.IsOn(Walk);
    SetIsWorking(false);
    settings = {};
    m_isLoaded = false;
    if (!m_bIsRelogin) m_rLogin = {};
}

const rAdvSettingInfo& CAutoPlayManager::GetAdvSettingInfo(E_AdvSettingKind kind) const {
    return settings.m_AdvSettingInfoList.at(static_cast<size_t>(kind));
}

void CAutoPlayManager::SetAdvSettingInfo(E_AdvSettingKind kind, const rAdvSettingInfo& rules) {
    using Kind = E_AdvSettingKind;
    settings.m_AdvSettingInfoList.at(static_cast<size_t>(kind)) = rules;
    (kind == Kind::Pet || kind == Kind::Pet_2 ? curPetSetupNum : curPlayerSetupNum) =
        kind < Kind::Player_2 ? 1 : 2;
}

E_AdvSettingKind CAutoPlayManager::RulesInForce(bool ofPet) const {
    using Kind = E_AdvSettingKind;
    if (ofPet) return curPetSetupNum == 2 ? Kind::Pet_2 : Kind::Pet;
    return curPlayerSetupNum == 2 ? Kind::Player_2 : Kind::Player;
}

// --- Working

bool CAutoPlayManager::Works(E_AutoFlags with) {
    const auto play = Manager<CAutoPlayManager>();
    return play && play->m_bIsWorking && (with == None || play->settings.IsOn(with));
}

void CAutoPlayManager::SetIsWorking(bool working) {
    if (std::exchange(m_bIsWorking, working) == working) return;
    SetEnabled(working);
    m_work = {};
    if (working) return;
    m_tool.Release();
    if (const auto screen = CFightUI::Instance()) screen->SetIsAutoFight(false);
}

void CAutoPlayManager::UseTool(int slot) {
    m_iAutoPlayThingIndex = slot;
    Manager<CConnect>()->SedMessage(23, 76, PacketWriter().Write<uint8_t>(slot));
}

void CAutoPlayManager::DoStartWork() {
    Save();
    Begin();
}

void CAutoPlayManager::Begin() {
    const auto player = QZ::InGamePlayer();
    if (!player) return;
    ClearReloginSetting();
    m_bIsRelogin = settings.IsOn(Relogin);
    if (settings.IsOn(Walk)) CMap::StayHere();  // around this place
    BeeWalkIndex = kBeforeFirstPoint;
    mBeeMapPos = {player->MapX(), player->MapY()};
    m_beeScene = player->SceneNum();
    settings.IsOn(Walk) ? DoClosePKStatus() : RecoverPKStatus();
    SetIsWorking(true);
    m_work.hasSortedBag = false;

    m_iAutoPlayThingIndex = FindTool(m_iAutoPlayThingIndex);
    if (const auto tool = CThingManage::ThingAt(m_iAutoPlayThingIndex);
        tool && tool->ID() && !tool->SelectedKind())
        m_tool.Hold(tool, m_iAutoPlayThingIndex);
    if (const auto screen = CFightUI::Instance(); screen && settings.IsOn(Fight))
        screen->SetIsAutoFight(true);
    const auto& tools = settings.m_RepairTools;
    Manager<CConnect>()->SedMessage(
        23, 78,
        PacketWriter()
            .Write<bool>(settings.IsOn(Walk), settings.IsOn(RemBrokenEquip), settings.IsOn(AutoRepair))
            .Write<uint8_t>(tools.size())
            .Write<uint16_t>(tools[0], tools[1]));
}

void CAutoPlayManager::DoStopWork(bool bSendGS) {
    SetIsWorking(false);
    ClearReloginSetting();
    StopWalking();
    m_iAutoPlayThingIndex = 0;
    if (bSendGS) Manager<CConnect>()->SedMessage(23, 79);
}

void CAutoPlayManager::EnterMap() {
    if (!m_bIsWorking) return;
    if (settings.IsOn(Walk)) UIHandle::ChatMsgFormAdd(0, gString::STR(kWalksNoMore), 0);
    StopWalking();
}

void CAutoPlayManager::StopWalking() {
    settings.Flag(Walk) = false;
    RecoverPKStatus();
}

// --- Challenges: who walks by himself takes none.

void CAutoPlayManager::DoClosePKStatus() {
    if (const auto me = QZ::InGamePlayer(); me && me->m_bUseHangingNet)
        Manager<CHangingNetManager>()->ReleaseHangingNetPose(me->ID());
    Manager<CSystemFlagManager>()->CloseChallenges(Format(kPKMarkKey, MyId()));
}

void CAutoPlayManager::RecoverPKStatus() {
    Manager<CSystemFlagManager>()->ReopenChallenges(Format(kPKMarkKey, MyId()));
}

void CAutoPlayManager::RevServerFlag(PacketReader&) {
    if (!Works(Walk)) RecoverPKStatus();
}

// --- What it is told

void CAutoPlayManager::EatAnswered() { Manager<CAutoPlayManager>()->m_work.eatAnswerUntil = 0; }

void CAutoPlayManager::OnFightOverDo() {
    m_work = {.m_iDiedCount_Player = m_work.m_iDiedCount_Player, .m_iDiedCount_Npc = m_work.m_iDiedCount_Npc};
}

void CAutoPlayManager::RevRepairEquip(PacketReader& in) {
    const auto player = QZ::InGamePlayer();
    const auto place = in.Read<uint8_t>(), damage = in.Read<uint8_t>(), owner = in.Read<uint8_t>();
    if (place >= player->Equip.size()) return;
    const auto pet = player->GetFollowNpc(owner);
    if (const auto worn = !owner ? player->Equip[place]
                          : pet  ? pet->Equips[place]
                                 : nullptr;
        worn && worn->ID())
        worn->Damage = damage;
    Tell(kRepaired);
}

// --- Logging in again

void CAutoPlayManager::ClearReloginSetting() {
    CancelDelayed(&CAutoPlayManager::DoStartAutoPlayWork);
    m_bIsRelogin = false;
    m_byReloginCount = 0;
}

// It stays armed meanwhile: the line may be lost again.
void CAutoPlayManager::DelayDoStartAutoPlayWork() {
    m_byReloginCount = 0;
    if (m_bIsRelogin) Delay(kResumeAfter, &CAutoPlayManager::DoStartAutoPlayWork);
}

// Around the old place, or each lost line would move the player on a little, and at last out of the hunt.
void CAutoPlayManager::DoStartAutoPlayWork() {
    const std::pair before{m_beeScene, mBeeMapPos};
    settings.Flag(Walk) = m_hasWalked;  // as stored it is on, also when a change of scene has ended it
    UseTool(FindTool(m_iAutoPlayThingIndex));
    Begin();
    if (before.first == m_beeScene) mBeeMapPos = before.second;
}
