#pragma once
// Houses, their furniture and storage, and camps.
#include <array>
#include <cstddef>
#include <cstdint>

namespace gFurConst {

// The floor of a house is a grid of cells.
inline constexpr int HomeMapWidth = 1472, HomeMapHeight = 960;
inline constexpr int HomeMapBgnLeft = -680, HomeMapBgnTop = -182;  // where its cells begin
inline constexpr int cFloorW = 16, cFloorH = 24;                   // of the largest house
inline constexpr int MaxFloorBitAry = 48, MaxFloorBitAry2 = 26;

// The cells that furniture may stand on, the last ones included.
// Its top row and left column lie at the walls.
struct FloorRegion {
    int Left = 0, Top = 0, Right = -1, Bottom = -1;

    constexpr bool Contains(float x, float y) const {
        return x > Left - 1 && x < Right + 1 && y > Top - 1 && y < Bottom + 1;
    }
};
// By the size of the house.
inline constexpr std::array<FloorRegion, 4> SizeKindToValidRect{
    {{}, {29, 38, 44, 50}, {29, 32, 44, 50}, {29, 27, 44, 50}}};
constexpr const FloorRegion& ValidRectOf(size_t size) { return SizeKindToValidRect[size < 4 ? size : 0]; }
inline constexpr int ValidRcLeft = 29, ValidRcRight = 44, ValidRcTop = 27, ValidRcBottom = 50;

enum HouseFloor { FloorIdx_1, FloorIdx_2, FloorIdx_Sakura, FloorIdx_Beach, FloorIdx_LoveHouse };
inline constexpr int FloorIdx_Max = FloorIdx_LoveHouse;
enum FloorCell : uint8_t { FurVal_None = 0, FurVal_Pillar = 201, FurVal_Block1 = 241, FurVal_Block2 = 248 };
enum FurnitureDirection { FurDir_LB, FurDir_RB };  // the latter is turned
// Bits of where furniture may stand; FurPutKind_4 is at a wall.
enum PlacementBits : uint8_t { FurPutKind_0 = 0, FurPutKind_1 = 1, FurPutKind_2 = 2, FurPutKind_4 = 4 };
enum HouseOpen { HomeOpenKind_Open, HomeOpenKind_Close };
enum FurnitureUse { FurUseStatus_Nor, FurUseStatus_Retain };
enum PillarSide { C_CheckDash_LB, C_CheckDash_RB, C_CheckDash_RT, C_CheckDash_LT };
enum MaidAction : uint8_t { Maid_None, Maid_ItemBank, Maid_NPCBank, Maid_AlterCostume, Maid_Canncel = 250 };

inline constexpr int FurSysSceneNum = 10000, FurSysPosX = 460, FurSysPosY = 700;  // the way into a house
inline constexpr int MaxFurPerMng = 130;                                          // in a house
inline constexpr int MaxBrickKind = 9, MaxWallpaperKind = 12, MaxPillarKind = 12;
inline constexpr uint16_t DefaultSrickId = 39062, DefaultPillarId = 39063, DefaultWallpaperId = 39064;

// How many things furniture holds.
inline constexpr int MaxGarageSpace = 50, MaxIceBoxSpace = 10, StoreTankItemSpace = 4, MaxStoreBoxSpace = 10;
inline constexpr int MaxPotionBoxSpace = 10, MaxMedicalBoxSpace = 10, MaxExpBoxSpace = 10;
inline constexpr int C_BookCaseSaveSpace = 10, C_BookDeskSaveSpace = 10;
inline constexpr int MaxPicnicBoxSpace = 15, MaxPledgeSpace = 25, MaxStallCase = 4;
inline constexpr int MaxSmallCupboardNum = 5, MaxBigCupboardNum = 10, MaxUtensilContent = 10;
inline constexpr int OneFurSavItemNum = 10, MaxFurSavItemNum = 50, MaxFurStallItemNum = 50;
inline constexpr int MaxFurSavFNpcNum = 6;  // pets
inline constexpr int MaxBedKindNum = 3, MaxcupboardKindNum = 5, MaxCarCaseKindNum = 4;

inline constexpr int MaxMakingThingNum = 5;             // at the same time
inline constexpr int MakeNum_PC = 5, MakeNum_NOPC = 3;  // with a computer in the house, and without

// clang-format off
enum FurnitureItem : uint16_t {
    SpecFur_Apron = 39001, SpecFur_Sprinkler = 39003, SpecFur_CarCase = 39069, SpecFur_Grass = 39075,
    SpecFur_Hedge = 39077, SpecFur_FlowerPool = 39082, SpecFur_MailBox = 39084, SpecFur_FrenchWindow = 39098,
    SpecFur_Sakura = 39107, SpecFur_Beach = 39108, SpecFur_LoveHouse = 39111, SpecFur_BianPao = 39149,
    SpecFur_GuGuClock = 39152, SpecFur_FrenchWindow2 = 39172, SpecFur_PinkHeartMirror = 39257,
    WorkPlatformID = 38049, C_GasID = 47009,
};
// clang-format on
// Pictures of the apron.
inline constexpr const char* C_ApronTraShow_Normal = "11-1";
inline constexpr const char* C_ApronTraShow_Spec = "03-1";

// Camps. Their looks are pictures of the camp atlas, named by their numbers.
inline constexpr float C_CampNarrowScale = 0.3f;
inline constexpr int MaxCampPerScene = 300;
inline constexpr int MaxCampKind1 = 11, MaxCampKind2 = 18;  // looks of the first and the second camp tool
inline constexpr std::array<int, 12> CampArray{0,    9001, 9018, 9020, 9022, 9024,
                                               9026, 9028, 9030, 9032, 9034, 9036};
inline constexpr std::array<int, 33> CampKindArray{
    0,    9001, 9039, 9041, 9043, 9045, 9047, 9049, 9051, 9071, 9073, 9075, 9077, 9079, 9082, 9084, 9086,
    9090, 9092, 9096, 9103, 9935, 9109, 9111, 9113, 9121, 9123, 9125, 9127, 9129, 9131, 9096, 9133};

// The look of a camp on the map; 0 for none.
constexpr int CampPicture(size_t kind, size_t make) {
    if (make != 0) return make < CampKindArray.size() ? CampKindArray[make] : 0;
    return kind < CampArray.size() ? CampArray[kind] : 0;
}

}  // namespace gFurConst
