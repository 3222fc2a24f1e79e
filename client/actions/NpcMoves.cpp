// How the figure of an NPC moves: where the server sends it, on its own round, on the path of an event, and
// under a rider.
#include <algorithm>

#include "client/actions/CFollowNpc.h"
#include "client/actions/CNpcAction.h"
#include "client/actions/CRoleAction.h"
#include "client/base/data/events/SceneEvents.h"
#include "client/chars/CBasePlayer.h"
#include "client/growth/CHangingNetManager.h"
#include "engine/core/Random.h"
#include "engine/core/World.h"

namespace {
// PathMed holds one entry more than this, as entry 0 is the start.
constexpr size_t kMostPoints = 30;  // of a round, without its start
}  // namespace

// --- Towards a target, in steps of a frame

void CNpcAction::SetPosition(float fMapX, float fMapY) {
    CBaseRoleAction::SetPosition(fMapX, std::abs(fMapY));
    // The target moves along with the figure. Otherwise the next StepToTarget would walk it back
    // towards the old target.
    m_target = GetPosition();
}

void CNpcAction::Movement(float targetX, float targetY, uint8_t bySpeedLV) {
    // A figure's position has a negative y, while callers may give the map's positive one. The
    // absolute value takes both: 120 and -120 end as -120.
    m_target = {targetX, -std::abs(targetY)};
    byNumeratorSpeedLv = bySpeedLV;
    m_bIsArrived = false;
    // A figure that is there already keeps its pose and direction. The next StepToTarget finds no
    // way left and sets m_bIsArrived.
    if (m_target == GetPosition()) return;
    SetDirection(GetFace(GetPosition(), m_target));
    SetPose(E_Pose::Walk);
}

// Goes a quarter of a unit per speed level on each call. At level 4 and 2.5 units away it goes 1,
// 1 and then onto the target itself. That exact landing matters: the call after it finds a length
// of 0, which means arrival, and so there is no division by zero either.
void CNpcAction::StepToTarget() {
    const Vec2 way = m_target - GetPosition();
    const float left = way.Length(), step = 0.25f * byNumeratorSpeedLv;
    if (left > 0) return Object().SetPosition(left <= step ? m_target : GetPosition() + way * (step / left));
    m_bIsArrived = true;
    if (MotionType == TRole::WalksNodes) SetPose(E_Pose::Stand);
    if (ArriveEffectType == kVanishOnArrival) Destroy(&Object());
}

// --- Its own round

void CNpcAction::SetOwnMotion(const TRole& role) {
    MotionType = role.MotionType;
    MotionBack = role.MotionBack;
    WalkMedIndex = 0;
    PathMed.clear();
    const auto& nodes = role.MotionNode;
    if (MotionType == TRole::Wanders && nodes.size() >= 2) {
        // For a wanderer the second node isn't a point but the width and height of its area,
        // counted from the first.
        m_boxCorner = nodes[0].At;
        m_boxSize = nodes[1].At;
        // Every entry starts as the corner with the same wait. PathRandom then replaces those from
        // 2 on, so that 0 and 1 stay at the corner.
        PathMed.assign(kMostPoints + 1, {m_boxCorner, role.MotionSuspendMs});
        PathRandom();
    } else if (MotionType == TRole::WalksNodes && MotionBack != TRole::Stays) {
        for (size_t i = 0; i < nodes.size() && i <= kMostPoints; ++i)
            PathMed.push_back({nodes[i].At, nodes[i].Wait});
    }
}

// Shortens the round to its start and the given number of points, and doesn't lengthen it. With 4
// points the entries 0 to 4 remain, and an index of 7 falls back to 4.
void CNpcAction::SetPathMedIndex(int points) {
    if (points + 1 < std::ssize(PathMed)) PathMed.resize(points + 1);
    if (WalkMedIndex >= PathMed.size()) WalkMedIndex = points;
}

// Each round begins at the corner.
void CNpcAction::PathRandom() {
    // A size of 0 or less gives the corner's own coordinate. The sum is made in 64 bits, since a
    // corner near the limit of int would overflow before Limit could cut it.
    const auto within = [](int first, int size) {
        return Limit<int>(int64_t{first} + RandomInt(0, std::max(size, 1) - 1));
    };
    for (size_t i = 2; i < PathMed.size(); ++i)
        PathMed[i].at = {within(m_boxCorner.x, m_boxSize.x), within(m_boxCorner.y, m_boxSize.y)};
}

