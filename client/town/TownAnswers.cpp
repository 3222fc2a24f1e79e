// What the server tells about the town.
#include "client/base/data/CBuildingDataManager.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/net/PacketReader.h"
#include "client/base/types/Numbers.h"
#include "client/base/ui/Tell.h"
#include "client/town/CTownManager.h"
#include "client/town/CTownMapManager.h"
#include "client/town/TownNotices.h"

using namespace gTownConst;
using TownNotices::TellAbout;

namespace {

// Bytes that follow the slot number in a building's record: 2 for the type, 2 for the place, 1
// each for level, turn and status, 2 for the hit points, 2 skipped, 8 for the minutes, 3 skipped,
// 8 for the sowings and the tail of 24, which makes 54.
constexpr size_t kRecordSize = 54, kUnusedTail = 24;
constexpr int kFireMinutes = 60;
constexpr double C_BuildProduct_time = 18;  // minutes in which a yield comes in
constexpr int kBurns = 45019, kFireSpreads = 45020, kFireSpreadsEnd = 45021, kSpared = 45022, kStruck = 45023;
constexpr int kBrigadeCame = 45033, kFireIsOut = 45034, kRecovered = 45035;
constexpr int kRepairBegins = 45040, kSearchBegins = 45047, kUpgradeBegins = 45074;
// Indexed by the reason the server sends; a 0 stands for a reason about which nothing is said.
constexpr int kRefusals[] = {0, 45012, 45013, 45014, 0, 45015, 45016};

// An amount that is no number, or none that can be, mustn't wrap.
double ReadAmount(PacketReader& in) {
    const auto amount = in.Read<double>();
    // std::clamp would hand a NaN through, and turning that into an int is undefined. The ceiling
    // of 2e9 lies below the greatest int, so callers may cast the result.
    return std::isnan(amount) ? 0 : std::clamp(amount, 0.0, 2e9);
}

// The braces fix the order of the two reads, first byte first; as arguments in parentheses they
// could be swapped.
TownPlace ReadPlace(PacketReader& in) { return {in.Read<uint8_t>(), in.Read<uint8_t>()}; }

// A building still being made is timed at its own level, any other at the next. At level 3 an
// upgrade counts the minutes of level 4, while a new building at level 1 counts those of level 1.
int WorkMinutes(const rOneBuilding& one) {
    return TownRules::Calc_BuildCost(one.Data(), one.BuildLV + (one.BuildStatus != Struct_Making)).minutes;
}

// BuildTime holds what is left, not what is done: 90 minutes with 30 done leave 60, and 120 done
// leave 0. The subtraction runs in 64 bits because a far negative count from the server would
// overflow an int.
void SetWork(rOneBuilding& one, int all, int done) {
    one.BuildTimeMax = all;
    one.BuildTime = std::max(Limit<int>(int64_t{all} - done), 0);
}

// 0 for a number that no road has.
int ReadRoadSlot(PacketReader& in) {
    const int number = in.Read<uint8_t>();
    return number >= 1 && number <= C_MaxRoadPerMng ? CTownManager::kFirstRoad - 1 + number : 0;
}

void SoundOfWork() {
    if (CTownMapManager::Instance()) CTownMapManager::PlayWorkSound();
}

}  // namespace

// Gives null, with a warning, for slot 0, a ruin's slot or an empty one. Handlers can pass a slot
// from the server unchecked, but must test the result.
rOneBuilding* CTownManager::ChangeNamed(int slot) {
    if (slot >= 1 && slot < kFirstRuin && Building(slot).BuildID) return &Change(slot);
    Log::Warning("town", "nothing stands in slot {}", slot);
    return nullptr;
}

// --- Buildings

