/*
 * Turns the state of a building into the names of the pictures that show it. GetBuildPicName tries
 * its cases in a fixed order, and the first that fits decides: a site or ruin, a road without
 * work, a wall, and last the stage that the level has reached. Roads and walls are read from the
 * grid around their cell, so a change in one cell can change the pictures beside it. Nothing is
 * remembered between calls.
 */
#include "client/town/TownPictures.h"

#include <fmt/format.h>

#include "client/base/data/COneBuildingData.h"
#include "client/town/CTownManager.h"

using namespace gTownConst;

namespace {

// Both are compared with a plain "greater than": 67 of 100 hit points still count as sound, 66 as
// damaged.
constexpr double kDamaged = 0.66f, kWrecked = 0.33f;  // of its hit points
// Indexed by what BuildingLargeKind returns, so the order is fixed and that number must stay below
// 8.
constexpr const char* kFootprintWords[] = {"", "_1x1", "_2x2", "_3x3", "_2x1", "_1x3", "_4x4", "_2x3"};
constexpr int kTower = 20210, kCrossing = 20300, kPlainRoad = 20240;
constexpr TPoint LT = TownGrid::kLeftTop, RT = TownGrid::kRightTop, RD = TownGrid::kRightDown,
                 LD = TownGrid::kLeftDown;

// 0 to 2, for the thirds of its levels.
int StageOf(const COneBuildingData& data, int level) {
    const float share = static_cast<float>(level) / data.MaxLevel;
    // With a MaxLevel of 9, levels 0 to 2 give 0, 3 to 5 give 1 and 6 to 9 give 2. A level above
    // the maximum gives 0, and so does a MaxLevel of 0, because the negated test also catches a
    // share that is not a number.
    return share < 0.33333334f || !(share <= 1) ? 0 : share < 0.6666667f ? 1 : 2;
}

// A straight road has stripes where it meets a crossing.
int RoadCode(const TownGrid& grid, TPoint cell) {
    const auto road = [&](TPoint side) { return grid.IsRoad(TownGrid::Beside(cell, side)); };
    const auto straight = [&](TPoint one, TPoint other, int plain, int toOne, int toOther) {
        const bool atOne = grid.IsIntersection(TownGrid::Beside(cell, one));
        // Stripes are drawn for a crossing on one side only; with crossings on both sides or on
        // neither, the plain piece is used.
        return atOne == grid.IsIntersection(TownGrid::Beside(cell, other)) ? plain : atOne ? toOne : toOther;
    };
    // Comes first, since a crossing also has roads on opposite sides and would pass for a straight
    // piece.
    if (grid.IsIntersection(cell)) return kCrossing;
    if (road(LT) && road(RD)) return straight(LT, RD, kPlainRoad, 20250, 20261);
    if (road(RT) && road(LD)) return straight(RT, LD, 20241, 20251, 20260);
    // Opposite roads are dealt with above, so from here on a cell has a bend, a dead end or no
    // road beside it.
    if (road(LT)) return road(RT) ? 20293 : road(LD) ? 20291 : 20281;
    if (road(RT)) return road(RD) ? 20290 : 20280;
    if (road(RD)) return road(LD) ? 20292 : 20270;
    return road(LD) ? 20271 : kCrossing;
}

// Whatever is neither straight nor the end at a gate is a tower.
int WallCode(const TownGrid& grid, TPoint cell) {
    const auto wall = [&](TPoint side) { return grid.IsWall(TownGrid::Beside(cell, side)); };
    const auto gate = [&](TPoint side) { return grid.IsGateTowards(cell, side); };
    if (gate(LT) || gate(RT) || gate(RD) || gate(LD)) {
        if (wall(RD) || wall(RT) || wall(LD)) return kTower;
        if (gate(LT)) return gate(RD) || gate(RT) || gate(LD) ? kTower : 20190;
        if (gate(RT)) return gate(RD) || gate(LD) ? kTower : 20191;
        return gate(RD) ? 20181 : 20180;
    }
    // Straight needs walls on two opposite sides and none on the other two; corners, branches and
    // lone pieces fall through to the tower.
    if (wall(LT) && wall(RD) && !wall(RT) && !wall(LD)) return 20200;
    return wall(RT) && wall(LD) && !wall(LT) && !wall(RD) ? 20201 : kTower;
}

// A building site, or what is left of a building; empty for others.
std::string SiteName(const rOneBuilding& building, bool isRuin) {
    const bool rising = building.BuildStatus == Struct_Making || building.BuildStatus == Struct_Upgrade;
    if (!rising && !isRuin) return {};
    const std::string site = std::string(building.BuildHp == 0 ? "a" : "p") +
                             kFootprintWords[TownRules::BuildingLargeKind(building.BuildID)];
    if (!rising) return site;
    // WorkDone calls a building without any work finished, but a site without a known total has to
    // look just begun. With 40 of 60 minutes left a third is done, which gives "-2".
    const float done = building.BuildTimeMax ? building.WorkDone() : 0;
    return site + (done < 0.3333f ? "-1" : done < 0.6666f ? "-2" : "-3");
}

}  // namespace

TownPicture TownPictures::GetBuildPicName(const rOneBuilding& building, int slot, const TownGrid& grid) {
    if (std::string site = SiteName(building, slot >= CTownManager::kFirstRuin); !site.empty())
        return {std::move(site)};
    const int type = building.BuildID;
    const bool isNew = slot == CTownManager::kNewSlot;
    // Without a known maximum the building counts as sound, which also avoids a division by zero.
    const double health =
        building.BuildMaxHp ? static_cast<double>(building.BuildHp) / building.BuildMaxHp : 1;
    if (type == kRoad && building.BuildTime == 0)
        return {fmt::format("fm{}", isNew ? kPlainRoad : RoadCode(grid, building.Place.Cell()))};
    if (type == kWall) {
        // A piece still being placed ignores its neighbours: a wall shows as a tower, as a road
        // above shows the plain piece.
        const int code = isNew ? kTower : WallCode(grid, building.Place.Cell());
        if (health > kDamaged) return {fmt::format("fm{}", code)};
        const char* damage = health > kWrecked ? "_01" : "_02";
        return {fmt::format("B{}{}", code, damage), damage};
    }
    const int stage = StageOf(building.Data(), building.BuildLV), number = building.Data().StageSceNo[stage];
    // The leading M is what IsAnimated looks for. These pictures are chosen before health is
    // looked at, so damage does not change them.
    if (type == kField || ((type == 101 || type == 102) && stage > 0))
        return {fmt::format("M{}0", number), "_01"};
    if (health > kDamaged) return {fmt::format("fm{}0", number)};
    return health > kWrecked ? TownPicture{fmt::format("B{}0", number), "_01"} : TownPicture{};
}

std::string TownPictures::IconOf(const COneBuildingData& data, int level) {
    // A level past the last has no icon; the default level 0 gives that of the first stage.
    return level > data.MaxLevel ? "" : fmt::format("Icon_Fm{}0", data.StageSceNo[StageOf(data, level)]);
}
