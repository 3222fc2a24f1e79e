/*
 * Drives a fighter's position and poses frame by frame, for the motion of an action and for the
 * looping motion of a status. SetMovePath turns the steps of the motion into points on the field;
 * MoveUpdate then takes the fighter to each point, holds it there, goes on to the next step and
 * brings it back to its cell. The step number lives in the unit's playback, not here. Both motions
 * move by tween and share m_bIsUsingMoveTween, which is set when a way begins and cleared when it
 * completes or PutHome stops it.
 */
#include "client/fight/motion/CFightMotionManagr.h"

#include "client/base/data/CMotionDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/rules/MotionRules.h"
#include "client/base/types/gSkillConst.h"
#include "client/chars/CBasePlayer.h"
#include "client/fight/CFightUnit.h"
#include "client/fight/COnceAttackMng.h"
#include "client/fight/motion/FieldSpeed.h"
#include "client/fight/show/CFightRoleAction.h"
#include "client/fightui/CFightUI.h"
#include "engine/widgets/Motion.h"

using namespace gSkillConst;

static const TypeName<CFightMotionManagr> kName;

namespace {

constexpr float C_MinMoveDistance = 20;  // nearer than this it is simply put home
constexpr float kTravelTime = 1500;      // milliseconds of a UseTime that count for the ways out and back
constexpr double kDefaultSpeed = 200;
constexpr int kFramesWithoutTime = 4;

bool Escapes(uint16_t skill) { return skill == C_Skill_Esc || skill == C_Skill_EscFail; }
bool Evades(uint16_t skill) { return skill == C_Skill_Def || skill == C_Skill_Miss; }

// Only a leap rises: a height of 3 gives 150, while another kind or a height that isn't finite
// gives a flat way.
float ArcHeight(uint8_t kind, float height) {
    return kind == CH_TMotionInfo_RunTime::kLeap && std::isfinite(height) ? height * 50 : 0;
}
float ArcSpeed(uint8_t kind) { return kind != 0 ? 3.5f : 2.625f; }

}  // namespace

// --- Actions and reactions

float CFightMotionManagr::SetMovePath(Ref<CFightUnit> target) {
    const CFightUnit& unit = *m_ParentUnit;
    const auto& motion = unit.RoundAction()->CurrentMotion();
    const uint16_t skill = unit.CurrentSkillID();
    const bool reacts = unit.RoundAction()->IsNowBeHit();
    m_MovePath.clear();
    m_fMotionIntervalTime = 0;
    m_iTicketFlag = 0;
    // With the path left empty, MoveUpdate reports the motion as over at once.
    if (motion.Steps.empty()) return 1;

    // The points of an attack that goes out count from its target; all others from the fighter.
    const CFightUnit& reference = target ? *target : unit;
    const Vec3 home = unit.StartPos();
    const Vec2 first = motion.StepAt(1).MotionPath.ToV2();
    const bool confused = skill == C_Skill_ChaosHit_1 || skill == C_Skill_ChaosHit_2;
    // Going out takes a first point off the origin and a skill aimed at enemies. A motion whose
    // first point is the origin starts from the fighter's own cell.
    const bool goesOut =
        !reacts && !confused && first != Vec2() &&
        static_cast<E_TargetType>(DataMgrs::SkillData->GetTargetKind(skill)) == E_TargetType::Enemy;
    const Vec3 base = goesOut && target ? target->StartPos() + Vec3(0, 0, -1) : home;
    const bool backwards = reacts || confused || Escapes(skill);
    // Mirrors the motion by side. For an attack on a target of the Right party way is 1, so a
    // point with x 500 lies at 500 - 570, 70 units to the left of the target; for one of the other
    // party it lies 70 to the right. Reactions, confused hits and escapes run the opposite way.
    const float way = (reference.FightPartyKind() == E_FightPartyKind::Right) != backwards ? 1 : -1;
    float farthest = 0;
    for (const auto& step : motion.Steps) {
        const Vec2 point = step.MotionPath.ToV2();
        m_MovePath.emplace_back(base.x + way * (point.x - (goesOut ? C_DefaultRange : 0)),
                                reference.StartPos().y - point.y, base.z);
        farthest = std::max(farthest, (m_MovePath.back() - home).Length());
    }

    // One that starts from its cell doesn't overshoot a near target.
    float ratio = 1;
    // Only x shrinks; the height of the points stays. With the target 300 away and the farthest
    // point at 600 the ratio is 0.5, and a point 400 from home moves to 200. Since farthest must
    // exceed a distance of at least 0, the division never meets a zero.
    const float distance = (reference.StartPos() - home).Length();
    if (&reference != &unit && first == Vec2() && farthest > distance) {
        ratio = distance / farthest;
        for (Vec3& point : m_MovePath) point.x = home.x + ratio * (point.x - home.x);
    }
    // Holds of 2500 and the 1500 for travel make 4000; a UseTime of 2000 then halves every hold. A
    // UseTime of 0 sets no limit.
    const float takes = static_cast<float>(motion.HoldTime()) + kTravelTime,
                may = static_cast<float>(motion.UseTime);
    m_fWaitDecreaseRation = may > 0 && takes > may ? may / takes : 1;
    // Scales the speed of the first arc with its length: if the motion draws the way as 500 and it
    // is 250 here, the arc runs at half speed.
    m_fFirstDecreaseRatio = first != Vec2() ? (m_MovePath.front() - home).Length() / first.Length() : 1;

    // A reaction starts from wherever the fighter is. For the rest PutHome also stops a tween
    // still running, since MoveUpdate would otherwise wait for it before starting the first arc.
    if (!reacts) {
        PutHome();  // a status may have it elsewhere
        if (!Evades(skill) && !Escapes(skill)) {
            TakeTravelPose(motion.FirstKind);
            if (motion.FirstKind == CH_TMotionInfo_RunTime::kLeap) m_ParentUnit->SetPoseStep(1);
        }
    }
    return ratio * m_fWaitDecreaseRation;
}

