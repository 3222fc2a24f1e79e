#pragma once
// The fight screen: owns the units on the four-by-four field, and asks the player for one command for each of
// the own units in every round, and for its target. Columns 1 and 2 are the left side; all count from 1.
#include <array>
#include <cstdint>
#include <vector>

#include "client/base/ui/CBaseView.h"
#include "client/base/ui/Watch.h"
#include "client/fight/FightTypes.h"

class CFightStatusUI;
class CFightUnit;
class COneFighterInfo;
class Label;

class CFightUI final : public CSingleView<CFightUI> {
public:
    static constexpr int C_MaxColm = 4, C_MaxRow = 4;

    Ref<CFightStatusUI> FightStausUI;  // set by whoever makes the screen

    // --- The field (CFightUI.cpp). Cells outside it are empty, and stay so.
    Ref<CFightUnit> GetFighter(int col, int row) const;
    void SetNPC(const COneFighterInfo& fighter);         // a unit for the record, unless its cell is taken
    void Review_SetNPC(const COneFighterInfo& fighter);  // with the looks that the record has
    void ShowOwnSide();                                  // has a panel for each of them, once it is known
    void TakeOff(FightCell cell);                        // by CFightManager::TakeOff
    void ChangePos(FightCell from, FightCell to);
    void ClearAllFightUnit();
    void ClearAllSkillMotion();
    void RevFlee(int col);                     // all of that side run away
    E_FightPartyKind PlayerPartyKind() const;  // None for who watches

    // --- The camera
    Ref<SceneObject> FightCamera() const { return m_FightCamera; }
    bool IsPushCamera = false;             // it rests nearer to the field
    void MoveCameraToTarget(Vec3 target);  // one step
    void ResetCameraPos() { m_bIsReturnCamera = true; }
    void ShakeFightScene();

    // --- The round of choosing (FightChoosing.cpp)
    void ResetChoose();      // a new round
    void ShowChoosePanel();  // for the next unit
    void OnlyShowChoosePanel();
    void HideChoosePanel();
    Ref<CFightUnit> CurrentChooseFighter() const { return m_CurrentChooseFighter; }
    bool IsSettingPlayerAtk() const;
    uint16_t GetFighterID() const;  // the NPC number of the pet that chooses, otherwise 0
    bool CheckMadState() const;
    void CurrentFightFlee();  // the unit that chooses has left the field
    void RequestQuit();       // the back key
    void RefreshForbit();
    // What other forms do in place of a command.
    void SendEquip();
    void SendChangeFighter() { HideChoosePanel(); }
    void ChangeMember();
    bool IsAutoFight() const { return m_bIsAutoFight; }
    void SetIsAutoFight(bool automatic);
    void CancelAutoFight();

    // --- What a command is done with, and to whom (FightTargets.cpp)
    bool SetCurrentFightChoose(uint16_t skill);  // 0 is the plain attack; tells why when it refuses
    void UseSkillKey(uint16_t skill);            // the same from a hot key; one for oneself is sent at once
    void SetCurrentUseItem(int itemIdx, uint16_t itemID, uint8_t source);
    void SetTarget(int col, int row);       // a tap on a unit: sends the command, or tells why not
    void HoverFightUnit(int col, int row);  // a press: shows whom the skill would hit; letting go sends it
    void HideAllArrow();
    bool ChoosesTarget() const;
    // Whether the unit that chooses could sensibly use the skill, for who chooses in the player's place.
    bool SkillUseCheck(uint16_t skill, int col, int row, int targetCol, int targetRow) const;

    void OnStart() override;
    void OnFrame() override;

private:
    void OnCreate() override;
    void OnDestroy() override;
    void LinkCommands();
    void Place(const COneFighterInfo& fighter, bool replayed);
    void ShowCountDown();
    void HideAllOtherUI();

    void GetNextChooseFighter();
    void PlaceChoosePanel();  // around the unit that chooses
    void RefreshCommands();
    void OnCommand(E_FightChoose command);
    void DoEscape();
    void RepeatLastCommand();
    void CancelCurrentChoose();
    void AutoSetSkill();
    void AutoSetTarget(int col, int row);

    uint16_t GetCurrentChooseID() const;
    void ShowTargetArrow();
    static void ForgetItem(CFightUnit& unit);
    void HideAllYellowArrow();

    std::array<Ref<CFightUnit>, C_MaxColm * C_MaxRow> m_FightPool;  // column by column
    std::vector<Ref<CFightUnit>> m_left;                            // run away or lie where they fell
    Ref<CFightUnit> m_PlayerFighter, m_CurrentChooseFighter;
    Ref<SceneObject> m_DefaultUnit;

    Ref<SceneObject> m_FightCamera;
    Vec3 m_OriCameraPos;
    bool m_bIsReturnCamera = false;

    Ref<Label> m_LabelCountDown, m_Label_SkillName;
    Ref<SceneObject> m_CountDown, m_ChoosePanel, m_Panel_SkillInfo, m_Forbid_Item;
    Ref<SceneObject> m_Btn_CancelAutoFight, m_Btn_ExitGuest;
    Ref<CFightUnit> m_pressed;  // the target under the finger
    bool m_counting = false;    // the count-down ran in the last frame
    bool m_bIsAutoFight = false;
    Watch<uint16_t> m_body;  // of the player
};
