/*
 * Carries on a dialogue with the server: a trigger goes out, a result comes back, and the next is
 * asked for once nothing on the screen holds it up. Start opens the exchange, the Rev methods
 * change flags as messages arrive, and TheDeterminingEventCore reads those flags on each update
 * and sends the request. AwaitServer marks a request as made and raises m_step, so that an
 * EventTurn taken earlier no longer counts. LoadEvent has to fill the inherited tables of doors
 * and NPCs before scans and taps can find anything to trigger.
 */
#include "client/events/CEventManage.h"

#include "client/actions/CFollowNpc.h"
#include "client/actions/CNpcAction.h"
#include "client/activities/quiz/CUI_ConundrumGameForm.h"
#include "client/base/app/GameRoot.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CMarkDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/data/events/CEveDataManager.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/MapRules.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/ui/CommonTexts.h"
#include "client/base/ui/Tell.h"
#include "client/base/ui/UIHandle.h"
#include "client/chars/CHumManage.h"
#include "client/chars/Cplayer.h"
#include "client/chars/TMapNpc.h"
#include "client/events/EventTurn.h"
#include "client/events/NowScene.h"
#include "client/events/cutscene/CMovieObjDataManager.h"
#include "client/events/guide/CMissionGuideManager.h"
#include "client/events/guide/CUI_MissionGuideForm.h"
#include "client/hud/TSe_TalkMsgFormPlus.h"
#include "client/map/CMap.h"
#include "client/pvp/dungeon/CDuplicationManager.h"
#include "engine/core/World.h"

namespace {

constexpr const char* kWho = "CEventManage";
constexpr uint8_t kEventMessages = 20;

// A number from the dungeon manager comes first. Otherwise the scene number serves, except where
// IsFurSysSceneNum holds: there plain floors share 10000, and for the rest the result of
// IsFurSpecFloor is itself the number. With 0 nothing is loaded.
uint16_t EventsOf(const Cplayer& player) {
    constexpr uint16_t kPlainFloor = 10000;
    const auto dungeons = Manager<CDuplicationManager>();
    if (const uint16_t copied = dungeons ? dungeons->GetDmSceneToEveNo(player.SceneNum()) : 0) return copied;
    if (!gGameRuleFunc::IsFurSysSceneNum(player.SceneNum())) return player.SceneNum();
    return gGameRuleFunc::IsFurNormalFloor(player.NowFloorIdx)
               ? kPlainFloor
               : gGameRuleFunc::IsFurSpecFloor(player.NowFloorIdx);
}

// As the events count it, with y growing downwards.
Vec2 Pixel(Vec2 position) { return {position.x, std::abs(position.y)}; }
bool InEventFight() {
    const auto me = QZ::InGamePlayer();
    return me && me->War_Style() == E_WarType::War_Event;
}
bool IsPassenger(const Cplayer& player) { return player.m_byTraOrgIdx && !player.m_bUseTraOrg; }

}  // namespace

// --- Loading

void CEventManage::LoadEvent() {
    const auto me = QZ::InGamePlayer();
    const Ref<SceneObject> map = CMap::Current() ? &CMap::Current()->Object() : nullptr;
    // The scene number is compared with that of the loaded events, so where EventsOf gives a
    // different one, each call loads afresh. The map counts too: a new one needs its NPCs again,
    // even in the same scene.
    if (!me || (m_wNowRunningEve == me->SceneNum() && m_map && m_map == map)) return;
    FreeEvent();
    m_map = map;
    Log::Guard(kWho, [&] { LoadEventFile(EventsOf(*me)); });
    NowScene::DoAfterLoadEvent(*this, map);
}