// Each frame does one thing: travel while a tween runs or the point isn't reached, else hold until
// the time is up, else move to the next step. Steps count from 1 and the path from 0. Once the
// step number is past the last step, ComeBack decides when the motion ends.
bool CFightMotionManagr::MoveUpdate(int milliseconds) {
    if (m_MovePath.empty()) return false;
    CFightUnit& unit = *m_ParentUnit;
    const auto& motion = unit.RoundAction()->CurrentMotion();
    const int step = unit.RoundAction()->CurrentMotionCount();
    unit.FightRoleAct()->SetDepth();
    if (step > motion.StepCount()) return ComeBack(motion);

    const Vec3 point = m_MovePath[step - 1];
    if (m_bIsUsingMoveTween || !Near(Object().Position(), point)) {
        if (!m_bIsUsingMoveTween && step == 1) {
            Arc(unit.StartPos(), point, ArcHeight(motion.FirstKind, motion.FirstJumpHeight),
                m_fFirstDecreaseRatio * ArcSpeed(motion.FirstKind));
            unit.ShadowTargetY = point.y;
        }
        // Arc has set the flag by now on the first step, so this slide serves the later steps and
        // doesn't replace the arc.
        if (!m_bIsUsingMoveTween) Slide(point, motion.StepAt(step).MotionSpeed);
        MoveCamera();
    } else if (m_fMotionIntervalTime <=
               m_fWaitDecreaseRation * static_cast<float>(std::max(motion.StepAt(step).MotionInterval, 0))) {
        // Reached at least once per step, even with an interval of 0, because the time starts at 0
        // and the comparison includes equality. An interval of 400 with a ratio of 0.5 holds until
        // more than 200 ms have passed.
        Hold(motion, step, milliseconds);
    } else {
        NextStep(motion);
    }
    return true;
}

void CFightMotionManagr::Hold(const CH_TMotionInfo_RunTime& motion, int step, int milliseconds) {
    const auto& now = motion.StepAt(step);
    // A time of 0 marks the arrival. The sound of step 1 belongs here because NextStep plays those
    // of the steps it advances to, which begin at 2.
    if (m_fMotionIntervalTime == 0) {
        m_ParentUnit->ChangeRJ(now.MotionRj, now.MotionStep);
        if (step == 1) m_ParentUnit->RoundAction()->PlaySound(1);
    }
    // The picture of a step that has neither a wait nor a way would never be seen.
    const bool fleeting = step > 1 && step < motion.StepCount() && now.MotionInterval == 0 &&
                          Near(m_MovePath[step - 1], m_MovePath[step - 2]);
    // Three frames return with the time still at 0; the fourth adds its milliseconds, which lets
    // MoveUpdate go on in the next frame.
    if (fleeting && ++m_iTicketFlag < kFramesWithoutTime) return;
    m_iTicketFlag = 0;
    m_fMotionIntervalTime += static_cast<float>(milliseconds);
}

