#pragma once
// A pet that follows a player: its attributes, skills and equipment,
// and how it walks behind its master or carries him.
#include <array>
#include <vector>

#include "client/actions/FollowTrail.h"
#include "client/base/net/PendingRequest.h"
#include "client/base/types/E_AttrKind.h"
#include "client/base/types/E_CareerType.h"
#include "client/base/types/FNpcRdBuf.h"
#include "client/base/types/TPoint.h"
#include "client/base/ui/Watch.h"
#include "client/chars/TBaseNpc.h"
#include "client/chars/rAttr.h"

class CBasePlayer;
class CBaseThing;
class CRoleAction;
class TEquip;
struct ThingState;

enum class E_ExtraPetState { None, HouseWork, Express, SearchItem, BeSelling, BeRiding };
enum class E_FollowNpcType : uint8_t { Follow, None, Eve };

class CFollowNpc final : public TBaseNpc, public rAttr {
public:
    uint8_t m_byIndex = 0;               // its place with its master, from 1
    uint8_t PosOrder = 0;                // and in the line in which they walk; requests name it by this one
    bool isStall = false;                // for sale
    E_ExtraPetState ExtraState() const;  // what an own pet is busy with; that of others isn't known
    // Its release: a second one would take along the pet that has its place by then.
    PendingRequest Leaves{kRefusalText};

    Ref<CBasePlayer> MyMaster() const { return m_cMaster; }
    int MasterID() const;
    // Made for a master, with its place there and the place in the line.
    void DoFNpcInit(uint8_t byIdx, Ref<CBasePlayer> cMaster, uint8_t byFollowNpcNum);
    void SetName(GivenName name);
    void SetLook(int npc, uint16_t modeling);  // reads the table again if either is new, and keeps the name

    // --- Attributes
    uint8_t Element = 0;  // E_ElementType
    E_CareerType Job{};
    uint8_t Lv = 0, Degree = 0;
    int32_t Exp = 0, HP = 0, SP = 0, m_iMaxHP = 0, m_iMaxSP = 0;
    uint16_t Int = 0, Stg = 0, Con = 0, Agi = 0, Wis = 0;
    uint8_t Die = 0, Faith = 0, SublimeCount = 0, SportExp = 0, PotentialEnergy = 0;
    E_FollowNpcType CanGrow{};
    uint16_t SkillPot = 0;
    uint16_t Atk = 0, Def = 0, MAtk = 0, MDef = 0, Spd = 0;  // as last said by the server, or computed

    int TrueLv() const;  // with the rebirths
    int GetAttr(E_AttrKind kind) const;
    void SetAttr(E_AttrKind kind, int Num, int iAttrParam);  // the parameter names a skill
    void SetFNpcParam();  // those of a pet that has just joined, from the table
    void
    SetFNpcCalParam();  // computes what follows from the others; after growth, career or equipment changed
    void CalcMaxHpSp();

    // --- Skills and equipment
    std::array<rdSkillInfo, 4> Skills{};  // from 1
    std::array<Ref<TEquip>, 7> Equips;    // by gRoleConst::EquipSlot
    std::vector<int> EquipSkillIDList;    // the slots whose item brings a skill

    bool HaveExtraSkill(int skill) const;  // by what it wears
    uint8_t GetSkillLv(int skill) const;
    // Puts an item into the slot for its kind. Only a weapon redraws the figure, unless that is forced.
    void FitEquip_FNpc(int wItemID, const ThingState& state, bool bForceUpdate = false);
    void FitEquip_FNpc(Ref<CBaseThing> cBaseThing);
    void UnFitEquip_FNpc(int byEquIdx);
    void AddEquipSkill(int iFitType);
    void ShowFitEquipInfo(int item, E_EquipState state) const;  // against CHumManage::TempAttr

    // --- On the map (CFollowNpcWalk.cpp)
    bool Visible() const { return m_bVisible; }
    void SetVisible(bool visible);
    void DoUpdate();            // once a frame, for the one that follows and the one that is ridden
    void DropFigure();          // while it is visible, it gets a new one beside its master's next
    void WalkOutMasterBack();   // from behind its master to his side
    TPoint WalkBackToMaster();  // and is gone there; answers where it sets out
    void ClearFollowTargetPos() { m_FollowTargetPos.Clear(); }
    Vec2 GetFNpcPos() const;              // 0,0 without a figure
    void DoChangeVisible(bool bVisible);  // the figure stays, but can't be seen
    Ref<CBasePlayer> CurrRidingMaster() const { return m_cBeRidingBy; }
    void SetCurrRidingMaster(Ref<CBasePlayer> rider);

private:
    void OnCreate() override;
    void OnDestroy() override;
    void ChangeFaith(uint8_t faith);
    void CheckAndCreateShowObj();
    void GoToMaster();
    void JoinMaster();
    void ShowWeapon();
    void OnSetRidingBy();
    void BeforeDisRidingBy();
    void FollowRider();
    void AdjRidingMasterHeight(E_Pose pose);

    Ref<CBasePlayer> m_cMaster, m_cBeRidingBy;
    bool m_bVisible = false;
    float m_fWaitGoToMaster = 0;  // seconds until a new figure shows itself
    Watch<Ref<CNpcAction>, bool> m_joined;
    FollowTrail m_FollowTargetPos;

    Ref<CRoleAction> m_carried;  // the rider's figure
    Vec2 m_seat;                 // by which its body is moved
    Watch<int, E_Pose, bool> m_seatedFor;
    bool m_measuresSeat = false;
};