// After an early return m_wNowRunningEve keeps the 0 that FreeEvent gave it, so a later LoadEvent
// tries again. GroundNo is set before the events are read, and stays even if that fails.
void CEventManage::LoadEventFile(uint16_t wTarEveNo) {
    if (wTarEveNo == 0) return;
    if (!DataMgrs::EveData) return Log::Warning(kWho, "EveDataManager不存在!");
    const TBk_EveMrgInfo* block = DataMgrs::EveData->FindOne(wTarEveNo);
    if (!block) return Log::Warning(kWho, "Emg中找不到{}.eve", wTarEveNo);
    NowScene::GroundNo = block->MapFileNo;
    const auto scene = DataMgrs::EveData->ReadEve(*block);
    if (!scene) return Log::Warning(kWho, "Open EveMrg Error!!");
    SceneEvents::operator=(
        From(*scene, [](uint16_t mark) { return DataMgrs::MarkData->GetBitID(mark) != 0; }));
    m_wNowRunningEve = wTarEveNo;
    Log::Debug(kWho,
               "載入場景{}資料成功! 共計: Npc:{} Eve:{} RGroup{} SceneInfo:{} Door:{} Mine:{} Fight:{} "
               "Surface:{} Goods{}",
               wTarEveNo, NPCCount(), NPCEventArray.size(), RGroupArray.size(), SceneInfoArray.size(),
               DoorArray.size(), MineArray.size(), FightArray.size(), SurfaceArray.size(), GoodsArray.size());
}

// DoBeforeLoadEvent comes first, while the tables still describe the old scene.
void CEventManage::FreeEvent() {
    NowScene::DoBeforeLoadEvent();
    SceneEvents::operator=({});
    NowScene::GroundNo = m_wNowRunningEve = NPCMousedownNO = m_wClickDoorIndex = 0;
    m_heldSpeakers.clear();
}

void CEventManage::ResetOnLogout() {
    // Set directly, since SetDoingEvent would also deal with the NPC of the fight. C_Effect_Kind
    // has its own line below because ClearState leaves it alone, and a value left over would hold
    // back the next event.
    m_bIsDoingEvent = false;
    ClearState();
    FreeEvent();
    C_Effect_Kind = 0;
    m_wEnterEventMapIdx = FCurrDoorID = 0;
    NowScene::MiniMapInfoSave.clear();
}

// --- The running event

void CEventManage::SetDoingEvent(bool doing) {
    // The old value is compared, so the rest runs only on a real change, not when a message
    // reports an event that is already running.
    if (doing == std::exchange(m_bIsDoingEvent, doing)) return;
    if (doing) Form<CUI_MissionGuideForm>()->Disappear();
    const auto me = QZ::InGamePlayer();
    if (!doing && me && me->m_cGoFightNpc && me->isTrafficTool() == E_TrafficUse::Use)
        me->m_cGoFightNpc->SetVisible(false);
}

void CEventManage::GoOn() {
    // With a box still open nothing is lost: TheDeterminingEventCore sets the flag itself once the
    // box no longer waits.
    if (m_bIsDoingEvent && !m_box) IsCanAskServerEvent = true;
}

void CEventManage::GoOnAtOnce() {
    if (m_bIsDoingEvent) SendContinue();
}

EventTurn EventTurn::Take() {
    EventTurn turn;
    const auto events = Manager<CEventManage>();
    // Without a running event the step is 0, and End then does nothing.
    turn.m_step = events->m_heldStep = events->Step();
    return turn;
}

EventTurn EventTurn::TakeIfFree() {
    const auto events = Manager<CEventManage>();
    // If a turn was already taken for this step, its holder is the one to let the event go on.
    return events->m_heldStep == events->Step() ? EventTurn() : Take();
}

void EventTurn::End() {
    const auto events = Manager<CEventManage>();
    // Taking the step out makes a second End do nothing. A late one is dropped as well: a turn
    // taken at step 5 no longer matches once AwaitServer has made it 6.
    const unsigned step = std::exchange(m_step, 0);
    if (step && events && step == events->Step() && !InEventFight()) events->GoOn();
}

