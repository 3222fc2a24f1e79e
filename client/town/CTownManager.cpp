/*
 * Keeps the player's town in one array of slots and answers what can be built, upgraded, searched
 * or reached there. Change hands out a slot for writing and raises m_revision; SetOldBuilding uses
 * it to fill a whole record under a fresh Build_ClickID. By that number questions notice that a
 * building was replaced, and DelBuild finds the oldest ruin. CheckBuildingTime counts down the
 * work, and CountDownFires the fires, asking the server to put one out when its time is up.
 */
#include "client/town/CTownManager.h"

#include "client/base/data/CBuildingDataManager.h"
#include "client/base/data/DataMgrs.h"

using namespace gTownConst;

namespace {
constexpr double kMinute = 60;
constexpr uint8_t kPutOutFire = 9;
}  // namespace

void CTownManager::OnCreate() { Repeat(kMinute, kMinute, &CTownManager::CountDownFires); }

void CTownManager::ResetOnLogout() {
    m_Buildings = {};
    m_TownMakeIdx = {};
    m_TownTopInfos_1 = {};
    TownTopInfos_2 = {};
    Search.reset();
    // Counts on instead of starting at 0, so a revision remembered from before the logout doesn't
    // match. m_lastClickID isn't reset either, which keeps old questions from fitting a new
    // building.
    ++m_revision;
}

// --- What it knows

Subject CTownManager::SameBuilding(int slot) {
    // SetOldBuilding gives a new key each time, so another building in the same slot fails the
    // test, even one of the same type. A key of 0 never passes.
    return [town = Ref(this), slot, key = Building(slot).Build_ClickID] {
        return town && key && town->Building(slot).Build_ClickID == key;
    };
}

Subject CTownManager::SameWork(int slot) {
    return Both(SameBuilding(slot), [town = Ref(this), slot, status = Building(slot).BuildStatus] {
        return town && town->Building(slot).BuildStatus == status;
    });
}

TownGrid CTownManager::Grid(int withoutSlot) const {
    TownGrid grid;
    // kNewSlot lies outside Standing(), so by default nothing is left out. Ruins lie outside it
    // too and don't take up ground.
    for (const rOneBuilding& one : Standing())
        if (&one != &Building(withoutSlot) && one.Stands()) grid.SetFloorUsed(one.BuildID, one.Place);
    return grid;
}

int CTownManager::FindBuilding(int type) const {
    for (int slot = 1; slot < kFirstRoad; ++slot)
        if (Building(slot).BuildID == type && Building(slot).Stands()) return slot;
    return 0;
}

int CTownManager::BuildingLimit_GetNow(int type) const {
    return static_cast<int>(std::ranges::count_if(
        Standing(), [type](const rOneBuilding& one) { return one.BuildID == type && one.Stands(); }));
}

int CTownManager::GetWallLv() const {
    const int slot = FindBuilding(kWall);
    return slot ? Building(slot).BuildLV : 1;
}

// The wall is upgraded as a whole, and the hall by the server alone.
bool CTownManager::CanUpgrade(int slot) const {
    const rOneBuilding& building = Building(slot);
    const auto isRisingWall = [](const rOneBuilding& one) {
        return one.BuildID == kWall && one.BuildStatus == Struct_Upgrade;
    };
    return building.IsWhole() && !building.IsAtTopLevel() && building.BuildID != kHall &&
           !(building.BuildID == kWall && std::ranges::any_of(Standing(), isRisingWall));
}

bool CTownManager::CanSearchBuilding(int slot) const {
    // Search goes by a type's place in the table, so that place has to be found first. A type that
    // isn't at places 1 to 99 can't be searched.
    for (int index = 1; index < 100; ++index)
        if (DataMgrs::BuildingData->BuildingIdxToBuildingID(index) == Building(slot).BuildID)
            return Search[index];
    return false;
}

