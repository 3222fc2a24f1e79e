/*
 * Moves one pet's figure around the house and lets it react to taps. A repeating timer now and
 * then picks a target, FindPathInHouse fills the list of blocks, and DoWalk takes one block at a
 * time, called again whenever a walk finishes, until the list is empty. m_E_AIKind decides what
 * may start: a stroll begins only from Idle, so a pet that is making something stays seated. Bind
 * has to come first, because the other steps work on the m_NpcAction it fetches.
 */
#include "client/household/pets/CIdleFNpcAIInHouse.h"

#include "client/actions/CNpcAction.h"
#include "client/actions/CRoleTriggerCtrl.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/FloorPlan.h"
#include "client/base/rules/MapRules.h"
#include "client/base/types/GBig5Fun.h"
#include "client/base/types/IsOneOf.h"
#include "client/chars/Cplayer.h"
#include "client/house/CUtensilManage.h"
#include "client/household/ThisHouse.h"
#include "client/household/pets/CIdleNpcInHouseManager.h"
#include "client/map/CMap.h"
#include "engine/core/Random.h"
#include "engine/draw/Sprite.h"

using namespace gGameRuleFunc;

namespace {

constexpr double kSecondsBetweenDecisions = 5, kSecondsToSetOff = 0.1, kSecondsOfTalk = 2;
constexpr int kOneStrollIn = 5, kHumans = 0;
constexpr float kStrollSpeed = 0.1f;
enum Request : uint8_t { kStep = 3, kHalt = 7 };
// Rows rise by their upper bound and the first that fits is taken: faith 50 gives 108, faith 51
// gives 105. Above 100 no row fits and no emotion is shown.
constexpr std::pair<int, int> kEmotionUpToFaith[] = {{25, 101}, {50, 108}, {75, 105}, {100, 103}};

}  // namespace

Vec2 CIdleFNpcAIInHouse::StandOn(TPoint cell) { return CellToPlace(cell) - Vec2{1, 1}; }

// Drops fractions and the sign of y, as both numbers go out unsigned: (12.7, -340.2) becomes 12
// and 340.
PacketText CIdleFNpcAIInHouse::PlaceField(Vec2 place) {
    return PacketWriter().Write<uint16_t>(Limit<uint16_t>(static_cast<int>(place.x)),
                                          Limit<uint16_t>(static_cast<int>(std::abs(place.y))));
}

void CIdleFNpcAIInHouse::Bind(int slot, uint16_t npc, uint8_t faith) {
    m_byAryIdx = Narrow<uint8_t>(slot);
    m_wID = npc;
    m_byFaith = faith;
    m_NpcAction = Get<CNpcAction>();
    m_NpcAction->SetMoveSpeed(kStrollSpeed);
    // This keeps a stroll going: the end of each step calls DoWalk, which starts the next one.
    m_NpcAction->SetOnWalkFinished(Callback::To(this, &CIdleFNpcAIInHouse::DoWalk));
    const auto taps = Object().GetOrAdd<CRoleTriggerCtrl>();
    taps->SetMainSprite(m_NpcAction->RoleSprite());
    taps->AddTrigger(E_TriggerAddType::onClick, Callback::To(this, &CIdleFNpcAIInHouse::ClickIdleNpc));
}

// --- Strolling

void CIdleFNpcAIInHouse::StartAI() {
    // Set before the first stroll, since WalkOutFromBed does nothing without it.
    m_bStart = true;
    WalkOutFromBed();
    // Without this, a second StartAI would leave two timers making decisions.
    CancelDelayed(&CIdleFNpcAIInHouse::DoAI);
    Repeat(kSecondsBetweenDecisions, kSecondsBetweenDecisions, &CIdleFNpcAIInHouse::DoAI);
}

void CIdleFNpcAIInHouse::StopAI() {
    m_bStart = false;
    // With the list empty, the end of the step under way brings DoWalk to SetInit instead of to
    // another block.
    FWalkPathList.clear();
    if (m_E_AIKind == E_AIKind::Walk) m_E_AIKind = E_AIKind::Idle;
    HideBubbleMsg();
    CancelAllDelayed();
}

void CIdleFNpcAIInHouse::DoAI() {
    // One decision every 5 seconds, and one in five sets off: about 25 seconds between attempts on
    // average.
    if (RandomInt(1, kOneStrollIn) == 1) WalkOutFromBed();
}

// One that is in bed, or on another storey, stays where it is.
void CIdleFNpcAIInHouse::WalkOutFromBed() {
    if (!m_bStart || m_E_AIKind != E_AIKind::Idle || !Active()) return;
    StopWalk();
    if (!FindPathInHouse()) return;
    m_E_AIKind = E_AIKind::Walk;
    Delay(kSecondsToSetOff, &CIdleFNpcAIInHouse::DoWalk);
}

