#pragma once
// The grid of the maps, marks with a meaning of their own, and the words that the mission guide's files use.
#include <array>
#include <cstdint>
#include <string_view>

namespace gDataConst {

// A map is a grid of square blocks whose columns and rows count from 1.
inline constexpr int C_OneBlockSize = 20, C_HalfBlockSize = 10;  // in units of the map
inline constexpr int C_MaxBlockRow2 = 900, C_MaxBlockCol2 = 900;
inline constexpr double C_BlockRng = 28.284271247461902;  // the diagonal of a block
inline constexpr float C_HalfBlockRng = 14.142136f;       // a straight way is checked in steps of this length
inline constexpr int C_MaxWaves = 255, C_MaxGeols = 255, C_MaxElms = 350;
inline constexpr int C_MaxMazeRow = 16, C_MaxMazeColm = 16, C_MaxWorldRow = 37, C_MaxWorldColm = 37;
enum MazeKind : uint8_t { Maze_None, Maze_Maze, Maze_World };

// Scenes with a hot spring.
inline constexpr std::array<uint16_t, 14> C_ArySpringIdList{0,     11045, 12263, 11089, 12366, 12462, 11140,
                                                            12284, 11181, 12139, 13207, 12296, 13264, 12556};
inline constexpr uint16_t C_SceneNum_Marry = 10085;  // where weddings are

// clang-format off
enum MarkNumber : uint16_t {
    Step_Treasure = 50284,
    VSMode1Sign = 50015, VSMode2Sign = 50013, VSMode3Sign = 50017, VSMode4Sign = 10715, VSMode4Step = 10714,
    VSModeTGS = 50127, PKMode1Sign = 10511, WDMode1Sign = 10753, WDMode2Sign = 10755,
    C_XMasTreeMissionID = 14093,
    C_VSMode1Bit = 52, C_VSMode2Bit = 53, C_VSMode3Bit = 54,  // among the missions of one bit
};
// clang-format on
inline constexpr int MaxMark = 3000, C_EndStepDescNum = 99;

inline constexpr int MaxTeammate = 3, MaxActivityExchangeNum = 5;
inline constexpr int MaxAddExp = 20000000;  // at once

// Keywords of the mission guide: the place in the list, from 1, is the value of the type behind it. The first
// one that occurs in a text counts, so the longer ones stand before those that they contain.
inline constexpr std::string_view C_KeyWords_Cond_Main[] = {  // E_GuideConditionType
    "標記=",    "道具=", "玩家等級",   "沒寵物=",   "寵物=",   "搭乘=",   "家具=",     "玩家金幣",
    "商城點數", "到過=", "目前場景!=", "目前場景=", "銀行寵=", "帳篷寵=", "銀行沒寵=", "帳篷沒寵="};
inline constexpr std::string_view C_KeyWords_Resu[] = {
    "顯示=", "標記說明=", "說明=", "導航=", "換出戰寵="};  // E_GuideResultType
inline constexpr std::string_view C_KeyWords_Opr[] = {"!=", ">=", "<=", "~",
                                                      "=",  ">",  "<"};  // E_ValueCompareType
inline constexpr std::string_view C_KeyWords_Cond_MarkSub[] = {"步驟",
                                                               "完成="};  // the latter is "1" when done
inline constexpr std::string_view C_KeyWords_Cond_ItemSub[] = {"數量"};
inline constexpr std::string_view C_KeyWord_SetID = "流水號=";  // begins a record
inline constexpr std::string_view C_InfoSplitKey = ";;";
inline constexpr const char* C_DefaultGuideTitle = "新任務";
inline constexpr const char* C_DefaultGuideDesc = "點擊導航";
inline constexpr const char* C_DefaultGuideAsk = "是否確定?";
inline constexpr int C_NoneExistsMarkStepVal = -1;

// Where doors lead: "[事件ID]=" sets the event for the lines behind it, each of which has five numbers
// between these words.
inline constexpr std::string_view C_DoorLink_EveKey = "[事件ID]=";
inline constexpr std::string_view C_DoorLinkMapPosKey[] = {"原場景位置[", "] 目標場景:[", "],位置[",
                                                           "X:",          ",Y:",          "]"};

}  // namespace gDataConst
