#pragma once
// One scene as the event archive stores it: its people, doors, zones, goods, events and menus. SceneEvents.h
// has what the game makes of them; docs/events.md describes the file.
#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "client/base/types/TPoint.h"

// Records by the slot number through which others name them, from 1.
template <class T>
using Slots = std::map<uint16_t, T>;

// Bits of TEveData::OccurType: what starts an event.
enum class E_SEveOccur : uint8_t { MouseClick = 1, PlayerTouch = 2, PlayerInRange = 4, SerTraceOccur = 8 };
// Bits of TEveVender::BaseDefine.
enum class E_SNpcBase : uint8_t { bAppear = 1, bGrowAble = 2, bEnable = 4, Default = 5 };
// Bits of TRe_Npc::BuyKind.
enum class E_SNpcBuyKind : uint8_t { aWeapon = 1, aItem = 2 };

// What all things that have a place in a scene share.
struct TEveVender {
    std::string Name;
    uint8_t BaseDefine = static_cast<uint8_t>(E_SNpcBase::Default);
    int32_t Left = 0, Top = 0;                    // pixels; for doors and mines cells of 20 pixels, from 1
    std::vector<uint8_t> EveNoAry, LeadEveNoAry;  // slots of its events
    uint8_t SignIcon = 0;                         // its sign on the small map
};

// A path along which an event can send an NPC: Position[1] to Position[PosNum].
struct rd_ReParaNode {
    uint8_t No = 0;
    bool Used = false;
    uint8_t Speed = 0, PosNum = 0;
    std::array<TPoint, 11> Position{};
};

// A point of the way that an NPC walks by itself, and the milliseconds for which it rests there.
struct FMotionNode {
    TPoint At;
    int32_t Wait = 0;
};

struct TRe_Npc : TEveVender {
    enum Moves : uint8_t { Stands = 1, WalksNodes, Wanders, Pursues, WalksAndPursues };
    int32_t ID = 0;  // in the table of NPCs
    uint8_t Dir = 5, MoveMode = Stands, GoBackMode = 1;
    std::vector<FMotionNode> NodeAry;
    uint8_t MoveSpeed = 2, TraceMode = 1;
    int32_t TraceRangeW = 0, TraceRangeH = 0;
    uint16_t TraceGapTime = 10;
    uint8_t BuyKind = 0;
    std::vector<rd_ReParaNode> ParaNodeAry;
    uint16_t AssignPose = 0, AssignStep = 255;
    int32_t BaseOffSetY = 0;
};

struct TRE_Zone : TEveVender {
    int32_t Right = 0, Bottom = 0;  // its last column and row
};
struct TRE_Door : TRE_Zone {
    uint8_t SignType = 3;
    int32_t SignX = 0, SignY = 0;
};
// A zone in which an event happens by chance.
struct TRE_Mine : TRE_Zone {
    uint8_t MineSize_Type = 1, OccurPercent = 33;
};

struct TRE_Goods : TEveVender {
    int32_t ID = 0;  // the item
    uint16_t RebornTime = 0;
    bool bEnableEve = false;
    int32_t BaseOffSetY = 0;
};

// A condition or a result in its stored codes.
struct rdCdn {
    uint8_t No = 0, ParaMain = 0;
    uint16_t ParaKind = 0, ParaStyle = 0, ParaType = 0;
    uint8_t ParaOpt = 0;
    int32_t ParaVal = 0;
    // Of a condition: how many must hold together, from this one on; 0 when it belongs to those above. Of a
    // result: its result group.
    uint8_t GroupNum = 0;
    int32_t ParaClass1 = 0, ParaClass2 = 0;
};
using rdResult = rdCdn;

struct TCdnData {
    rdCdn Data;
    std::vector<rdResult> ResultAry;
};
struct TEveData {
    uint8_t OccurType = 0;
    std::string Name;
    std::vector<TCdnData> CdnAry;
};

// Results of which chance picks some.
struct TGroupItem {
    uint16_t No = 0;
    uint8_t Percent = 0;
};
struct TGroup {
    uint8_t Group_Mode = 1;
    uint16_t EveNo = 0;
    uint8_t CdnNo = 0, Percent = 0;
    std::vector<TGroupItem> GroupItemAry;
};

// A place in another scene to which an event sends the player.
struct TConvey {
    std::string Name;
    uint16_t DestNo = 0;
    int32_t AppearX = 0, AppearY = 0;
    uint8_t AppearDir = 5;
    uint16_t LinkNum = 0;
};

// A menu and its lines.
struct rdItrSubItem {
    uint8_t No = 0;
    uint16_t DbNo = 0;
    uint8_t DbKind = 0, Kind = 0;
};
struct TInteract {
    std::string Name;
    uint8_t FormKind = 1;
    uint16_t LinkNum = 0;
    std::vector<rdItrSubItem> SubItemAry;
};

struct rdBattleMember {
    uint16_t ID = 0;
    uint8_t Idx = 0;  // its cell
};
struct TBattle : TEveVender {
    uint8_t MusicType = 1;
    uint16_t LinkNum = 0;
    bool bCantJoin = false, bCantWin = false;
    std::vector<rdBattleMember> LeftMembers, RightMembers;
};

struct TRE_Scene {
    static constexpr uint16_t kVersion = 112;
    uint16_t MapNo = 0, VerEveFmt = kVersion;
    Slots<TRe_Npc> NpcAry;
    Slots<TRE_Door> DoorAry;
    Slots<TRE_Mine> MineAry;
    Slots<TRE_Goods> GoodsAry;
    Slots<TEveData> EveAry, LeadEveAry;
    Slots<TGroup> GrpAry, LeadGrpAry;
    Slots<TConvey> CvyAry;
    Slots<TInteract> ItrAry;
    Slots<TBattle> BattleAry;
};