void CNpcAction::StepOwnMotion() {
    if (PathMed.size() < 2) return;
    // The waits are in milliseconds and the frame time in seconds.
    if (m_fWaitingTime <= static_cast<float>(PathMed[WalkMedIndex].wait)) {
        m_fWaitingTime += World::FrameTime() * 1000;
        return;
    }
    m_fWaitingTime = 0;
    if (++WalkMedIndex == PathMed.size()) {
        // A wanderer goes on at 1, which still holds the corner, and finds new points behind it.
        // The other rounds start again at 0.
        WalkMedIndex = MotionType == TRole::Wanders ? 1 : 0;
        if (MotionType == TRole::Wanders)
            PathRandom();
        else if (MotionBack == TRole::BackAndForth)
            std::reverse(PathMed.begin() + 1, PathMed.end());
    }
    const TPoint next = PathMed[WalkMedIndex].at;
    Movement(static_cast<uint16_t>(next.x), static_cast<uint16_t>(next.y), byNumeratorSpeedLv);
}

// --- The path of an event

void CNpcAction::SetEventMove(const rd_ReParaNode& rMoveInfo, uint8_t byArriveEffectType) {
    constexpr float kEventSpeed = 0.87499994f;
    // The speed is kept only if no event was moving the figure yet. A second path that begins
    // during the first would otherwise save the event's speed as the usual one.
    if (!std::exchange(m_bEventMove, true)) FBeforeEventMoveSpeed = MoveSpeed();
    ArriveEffectType = byArriveEffectType;
    SetMoveSpeed(kEventSpeed);
    // Entry 0 of the path is left out, and PosNum counts from the one behind it: 3 means the
    // entries 1 to 3. A larger count than the path has is cut to its length.
    const auto first = rMoveInfo.Position.begin() + 1;
    FEventParaMoveNodes.assign(first,
                               first + std::min<size_t>(rMoveInfo.PosNum, rMoveInfo.Position.size() - 1));
    // The end of one walk starts the next, until WalkToNextNode finds no node and ends the move.
    // The first walk has to be started by hand.
    SetOnWalkFinished(Callback::To(this, &CNpcAction::WalkToNextNode));
    WalkToNextNode();
}

void CNpcAction::WalkToNextNode() {
    if (FEventParaMoveNodes.empty()) return EndEventMove();
    const Vec2 next = FEventParaMoveNodes.front().ToV2();
    // The node goes before the walk begins, so that the next call takes the one after it.
    FEventParaMoveNodes.erase(FEventParaMoveNodes.begin());
    WalkTo_MapPt(next.x, next.y);
}

void CNpcAction::EndEventMove() {
    m_bEventMove = false;
    FEventParaMoveNodes.clear();
    SetMoveSpeed(FBeforeEventMoveSpeed);
    StopMove();
    SetPose(E_Pose::Stand);
    // Without this, StepToTarget would lead the figure back to where it was heading before the
    // event.
    m_target = GetPosition();
    if (ArriveEffectType == kVanishOnArrival) Destroy(&Object());
}

// --- Behind or under a master

void CNpcAction::Walk(Vec2 goal, float seconds) {
    CBaseRoleAction::Walk(goal, seconds);
    // A new walk within the pause takes back the standing pose that FinishDo2 has put off.
    CancelDelayed(&CNpcAction::FinishDo);
}

// Puts off the end of a walk by 0.2 seconds, so that a figure that follows in short walks doesn't
// stand up between them. While one end is waiting, further calls add no second.
void CNpcAction::FinishDo2() {
    constexpr double C_WaitToStand = 0.2;
    if (!IsDelayed(&CNpcAction::FinishDo)) Delay(C_WaitToStand, &CNpcAction::FinishDo);
}

void CNpcAction::FinishDo() {
    CBaseRoleAction::FinishDo();
    CHangingNetManager::CheckAndStartHangingNetPose(GetMyMaster());
}

Ref<CBaseRoleAction> CNpcAction::Rider() const {
    // Null for a figure that is no pet, and for a pet that nobody rides.
    const auto pet = GetFollowNpc();
    const auto rider = pet ? pet->CurrRidingMaster() : nullptr;
    return rider ? rider->Role() : nullptr;
}