// The raised step ends the turns still held, and a delayed SendContinue must go too, or it would
// be sent for an event that is over. Only a menu is withdrawn; a plain line stays to be read, but
// nothing waits for it any more.
void CEventManage::ClearState() {
    ++m_step;
    IsCanAskServerEvent = C_SSessioning = C_Interacting = C_MeetedDoor = false;
    CancelDelayed(&CEventManage::SendContinue);
    if (std::exchange(m_bMenuOpen, false)) CloseBox();
    m_box = 0;
}

void CEventManage::CloseBox() {
    if (const int box = std::exchange(m_box, 0)) Form<TSe_TalkMsgFormPlus>()->Withdraw(box);
}

void CEventManage::SignEventMovingMapNpc(Ref<CNpcAction> cNpc) {
    // Figures that are gone are dropped here, and one that walks again isn't listed twice.
    std::erase_if(m_tMovingMapNpc, [&](const auto& other) { return !other || other == cNpc; });
    m_tMovingMapNpc.push_back(cNpc);
}

bool CEventManage::C_MapNpcMoving() const {
    return std::ranges::any_of(m_tMovingMapNpc,
                               [](const auto& figure) { return figure && figure->InEventMove(); });
}

void CEventManage::StopPlayer() {
    if (const auto map = CMap::Current(); map && map->IsWalking()) map->RoleStopMove();
}

void CEventManage::AwaitServer() {
    ++m_step;
    IsCanAskServerEvent = false;
    C_SSessioning = true;
}

void CEventManage::Start(Trigger trigger, uint16_t index) {
    // This comes first because Step gives 0 while no event runs. Only NPCs are noted in
    // NPCMousedownNO, since RunEvent without an argument takes that number for an NPC's.
    SetDoingEvent(true);
    if (trigger == kTapNpc || trigger == kBumpNpc) {
        NPCMousedownNO = index;
        StopPlayer();
    }
    AwaitServer();
    Manager<CConnect>()->SedMessage(kEventMessages, trigger, PacketWriter().Write<uint16_t>(index));
}

void CEventManage::SendContinue() { Manager<CConnect>()->SedMessage(kEventMessages, kContinue); }

void CEventManage::AnswerMenu(int answer) {
    // Only the first answer to a menu is sent; a second click, or a close after a choice, finds
    // the flag cleared.
    if (!std::exchange(m_bMenuOpen, false)) return;
    m_box = 0;
    C_Interacting = false;
    Manager<CConnect>()->SedMessage(kEventMessages, kMenuAnswer, PacketWriter().Write<uint8_t>(answer));
}

// --- Each frame

void CEventManage::DoUpdate() {
    const auto root = Manager<GameRoot>();
    if (!root || !QZ::InGamePlayer()) return;
    const E_GameScene scene = root->CurrGameStatus().SceneStatus;
    if (scene != E_GameScene::GameScene && scene != E_GameScene::InHouse) return;
    // Runs before the idle test and during fights too, since an event fight still has to ask for
    // its results.
    TheDeterminingEventCore();
    const bool idle = !m_bIsDoingEvent && !C_SSessioning && !QZ::FightShows();
    if (!idle || !QZ::IsInGame() || root->IsChangingPlayerScene() || IsPassenger(*QZ::InGamePlayer())) return;
    ScanMeetDoor();
    // ScanMeetDoor may just have started an event, and two triggers must not go out together.
    if (!m_bIsDoingEvent) MapNpcBump();
}