void CFightMotionManagr::NextStep(const CH_TMotionInfo_RunTime& motion) {
    COnceAttackMng& playback = *m_ParentUnit->RoundAction();
    playback.AddMotionProgress();
    const int step = playback.CurrentMotionCount();
    playback.PlaySound(step);
    m_fMotionIntervalTime = 0;
    if (step <= motion.StepCount()) return Slide(m_MovePath[step - 1], motion.StepAt(step).MotionSpeed);
    // After the last step the fighter either takes a pose for the way back or, if it is already
    // home or evading, returns to Prepare. The dead and those under another status keep the pose
    // they have.
    const bool away = (Object().Position() - m_ParentUnit->StartPos()).Length() > 1;
    if (away && !Evades(playback.CurrentSkillID())) return TakeTravelPose(motion.LastKind);
    constexpr uint16_t kStatusThatStands = 61041;  // the others have poses of their own
    const uint16_t status = playback.StatusMotionID();
    if ((status == 0 || status == kStatusThatStands) && !m_ParentUnit->IsDead())
        m_ParentUnit->SetPose(E_Pose::Prepare);
}

bool CFightMotionManagr::ComeBack(const CH_TMotionInfo_RunTime& motion) {
    CFightUnit& unit = *m_ParentUnit;
    const uint16_t skill = unit.CurrentSkillID();
    const Vec3 from = Object().Position(), home = unit.StartPos();
    // Tested before the tween flag, so the motion is over as soon as the fighter is within 20
    // units of home, even if the tween still runs. C_Skill_Esc ends where it stands;
    // C_Skill_EscFail does come back.
    if (skill == C_Skill_Esc || (from - home).Length() < C_MinMoveDistance) return false;
    if (!m_bIsUsingMoveTween) {
        if (motion.LastKind == 0 && !Escapes(skill)) {  // who runs looks where it goes
            const bool anyWay =
                skill == C_Skill_Catch || skill == C_Skill_CatchFail || unit.RoundAction()->IsNowBeHit();
            unit.FightRoleAct()->FaceRight(anyWay ? from.x < home.x
                                                  : unit.FightPartyKind() == E_FightPartyKind::Right);
        }
        Arc(from, home, ArcHeight(motion.LastKind, motion.LastJumpHeight), ArcSpeed(motion.LastKind));
        unit.ShadowTargetY = from.y;
    }
    MoveCamera();
    return true;
}

// Clears the flag by hand along with the tween, because a flag left set would keep
// UpdateStatusMove from doing anything.
void CFightMotionManagr::PutHome() {
    Motion::Stop(&Object());
    m_bIsUsingMoveTween = false;
    m_fStatusMotionIntervalTime = 0;
    m_ParentUnit->ShadowTargetY = m_ParentUnit->StartPos().y;
    Object().SetPosition(m_ParentUnit->StartPos());
}

void CFightMotionManagr::JumpIn() {
    constexpr float JumpInX = 282, JumpInY = -150, JumpInHeight = 75;
    Arc({JumpInX, JumpInY, Object().Position().z}, m_ParentUnit->StartPos(), JumpInHeight, 1.75f);
}

// --- Ways

void CFightMotionManagr::TakeTravelPose(uint8_t kind) {
    using enum E_Pose;
    const bool person = MovesLikeAPerson();
    m_ParentUnit->SetPose(kind == CH_TMotionInfo_RunTime::kLeap ? (person ? Jump : Magic)
                                                                : (person ? Run : NPC_Run));
}

