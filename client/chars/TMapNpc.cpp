/*
 * Sets up an NPC from the scene's event record, then carries out what is ordered for it: walking,
 * posing, hiding and showing. An NPC that looks like an honoured player gets a player's figure
 * instead, and m_cNpcShow stays empty. Moves then do nothing, while a pose or a place given to it
 * stays in the record. ApplyKeptPose hands a kept pose to a figure once there is one.
 */
#include "client/chars/TMapNpc.h"

#include "client/actions/CNpcAction.h"
#include "client/actions/CRoleAction.h"
#include "client/base/app/Managers.h"
#include "client/base/app/QZ.h"
#include "client/base/app/ServerSettings.h"
#include "client/base/data/events/SceneEvents.h"
#include "client/base/rules/MapRules.h"
#include "client/base/rules/RoleRules.h"
#include "client/base/types/E_Face.h"
#include "client/base/types/Numbers.h"
#include "client/events/CEventManage.h"

void TMapNpc::LoadFromSceneEve(int iAryIndex, const TRole& cEveRole, Ref<SceneObject> map) {
    constexpr double kSpeedOfALevel = 0.16;
    LoadFromNpcID(cEveRole.NPCID);
    const std::string name = Format("MapNPC_{0}_{1}", iAryIndex, ID);
    if (LoadPlayerFigure(iAryIndex, name, map)) return;

    m_cNpcShow = CNpcAction::GetShowNpc(this, iAryIndex, ID, 0, map, true, name);
    SignIcon = cEveRole.SignIcon;
    TraceRadiusW = cEveRole.NPCTraceRadiusW;
    TraceRadiusH = cEveRole.NPCTraceRadiusH;
    // Stands before the test for a figure, so that MapXY knows the place even if none was made.
    SetMapXY(static_cast<float>(cEveRole.RoleBasisX), static_cast<float>(cEveRole.RoleBasisY));
    if (!m_cNpcShow) return;
    SetShowDirection(cEveRole.IsMonsterNpc() ? static_cast<uint8_t>(E_Face::Down)
                                             : cEveRole.BeginningDirection);
    SetPose_Kind(cEveRole.RoleStatus.ToLie ? E_Pose::Lie : E_Pose::Stand);
    SetSpeed(static_cast<float>(gGameRuleFunc::SpeedLevelToReal(cEveRole.MotionSpeedLevel, kSpeedOfALevel)));
    m_cNpcShow->BaseOffSetY = cEveRole.BaseOffSetY;
    m_cNpcShow->SetOwnMotion(cEveRole);
    // Hiding wins if both marks are set. With neither, the state of the figure isn't touched.
    if (cEveRole.RoleStatus.ToHide)
        SetShowStatus(E_ShowState::Hide);
    else if (cEveRole.RoleStatus.ToVisible)
        SetShowStatus(E_ShowState::Visible);
}

// Who looks like an honoured player has a place of his own.
bool TMapNpc::LoadPlayerFigure(int iAryIndex, const std::string& name, Ref<SceneObject> map) {
    static constexpr Vec2 kPlaces[] = {{1321, -552}, {969, -373}};
    // The number is also the index into kPlaces, so each further honoured player needs a place
    // there. Below 0 it is an ordinary NPC.
    const int which = gGameRuleFunc::HonouredPlayer(ID);
    if (which < 0) return false;
    m_playerFigure = map ? QZ::InstanceGameObject("Role", map) : nullptr;
    // True although nothing was made: the caller must not put an ordinary figure in its stead.
    if (!m_playerFigure) return true;
    m_playerFigure->SetName(name);
    m_playerFigure->SetPosition(kPlaces[which]);
    const auto figure = m_playerFigure->Get<CRoleAction>();
    figure->SetShowPlayerNpc(which);
    figure->SetOnClick(Callback::Do(this, [npc = ID, iAryIndex] { CNpcAction::TapMapNpc(npc, iAryIndex); }));
    // The figure is made even when the function is switched off, and is then just inactive.
    m_playerFigure->SetActive(
        Manager<ServerSettings>()->CheckFunctionSwitch(E_FunctionSwitch::HonouredPlayers));
    return true;
}

