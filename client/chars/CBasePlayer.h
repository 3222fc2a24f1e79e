#pragma once
// A player on the map, whoever it is. The record is the model and the figure its view: what is set here shows
// as soon as there is a figure.
#include <vector>

#include "client/actions/FollowTrail.h"
#include "client/base/types/E_HumKind.h"
#include "client/base/types/E_Pose.h"
#include "client/base/types/E_TeamStatus.h"
#include "client/base/types/E_TrafficKind.h"
#include "client/base/types/TCY_Team.h"
#include "client/base/types/TPoint.h"
#include "client/chars/CPlayerInfo.h"
#include "client/chars/SceneStates.h"
#include "client/chars/rAttr.h"

class CFollowNpc;
class CH_TrafficTool;
class Cplayer;
enum class E_AttrKind : uint8_t;
struct ThingState;
struct rEquipBuf;

enum class E_OnState : uint8_t { None, Busy, Away, OffLine };

class CBasePlayer : public CPlayerInfo, public rAttr, public SceneStates {
public:
    // --- The figure. Without one, its pose and place are only remembered.
    void SetRole(Ref<CRoleAction> figure) override;
    void ShowFigure();  // gives it the look, the name, and all that the player is busy with
    E_Pose Pose_Kind() const;
    void SetPose_Kind(E_Pose ePose);    // as far as a changed body can
    void SetPoseCode(uint8_t byRj);     // as the server tells it
    E_Pose PoseToShow = E_Pose::Stand;  // of the next figure, which looks where this one did
    void SetDirection(uint8_t direction) override;
    void Direction2(Vec2 target);  // turns to a place of the map
    void TurnToSea();              // who fishes; the same way for everybody who sees it, whenever they came
    void RecShowDirection();       // takes over that of the figure
    // Places on the map, where y counts down from 0 at its upper edge; its sign doesn't matter.
    Vec2 LocalPos() const;
    float MapX() const;  // of the figure; gRoleConst::C_NotInUsePos without one
    float MapY() const;
    // Puts the figure there. With `bWalk` it also takes a step on the spot, of which the server hears.
    void SetMapXY(TPoint tXY, bool bWalk = false);
    float Speed() const;
    void SetSpeed(float speed);
    bool IsInSceneOf(const CPlayerInfo& other) const;  // and on the same floor
    void C_GSSendChangePose(uint8_t byRj);             // tells the server, if it is the own player

    E_WarType War_Style() const { return m_War_Style; }
    void SetWar_Style(E_WarType style);
    bool IsInFight() const;               // and doesn't only watch
    void RefreshFightSmoke();             // who fights is a cloud on the map, without pet and mount
    Ref<SceneObject> m_NoRoleFightSmoke;  // the cloud of a player without a figure
    // In a fight, and not just as its guest.
    bool IsFighter() const {
        return m_War_Style != E_WarType::War_None && m_War_Style != E_WarType::War_Guest;
    }
    bool Arrive() const;  // stands still

    virtual void DoUpdate(Ref<Cplayer> MainPPL);  // once a frame, with the local player
    void OnClickPlayer();                         // the figure was tapped

    // What the floating name of a team member without a figure follows.
    Ref<SceneObject> FollowNameObj() const { return m_FollowThisObj; }
    void SetFollowNameObj(Ref<SceneObject> leader);

    // --- Pets, mounts and vehicles
    std::array<Ref<CFollowNpc>, 5> aryFollowNpc;  // from 1
    uint8_t FollowNpcNum = 0;
    Ref<CFollowNpc> m_cGoFightNpc;  // walks out and fights; one of them
    Ref<CFollowNpc> FHorse;         // is ridden
    bool isRiding() const { return static_cast<bool>(FHorse); }
    bool IsMount(const CFollowNpc& pet) const;  // also while its rider is off it for a fight or a bath
    // Followers.cpp. What isn't found is empty, or the place 0.
    Ref<CFollowNpc> GetFollowNpc(int byIdx) const;
    Ref<CFollowNpc> FindIDFNpc(int npc) const { return GetFollowNpc(GetFNPCIdx(npc)); }
    bool IsFNpcExists(int npc) const { return GetFNPCIdx(npc) != 0; }
    uint8_t GetFNPCIdx(int npc) const;
    uint8_t FindOrderFNpc(int order) const;  // the one that walks as the n-th
    uint8_t FindEmptyFNpc() const;
    Ref<CFollowNpc> AddFollowNpc(int npc);  // empty when it is there already, or there is no room
    Ref<CFollowNpc> AddFollowNpcFIdx(int byIndex, int npc);
    void DelFollowNpcFIdx(int byIdx);  // and tells the own player
    void DelOneFollowNpc(int byIdx);   // silently
    void SetGoFightNpc(int npc);       // 0 for none
    TPoint DisGoFightNpc();            // walks back; answers from where
    void DelGoFightNpc();              // is gone at once
    void MountHorse(int npc, uint8_t byIdx, uint16_t wPetModelingID);
    void DisMountHorse();
    void SetFNpcUnVisible();     // hides all but those that should be seen
    void RefreshFollowTarget();  // whom it walks behind, in a team or a crew

