/*
 * Works out which cells a building covers, whether it fits, how its place reads in messages and
 * what work on it costs. BuildingLargeKind gives a type its size class, on which the footprint,
 * the range test and the shift between the two ways of counting build. TownGrid keeps type and
 * turn by cell; SetFloorUsed overwrites them without asking, so CheckBuildingCanBuild has to come
 * first for a new building.
 */
#include "client/base/rules/TownRules.h"

#include <algorithm>
#include <cmath>

#include "client/base/data/COneBuildingData.h"
#include "client/base/types/IsOneOf.h"
#include "client/base/types/Numbers.h"

using namespace gTownConst;
using namespace TownRules;

namespace {

// Indexed by LargeKind, so the order must be that of the enum; k2x3 is 3 along x and 2 along y.
constexpr TPoint kSizes[] = {{0, 0}, {1, 1}, {2, 2}, {3, 3}, {1, 2}, {3, 1}, {4, 4}, {3, 2}};  // unturned
constexpr int kServerLeft = 23, kServerTop = 47;

TPoint SizeOf(int type, bool turned) {
    const TPoint size = kSizes[BuildingLargeKind(type)];
    return turned ? TPoint{size.y, size.x} : size;
}

// Serves both directions, because using it a second time undoes the first.
bool TurnedForTheOther(int type, bool turned) { return IsOneOf(type, {104, 107, kGate}) ? turned : !turned; }

// The server places a building by its leftmost cell, and one of 2 by 3 as if it were never turned.
int GSxToCLxBias(int type, bool turned) {
    return std::max(SizeOf(type, turned && BuildingLargeKind(type) != k2x3).x - 1, 0);
}

// The server rounds in single precision, and the numbers shown have to be the ones that it takes.
int Whole(float number) { return std::isnan(number) ? 0 : static_cast<int>(std::clamp(number, -2e9f, 2e9f)); }
// As a float 2.9999999999 is already 3, so the result is 3, where a double would give 2.
int Floor(double number) { return Whole(std::floor(static_cast<float>(number))); }

}  // namespace

TownCost TownCost::Times(int count) const {
    TownCost all{Limit<int>(int64_t{minutes} * count)};
    for (int i = 0; i < kResources; ++i) all.of[i] = Limit<int>(int64_t{of[i]} * count);
    return all;
}

LargeKind TownRules::BuildingLargeKind(int type) {
    // kNone has size 0 by 0, so such a type has no footprint and fails the range test.
    if (type < 100 || type > 150 || type == 112) return kNone;
    if (IsOneOf(type, {101, 102, 108, 109, 110, 111, 125, 126, 129, 130, 131, 136, 148})) return k2x2;
    if (IsOneOf(type, {103, 105, 106, 113, 123, 124, 134, 135, 138, 139})) return k3x3;
    if (IsOneOf(type, {104, 107})) return k1x2;
    if (IsOneOf(type, {127, 128})) return k2x3;
    return type == kGate ? k3x1 : type == kHall ? k4x4 : k1x1;
}

int TownRules::GetBuildingMaxRange(int type) {
    const TPoint size = SizeOf(type, false);
    return size.x ? std::max(size.x, size.y) : 4;
}

std::vector<TPoint> TownRules::Footprint(int type, TownPlace place) {
    const TPoint size = SizeOf(type, place.turned);
    std::vector<TPoint> cells;
    // Cells run from the foremost one to lower x and higher y: 104 at (5, 5) covers (5, 5) and (5,
    // 6), or turned (5, 5) and (4, 5).
    for (int i = 0; i < size.x; ++i)
        for (int j = 0; j < size.y; ++j) cells.push_back({place.x - i, place.y + j});
    return cells;
}

bool TownRules::IsInBuildingRange(TPoint cell) {
    return cell.x >= 1 && cell.x <= C_MaxGrid_X && cell.y >= 1 && cell.y <= C_MaxGrid_Y;
}

bool TownRules::CheckBuildingInMapRange(int type, TownPlace place) {
    const TPoint size = SizeOf(type, place.turned);
    // Two opposite corners are enough for a rectangle. A 3 by 3 building at x = 2 would reach x =
    // 0 and is refused.
    return size.x && IsInBuildingRange(place.Cell()) &&
           IsInBuildingRange({place.x - size.x + 1, place.y + size.y - 1});
}