std::vector<int> CTownManager::CanBuildingList() const {
    const auto stands = [this](int type, int level) {
        return type && std::ranges::any_of(Standing(), [&](const rOneBuilding& one) {
                   // BuildTime must be 0, so a building still under work doesn't meet a
                   // requirement, even if its level would do.
                   return one.BuildID == type && one.BuildLV >= level && one.BuildTime == 0;
               });
    };
    std::vector<int> open, full;
    for (int type = 100; type <= 150; ++type) {
        const COneBuildingData& data = DataMgrs::BuildingData->GetOneBuildingData(type);
        const auto hasStuff = [&](int i) {
            return !data.StuffId[i] || stands(data.StuffId[i], data.NeedLv[i]);
        };
        if (data.ID && !TownRules::NoOpenBuild(type) && hasStuff(1) && hasStuff(2) &&
            (data.MachineId == kNoBuilding || stands(data.MachineId, data.MachineNeedLv)))
            (BuildingLimit_GetNow(type) >= data.MaxNum ? full : open).push_back(type);
    }
    open.insert(open.end(), full.begin(), full.end());
    return open;
}

bool CTownManager::HaveRoadToFire(int slot) const {
    const int station = FindBuilding(kFireStation);
    return station && Grid().AreLinked(Building(slot).Footprint(), Building(station).Footprint());
}

// --- Changes

rOneBuilding& CTownManager::Change(int slot) {
    // The revision rises as soon as the slot is handed out, so code that only reads should use
    // Building().
    ++m_revision;
    return m_Buildings.at(slot);
}

rOneBuilding& CTownManager::SetOldBuilding(int slot, int type, int level, int hp, TownPlace place) {
    // The whole record is replaced, so fields not named here, such as BuildTime, fall back to
    // their defaults. BuildMaxHp follows afterwards because it is worked out from the new record.
    rOneBuilding& building = Change(slot) = {.BuildID = type,
                                             .Build_ClickID = ++m_lastClickID,
                                             .Place = place,
                                             .BuildLV = level,
                                             .BuildHp = hp,
                                             .BuildStatus = Struct_Normal};
    building.BuildMaxHp = TownRules::Calc_BuildMaxHp(building.Data(), level);
    return building;
}

void CTownManager::SetNewBuilding(int type, int level) {
    rOneBuilding& building = SetOldBuilding(kNewSlot, type, level, 0, {});
    building.BuildHp = building.BuildMaxHp;
}

void CTownManager::ClearRuinsBelow(const rOneBuilding& building) {
    const std::vector<TPoint> cells = building.Footprint();
    for (rOneBuilding& ruin : std::span(m_Buildings).subspan(kFirstRuin))
        if (ruin.BuildID && std::ranges::find_first_of(cells, ruin.Footprint()) != cells.end()) ruin = {};
}

// Its ruin takes a free slot, or that of the oldest one.
void CTownManager::DelBuild(int slot) {
    // The record is moved out before the slot is emptied, since the ruin needs its type and place.
    // One that doesn't stand leaves no ruin.
    const rOneBuilding gone = std::exchange(Change(slot), {});
    if (!gone.Stands()) return;
    const auto ruins = std::span(m_Buildings).subspan(kFirstRuin);
    // A free slot has id 0 and so comes before any ruin: ids 12, 0 and 7 give the second slot, 12,
    // 9 and 7 the third.
    const auto oldest = std::ranges::min_element(ruins, {}, &rOneBuilding::Build_ClickID) - ruins.begin();
    SetOldBuilding(kFirstRuin + static_cast<int>(oldest), gone.BuildID, 1, 0, gone.Place).BuildStatus =
        Struct_Broken;
}

// The last minute is left to the server.
void CTownManager::CheckBuildingTime() {
    // A BuildTime of 5 becomes 4, but 1 stays 1, so the work never looks finished to
    // CanBuildingList by this count alone. Slots without a BuildTimeMax are left out and don't
    // raise the revision.
    for (int slot = 1; slot < kFirstRuin; ++slot)
        if (Building(slot).BuildTimeMax) Change(slot).BuildTime = std::max(Building(slot).BuildTime - 1, 1);
}

void CTownManager::CountDownFires() {
    // The request goes out once, in the minute that takes the time from 1 to 0; a time already at
    // 0 is passed over. Without a road to the fire station at that moment none is sent.
    for (int slot = 1; slot < kFirstRuin; ++slot)
        if (int& left = m_Buildings[slot].FireCDTime; left && --left == 0 && HaveRoadToFire(slot))
            SendAbout(kPutOutFire, slot, slot);
}
