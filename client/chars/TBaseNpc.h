#pragma once
// An NPC: what the table says of it, and the figure that shows it.
#include "client/base/types/E_Pose.h"
#include "client/base/types/E_ShowState.h"
#include "client/chars/CHuman.h"
#include "engine/core/Math.h"

class CNpcAction;

class TBaseNpc : public CHuman {
public:
    uint8_t DBKind = 0, NpcShowKind = 0;
    uint16_t Face = 0, BodyStyle = 0, HeadPicNum = 0;  // numbers of pictures
    uint8_t HeadStyle = 0;
    uint16_t m_wModelingID = 0;  // whose look it has, 0 for its own

    uint16_t ModelingID() const { return m_wModelingID ? m_wModelingID : static_cast<uint16_t>(ID); }
    Ref<CNpcAction> CurrentShowObj() const { return m_cNpcShow; }  // empty while it isn't shown

    // Fills the record from the table of NPCs. A number that the table lacks changes nothing.
    void LoadFromNpcID(int NpcID);
    std::string ColorTable() const;

    // --- The figure, which ends with the record. Without one, only the pose is remembered.
    void SetShowNpc(Ref<CNpcAction> figure) { m_cNpcShow = figure; }
    void KillShowObj();
    E_ShowState ShowStatus() const;
    void SetShowStatus(E_ShowState state);
    E_Pose Pose_Kind() const { return m_Pose; }
    void SetPose_Kind(E_Pose pose);  // only people sit
    uint8_t GetForceStep() const;
    void SetForceStep(uint8_t byForceStep);
    virtual void SetMapXY(float fMapX, float fMapY);
    void SetSpeed(float fVal);
    uint8_t Direction() const;  // E_Face
    void SetShowDirection(uint8_t byDirection);
    void SetShowDirection2(Vec2 target);  // turns to a place of the map; the sign of y doesn't matter

protected:
    void OnDestroy() override { KillShowObj(); }

    E_Pose m_Pose = E_Pose::Stand;
    Ref<CNpcAction> m_cNpcShow;
};
