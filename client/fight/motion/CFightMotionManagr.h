#pragma once
// Moves a fighter through the points of a motion: it leaps or runs
// to the first one, holds a pose at each, and comes back to its cell.
// Between actions it loops the motion of a status. Sits on the unit's RoleContainer.
#include <vector>

#include "client/base/types/E_Pose.h"
#include "engine/core/SceneObject.h"

class CFightUnit;
struct CH_TMotionInfo_RunTime;

class CFightMotionManagr final : public Component {
public:
    static constexpr float C_DefaultRange = 570;  // in a motion, the x at which the enemy stands

    void Init(Ref<CFightUnit> unit) { m_ParentUnit = unit; }

    // Lays the motion of the unit's playback out on the field. Answers by how much its times are shortened.
    float SetMovePath(Ref<CFightUnit> target);
    bool MoveUpdate(int milliseconds);  // false once it is over
    void PutHome();
    void JumpIn();

    void SetStatusMove(uint16_t motion, bool idle);  // 0 for none
    void UpdateStatusMove(int milliseconds);
    int StatusMotionProgress() const { return m_byStatusMotionProgress; }

private:
    void Hold(const CH_TMotionInfo_RunTime& motion, int step, int milliseconds);
    void NextStep(const CH_TMotionInfo_RunTime& motion);
    bool ComeBack(const CH_TMotionInfo_RunTime& motion);
    void TakeTravelPose(uint8_t kind);
    bool MovesLikeAPerson() const;
    void Slide(Vec3 to, double speed);
    void Arc(Vec3 from, Vec3 to, float height, float speed);
    void OnTweenComplete() { m_bIsUsingMoveTween = false; }
    void MoveCamera();

    Ref<CFightUnit> m_ParentUnit;
    bool m_bIsUsingMoveTween = false;

    std::vector<Vec3> m_MovePath;     // a point for each step
    float m_fFirstDecreaseRatio = 1;  // lets the way out take as long as to a target at the usual distance
    float m_fWaitDecreaseRation = 1;  // shortens the holds
    float m_fMotionIntervalTime = 0;  // milliseconds at this point
    int m_iTicketFlag = 0;            // frames of a step that takes no time

    uint16_t m_statusMotion = 0;
    int m_byStatusMotionProgress = 1;
    float m_fStatusMotionIntervalTime = 0;
};