void TMapNpc::OnDestroy() {
    // The base class knows only m_cNpcShow, so this figure has to be ended here.
    Destroy(m_playerFigure);
    TBaseNpc::OnDestroy();
}

// --- Place

TPoint TMapNpc::MapXY() const {
    if (!m_cNpcShow) return m_place;
    const Vec2 position = m_cNpcShow->GetPosition();
    // In the scene y is negative going down, on the map positive. A figure at (120.7, -300.2) is
    // at (120, 300).
    return {Limit<int>(static_cast<int64_t>(position.x)), Limit<int>(static_cast<int64_t>(-position.y))};
}

void TMapNpc::SetMapXY(float fMapX, float fMapY) {
    constexpr float kFarthest = 1e6;
    // Bounded before it is rounded to whole pixels: an x of 2,500,000 becomes 1,000,000. The
    // figure gets the rounded place too, so both agree.
    m_place =
        TPoint::Round({std::clamp(fMapX, -kFarthest, kFarthest), std::clamp(fMapY, -kFarthest, kFarthest)});
    TBaseNpc::SetMapXY(m_place.ToV2().x, m_place.ToV2().y);
}

void TMapNpc::Movement(uint16_t destX, uint16_t destY, uint8_t byMoveSpeed) {
    if (m_cNpcShow) m_cNpcShow->Movement(destX, destY, byMoveSpeed);
}

void TMapNpc::StopMove() {
    if (m_cNpcShow) m_cNpcShow->isStopMove = true;
}

void TMapNpc::DistopMove() {
    if (!m_cNpcShow) return;
    m_cNpcShow->isStopMove = false;
    // An event's move is left to itself, and one who has already arrived goes on standing. Only
    // one with some way left is set walking and turned to its target again.
    if (m_cNpcShow->InEventMove() || m_cNpcShow->Target() == m_cNpcShow->GetPosition()) return;
    SetPose_Kind(E_Pose::Walk);
    SetShowDirection2(m_cNpcShow->Target());
}

bool TMapNpc::SetEventMove(const rd_ReParaNode& rMoveInfo, uint8_t byArriveEffectType) {
    if (!m_cNpcShow) return false;
    Manager<CEventManage>()->SignEventMovingMapNpc(m_cNpcShow);
    m_cNpcShow->SetEventMove(rMoveInfo, byArriveEffectType);
    return true;
}

// --- Look

void TMapNpc::ShowFor(uint32_t Tick, E_ShowState lasting, E_ShowState timed) {
    // The value kForGood isn't a time but chooses the lasting state, which gets no timer. A Tick
    // of 3000 chooses the timed state and a wait of 3000.
    SetShowStatus(Tick == kForGood ? lasting : timed);
    if (m_cNpcShow && Tick != kForGood) m_cNpcShow->SetNeedWaitTime(static_cast<float>(Tick));
}

void TMapNpc::SetActPose(uint8_t byPose, uint8_t byAssignStep) {
    const E_Pose pose{byPose};
    const uint8_t step = pose == E_Pose::Lie && byAssignStep == 3 ? 2 : byAssignStep;  // it has two frames
    // Remembered apart from the step itself, which ApplyKeptPose empties when it hands it over.
    m_bUseAssignedStep = step != CNpcAction::kNoStep;
    if (m_bUseAssignedStep) m_bySerMotionStep = step;
    m_eSerPose = pose;
    SetPose_Kind(pose);
    ApplyKeptPose();
}

void TMapNpc::ApplyKeptPose() {
    if (!m_cNpcShow) return;
    // Taking the pose out makes it count once: a second call finds None and leaves the figure
    // alone. Without a figure the return above keeps it for later.
    if (const E_Pose pose = std::exchange(m_eSerPose, E_Pose::None); pose != E_Pose::None)
        m_cNpcShow->SetPose(pose);
    // The step comes after the pose, because it is a frame of that pose.
    const uint8_t step = std::exchange(m_bySerMotionStep, CNpcAction::kNoStep);
    if (step != CNpcAction::kNoStep) SetForceStep(step);
}

void TMapNpc::SetEmotion(int iEmotionKind) {
    if (m_cNpcShow) m_cNpcShow->SetEmotion(iEmotionKind);
}
