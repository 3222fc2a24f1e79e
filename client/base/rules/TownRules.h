#pragma once
// The player's own town: which cells a building covers, what joins up, and what work costs.
//
// Cells count from 1. On the screen x runs to the lower right and y to the upper right, and a building is
// placed by its foremost cell.
#include <array>
#include <vector>

#include "client/base/types/TPoint.h"
#include "client/base/types/gTownConst.h"

struct COneBuildingData;

struct TownPlace {
    int x = 0, y = 0;
    bool turned = false;
    TPoint Cell() const { return {x, y}; }
    bool operator==(const TownPlace&) const = default;
};

struct TownCost {
    int minutes = 0;
    std::array<int, gTownConst::kResources> of{};
    TownCost Times(int count) const;
};

namespace TownRules {

enum LargeKind { kNone, k1x1, k2x2, k3x3, k1x2, k3x1, k4x4, k2x3 };
LargeKind BuildingLargeKind(int type);
int GetBuildingMaxRange(int type);  // its longer side
std::vector<TPoint> Footprint(int type, TownPlace place);
bool IsInBuildingRange(TPoint cell);
bool CheckBuildingInMapRange(int type, TownPlace place);
bool NoOpenBuild(int type);  // only the server builds it

// Messages count cells and turns in another way.
TownPlace GSxyrToCLxyr(TownPlace place, int type);
TownPlace CLxyrToGSxyr(TownPlace place, int type);

TownCost Calc_BuildCost(const COneBuildingData& data, int level);
TownCost RepairCost(const COneBuildingData& data, int level, int hp, int maxHp);
int Calc_BuildMaxHp(const COneBuildingData& data, int level);
int Calc_ProduceTax(int prosperity, double people, int homes);  // gold in an hour of the town

}  // namespace TownRules

// What covers the cells. Outside the town there is nothing.
class TownGrid {
public:
    static constexpr TPoint kLeftTop{-1, 0}, kRightTop{0, 1}, kRightDown{1, 0}, kLeftDown{0, -1};
    static constexpr TPoint kSides[] = {kLeftTop, kRightDown, kRightTop, kLeftDown};
    static TPoint Beside(TPoint cell, TPoint side) { return {cell.x + side.x, cell.y + side.y}; }

    void SetFloorUsed(int type, TownPlace place);
    bool CheckBuildingCanBuild(int type, TownPlace place) const;
    bool IsRoad(TPoint cell) const { return At(cell).type == gTownConst::kRoad; }
    bool IsWall(TPoint cell) const { return At(cell).type == gTownConst::kWall; }
    bool IsIntersection(TPoint cell) const;
    bool IsGateTowards(TPoint cell, TPoint side) const;  // the neighbour is a gate that runs this way
    // The two footprints touch, or roads lead from one to the other.
    bool AreLinked(const std::vector<TPoint>& from, const std::vector<TPoint>& to) const;

private:
    struct Cell {
        int type = 0;
        bool turned = false;
    };
    template <class T>
    using Cells = std::array<std::array<T, gTownConst::C_MaxGrid_Y + 1>, gTownConst::C_MaxGrid_X + 1>;
    Cell At(TPoint cell) const {
        return TownRules::IsInBuildingRange(cell) ? m_cells[cell.x][cell.y] : Cell{};
    }

    Cells<Cell> m_cells{};
};