int CTownManager::ReadBuilding(PacketReader& in) {
    const int slot = in.Read<uint8_t>();
    const bool whole = in.Left() >= kRecordSize;
    const int type = in.Read<uint16_t>();
    TownPlace place = ReadPlace(in);
    const int level = in.Read<uint8_t>();
    place.turned = in.Read<uint8_t>() != 0;
    const auto status = in.Read<uint8_t>();
    const int hp = in.Read<uint16_t>();
    in.Skip(2);
    const int minutes = static_cast<int>(ReadAmount(in));
    in.Skip(3);
    // A part of a sowing counts as a whole one: 2.1 gives 3. Going through float first drops a
    // tiny excess, so 3.00000001 stays 3.
    const int sowings = static_cast<int>(std::ceil(static_cast<float>(ReadAmount(in))));
    in.Skip(kUnusedTail);
    // Only now, with all its fields read, may a bad record be dropped; otherwise the next one
    // would be read from the middle of this one.
    if (!whole || slot < 1 || slot > C_MaxStructPerMng) {
        Log::Warning("town", "the record for slot {} is skipped", slot);
        return 0;
    }
    rOneBuilding& building = SetOldBuilding(slot, type, level, hp, TownRules::GSxyrToCLxyr(place, type));
    building.BuildStatus = status;
    building.Extract = sowings;
    building.BuildTime = minutes;
    building.BuildTimeMax = minutes ? TownRules::Calc_BuildCost(building.Data(), level).minutes : 0;
    if (building.Stands())
        ClearRuinsBelow(building);
    else if (building.Data().ID)
        Log::Warning("town", "the building in slot {} is outside the town", slot);
    return slot;
}

void CTownManager::RevTown(PacketReader& in) {
    // Emptied first, since a building that the message doesn't list would otherwise stay.
    for (int slot = 1; slot < kSlots; ++slot) Change(slot) = {};
    in.Skip(4);  // whose it is
    for (int count = in.Read<uint8_t>(); count > 0 && !in.AtEnd(); --count) ReadBuilding(in);
}

void CTownManager::RevNewBuilding(PacketReader& in) {
    const int slot = ReadBuilding(in);
    if (!slot) return;
    rOneBuilding& building = Change(slot);
    // Replaces the times from the record: a new building starts with its full time ahead.
    SetWork(building, TownRules::Calc_BuildCost(building.Data(), building.BuildLV).minutes, 0);
    SoundOfWork();
}

void CTownManager::RevState(PacketReader& in) {
    rOneBuilding* building = ChangeNamed(in.Read<uint8_t>());
    if (!building) return;
    const int type = building->BuildID = in.Read<uint16_t>();
    const auto status = in.Read<uint8_t>();
    // Only a change from some other status to normal clears the work; a normal building that is
    // reported normal again keeps its times.
    if (std::exchange(building->BuildStatus, status) != Struct_Normal && status == Struct_Normal)
        SetWork(*building, 0, 0);
    building->BuildHp = in.Read<uint16_t>();
    building->BuildLV = in.Read<uint8_t>();
    building->BuildMaxHp = TownRules::Calc_BuildMaxHp(building->Data(), building->BuildLV);
    building->EndsBy = 0;
    if (status == Struct_Search) TellAbout(type, kSearchBegins);
    if (status == Struct_Repair || status == Struct_Upgrade) {
        TellAbout(type, status == Struct_Repair ? kRepairBegins : kUpgradeBegins);
        SoundOfWork();
    }
}

void CTownManager::RevRefusal(PacketReader& in) {
    const size_t reason = in.Read<uint8_t>();
    rOneBuilding& building = m_Buildings.at(in.Read<uint8_t>());
    building.EndsBy = 0;
    if (reason < std::size(kRefusals) && kRefusals[reason]) TellAbout(building.BuildID, kRefusals[reason]);
}

void CTownManager::RevRemoval(PacketReader& in) { Remove(in.Read<uint8_t>()); }

void CTownManager::Remove(int slot) {
    // Called only for its check and warning; the 0 that ReadRoadSlot gives for a bad road number
    // ends here too.
    if (!ChangeNamed(slot)) return;
    DelBuild(slot);
    if (const auto view = CTownMapManager::Instance()) view->AfterRemoval();
}

