#pragma once
// Plays one action of a fighter at a time, or its reaction to being hit, as the skill's motion says: when the
// blow lands, when each part of the damage shows, sounds, lights, and what happens to the whole scene. It
// also loops the motion of a status. CFightMotionManagr moves the figure and counts the steps.
#include <optional>

#include "client/fight/FightTypes.h"
#include "client/fight/show/LightPool.h"

class CFightMotionManagr;
class CFightUnit;
class Panel;

class COnceAttackMng final : public Component {
public:
    void SetReferences(Ref<CFightUnit> cMe);
    Ref<CFightUnit> Unit() const { return Me; }
    void JumpIn();  // takes the place of one who runs away
    void PutHome();

    // --- Actions. Each counts with the fight manager until it ends; the next one ends the last.
    void SetCurrentAction(uint16_t skill, std::vector<TOneTargetInfo> targets);
    void AffectSelf();    // it is among its own targets: their lights and statuses, at once
    void FinishMotion();  // with all that is still to happen; the whole field may end with it
    uint16_t CurrentSkillID() const { return m_skill; }
    // What the server adds to the next action: a loss at its blow, and a change for somebody at its end.
    void SetCounterAtk(bool isMagic, int iValue) { m_counter = {isMagic, iValue}; }
    void SetSpecAdd(FightCell target, TOneAttrInfo change) { m_specAdd = {target, change}; }

    // --- The motion of a status
    uint16_t StatusMotionID() const { return m_StatusMotionID; }
    void SetStatusMotion(uint16_t motion);     // 0 for none
    void ClearStatusMotion(uint16_t skillId);  // stands still, and ends the lights of that skill; all for 0

    // --- For the motion manager and the lights
    const CH_TMotionInfo_RunTime& CurrentMotion() const;
    int CurrentMotionCount() const { return m_byMotionProgress; }  // the step, from 1
    bool IsNowBeHit() const { return m_state == State::Held || m_state == State::Reacting; }
    bool Reached(int milliseconds) const;  // of the motion, which may have been shortened
    void AddMotionProgress();
    void PlaySound(int step);
    void RestartStatusLights() { m_tStatusLights.Restart(); }
    Vec3 GetFocusPos() const;
    Ref<Panel> Layer(E_LightPicDirKind kind) const;

    void OnStart() override;
    void OnFrame() override;

private:
    // A reaction is held from the beginning of the action until its blow; a dodge stays so.
    enum class State { Idle, Acting, Held, Reacting };
    struct Cue {
        uint16_t sound;
        int time;
    };
    struct Counter {
        bool magic;
        int value;
    };

    void Begin(uint16_t skill, State state, TPoint shift = {});
    TPoint LightShift(uint16_t skill) const;
    uint16_t GetHitID(const TOneTargetInfo& target) const;
    void SetHitMotion(uint16_t wHitID);
    void DoBeHit();
    void HitTarget();
    void SetTargetSkillStatus();
    void ShowNextBlood();
    void ShowBlood(std::optional<int> percent);
    void ToLastPointDo();
    void UpdateTimed();
    void UpdateSurfaces();
    void ListSounds();
    int GetWaveKind() const;

    Ref<CFightUnit> Me, Enemy;
    Ref<CFightMotionManagr> MotionManager;
    Ref<Panel> m_PanelDefaultLayer, m_PanelFrontLayer, m_PanelBackLayer;
    LightPool m_tSkLights{"Skill"}, m_tSelfSkLights{"SelfSkill"}, m_tStatusLights{"Status"};

    State m_state = State::Idle;
    uint16_t m_skill = 0, m_StatusMotionID = 0;
    std::vector<TOneTargetInfo> m_TargetList;
    int64_t m_lMotionTime = 0;   // milliseconds
    float m_fDecreaseRatio = 1;  // by which its times are shortened
    int m_byMotionProgress = 1;
    size_t m_bloodsShown = 0;
    int m_percentShown = 0;
    bool m_bIsHitOnce = false;
    FightCell m_lastTarget;
    std::vector<Cue> m_cues;  // still to be heard
    std::optional<Counter> m_counter;
    std::optional<std::pair<FightCell, TOneAttrInfo>> m_specAdd;
};
