#pragma once
// The character that is played here, QZ::InGamePlayer(): lives from the login to the logout.
#include <span>
#include <vector>

#include "client/base/types/E_AttrKind.h"
#include "client/base/types/FNpcRdBuf.h"
#include "client/base/types/TMission.h"
#include "client/chars/CBasePlayer.h"
#include "engine/core/Callback.h"

class CBankThing;
class CThing;
class PacketReader;

enum class E_AdvSettingKind { None, Player, Pet, Player_2, Pet_2 };  // whose rules of fighting

// Places for things; a list of 50 has them at 1 to 50.
using Things = std::vector<Ref<CThing>>;

class Cplayer final : public CBasePlayer {
public:
    std::string m_strAccount;
    bool IsMe(int iPID) const { return iPID == ID(); }
    static Ref<Cplayer> Instance();  // lets rows of messages say To(&Cplayer::…)
    // Called when the level, the scene, the gold or the pets of the one who is played have changed.
    static CallbackList& InfoChanged();
    void TellInfoChange() const;

    // --- Attributes (CplayerAttributes.cpp)
    int GetAttr(E_AttrKind kind) const;
    void SetAttr(E_AttrKind kind, int Num, int Attr_Param) override;  // the parameter names a skill
    int TrueLv() const;                                               // with the rebirths
    uint16_t Atk = 0, Def = 0, MAtk = 0, MDef = 0, Spd = 0;           // as the server says
    uint16_t SkillPot = 0, AttrPot = 0;                               // points to give out
    int32_t KillNum = 0;
    uint8_t Honor = 0;
    int32_t RideAtkEx = 0, RideDefEx = 0, RideMAtkEx = 0, RideMDefEx = 0, RideSpdEx = 0, RideMHpEx = 0;

    // --- Things
    Things Thing;  // the bag, 50
    std::vector<Ref<CBankThing>> BankThing;
    Things Storage50Space, StoreBoxSpace, PotionBoxSpace, MedicalBoxSpace, BookCaseSpace, BookDeskSpace,
        PledgeBoxSpace, PicnicBoxSpace, ExpBoxSpace, ExpressSpace, TradeItemOwnSpace, TradeItemOtherSpace;
    // The first place of the bag after aSeekIdx that holds the item; 0 for none.
    uint8_t FindItem(uint16_t aItemId, uint8_t aSeekIdx) const;
    int GetItemQuant(uint16_t wItemID) const;
    // What the server has decided. Slot 0 lets the bag choose; slots that it hasn't change nothing.
    void AddItem(int iId, int iQuant, const ThingState& state, uint8_t byInsPos = 0);
    void DelItem(uint16_t uItemID, int wItemQuant);
    void DelItemIdx(uint8_t byIdx, int byQuant);
    void MoveItem(uint8_t bySIdx, uint8_t byQuant, uint8_t byDIdx);
    void RevSpaceFlag(PacketReader& in);  // whether more room in bank, inn and house is paid for

    // --- Between the bag and what the player and his pets wear
    void FitEquip(int wItemID, const ThingState& state, bool bShowAtt) override;
    bool ItemIdxToEquip(uint8_t byThingIdx, uint8_t byThingInsIdx);  // the second takes what was worn
    bool UnFitEquip(uint8_t byEquIdx, uint8_t byThingIdx);
    bool ItemIdxToEquipFNpc(uint8_t byFIdx, uint8_t byThingIdx);
    bool UnFitEquipFNpc(uint8_t byFIdx, uint8_t byEquIdx, uint8_t byThingIdx);
    void RemoveEquipSkillID(int iFitType);
    // The worn place whose picture and colours it takes over; 0 for none.
    uint8_t IsChangeShow(int item) const;

    // --- Gold: what is carried, lies in the bank, was earned by the stall, and is in the deposit machine
    int32_t BankGold = 0, SaleGold = 0, ATMGold = 0;
    void SetGold(int gold) override;
    // A purse that can't hold or give as much stays as it is, and they answer false.
    bool AddGold(int iVal);
    bool DelGold(int iVal);
    bool IsOverMaxGold(int64_t iVal) const;
    bool AddBankGold(int iVal);
    bool DelBankGold(int iVal);
    bool AddSaleGold(int iVal);
    bool DelSaleGold(int iVal);
    // The machine takes and gives what it can.
    void AddATMGold(int iVal);
    void DelATMGold(int iVal);

    // --- Skills: by the Key of the skill table
    std::array<rdSkillInfo, 501> Skill{};
    std::vector<uint16_t> SkillIDList;  // in the order in which they were learned
    std::vector<int> EquipSkillIDList;  // the equipment slots whose item brings a skill
    bool HaveExtraSkill(int skill) const;
    uint8_t GetSkillLv(int skill) const;
    // Learned, or brought by equipment that isn't broken. Pet 0 stands for any of them.
    bool CheckOwnSkill(E_AdvSettingKind who, uint16_t skill, int pet, bool bShowMsg) const;

    // --- The machines that cool the house, a bit for each; looked for once
    uint8_t HaveCoolair = 0;
    bool CoolairBeCheck = false;
    void CheckCoolair(std::span<const uint16_t> furniture);