void CTownManager::RevMove(PacketReader& in) {
    rOneBuilding* building = ChangeNamed(in.Read<uint8_t>());
    if (!building) return;
    TownPlace place = ReadPlace(in);
    place.turned = in.Read<uint8_t>() != 0;
    place = TownRules::GSxyrToCLxyr(place, building->BuildID);
    // Tested before anything is written, so after a refused move the building keeps its old place.
    if (!TownRules::CheckBuildingInMapRange(building->BuildID, place))
        return Log::Warning("town", "a move leads out of the town");
    building->Place = place;
    ClearRuinsBelow(*building);
}

void CTownManager::RevWallLevel(PacketReader& in) {
    const int level = std::max<int>(in.Read<uint8_t>(), 1);
    for (int slot = 1; slot < kFirstRoad; ++slot)
        if (Building(slot).BuildID == kWall) Change(slot).BuildLV = level;
}

void CTownManager::RevRefarm(PacketReader& in) {
    in.Skip(4);
    if (rOneBuilding* field = ChangeNamed(in.Read<uint8_t>()))
        field->Extract = std::max(in.Read<int32_t>(), 0);
}

void CTownManager::RevSearchable(PacketReader& in) {
    for (size_t index = 1; index < Search.size(); ++index) Search[index] = in.Read<uint8_t>() != 0;
    ++m_revision;
}

// --- The build queue

void CTownManager::RevQueue(PacketReader& in) {
    for (int count = in.Read<uint8_t>(); count > 0; --count) DealOneMakeIdx(in);
}

// The minutes that are done follow only for a slot in which something stands.
void CTownManager::DealOneMakeIdx(PacketReader& in) {
    if (in.Left() < 2) return;
    const size_t place = in.Read<uint8_t>();
    auto slot = in.Read<uint8_t>();
    if (slot > C_MaxStructPerMng) slot = 0;
    const bool filled = slot && Building(slot).BuildID;
    if (filled && in.Left() < 4) return in.Skip(4);
    // Read before the place is checked, so that the next entry starts at the right byte even if
    // this one is dropped.
    const int done = filled ? in.Read<int32_t>() : 0;
    if (place >= m_TownMakeIdx.size()) return Log::Warning("town", "the build queue has no place {}", place);
    // The building that leaves this place has no work left. This must come before SetWork below,
    // since the same slot may be named again and would lose its new time.
    if (const int before = std::exchange(m_TownMakeIdx[place], slot)) Change(before).BuildTime = 0;
    if (!filled) return;
    rOneBuilding& building = Change(slot);
    SetWork(building, building.BuildStatus == Struct_Search ? SearchTime : WorkMinutes(building), done);
}

void CTownManager::RevWorkTimes(PacketReader& in) {
    // An entry takes 5 bytes, one for the queue place and 4 for the seconds. It names a place and
    // not a slot, so the queue has to be known first. Whole minutes count: 150 seconds are 2.
    for (int count = in.Read<uint8_t>(); count > 0 && in.Left() >= 5; --count) {
        const size_t place = in.Read<uint8_t>();
        const int seconds = in.Read<int32_t>();
        if (const int slot = place < m_TownMakeIdx.size() ? m_TownMakeIdx[place] : 0)
            SetWork(Change(slot), WorkMinutes(Building(slot)), seconds / 60);
    }
}

// --- Roads

int CTownManager::ReadRoad(PacketReader& in, bool withHp) {
    const int slot = ReadRoadSlot(in);
    TownPlace place = ReadPlace(in);
    place.turned = true;
    place = TownRules::GSxyrToCLxyr(place, kRoad);
    const int hp = withHp ? in.Read<uint16_t>()
                          : TownRules::Calc_BuildMaxHp(DataMgrs::BuildingData->GetOneBuildingData(kRoad), 1);
    if (!slot || !TownRules::IsInBuildingRange(place.Cell())) {
        Log::Warning("town", "a road at {},{} is skipped", place.x, place.y);
        return 0;
    }
    ClearRuinsBelow(SetOldBuilding(slot, kRoad, 1, hp, place));
    return slot;
}

void CTownManager::RevNewRoad(PacketReader& in) {
    if (ReadRoad(in, /*withHp=*/false)) SoundOfWork();
}

