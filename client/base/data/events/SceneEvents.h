#pragma once
// The people, doors, zones, menus and events of one scene as the game uses them. Places are map pixels, with
// y growing downwards.
#include "client/base/data/events/EventCodes.h"
#include "client/base/data/events/SceneRecords.h"

struct FRoleStatus {
    bool ToHide = false, ToVisible = false, ToGrow = false, ToLie = false;
};

// An NPC of the scene.
struct TRole {
    enum Motion : uint8_t { Stands = 1, Wanders = 3, WalksNodes, Pursues, WalksAndPursues };
    enum Back : uint8_t { Stays = 1, BackAndForth, InALoop };

    uint8_t NO = 0;
    uint16_t NPCID = 0;
    std::vector<uint8_t> EventNo, LeadEveNoAry;  // slots of its events
    std::vector<uint8_t> SaleKind;               // the kinds of items that it buys
    int32_t RoleBasisX = 0, RoleBasisY = 0;
    TPoint RoleGrid;  // the first of the 3 × 4 cells that it covers, from 1
    FRoleStatus RoleStatus;
    uint8_t BeginningDirection = 0;  // E_Face

    uint8_t MotionType = 0, MotionBack = 0, MotionSpeedLevel = 0, TraceSpeedLevel = 0;
    uint16_t MotionSuspendMs = 0;
    // The start and the nodes behind it. Of one who wanders: the corner and the size of the box.
    std::vector<FMotionNode> MotionNode;
    uint16_t NPCTraceRadiusW = 0, NPCTraceRadiusH = 0;
    Slots<rd_ReParaNode> ParaNodeAry;  // those in use

    uint16_t AssignPose = 0, AssignStep = 0;
    int32_t BaseOffSetY = 0;
    uint8_t SignIcon = 0;

    bool IsMonsterNpc() const { return NPCTraceRadiusW && NPCTraceRadiusH; }  // the server walks it
};

struct TZone {
    std::vector<uint8_t> EventNo;
    int32_t DoorGridX = 0, DoorGridY = 0, DoorGridWidth = 0, DoorGridHeight = 0;
    uint8_t SignIcon = 0;

    bool Contains(Vec2 place) const;
    TPoint Middle() const { return {DoorGridX + DoorGridWidth / 2, DoorGridY + DoorGridHeight / 2}; }
};

// The picture that marks a door.
struct FImgInfo {
    uint8_t ImgKind = 0;  // 0 for none, 1 large, 2 small
    int32_t PosX = 0, PosY = 0;

    TPoint FDrawWidthHeight() const;
    int DrawOffsetX() const { return FDrawWidthHeight().x >> 1; }
    int DrawOffsetY() const { return FDrawWidthHeight().y >> 2; }
};

struct TDoor : TZone {
    FImgInfo DoorImg;
};
struct TMine : TZone {
    uint8_t SizeKind = 0, OccurPercent = 0;
};

// A menu and its lines.
struct TSection {
    uint16_t DBNo = 0;
    uint8_t DBStyle = 0, ObjStyle = 0;  // EveConst::DBStyle, EveConst::ItrSub
};
struct TSurface {
    enum Mode : uint8_t { Box, EquipStore, ThingStore = 3 };
    std::vector<TSection> Sentence;
    uint16_t LinkNum = 0;
    uint8_t ListHeadPos = 0, ListItemNum = 0;  // the first choice, from 1, and how many there are
    uint8_t ListActMode = Box;
};

struct TGoods {
    uint16_t DBID = 0;  // the item
    int32_t PosX = 0, PosY = 0;
    uint16_t HideTime = 0;  // seconds until it is back
    int32_t BaseOffSetY = 0;
    uint8_t SignIcon = 0;
};

struct TEnemy {
    uint16_t NPCID = 0;
    uint8_t LocationPos = 0;
};
struct TFight {
    uint8_t BKMusic = 0;
    bool bCantJoin = false;
    std::vector<TEnemy> EnemyArray, EnemyRightArray;
};

struct TResultGroup {
    uint16_t EventNO = 0;
    uint8_t ConditionNo = 0, UseMode = 0;
    std::vector<uint8_t> MemberNo, ProbabilityRate;
};

// Where an event sends the player.
struct FC_TransScene {
    uint16_t EveFileName = 0;  // the scene
    int32_t PlayerAppearX = 0, PlayerAppearY = 0;
    uint8_t Direction = 4;  // E_Face
    uint16_t LinkCount = 0;
};

struct SceneEvents {
    // By the index that messages name: from 1, without gaps.
    std::vector<TRole> NPCArray{1};
    Slots<TEvent> NPCEventArray, LeadEveAry;
    Slots<TDoor> DoorArray;
    Slots<TMine> MineArray;
    Slots<TSurface> SurfaceArray;
    Slots<TGoods> GoodsArray;
    Slots<TFight> FightArray;
    Slots<TResultGroup> RGroupArray, LeadGroupAry;
    Slots<FC_TransScene> SceneInfoArray;

    // A record with a value that doesn't fit is logged and costs only itself.
    static SceneEvents From(const TRE_Scene& scene, const EveUtilityFuncs::IsBitMark& isBitMark);

    int NPCCount() const { return static_cast<int>(NPCArray.size()) - 1; }
    const TRole* Role(int index) const;  // null when there is none
    // Whether one of the events in these slots is started in that way.
    bool Happens(const std::vector<uint8_t>& slots, bool FEventHappenState::* how) const;
};

namespace EveUtilityFuncs {

// False when a value doesn't fit its field; what was converted up to there stays.
bool TransNewNpcToOld(uint16_t slot, const TRe_Npc& source, TRole& role);

// Between pixels and the cells of a grid, which count from 1.
inline constexpr int kCell = 20;
TPoint PtTransGrid(TPoint point, int gridW = kCell, int gridH = kCell);
TPoint GridTransPt(TPoint cell, int gridW = kCell, int gridH = kCell);

}  // namespace EveUtilityFuncs