    // --- Missions
    std::array<TMission, 201> Mission{};  // from 1
    uint16_t MissionCount = 0;
    std::array<uint8_t, 501> BitMission{};              // from 1
    bool BolChgMsn = false, BolChgBitMsn = false;       // they have changed; the mission book clears these
    uint8_t GetMissionStep(uint16_t wMissionID) const;  // 0 unless it is under way
    // Each answers with the mission's slot, or with 0. A mission ends when its step is down to 0.
    int FindMission(uint16_t wMissionID) const;
    int GetMissionSpace() const;
    int AddMission(uint16_t wMissionID, uint8_t byQuant);  // throws for a step beyond 255
    int DelMission(uint16_t wMissionID, uint8_t byQuant);
    int FreeMission(uint16_t wMissionID);
    void SetBitMission(uint16_t wMissionIdx, uint8_t byVal);
    void RevAddMission(PacketReader& in);
    void RevDelMission(PacketReader& in);
    void RevFreeMission(PacketReader& in);
    void RevBitMission(PacketReader& in);
    void RevInitMission(PacketReader& in);
    void RevInitBitMission(PacketReader& in);
    bool m_bCooperateEventFightVictory = false;  // the event goes on a little later
    uint8_t IsBeQ = 0;                           // is asked a riddle

    // --- What is in force
    int32_t AttrAddPlusKind = 0;
    uint8_t isSIUse = 0, isExpDBUse = 0, GetExpPotionMul = 0;
    bool isReserveExp = false, isMercenary = false, isUseLuckyGrass = false, IsUseStopExp = false;
    uint8_t IsChangeStus = 0;  // the body is changed
    uint8_t TrainingKind = 0;
    uint16_t m_wTrainRemainTime = 0;
    int32_t m_iWoodManExpSecTime = 0;
    uint8_t m_byWoodManExpDoubleRate = 0;
    bool IsUseWoodManExpDouble() const { return m_iWoodManExpSecTime > 0; }
    std::array<int32_t, 3> EMagicBottleSaveNum{};  // 1 life, 2 spirit
    bool isUseRoomCompact = false, ExtraPayToGetBank = false, ExtraPayToGetInn = false, HasInnScene = false;
    bool isEnoughPlayTime = false;
    bool isItemDouble = false;  // the mini-games then ask for twice the room
    bool IsBeatOnSale = false;  // forging is on offer
    void RevHaveInnScene(PacketReader& in);

    // --- Automatic play
    std::array<int, 3> AutoProcCount{};  // how often each rule was followed in this fight
    void ClearAutoProcCount() { AutoProcCount = {}; }

    Ref<CFollowNpc> DeliverFNpc;  // the pet that carries a parcel to somebody

    // --- Making things in the house
    int32_t MakingThingIdx = 0;          // what is being made, 0 for nothing
    int32_t MarkHuman = 0;               // a pet does it: 1 to 4 one that follows, from 5 on one of the house
    int32_t MarkHumanID = 0;             // its NPC
    std::vector<uint8_t> MakingIdxList;  // the orders that wait, in their order
    double MakeEndTime = 0;              // World::RealTime(); 0 while nothing is made
    uint8_t UseComputer = 0;             // not 0: one order follows the other
    uint8_t HomeOpenKind = 0;            // gFurConst::HouseOpen
    bool isUseBom = false;

    // --- VIP
    uint16_t VIPItemID = 0;
    int32_t VIPLevelItemUsed = 0;
    double VIPLevelTimeCountdown = 0;  // its end, as a day count
    uint8_t GetVIPRewards = 0;

    // --- Places of the bag whose item waits for an answer
    uint8_t m_byToolGridIdx = 0, m_byToolsKind = 0;
    int32_t m_iPicnicBoxItemIdx = 0;

    // --- Where
    uint16_t BeforeSceneNum = 0;  // the scene before this one
    void SetSceneNum(uint16_t scene) override;
    void CheckSpring();  // whether this scene has a hot spring
    struct rDupStatus {
        uint8_t Status = 0;
        uint16_t Scene = 0;
    } DupStatus;  // in a dungeon
    uint16_t CampSceneNum = 0, CampItemId = 0;
    int32_t MusicCenterInfo = 0;  // what the house plays

    // --- While it stands still (CplayerPastimes.cpp)
    void DoUpdate(Ref<Cplayer> MainPPL) override;
    void ClearCDTime() { m_idleSeconds = 0; }    // after a minute without it the player sits down
    void DoFishing(uint8_t slot, uint8_t kind);  // with the rod in that place of the bag
    void UnDoFishing();
    void RevFishingBegins(PacketReader& in);  // anybody's
    void RevFishingEnds(PacketReader& in);
    int32_t AutoGatherIdx = 0;  // the NPC at which it gathers
    void DoStartAutoGather(int iMapNpcIndex);
    void DisAutoGather();
    void RevGatherers(PacketReader& in);  // who has begun, or has stopped

    // --- What other features ask
    bool Checktransceiver1() const;  // is at home, and a transceiver stands there
    // The kind of the transceiver that is worn; 0 for none.
    uint8_t Checktransceiver2() const;
    // The place of a blueprint; 0 for none.
    uint8_t FindBluePrintFromBookCase(uint16_t wID) const;
    uint8_t FindBluePrintFromBookDesk(uint16_t wID) const;
    // For each state of the guilds' battle, from 1 to 5, a bit for each chest that was taken.
    uint8_t GetMyGetStateBoxStatusList(int iIdx) const;
    void SetMyGetStateBoxStatusList(int iIdx, uint8_t byVal);
    void ClearAllStateBoxStatus() { m_GetStateBoxStatusList = {}; }
    void SendUnMarryFur();  // leaves the bath for two

    int32_t MarryId = 0;
    std::array<Ref<CPlayerInfo>, 2> showPlayerNpc;  // whom two NPCs look like

private:
    void OnCreate() override;
    void OnDestroy() override;

    void CalcMaxHp();
    void CalcMaxSp();
    void ChangeLevel(uint8_t level);
    void ChangeSkill(E_AttrKind kind, uint16_t id, int value);
    void AutoSitdownOnNoAction();
    void UpdateDoAutoGather();

    double m_idleSeconds = 0, m_gatheredAt = 0;
    std::array<uint8_t, 6> m_GetStateBoxStatusList{};
};