// To a cell that keeps clear of the walls; where no way leads there, as far as the straight line goes.
bool CIdleFNpcAIInHouse::FindPathInHouse() {
    const auto map = CMap::Current();
    const gFurConst::FloorRegion& floor = Manager<CUtensilManage>()->ValidRect();
    if (!map || floor.Right <= floor.Left) return false;
    const Vec2 start = m_NpcAction->GetPosition();
    // The margins keep the target off the edge cells: with Left 10 and Right 20, the column lies
    // between 11 and 18.
    const Vec2 target =
        StandOn({RandomInt(floor.Left + 1, floor.Right - 2), RandomInt(floor.Top + 1, floor.Bottom - 2)});
    Vec2 last = start;
    // A clear line needs no turns, so the list, emptied by StopWalk, gets just the end point
    // below.
    if (!map->CheckLinePtsNoBlock(start, target, {}, &last)) {
        const std::vector<TPoint> turns = map->FindPath(start, target);
        FWalkPathList.assign(turns.begin(), turns.end());
        const bool isStuck = CMap::CheckMapBlocked(start.x, start.y);
        // With a route found, the target follows its turns. A pet whose own cell is blocked heads
        // for the target even without a route, or it could not get out.
        if (!turns.empty() || isStuck) last = target;
        if (!isStuck && CMap::CheckMapBlocked(last.x, last.y)) return !turns.empty();
    }
    // An end point in the block where the pet already stands adds nothing; if the list is then
    // empty, no stroll starts.
    if (MapToBlockPos(last) != MapToBlockPos(start)) FWalkPathList.push_back(MapToBlockPos(last));
    return !FWalkPathList.empty();
}

void CIdleFNpcAIInHouse::DoWalk() {
    const Vec2 here = m_NpcAction->GetPosition();
    // Stored before the test for the end, so the place where the stroll finishes is recorded too.
    Manager<CIdleNpcInHouseManager>()->SetNpcLastPos(m_byAryIdx, here);
    if (FWalkPathList.empty()) return SetInit();
    const Vec2 next = BlockToMapPos(FWalkPathList.front(), true);
    FWalkPathList.pop_front();
    m_NpcAction->WalkTo_MapPt(next.x, next.y);
    if (next != here) SendPlace(kStep, next);
}

void CIdleFNpcAIInHouse::MovePos(uint8_t direction, Vec2 place) {
    m_NpcAction->SetDirection(direction);
    m_NpcAction->WalkTo_MapPt(place.x, place.y);
}

void CIdleFNpcAIInHouse::StopWalk() {
    CancelDelayed(&CIdleFNpcAIInHouse::DoWalk);
    // The figure has to stop before SetInit, which gives the standing pose only to one that is not
    // walking.
    m_NpcAction->StopMove();
    SetInit();
}

void CIdleFNpcAIInHouse::SetInit() {
    FWalkPathList.clear();
    m_E_AIKind = E_AIKind::Idle;
    if (!m_NpcAction->IsWalking()) m_NpcAction->SetPose(E_Pose::Stand);
}

void CIdleFNpcAIInHouse::SendPlace(uint8_t request, Vec2 place) const {
    PacketWriter out;
    out.Write<uint8_t>(request);
    // A step names the owner of the house after the request byte, a halt does not; the rest of the
    // layout is shared.
    if (request == kStep) out.Write<int32_t>(ThisHouse::OwnerId());
    out.Write<uint16_t>(m_wID).Write<uint8_t>(m_byAryIdx, m_NpcAction->Direction());
    Manager<CConnect>()->SedMessage(65, 13, out.WriteBytes(PlaceField(place)));
}

void CIdleFNpcAIInHouse::ClickIdleNpc() {
    const auto player = QZ::InGamePlayer();
    if (!player || !player->Role() || !ThisHouse::IsOwn()) return;
    const auto feeling =
        std::ranges::find_if(kEmotionUpToFaith, [this](auto row) { return m_byFaith <= row.first; });
    if (feeling != std::end(kEmotionUpToFaith)) m_NpcAction->SetEmotion(feeling->second);
    // Tested first because StopWalk resets the state to Idle, which would make a seated pet stand
    // up.
    if (m_E_AIKind == E_AIKind::Walk) {
        StopWalk();
        SendPlace(kHalt, m_NpcAction->GetPosition());
    }
    m_NpcAction->SetDirection(CBaseRoleAction::GetFace(m_NpcAction->GetPosition(), player->LocalPos()));
    HideBubbleMsg();
    DoTalkSelf();
}

// In the place of the feeling, once that is gone.
void CIdleFNpcAIInHouse::DoTalkSelf() {
    if (m_NpcAction->EmotionPic()->Object().IsSelfActive())
        return Delay(0.1, &CIdleFNpcAIInHouse::DoTalkSelf);
    // The four IDs are tried before the kind, so these pets meow or bark; others of kind 0 remark
    // that the house needs cleaning.
    const char* words = IsOneOf(m_wID, {11000, 11001})                    ? "喵"
                        : IsOneOf(m_wID, {11003, 11006})                  ? "汪汪"
                        : DataMgrs::NpcData->GetNpcKind(m_wID) == kHumans ? "家裡該打掃了"
                                                                          : "";
    m_NpcAction->ShowMsgOnBubbleBox(GBig5Fun::ToStringSimplified(words));
    Delay(kSecondsOfTalk, &CIdleFNpcAIInHouse::HideBubbleMsg);
}

void CIdleFNpcAIInHouse::HideBubbleMsg() {
    // Both timers go, or the one from an earlier tap would close the bubble of a later one too
    // soon.
    CancelDelayed(&CIdleFNpcAIInHouse::DoTalkSelf);
    CancelDelayed(&CIdleFNpcAIInHouse::HideBubbleMsg);
    m_NpcAction->HideBubbleMsg();
}

// --- Making things

void CIdleFNpcAIInHouse::DoMakingThing() {
    // Comes first, since it ends in Idle and the standing pose, which the next two lines replace.
    StopWalk();
    m_E_AIKind = E_AIKind::MakingThing;
    m_NpcAction->SetPose(E_Pose::Sit);
}

void CIdleFNpcAIInHouse::ClearMakeThingStatus() {
    if (m_E_AIKind == E_AIKind::MakingThing) StopWalk();
}