void CEventManage::TheDeterminingEventCore() {
    constexpr double C_DelayIntoCooperateEventFightTime = 2;
    // The box drops its messages unanswered when the scene changes.
    if (riddle && !Form<TSe_TalkMsgFormPlus>()->Waits(riddle)) riddle = QZ::InGamePlayer()->IsBeQ = 0;
    // The box has finished with the message. A menu still owes the server an answer, so this
    // counts as closing it; after a line the next result can simply be asked for.
    if (m_box && !Form<TSe_TalkMsgFormPlus>()->Waits(m_box)) {
        m_box = 0;
        if (m_bMenuOpen)
            OnSerfaceSelectClose();
        else
            IsCanAskServerEvent = true;
    }
    // A fight that has nothing to do with the event holds it up, and so does a cut-scene.
    if (CMovieObjDataManager::IsMoviePlaying() || (QZ::FightShows() && !InEventFight())) return;
    if (!IsCanAskServerEvent || C_SSessioning || C_Interacting || C_Effect_Kind || C_MapNpcMoving()) return;
    // Marked before the delay below, so that C_SSessioning keeps later frames from sending a
    // second request during those two seconds.
    AwaitServer();
    if (!std::exchange(QZ::InGamePlayer()->m_bCooperateEventFightVictory, false)) return SendContinue();
    CancelDelayed(&CEventManage::SendContinue);
    Delay(C_DelayIntoCooperateEventFightTime, &CEventManage::SendContinue);
}

// A door is met once, and again only after the player has been outside all of them.
void CEventManage::ScanMeetDoor() {
    constexpr double kScanEvery = 0.2;
    if (World::Time() < FNextScanTime) return;
    FNextScanTime = World::Time() + kScanEvery;
    // A tapped door keeps its index until the event ends, and C_MeetedDoor lasts until ClearState,
    // so no other door is met meanwhile.
    if (C_MeetedDoor || m_wClickDoorIndex || DoorArray.empty()) return;
    const Vec2 here = Pixel(QZ::InGamePlayer()->LocalPos());
    bool inside = false;
    for (const auto& [index, door] : DoorArray) {
        if (!door.Contains(here)) continue;
        inside = true;
        if (index != FCurrDoorID) return Start(kEnterDoor, FCurrDoorID = index);
    }
    if (!inside) FCurrDoorID = 0;
}

// An NPC is bumped into once, too, and again only after the player has left it.
void CEventManage::MapNpcBump() {
    constexpr int kTouches = 40;
    const Vec2 here = Pixel(QZ::InGamePlayer()->LocalPos());
    for (uint16_t index = 1; index <= NPCCount(); ++index) {
        const TRole& role = NPCArray[index];
        const auto npc = NowScene::MapNpc(index);
        if (!npc || IsHidden(npc->ShowStatus()) || role.IsMonsterNpc()) continue;
        const TPoint there = npc->MapXY();
        // Both distances count separately. An NPC at (300, 200) is touched by a player at (340,
        // -160), which Pixel turns into (340, 160): 40 each way. At x = 341 it no longer is.
        const bool touches = std::abs(there.x - static_cast<int>(here.x)) <= kTouches &&
                             std::abs(there.y - static_cast<int>(here.y)) <= kTouches;
        if (!touches || !Happens(role.EventNo, &FEventHappenState::OnStrokeObject)) continue;
        // The index is stored even when nothing starts, and the first NPC touched ends the search,
        // so standing still among several triggers one event.
        if (index != std::exchange(m_wEnterEventMapIdx, index)) Start(kBumpNpc, index);
        return;
    }
    m_wEnterEventMapIdx = 0;
}

// The guide leads through doors, and to who takes people further. Who travels otherwise has gone his own way.
void CEventManage::OnTravel() {
    // Either number being set means that the player was in a door or touching an NPC when the
    // journey began.
    const bool walked = FCurrDoorID || m_wEnterEventMapIdx;
    m_wEnterEventMapIdx = 0;
    if (!walked) Manager<CMissionGuideManager>()->DoStopGuide();
}

// --- Taps

