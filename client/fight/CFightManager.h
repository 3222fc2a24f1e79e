#pragma once
// One fight of the player, from the list of fighters until the map shows again. The field lies far above the
// map in the same scene, with a camera of its own. This class keeps the fighters' records and the course of
// the fight; the fight screen (CFightUI) keeps the units that show them.
//
// CFightManager.cpp has the course, FightMessages.cpp what the server says, FightCommands.cpp what we send.
#include <array>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "client/base/app/CBaseManage.h"
#include "client/base/net/MessageTable.h"
#include "client/base/types/E_FWSType.h"
#include "client/base/types/E_WarType.h"
#include "client/events/EventTurn.h"
#include "client/fight/FightTypes.h"
#include "client/items/SlotLock.h"
#include "engine/core/OrderedMap.h"

class COneFighterInfo;
class TBaseNpc;
enum class E_HumKind : uint8_t;

class CFightManager final : public CBaseManage {
public:
    static constexpr float C_FightAddPos = 50000;  // how far above the map
    static constexpr int C_CountDownConst = 30;    // seconds to choose commands
    enum Result : uint8_t { kUndecided, kWon, kLost };

    // --- The state of the fight
    E_WarType PlayerWarType() const;  // War_None outside fights
    void SetPlayerWarType(E_WarType type);
    E_FWSType FFWarType() const { return m_eFieldWarType; }
    void SetFFWarType(E_FWSType type);
    uint8_t FightResult() const { return m_byFightResult; }
    uint16_t CurrentSceneID() const { return m_CurrentFightSceneID; }  // of the background
    bool IsOpen() const { return static_cast<bool>(m_FightUI); }       // the field shows
    float CountDownTime() const { return m_fCountDownTime; }
    void ChooseOver() { m_fCountDownTime = 0; }
    // The player's part is over: the map comes back with the last action, or after three seconds.
    bool IsRevFightResult() const { return m_bIsRevFightResult; }
    void SetIsRevFightResult(bool over) { m_bIsRevFightResult = over; }
    void Return();       // to the map, now
    bool RequestQuit();  // the back key; false outside fights

    void AddSkillCount() { ++m_iSkillCount; }  // an action begins
    void RevSkillEnd();                        // and ends, and with it perhaps the fight
    int SkillCount() const { return m_iSkillCount; }

    // --- The fighters; empty or 0 where there is none
    Ref<COneFighterInfo> GetFighterInfo(uint8_t col, uint8_t row) const;
    Ref<COneFighterInfo> GetPlayerFighterInfo(int PID) const;     // of a character
    Ref<COneFighterInfo> GetFNPCFighterInfo(int masterID) const;  // of somebody's pet
    Ref<COneFighterInfo> PlayerFighter() const { return m_PlayerFighter; }
    E_HumKind GetFighterHumKind(uint8_t col, uint8_t row) const;
    int GetFighterAttr(uint8_t col, uint8_t row, E_AttrKind kind) const;
    // Life, spirit and their most. A `change` flies up as a number.
    void SetFighterAttr(uint8_t col, uint8_t row, E_AttrKind kind, int value, int change);
    void AddFighterAttr(FightCell cell, E_AttrKind kind, int64_t change);
    uint16_t GetFNPCFighterWeapon(uint8_t col, uint8_t row) const;

    void SetFightNPC();  // gives each record its unit, in replays too
    // The only way off the field, for record, unit and panel:
    // who stands runs away, who has fallen stays there.
    void TakeOff(FightCell cell);
    void ClearOneFighter(uint8_t col, uint8_t row);  // the same, but it is gone at once
    void ChangePos(FightCell from, FightCell to);    // changes places with whoever stands there
    void PlayerExitFight(int PID);                   // runs away with the pet
    void RefreshEquip(int owner, bool isPet);        // also after a change of the whole body

    // --- Commands. Skill 0 is the plain attack with what the fighter holds.
    void SendAttack(uint8_t col, uint8_t row, uint8_t targetCol, uint8_t targetRow, uint16_t skill);
    void SendUseItem(uint8_t col, uint8_t row, uint8_t targetCol, uint8_t targetRow, int itemSlot, int itemID,
                     uint8_t source);
    static void SendFightFlee();            // stops watching
    void SetConItem(int itemID, int slot);  // chooses an item of the bag, or says why not

    // Some skills use up an item: its place in the bag, and the text for one that is missing, else 0.
    static uint8_t GetSkillItemIdx(uint16_t skill);
    static int MissingSkillItemText(uint16_t skill);

    // The three skills that were used last, from 1.
    uint16_t GetMemSkill(int place) const;
    uint16_t GetFNPCMemSkill(uint16_t npcID, int place) const;
    uint16_t GetAutoSkill(uint8_t col, uint8_t row) const;