    void RememberRide();  // gets off, until the fight or the bath is over

    Ref<CH_TrafficTool> m_cTraffic;
    E_TrafficUse isTrafficTool() const;
    uint16_t TrafficID() const;  // the item, 0 for none
    E_TrafficWay TrafficWayKind() const;
    uint8_t m_byTraOrgIdx = 0;  // the crew of a vehicle, 0 for none
    bool m_bUseTraOrg = false;  // and it rides

    // --- A body that isn't the player's own: the look of an NPC. Sex is 0 meanwhile; faces, skills and
    // clothes go by the own one.
    uint16_t BodyOffId = 0;  // 0 for the own one
    uint8_t OldSex = 0, OldBodyStyle = 0;
    rPallet OldPallet{0};
    uint8_t OwnSex() const { return BodyOffId ? OldSex : Sex; }
    uint8_t& OwnSex() { return BodyOffId ? OldSex : Sex; }
    uint8_t OwnBodyStyle() const { return BodyOffId ? OldBodyStyle : BodyStyle; }
    const rPallet& OwnPallet() const { return BodyOffId ? OldPallet : PlayerPallet; }
    rPallet Pallet{0};  // of what is worn, or of that NPC
    void ChangeBody(uint16_t npc);
    void DoRefreshBodyOff();  // shows the one that holds, with what is worn

    // --- What the player is busy with
    void SetVender(GivenName name, uint8_t byVenderBmpKind);
    void UnSetVender();
    bool isSpringGround = false;
    bool Fag_UseMakeFronm = false;  // makes something, by the form for it
    void SetAutoGather(bool bVal);
    bool bIsRibbon = false;  // at a wedding
    bool DoLoveBath() const { return m_bDoLoveBath; }
    void SetDoLoveBath(bool bathes);  // the pet waits elsewhere
    bool m_IsShowHum = false;         // has been on this map for a moment; the steps of NPCs are heard

    // --- In the house
    void SetUseFurIdx(uint16_t furniture);
    void SetSitHomeIdx(uint16_t furniture);
    // HomeSeats.cpp. Only the local player tells the server that he gets up.
    bool sitInHome(uint16_t aIdx, uint8_t aPos);
    void UnsitInHome();
    void ForgetSeat();  // silently
    void DoBathinHome(uint16_t aidx, uint8_t aSign, int32_t aLeader);
    void UnDoBathInHome();
    void ForgetBath();
    void CheckDoBathSpring();  // once a frame: whether it stands in a hot spring
    void UnDobathSpring();
    void SetMakeNPC(int npc);  // that pet sits down to make something
    GivenName doorplateString;

    // --- Together with others
    E_TeamStatus m_TeamStatus{};
    void SetTeamStatus(E_TeamStatus status);  // who leaves a team has his pet again
    TCY_Team Team;
    E_OnState OnState_Kind{};
    GivenName NickName, orgName;
    int32_t GeneralID = 0;  // the chief of the guild
    GivenName ArmyGroupName;
    int32_t OrgSerial = 0;
    bool FHaveArmyGroup = false;
    double JoinOrganTime = 0;  // a day count

    // --- What is worn. `bShowAtt` tells the player what it has changed.
    virtual void FitEquip(int wItemID, const ThingState& state, bool bShowAtt);
    void SetEquip(int iIdx, const rEquipBuf& rEquip, bool bShowAtt);
    void ShowFitEquipInfo(int item, E_EquipState state) const;
    bool IsEquipedShowBodyCape() const;

    virtual void SetAttr(E_AttrKind Attr_Kind, int Num, int Attr_Param);

    uint8_t VIPLevel = 0, ShowVIPLight = 0, m_VIPLightLevel = 0;
    void SetVIPLightLevel(uint8_t byVIPLevel);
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
    void ClearCooperateInfo();
    void ShowCooperateMark();  // while he waits in such a team
    bool m_bCooperateFightAssignNpc = false;
    uint8_t m_byWaittingFight = 0;  // for the battle of guilds
    void SetWaittingFight(uint8_t waits);

    // --- Of persons that are copied for a scene
    bool Used = false;
    E_HumKind Hum_Kind{};
    uint8_t DBKind = 0;
    int32_t MasterID = 0;

    void CopyHuman(Ref<CBasePlayer> Hum);       // who it is and looks like
    void CopyFromBase(Ref<CPlayerInfo> cFrom);  // with its place and values

protected:
    void OnDestroy() override;

    Ref<SceneObject> m_FollowThisObj;
    FollowTrail FollowNamePos;

private:
    bool WalksAlone() const;  // in no fight, team, crew, vehicle or bath for two; only then a pet walks along
    void ShowGoFightNpc(bool shown);
    void GetOn();
    void RideAgain();
    void ShowStall();
    void UpdateSmokeMarker();

    Ref<CFollowNpc> m_restingHorse;  // waits for the end of the fight or the bath
};
