#pragma once
// The figure of a fighter, be it a player, a pet or a beast. Unlike one on the map it only looks left or
// right, stays on the picture that a motion's step asks for, and takes its depth from its row.
#include "client/actions/CRoleAction.h"

class CFightUnit;

class CFightRoleAction final : public CRoleAction {
public:
    void SetUnit(Ref<CFightUnit> unit);

    // --- Who it is
    void SetLooks(uint16_t bodyOff, uint8_t sex, uint8_t head, const std::array<uint16_t, 7>& worn,
                  const rPallet& colors);
    void SetVIP(uint8_t level, uint8_t lightLevel, uint8_t element);
    void SetNPCID(uint16_t modeling);
    void SetWeaponID(uint16_t item);  // of an NPC; 0 is the one that it was drawn with
    void SetEquip(uint8_t sex, int wItemID) override;

    // --- How it stands. For a pose that it has no pictures of, it keeps the one that it has.
    void SetPose(E_Pose ePose) override;  // moves through its pictures
    void SetPoseStep(int step);           // stays on one, from 1
    void FaceRight(bool right);
    void FaceEnemy();
    void SetDepth();
    int ShowDepth() const;
    void SetFightUnitSize(uint8_t kind);  // CFightUnit::Size; 3 is twice as large
    void ChangeSpriteColor(Color color);
    void AdjShadowYPos(float shift);  // it is so high above the ground

    // --- Where its bars and marks go
    void SetHPBarCount(int count) { m_iHPBarCount = count; }
    float GetHPBarHeight(int bar);  // from 1
    float GetInfoHeight() { return GetHPBarHeight(m_iHPBarCount) - 10; }
    void AdjRoleNamePos() override;

    void OnFrame() override {}

private:
    void Show() override;
    void AfterAtlasDownloadDo(Ref<Sprite> sprite, E_TemplateUseType eType) override;
    float NameLift() override;
    bool ShowsItemAni() const override { return m_wPetModelingID == 0; }  // a pet's weapon doesn't glow
    void ChoosePose();
    void OnTap();
    void OnPress();

    Ref<CFightUnit> m_unit;
    uint16_t m_wPetModelingID = 0;  // 0 for a player
    E_Pose m_wantedPose = E_Pose::Prepare;
    bool m_facesRight = false;
    int m_iHPBarCount = 1;
    Color m_tint;
    std::array<Color, 7> m_wornColors;  // untinted, by slot
    Vec3 m_OriShadowYPos;
    Ref<SceneObject> m_badge, m_circle;
};
