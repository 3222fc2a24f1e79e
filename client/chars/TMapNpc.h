#pragma once
// An NPC that the scene's events put on the map, and that the server then moves, poses, hides and shows.
// NowScene has them all.
#include "client/base/types/TPoint.h"
#include "client/chars/TBaseNpc.h"

struct rd_ReParaNode;
struct TRole;

class TMapNpc final : public TBaseNpc {
public:
    uint16_t TraceRadiusW = 0, TraceRadiusH = 0;  // both are set for one whom the server walks
    uint8_t SignIcon = 0;                         // on the small map

    void LoadFromSceneEve(int iAryIndex, const TRole& cEveRole, Ref<SceneObject> map);

    // Map pixels, with y growing downwards.
    TPoint MapXY() const;
    void SetMapXY(float fMapX, float fMapY) override;
    void Movement(uint16_t destX, uint16_t destY, uint8_t byMoveSpeed);
    void StopMove();
    void DistopMove();  // goes on
    bool SetEventMove(const rd_ReParaNode& rMoveInfo, uint8_t byArriveEffectType);

    // For so many milliseconds.
    static constexpr uint32_t kForGood = 65'535'000;
    void OnHide(uint32_t Tick) { ShowFor(Tick, E_ShowState::Hide, E_ShowState::TimeHide); }
    void OnVisible(uint32_t Tick) { ShowFor(Tick, E_ShowState::Visible, E_ShowState::TimeVisible); }

    // A pose, held at a frame unless that is 255. Without a figure both are kept for ApplyKeptPose.
    void SetActPose(uint8_t byPose, uint8_t byAssignStep = 255);
    bool UseAssignedStep() const { return m_bUseAssignedStep; }
    void ApplyKeptPose();
    void SetEmotion(int iEmotionKind);

private:
    void OnCreate() override { Hum_Kind = E_HumKind::MapNpc; }
    void OnDestroy() override;
    void ShowFor(uint32_t Tick, E_ShowState lasting, E_ShowState timed);
    bool LoadPlayerFigure(int iAryIndex, const std::string& name, Ref<SceneObject> map);

    TPoint m_place;
    E_Pose m_eSerPose = E_Pose::None;
    uint8_t m_bySerMotionStep = 255;
    bool m_bUseAssignedStep = false;
    Ref<SceneObject> m_playerFigure;
};
