#pragma once
// The conditions and results of events in the codes with which the server works and which it sends.
#include <cstdint>
#include <functional>
#include <vector>

struct rdCdn;
struct TEveData;

enum class E_RunResultType : uint8_t {
    ModifyValue,
    RoleTalk,
    ChangeScene,
    Fight,
    RoleMove,
    PlaySty,
    MenuSelect,
    NpcFaceTo = 11,
    PlayerFaceTo = 14,
    ChangeBGM,
};

namespace EveConst {

// Directions of events, clockwise. Those of figures (E_Face) count from 0 and the other way round.
enum Dir : uint8_t { Dir_T = 1, Dir_RT, Dir_R, Dir_RB, Dir_B, Dir_LB, Dir_L, Dir_LT };
constexpr bool IsDir(int dir) { return dir >= Dir_T && dir <= Dir_LT; }
constexpr uint8_t DirToFace(int dir) { return static_cast<uint8_t>((9 - dir) % 8); }

// The lines of a menu, and what their number names.
enum ItrSub : uint8_t { ItrSub_Label = 1, ItrSub_Button, ItrSub_ListItem, ItrSub_Close };
enum DBStyle : uint8_t { DB_Talk = 1, DB_Item };
// Answers to a menu. The n-th choice, from 0, is Answer_Item + n.
enum Answer : uint8_t { Answer_OK = 20, Answer_Cancel, Answer_Item = 30, Answer_Close = 40 };

// What has a sign on the small map.
enum SceneMStyle : uint8_t { SceneMStyle_Npc = 1, SceneMStyle_Door, SceneMStyle_Mine };

// Whom a result concerns: its ResultClass.
enum Class : uint8_t { Class_Item = 1, Class_Mission, Class_Npc, Class_Gold = 5, Class_Player = 7 };

}  // namespace EveConst

// One step of an event.
struct TResult {
    uint16_t ResultGroupNo = 0;
    uint8_t ResultNo = 0;
    E_RunResultType ResultType{};
    uint8_t ResultClass = 0;
    uint16_t Parameter = 0, ParameterStyle = 0;
    int32_t ResultValue = 0;
    uint16_t ResultMeanNo = 0;  // the talk, menu or fight
};

// A span from one moment to another.
struct rd_TimeRd {
    uint8_t Kind, Year1, Month1, Day1, Hour1, Min1, Sec1, Year2, Month2, Day2, Hour2, Min2, Sec2, Kind2;
};

struct TCondition {
    uint8_t ConditionNo = 0, ConditionClass = 0;
    uint16_t Parameter = 0;
    uint8_t ParameterStyle = 0;
    uint16_t ConditionSubItem = 0;
    uint8_t ConditionOps = 0;  // the comparison
    int32_t ConditionValue = 0;
    uint8_t AndNum = 0;    // how many must hold together, from this one on; 0 for the others of them
    uint8_t ToResult = 0;  // the condition whose results follow
    rd_TimeRd TimeInfo{};
    std::vector<TResult> ResultArray;
};

struct FEventHappenState {
    bool OnClickObject = false, OnStrokeObject = false, OnIntoObjectArea = false, OnSerStrokeObject = false;
};

struct TEvent {
    FEventHappenState EventWhenHappen;
    std::vector<TCondition> ConditionArray;
};

namespace EveUtilityFuncs {

using IsBitMark = std::function<bool(uint16_t mark)>;  // whether the mission has a bit

// False when a value doesn't fit its field; what was converted up to there stays.
bool TransNewEveToOld(const TEveData& source, TEvent& event, const IsBitMark& isBitMark);
rd_TimeRd CdnRdTransTimeRd(const rdCdn& condition);

}  // namespace EveUtilityFuncs