void CTownManager::RevRoads(PacketReader& in) {
    bool any = false;
    for (int count = in.Read<uint8_t>(); count > 0 && in.Left() >= 5; --count)
        any |= ReadRoad(in, /*withHp=*/true) != 0;
    if (any) SoundOfWork();
}

void CTownManager::RevRoadRemoval(PacketReader& in) { Remove(ReadRoadSlot(in)); }

void CTownManager::RevRoadHp(PacketReader& in) {
    rOneBuilding* road = ChangeNamed(ReadRoadSlot(in));
    if (!road) return;
    road->BuildHp = in.Read<uint16_t>();
    if (road->IsWhole() && CTownMapManager::Instance()) Tell(TownNotices::kRoadRepaired);
}

// --- Fires

void CTownManager::RevCalamity(PacketReader& in) {
    enum { kOver, kBegins, kSpreads, kGoesOn, kPassesBy, kStrikes };
    in.Skip(4);
    const int slot = in.Read<uint8_t>(), type = in.Read<uint16_t>(), what = in.Read<uint8_t>();
    const auto calamity = in.Read<uint8_t>();
    // Slot 0, a calamity that passes by and an unknown code touch no building, though a text below
    // may still be told.
    if (rOneBuilding* building =
            slot && what <= kStrikes && what != kPassesBy ? ChangeNamed(slot) : nullptr) {
        building->Calamity = what == kOver ? 0 : calamity;
        if (what == kBegins) building->FireCDTime = kFireMinutes;
    }
    const std::string name = DataMgrs::BuildingData->GetName(type);
    if (what == kSpreads) Tell(name + gString::STR(kFireSpreads) + name + gString::STR(kFireSpreadsEnd));
    if (const int text = FirstReason({{what == kOver, kRecovered},
                                      {what == kBegins, kBurns},
                                      {what == kPassesBy, kSpared},
                                      {what == kStrikes, kStruck}}))
        TellAbout(type, text);
}

void CTownManager::RevFireFought(PacketReader& in) {
    constexpr int kPutOut = 2;
    in.Skip(4);
    const int slot = in.Read<uint8_t>(), type = in.Read<uint16_t>(), what = in.Read<uint8_t>();
    // No read follows this one, so leaving the byte unread when there is no building shifts
    // nothing.
    if (rOneBuilding* building = slot ? ChangeNamed(slot) : nullptr) building->Calamity = in.Read<uint8_t>();
    if (what == kPutOut)
        Tell(gString::STR(kBrigadeCame) + DataMgrs::BuildingData->GetName(type) + gString::STR(kFireIsOut));
}

// --- Resources

void CTownManager::RevResources(PacketReader& in) {
    for (rTownTopInfo& resource : m_TownTopInfos_1) resource.Town_Have = ReadAmount(in);
    ++m_revision;
}

void CTownManager::RevYields(PacketReader& in) {
    auto& [metal, stone, food, people] = m_TownTopInfos_1;
    auto& [prosperity, power, income] = TownTopInfos_2;
    const auto floor = [](double number) { return static_cast<int>(std::floor(static_cast<float>(number))); };
    // A yield comes in every 18 minutes, so 100 make 100 * 60 / 18 = 333.3, kept as 333 an hour.
    for (rTownTopInfo* one : {&metal, &stone, &food})
        one->Town_GetPerHour = floor(in.Read<uint16_t>() * 60 / C_BuildProduct_time);
    stone.Town_Max = food.Town_Max = in.Read<uint16_t>();
    metal.Town_Max = 2 * stone.Town_Max;
    people.Town_Max = in.Read<uint16_t>();
    prosperity = in.Read<uint16_t>();
    in.Skip(2);
    power = in.Read<uint16_t>();
    // With a prosperity of 100 and room for 500 people this is 33.3 + 10, cut to 43.
    people.Town_GetPerHour = static_cast<int>(prosperity / 3.0 + people.Town_Max * 0.02);
    // Uses the number of people from the latest RevResources, as this message doesn't carry it.
    income = TownRules::Calc_ProduceTax(prosperity, people.Town_Have, people.Town_Max);
    ++m_revision;
}