bool TownRules::NoOpenBuild(int type) {
    return IsOneOf(type, {106, 137, 149, 150}) || (type >= 113 && type <= 121) ||
           (type >= 129 && type <= 134) || (type >= 141 && type <= 145);
}

TownPlace TownRules::GSxyrToCLxyr(TownPlace place, int type) {
    const bool turned = TurnedForTheOther(type, place.turned);
    // Type 101 at the server's (30, 40) comes to (30 - 23 + 1, 47 - 40) = (8, 7). The shift needs
    // the turn as it is used here, so that is worked out first.
    return {place.x - kServerLeft + GSxToCLxBias(type, turned), kServerTop - place.y, turned};
}

TownPlace TownRules::CLxyrToGSxyr(TownPlace place, int type) {
    return {place.x + kServerLeft - GSxToCLxBias(type, place.turned), kServerTop - place.y,
            TurnedForTheOther(type, place.turned)};
}

TownCost TownRules::Calc_BuildCost(const COneBuildingData& data, int level) {
    const float power = std::pow(static_cast<float>(level), static_cast<float>(data.UpgradeExp));
    const auto grown = [&](int base) {
        // With UpgradeCoe 2, a base of 10 and UpgradeExp 2, level 3 costs 2 * 10 * 9 = 180.
        return Whole(std::nearbyint(static_cast<float>(data.UpgradeCoe * base * power)));
    };
    return {grown(data.cTime),
            {grown(data.cMetal), grown(data.cMine), grown(data.cFood), grown(data.PeopleInc)}};
}

TownCost TownRules::RepairCost(const COneBuildingData& data, int level, int hp, int maxHp) {
    const double loss = maxHp > 0 ? std::max(1 - static_cast<double>(hp) / maxHp, 0.0) : 0;
    TownCost cost = Calc_BuildCost(data, level);
    // At 25 of 100 points the loss is 0.75: 100 minutes become 37, and an amount of 100 becomes
    // 22. An unhurt building still takes one minute.
    cost.minutes = std::max(Floor(loss * cost.minutes * 0.5), 1);
    for (int& amount : cost.of) amount = Floor(loss * 0.3 * amount);
    return cost;
}

int TownRules::Calc_BuildMaxHp(const COneBuildingData& data, int level) {
    return std::min(Floor(data.DurableCoe * data.Durable * level) + data.Durable, int{UINT16_MAX});
}

int TownRules::Calc_ProduceTax(int prosperity, double people, int homes) {
    // The two parts are added before rounding: 5 people and 30 homes give 1.5 + 0.6, so 2.
    return prosperity + Floor(people * 0.3 + homes * 0.02);
}

// --- The grid

void TownGrid::SetFloorUsed(int type, TownPlace place) {
    // A type without a size, 0 included, covers no cells, so it can't be used to clear them.
    for (const TPoint cell : Footprint(type, place))
        if (IsInBuildingRange(cell)) m_cells[cell.x][cell.y] = {type, place.turned};
}

bool TownGrid::CheckBuildingCanBuild(int type, TownPlace place) const {
    return CheckBuildingInMapRange(type, place) &&
           std::ranges::none_of(Footprint(type, place), [this](TPoint cell) { return At(cell).type != 0; });
}

bool TownGrid::IsIntersection(TPoint cell) const {
    // A straight road or a bend has two road neighbours, so a crossing starts at three.
    return IsRoad(cell) &&
           std::ranges::count_if(kSides, [&](TPoint side) { return IsRoad(Beside(cell, side)); }) > 2;
}

bool TownGrid::IsGateTowards(TPoint cell, TPoint side) const {
    const Cell neighbour = At(Beside(cell, side));
    return neighbour.type == kGate && neighbour.turned == (side.y != 0);
}

bool TownGrid::AreLinked(const std::vector<TPoint>& from, const std::vector<TPoint>& to) const {
    Cells<bool> reached{};
    for (std::vector<TPoint> open = from; !open.empty();) {
        const TPoint cell = open.back();
        open.pop_back();
        for (const TPoint side : kSides) {
            const TPoint next = Beside(cell, side);
            // Asked before the road test, so buildings that touch are linked without a road.
            if (std::ranges::count(to, next)) return true;
            // A road cell is marked when it is first found, so it isn't put on the list twice and
            // the search ends. IsRoad goes first, as it keeps the index inside the town.
            if (IsRoad(next) && !std::exchange(reached[next.x][next.y], true)) open.push_back(next);
        }
    }
    return false;
}
