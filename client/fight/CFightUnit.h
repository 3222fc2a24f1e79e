#pragma once
// A fighter on the field: its figure with bars and marks, its command for the round, its statuses, and the
// action that it plays. The fight screen makes one for each record, and keeps it until the fight ends. One
// that has left the field soon has no objects any more, but everything can still be asked of it.
#include <array>

#include "client/base/types/CBaseClientObj.h"
#include "client/base/types/E_Pose.h"
#include "client/base/types/GivenName.h"
#include "client/fight/FighterStatuses.h"

class CBasePlayer;
class CFadeShadow;
class CFightRoleAction;
class COnceAttackMng;
class COneFighterInfo;
class Label;
class Sprite;

class CFightUnit final : public CBaseClientObj {
public:
    static Ref<CFightUnit> At(FightCell cell);  // on the fight screen; empty for none
    static Vec3 PlaceOf(FightCell cell);
    static Ref<CBasePlayer> GetBasePlayerInfo(int iID);  // of the map, or known for this fight only

    // --- Making and ending. With a wNpcID, iPID is the master.
    void CreateNew(uint8_t byCol, uint8_t byRow, Ref<SceneObject> defaultUnit, int iPID, uint16_t wNpcID,
                   uint16_t wPetModelingID);
    void Review_CreateNew(Ref<COneFighterInfo> cdata, Ref<SceneObject> defaultUnit);  // looks as recorded
    void Clear();                                                                     // also when destroyed
    void DoUpdate();                                                                  // each frame
    void MoveTo(FightCell cell);

    // --- Who and where
    uint8_t Col() const { return m_cell.Col; }
    uint8_t Row() const { return m_cell.Row; }
    FightCell Cell() const { return m_cell; }
    E_FightPartyKind FightPartyKind() const { return m_cell.Side(); }
    Vec3 StartPos() const { return m_v3OriPos; }
    int PID() const { return m_iPID; }           // 0 for an NPC
    uint16_t NPCID() const { return m_wNPCID; }  // 0 for a character
    uint16_t PetModelingID() const { return m_wPetModelingID ? m_wPetModelingID : m_wNPCID; }
    uint8_t Sex() const { return m_bySex; }
    Ref<COneFighterInfo> Info() const { return m_record; }

    Ref<SceneObject> UnitObj() const { return m_UnitObj; }
    Ref<SceneObject> RoleContainer() const { return m_RoleContainer; }  // what moves
    Ref<CFightRoleAction> FightRoleAct() const { return m_FightRoleAct; }
    Ref<CFadeShadow> FadeShadow() const { return m_FadeShadow; }
    Ref<COnceAttackMng> RoundAction() const { return m_cOnceAttack; }

    // --- Its state
    bool IsDead() const { return m_bIsDead; }
    bool IsFlee() const { return At(m_cell).Get() != this; }  // it has left the field
    bool IsDef() const { return m_bIsDef; }
    bool IsFlyOut = false;  // knocked off the field, once it is dead
    void CheckDead();
    void RevFlee();  // shows how it runs away, unless it has fallen; for CFightManager::TakeOff
    FighterStatuses Statuses{*this};
    uint8_t SealStatus() const { return Statuses.Of(FighterStatuses::Seal).value; }
    uint8_t FaintStatus() const { return Statuses.Of(FighterStatuses::Faint).value; }
    uint8_t Faint2Status() const { return Statuses.Of(FighterStatuses::Faint2).value; }
    uint8_t justReliveCantMove = 0, useIzanamiCantMove = 0;  // the server lets it choose nothing

    // --- The command. Guarding and fleeing are sent at once.
    void DoChoose(E_FightChoose eFightChoose);
    void ResetChoose();
    // Where the player (2) or the pet (3) of its row stands; its own cell for anybody else.
    FightCell FindCastTarget(int eToWho) const;
    bool IsChoosed = false, IsFirstFight = true;
    E_FightChoose LastChoose = E_FightChoose::NormalAttack;
    uint8_t LastChooseCol = 0, LastChooseRow = 0;
    uint16_t ChooseSkillID = 0, ItemSkillID = 0;
    int32_t ChooseItemIdx = 0, ChooseItemId = 0;
    uint8_t byUseItemSource = 0;

    // --- Actions; COnceAttackMng plays them
    uint16_t CurrentSkillID() const;  // of the action or reaction, 0 when idle
    void ClearOnce();                 // ends that at once
    void FinishSkill(uint16_t skill, bool wasReaction);

    // --- How it shows
    void SetPose(E_Pose ePose);
    void SetPoseStep(int iStage);
    void ChangeRJ(uint8_t poseCode, uint8_t picture);  // as a step of a motion asks
    void TakeRestingPose();
    enum Size : uint8_t { kNormal, kGrown, kShrunk };
    Size BodyToBig() const { return m_byBodyToBig; }
    void SetBodyToBig(Size size);
    void SetHideBody(bool hidden);  // half transparent
    void RefreshEquip();            // looks as its player, or its master, is known now
    void Review_RefreshEquip(uint8_t byFitType, uint16_t wEquipID);
    void Review_ChangeBody(uint16_t npc);
    float ShadowTargetY = 0;  // the ground at the other end of a leap

    // --- Bars, marks and flying numbers (FightUnitMarks.cpp)
    void SyncHP();
    void PlaceMarks();  // above the figure, as tall as it is now
    void SetInfoVisible(bool bVisible);
    void ShowDynamicNum(int iNum, E_AttrKind eAttrKind);
    void ShowMiss();
    void ShowFail();
    void ShowArrow(bool bShow, bool bIsEnemy);
    void ShowYellowArrow(bool bShow);
    bool IsShowArrow() const;
    void SetTouch(bool bTouch);

private:
    struct Bar {
        Ref<Sprite> empty, fill;
    };
    void OnDestroy() override { Clear(); }
    bool MakeObjects(FightCell cell, Ref<SceneObject> defaultUnit, int number);
    void SetRole(Ref<CBasePlayer> player);
    void Review_SetRole(const COneFighterInfo& cdata);
    void SetNPC(uint16_t npc, uint16_t modeling, const GivenName& name, uint16_t weapon);
    void ShowLooks(Ref<CBasePlayer> player);
    void ShowPet(const GivenName& name, uint16_t weapon);
    void Enter();
    void LieDown();
    void UpdateShadowPos();
    void SetHPBar();
    void SetFighterInfo();
    Ref<Label> GetCloneLabel(const std::string& text) const;
    void ShowRisingText(int text);

    FightCell m_cell;
    Ref<COneFighterInfo> m_record;
    Vec3 m_v3OriPos;
    int32_t m_iPID = 0;
    uint16_t m_wNPCID = 0, m_wPetModelingID = 0;
    uint8_t m_bySex = 0;
    Size m_byBodyToBig = kNormal;
    bool m_bIsDead = false, m_bIsDef = false;

    Ref<SceneObject> m_UnitObj, m_RoleContainer, m_Panel_Arrow;
    Ref<CFightRoleAction> m_FightRoleAct;
    Ref<CFadeShadow> m_FadeShadow;
    Ref<COnceAttackMng> m_cOnceAttack;
    std::vector<Bar> m_bars;  // one to three, the lowest life first
    Ref<Sprite> m_Icon_Point, m_Icon_Yellow, m_Icon_Element;
    Ref<Label> m_Label_Lv, m_DynamicNumTemplate;
};