    // --- Messages and replays
    static MessageRows Rows();
    // Plays a message of a recording: as the live one, but nothing outside the field changes.
    void PlayRecorded(PacketReader& in);

    void LogOutClear();
    void ResetOnLogout() override { LogOutClear(); }
    void OnFrame() override;

private:
    using Skills = std::array<uint16_t, 3>;
    struct Before {  // the fight
        int32_t exp = -1, faith = -1;
    };
    // Unseen is a fight whose templates are missing; Returned lasts until the after-fight work is done.
    enum class Phase { Idle, Shown, Unseen, Returned };
    struct Handler;
    bool Runs() const { return m_phase == Phase::Shown || m_phase == Phase::Unseen; }
    static std::span<const Handler> Handlers();

    void OnDestroy() override;
    void OpenFightScene();
    void ExitFightDo();
    void AfterOwnFight();
    void ResetFight();
    void ForgetLooks();
    void DelObjAbout();
    void GoOnAgainstBoss();  // fights that follow each other are fought by themselves
    bool MakeScreen();
    void ShowMap(bool shown);
    void LogPreFightInfo();
    void ShowRoleExp();
    void AddFighter(Ref<COneFighterInfo> fighter);
    void ShowLooksOf(int id);
    void EndOwnPart();
    void EndLastFight();
    void Receive(const Handler& handler, PacketReader& in);

    void RevFightOver(PacketReader& in);
    void RevExitFight(PacketReader& in);
    void RevInitialPKPlayers(PacketReader& in);
    void RevSupportRoleInfo(PacketReader& in);
    void RevFightFieldWarType(PacketReader& in);
    void RevTeamPkEscape(PacketReader& in);
    void RevFightResult(PacketReader& in);
    void RevFightNPCInfo(PacketReader& in);
    int ReadLooks(PacketReader& in);
    void RevPartnerLooks(PacketReader& in);
    static std::optional<PacketText> PartnerLooks();
    void RevFightInfo(PacketReader& in);
    void RevDPKEquip(PacketReader& in);
    void RevChangeEquip(PacketReader& in);
    void RevBodyOff(PacketReader& in);
    void RevRecordFightReviewData(PacketReader& in);
    void RevAttackSkill(PacketReader& in);
    void RevSpecEffect(PacketReader& in);
    void RevCounterAtr(PacketReader& in);
    void RevChangeAttrib(PacketReader& in);
    void SetCountDown(PacketReader& in);
    void RevNewRoundWorldBossDmg(PacketReader& in);
    void RevSetCantMoveVariable(PacketReader& in);
    void RevRestoreStatus(PacketReader& in);
    void RevFlyOut(PacketReader& in);
    void RevActSetOK(PacketReader& in);
    void RevHelpMsg(PacketReader& in);
    void RevChgColmRow(PacketReader& in);
    void RevCommonSkill(PacketReader& in);
    void StartAction(FightCell actor, uint16_t skill, const std::vector<TOneTargetInfo>& targets);

    uint16_t PlayerSkill(uint16_t skill);
    std::optional<uint16_t> PetSkill(const COneFighterInfo& pet, uint16_t skill);
    static void UpdateMemSkills(uint16_t skill, Skills& list);

    Ref<SceneObject> m_FightCamera, m_FightUI, m_FightStatusUI;
    OrderedMap<int, Ref<COneFighterInfo>> m_FigherInfoPool;  // by the key of the cell
    std::vector<Ref<COneFighterInfo>> m_left;                // have left the field, and end with the fight
    std::map<int, uint16_t> m_FigherWeaponIDList;            // by the key of the cell
    Ref<COneFighterInfo> m_PlayerFighter, m_FollowFighter;

    Phase m_phase = Phase::Idle;
    E_FWSType m_eFieldWarType{};
    uint8_t m_byFightResult = kUndecided;
    uint16_t m_CurrentFightSceneID = 59081;
    float m_fCountDownTime = 0, m_fWaitEndTime = 0;
    int m_iSkillCount = 0;  // actions that play
    bool m_bIsRevFightResult = false;
    bool m_isOwn = false;         // the player himself fights: no replay, and nobody whom he watches
    bool m_reviewing = false;     // the message at hand comes from a recording
    uint16_t m_wRoundCount2 = 0;  // of a replay

    // For after the fight.
    std::array<Before, 5> m_before;  // the player, then the pets
    std::string m_strOriBGM;
    EventTurn m_turn;
    bool m_bIsOpenPkUI = false;

    std::vector<SlotLock> m_lastPieces;  // which this round's commands use up

    Skills m_MemPlayerSkill{};
    std::map<uint16_t, Skills> m_MemFNpcSkill;

    std::vector<int> m_helpLines;  // in the dialogue box
    Ref<TBaseNpc> TempTalkNpc;
};