bool CFightMotionManagr::MovesLikeAPerson() const {
    using enum NpcKind;
    const auto kindOf = [](int npc) { return static_cast<NpcKind>(DataMgrs::NpcData->GetKind(npc)); };
    if (m_ParentUnit->NPCID()) {
        // NPCID only tells that this is an NPC; the kind comes from PetModelingID. The range
        // relies on the order of NpcKind.
        const NpcKind kind = kindOf(m_ParentUnit->PetModelingID());
        return kind >= Npc_Famous && kind <= Npc_Village;
    }
    const auto player = CFightUnit::GetBasePlayerInfo(m_ParentUnit->PID());
    // A player moves like a person unless BodyOffId gives him another body; then the kind of that
    // body decides.
    if (!player || !player->BodyOffId) return true;
    return kindOf(player->BodyOffId) == Npc_Merchant || kindOf(player->BodyOffId) == Npc_Village;
}

void CFightMotionManagr::Slide(Vec3 to, double speed) {
    // Leaves the flag unset when there is no way to go. UpdateStatusMove reads that as having
    // arrived.
    if (Near(Object().Position(), to)) return;
    m_bIsUsingMoveTween = true;
    Motion::Path(&Object(), {Object().Position(), to}, MotionSpeed(speed == 0 ? kDefaultSpeed : speed),
                 Callback::To(this, &CFightMotionManagr::OnTweenComplete));
}

void CFightMotionManagr::Arc(Vec3 from, Vec3 to, float height, float speed) {
    // The middle point is raised by the height and already has the z of the goal: from (0, 0) to
    // (400, 0) with height 150 it is (200, 150).
    const std::vector<Vec3> path{from, {(from.x + to.x) / 2, (from.y + to.y) / 2 + height, to.z}, to};
    m_bIsUsingMoveTween = true;
    Motion::Path(&Object(), path, FieldSpeed(gGameRuleFunc::GetTweenCurveSpeedRationV3(path) * speed),
                 Callback::To(this, &CFightMotionManagr::OnTweenComplete));
}

void CFightMotionManagr::MoveCamera() {
    const COnceAttackMng& playback = *m_ParentUnit->RoundAction();
    const auto screen = CFightUI::Instance();
    // The camera follows the one who acts; reactions and escapes leave it where it is.
    if (screen && !playback.IsNowBeHit() && !Escapes(playback.CurrentSkillID()))
        screen->MoveCameraToTarget(playback.GetFocusPos());
}

// --- The motion of a status

void CFightMotionManagr::SetStatusMove(uint16_t motion, bool idle) {
    // Restarts from the first step even if the motion is the same. The fighter is put home only if
    // a status motion ran before and it is idle, so that an action in progress keeps its position.
    const bool moved = std::exchange(m_statusMotion, motion) != 0;
    m_byStatusMotionProgress = 1;
    m_fStatusMotionIntervalTime = 0;
    if (!moved || !idle) return;
    PutHome();
    m_ParentUnit->TakeRestingPose();
}

void CFightMotionManagr::UpdateStatusMove(int milliseconds) {
    if (m_statusMotion == 0 || m_bIsUsingMoveTween) return;
    const auto& motion = CMotionDataManager::FindOneData(m_statusMotion);
    // A motion without steps stops here, before StepAt is asked for one.
    if (m_byStatusMotionProgress > motion.StepCount()) return;
    const auto& step = motion.StepAt(m_byStatusMotionProgress);
    const float way = m_ParentUnit->FightPartyKind() == E_FightPartyKind::Right ? -1 : 1;
    const Vec2 point = step.MotionPath.ToV2();
    Slide(m_ParentUnit->StartPos() + Vec3(way * point.x, -point.y), step.MotionSpeed);
    // Still on the way; the pose and the time of this step begin on arrival.
    if (m_bIsUsingMoveTween) return;

    if (m_fStatusMotionIntervalTime == 0) m_ParentUnit->ChangeRJ(step.MotionRj, step.MotionStep);
    m_fStatusMotionIntervalTime += static_cast<float>(milliseconds);
    // With an interval of 100 and frames of 40 ms the time runs 40, 80, 120, so the third frame
    // moves on. Past the last point the motion starts over, and its lights with it.
    if (m_fStatusMotionIntervalTime <= static_cast<float>(step.MotionInterval)) return;
    m_fStatusMotionIntervalTime = 0;
    if (++m_byStatusMotionProgress <= motion.MotionTotalPoint) return;
    m_byStatusMotionProgress = 1;
    m_ParentUnit->RoundAction()->RestartStatusLights();
}
