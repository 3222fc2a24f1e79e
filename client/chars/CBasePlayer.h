#pragma once
// A player on the map, whoever it is. The record is the model and the figure its view: what is set here shows
// as soon as there is a figure.
#include <vector>

#include "client/chars/CPlayerInfo.h"
#include "client/types/E_HumKind.h"
#include "client/types/E_Pose.h"
#include "client/types/E_TeamStatus.h"
#include "client/types/E_TrafficKind.h"
#include "client/types/E_WarType.h"
#include "client/types/TCY_Team.h"
#include "engine/core/Math.h"

class CFollowNpc;
class CH_TrafficTool;
class SceneObject;
class Sprite;

enum class E_OnState : uint8_t { None, Busy, Away, OffLine };

class CBasePlayer : public CPlayerInfo {
public:
    // --- On the map
    E_WarType War_Style() const { return m_War_Style; }
    bool Arrive = true;  // stands still
    void SetRole(Ref<CRoleAction> figure) override;
    void SetDirection(uint8_t direction) override;
    void RecShowDirection();  // takes over that of the figure

    // --- Pets, mounts and vehicles
    std::array<Ref<CFollowNpc>, 5> aryFollowNpc;  // from 1
    uint8_t FollowNpcNum = 0;
    Ref<CFollowNpc> m_cGoFightNpc;           // walks out and fights; one of them
    Ref<CFollowNpc> FHorse;                  // is ridden
    uint8_t FindOrderFNpc(int order) const;  // the place of the used pet that walks as the n-th; 0 for none
    bool isRiding() const { return static_cast<bool>(FHorse); }

    Ref<CH_TrafficTool> m_cTraffic;
    E_TrafficUse isTrafficTool() const;
    uint16_t TrafficID() const;  // the item, 0 for none
    E_TrafficWay TrafficWayKind() const;
    uint8_t m_byTraOrgIdx = 0;  // the crew of a vehicle, 0 for none
    bool m_bUseTraOrg = false;  // and it rides

    // --- A body that isn't the player's own: the look of an NPC, and what was before it
    uint16_t BodyOffId = 0;  // 0 for the own one
    uint8_t OldSex = 0, OldBodyStyle = 0;
    rPallet OldPallet{0};
    rPallet Pallet{0};  // of what is worn, or of that NPC

    // --- What the player is busy with
    bool isVender = false, isStallPet = false, isStallUtensil = false;  // keeps a stall
    std::string VenderName;
    uint8_t VenderBmpKind = 0;
    bool isDoFishing = false;
    uint8_t FishIdx = 0, FishKind = 0;
    bool isDoBathinHome = false, isDoBathSpring = false, isSpringGround = false;
    bool UsedPiano = false, UseOctopus = false;
    bool m_bUseHangingNet = false;
    bool Fag_UseMakeFronm = false;  // makes something, by the form for it
    bool m_bisAutoGather = false;
    bool bIsBridal = false, bIsRibbon = false;  // at a wedding

    // --- In the house
    uint16_t wSportFurID = 0;  // the furniture that is trained with
    uint16_t mSitHomeIdx = 0, mUseFurIdx = 0, isBathFuridx = 0;
    uint8_t SitFurIdxPos = 0;
    std::string doorplateString;

    // --- Together with others
    E_TeamStatus m_TeamStatus{};
    TCY_Team Team;
    E_OnState OnState_Kind{};
    std::string NickName, orgName;
    int32_t GeneralID = 0;  // the chief of the guild
    std::string ArmyGroupName;
    int32_t EnsignIndex = 0, OrgSerial = 0;
    bool FHaveArmyGroup = false;
    double JoinOrganTime = 0;  // a day count

    // --- What equipment adds
    int32_t EAtkEx = 0, EDefEx = 0, ESpdEx = 0, EMAtkEx = 0, EMDefEx = 0, EMHpEx = 0, EMSpEx = 0;

    uint8_t VIPLevel = 0, ShowVIPLight = 0, m_VIPLightLevel = 0;
    uint8_t SportExp = 0;
    uint8_t PotentialEnergy = 0;
    bool HasGasCan = false, HasSmallGasCan = false;
    uint16_t GasCount = 0;
    uint8_t SmallGasCount = 0;

    // --- Fights
    int32_t m_iPkRankToday = 0, m_uPKWinNum_Total = 0;
    uint16_t m_uPKVictoryCount = 0;
    int32_t m_iCooperateFightIdx = 0;
    uint8_t m_byCooperateStatus = 0, m_byFightCount = 0;
    bool m_bCooperateFightAssignNpc = false;
    uint8_t m_byWaittingFight = 0;  // for the battle of guilds

    // --- Of persons that are copied for a scene
    bool Used = false;
    E_HumKind Hum_Kind{};
    uint16_t FromDBID = 0, BodyHeight = 0, WeaponID = 0, FlyHight = 0, HPHeight = 0, FlowerID = 0;
    uint8_t DBKind = 0;
    int32_t MasterID = 0;

    void CopyFromBase(Ref<CPlayerInfo> cFrom);

protected:
    void OnDestroy() override;

    E_WarType m_War_Style{};
};