void CEventManage::RunEvent(int iTrigNpcIdx) {
    const auto me = QZ::InGamePlayer();
    if (!me || Form<CUI_ConundrumGameForm>()->Visible()) return;
    const bool waits = IsCanAskServerEvent || C_SSessioning || QZ::IsFighting();
    if (m_bIsDoingEvent) {
        // A line may wait behind other messages, and is still to be read.
        if (waits || m_bMenuOpen || (m_box && !Form<TSe_TalkMsgFormPlus>()->Shows(m_box))) return;
        // Set before the box is closed, because CloseBox clears m_box and the core would then have
        // no box left to notice.
        IsCanAskServerEvent = true;
        return CloseBox();
    }
    if (me->isVender || me->isStallPet || me->isStallUtensil) return Tell(Texts::kKeepsStall);
    if (me->isDoFishing) return Tell(Texts::kFishes);
    if (me->m_bisAutoGather && iTrigNpcIdx > 0 && iTrigNpcIdx != me->AutoGatherIdx)
        return Tell(Texts::kGathers);
    // This stops everyone in a crew, whereas IsPassenger, which ClickDoor asks, lets those with
    // m_bUseTraOrg through.
    if (me->m_byTraOrgIdx) return Tell(Texts::kInCrew);
    const TRole* role = Role(iTrigNpcIdx);
    if (!waits && role && !role->EventNo.empty()) Start(kTapNpc, static_cast<uint16_t>(iTrigNpcIdx));
}

bool CEventManage::ClickDoor(Vec2 v2Pos) {
    const auto me = QZ::InGamePlayer();
    if (!me || me->m_TeamStatus == E_TeamStatus::Member || IsPassenger(*me) ||
        me->War_Style() != E_WarType::War_None)
        return false;
    // Forgets an earlier tap, whose index would keep ScanMeetDoor from running.
    m_wClickDoorIndex = 0;
    const auto door =
        std::ranges::find_if(DoorArray, [&](const auto& one) { return one.second.Contains(Pixel(v2Pos)); });
    if (door == DoorArray.end() || !Happens(door->second.EventNo, &FEventHappenState::OnClickObject))
        return false;
    if (!gGameRuleFunc::CheckPosIsFar(Pixel(v2Pos), Pixel(me->LocalPos())))
        Start(kTapDoor, m_wClickDoorIndex = door->first);
    return true;
}

// --- What the server says of the course of an event

void CEventManage::RevSerEndEvent() {
    // Comes before the flag changes, so that no request or turn outlives the event.
    ClearState();
    SetDoingEvent(false);
    ReleaseSpeakers();
    NPCMousedownNO = 0;
    // A door that was tapped from within isn't met as well, but the others are.
    const auto door = DoorArray.find(std::exchange(m_wClickDoorIndex, 0));
    // With FCurrDoorID set to the door the player stands in, ScanMeetDoor takes it as already met.
    const auto me = QZ::InGamePlayer();
    if (door != DoorArray.end() && me && door->second.Contains(Pixel(me->LocalPos())))
        FCurrDoorID = door->first;
    if (const auto map = CMap::Current()) map->RefreshMap();
}

void CEventManage::RevEveChangeScene() {
    C_MeetedDoor = true;
    RevSerControlEveProcess();
    Manager<CHumManage>()->ClearAllOtherPlayersNoValidOnChangeScene();
}

void CEventManage::RevSerControlEveProcess() {
    // Unlike GoOn this doesn't look at m_box, since the server itself says to go on.
    IsCanAskServerEvent = true;
    C_SSessioning = false;
}

void CEventManage::RevWait() {
    SetDoingEvent(true);
    C_SSessioning = true;
}

void CEventManage::RevSetExceptKind() {
    // Asks at once, without waiting for a box, a show or a walking NPC.
    AwaitServer();
    SendContinue();
}

void CEventManage::RevEventBegins() {
    // Turns from before must not let this event go on. An open menu is withdrawn without an
    // answer.
    ++m_step;
    SetDoingEvent(true);
    C_SSessioning = C_Interacting = false;
    if (std::exchange(m_bMenuOpen, false)) CloseBox();
}

void CEventManage::RevEventFightBegins() {
    RevEventBegins();
    // InEventFight now holds, so the core keeps asking during the fight, and a turn that ends
    // doesn't.
    if (const auto me = QZ::InGamePlayer()) me->SetWar_Style(E_WarType::War_Event);
}
