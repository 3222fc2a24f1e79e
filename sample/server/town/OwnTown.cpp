/*
 * Runs a character's town: what stands in each slot, the queue of work, resources, fires and
 * taxes. The state lives in the character's Kept, which the class changes through a reference, and
 * after a change the Tell methods send the client the part concerned. Work starts in StartWork,
 * counts down in PassMinute and finishes in EndWork, which also handles a cancel. Yields are not
 * stored: Sum works them out from the finished buildings whenever they are needed. Places stay in
 * one form in Kept and pass through CLxyrToGSxyr only on their way to the client.
 */
#include "sample/server/town/OwnTown.h"

#include "client/base/data/CBuildingDataManager.h"
#include "client/base/rules/SceneRules.h"
#include "sample/server/GameServer.h"
#include "sample/server/items/Things.h"
#include "sample/server/social/SocialChat.h"

using namespace gTownConst;

namespace {

constexpr int kMill = 101, kSmithy = 102, kQuarry = 103, kCottage = 104, kGranary = 108, kMarket = 127;
constexpr int kBrigadeMinutes = 8, kBurntOutMinutes = 60, kHour = 60, kHarvest = 20;

// A letter stands on the foremost cell of each building. The top line is y = 15, the first column x = 1.
struct Letter {
    char letter;
    int type, level;
    bool turned = false;
};
// Found tries the letters in this order, and FreeSlot hands out the lowest number, so the order
// here decides the slot numbers and who gets a cell first.
constexpr Letter kLetters[] = {
    {'H', kHall, 1},    {'Y', kMill, 3},        {'B', kSmithy, 3},    {'Q', kQuarry, 4},
    {'R', kGranary, 2}, {'M', kMarket, 2},      {'c', kCottage, 1},   {'d', kCottage, 2},
    {'e', kCottage, 3}, {'S', kFireStation, 1}, {'I', kInstitute, 1}, {'t', kTree, 1},
    {'u', kTree, 2},    {'v', kTree, 3},        {'f', kFlowerBed, 1}, {'w', kField, 1},
    {'g', kGate, 1},    {'G', kGate, 1, true},  {'#', kWall, 1},      {'=', kRoad, 1},
};
// Found counts y from the last row, so these nine rows put the hall at x = 7, y = 9, where it also
// stands in the grown town. A row needs at least C_MaxGrid_X characters, as Found reads that many.
const std::vector<std::string_view> kNewTown{
    "......H.......",  //
    "..............",  //
    "..............",  //
    "..............",  //
    "..............",  //
    "..............",  //
    "..............",  //
    "..............",  //
    "..####..g####.",  //
};
const std::vector<std::string_view> kGrownTown{
    "##############",  //
    "#t.u.v.=....u#",  //
    "#......=.....#",  //
    "#e.....=..I.e#",  //
    "#......======#",  //
    "#......=.....#",  //
    "#du...H=.S.dc.",  //
    "#============.",  //
    "#......=...ffG",  //
    "#.....B=..M.u#",  //
    "#..Q...=f....#",  //
    "#...www=f..v.#",  //
    "#...www=.....#",  //
    "#.Y.www=.R.c.#",  //
    "######..g#####",  //
};

}  // namespace

OwnTown::OwnTown(Visitor& owner) : owner(owner), kept(owner.character->State<Kept>()) {}

// --- What there is

const COneBuildingData& OwnTown::Data(int type) const {
    return owner.server.Table<CBuildingDataManager>().GetOneBuildingData(type);
}

OwnTown::Building* OwnTown::Find(int slot) {
    // Slot 0 means none, and FreeSlot never hands it out, so an empty queue place finds nothing
    // here.
    const auto found = kept.slots.find(slot);
    return found == kept.slots.end() ? nullptr : &found->second;
}

int OwnTown::Count(int type, int fromLevel) const {
    // Level 0 counts also what is still being made. A building under upgrade counts with its old
    // level, since EndWork raises it only at the end.
    return static_cast<int>(std::ranges::count_if(kept.slots, [&](const auto& entry) {
        const Building& one = entry.second;
        return one.type == type && one.level >= fromLevel && (!fromLevel || one.status != Struct_Making);
    }));
}

int OwnTown::FreeSlot(int type) const {
    // Roads and structures have separate ranges, so neither can use up the other's slots. Numbers
    // of removed buildings are given out again.
    for (int slot = type == kRoad ? kFirstRoad : 1; slot <= (type == kRoad ? kLastRoad : kFirstRoad - 1);
         ++slot)
        if (!kept.slots.contains(slot)) return slot;
    return 0;
}

int OwnTown::FreeQueuePlace() const {
    // Place 0 is never searched. In a full queue the search ends at MaxTownMaking + 1, which the
    // remainder turns into 0 for none.
    return static_cast<int>(std::find(kept.queue.begin() + 1, kept.queue.end(), 0) - kept.queue.begin()) %
           (MaxTownMaking + 1);
}

int OwnTown::MaxHp(const Building& one) const {
    return TownRules::Calc_BuildMaxHp(Data(one.type), one.level);
}

bool OwnTown::CanSearch(int type) const { return type == kQuarry || type == kField; }

// Leaving out a slot frees its own cells, so a new place that overlaps the old one can be tested.
// The default 0 leaves out nothing.
TownGrid OwnTown::Grid(int withoutSlot) const {
    TownGrid grid;
    for (const auto& [slot, one] : kept.slots)
        if (slot != withoutSlot) grid.SetFloorUsed(one.type, one.place);
    return grid;
}

OwnTown::Yields OwnTown::Sum() const {
    std::map<int, int> levels;
    int all = 0;
    for (const auto& [slot, one] : kept.slots)
        if (one.status != Struct_Making) levels[one.type] += one.level, all += one.level;
    // Types the town lacks read as level 0. Cottages of levels 1 and 3 give 12 + 8 * 4 = 44 homes.
    // A market of level 2 adds 22 to prosperity: its own 2 levels in the total, and 20 on top.
    return {{3 + 9 * levels[kSmithy], 3 + 9 * levels[kQuarry], 3 + 6 * levels[kMill] + 3 * levels[kField]},
            300 + 300 * levels[kGranary],
            12 + 8 * levels[kCottage],
            all - levels[kWall] - levels[kRoad] + 10 * levels[kMarket],
            levels[kWall] + 5 * levels[kGate]};
}

// --- Changes

void OwnTown::Found(Plan plan) {
    // Only buildings, queue and resources start anew; the minutes, taxes and next fire stay as
    // they were. Nothing is told to the client here, so TellAll has to follow if the owner is
    // watching.
    kept.slots.clear();
    kept.queue = {};
    kept.have =
        plan == Plan::New ? decltype(kept.have){150, 200, 100, 12} : decltype(kept.have){1260, 720, 540, 64};
    // A piece without a free slot, or one the grid refuses, is skipped silently. The others stand
    // finished at once, with full hit points and no work queued.
    const auto put = [this](int type, TownPlace place, int level) {
        const int slot = FreeSlot(type);
        if (!slot || !Grid().CheckBuildingCanBuild(type, place)) return;
        Building& one = kept.slots[slot] = {type, place, level};
        one.hp = MaxHp(one);
    };
    const auto& rows = plan == Plan::Grown ? kGrownTown : kNewTown;
    if (plan == Plan::Full) {
        // Odd rows are tried as road, even rows as field with a wall in every third column: x = 3,
        // y = 2 is a wall, x = 1, y = 2 a field. Each cell is then offered to a tree as well.
        for (int x = 1; x <= C_MaxGrid_X; ++x)
            for (int y = 1; y <= C_MaxGrid_Y; ++y)
                put(y % 2 ? kRoad : x % 3 ? kField : kWall, {x, y}, 1), put(kTree, {x, y}, 2);
        return;
    }
    for (const Letter& letter : kLetters)
        for (int y = 1; y <= std::ssize(rows); ++y)
            for (int x = 1; x <= C_MaxGrid_X; ++x)
                if (rows[rows.size() - y][x - 1] == letter.letter)
                    put(letter.type, {x, y, letter.turned}, letter.level);
}

void OwnTown::Add(int slot, int type, TownPlace place) {
    // Neither the price nor the place is checked here, and whatever the slot held is overwritten.
    // The caller needs a slot from FreeSlot and, except for roads, a free queue place.
    Building& one = kept.slots[slot] = {type, place};
    one.hp = MaxHp(one);
    const TownPlace at = TownRules::CLxyrToGSxyr(place, type);
    // Roads are done at once and skip the queue. The client numbers them from 1, so slot 101 goes
    // out as 1.
    if (type == kRoad) return Tell(12, PacketWriter().Write<uint8_t>(slot - kFirstRoad + 1, at.x, at.y));
    // Set before Record reads it, so that the client first sees the building as under
    // construction.
    one.status = Struct_Making;
    Tell(2, Record(slot));
    StartWork(slot, Struct_Making, TownRules::Calc_BuildCost(Data(type), 1).minutes);
}

void OwnTown::Remove(int slot) {
    // The queue is not touched. A slot still at work must leave through EndWork, or PassMinute
    // would find its number in the queue and create a blank building for it.
    kept.slots.erase(slot);
    Tell(slot < kFirstRoad ? 9 : 14,
         PacketWriter().Write<uint8_t>(slot < kFirstRoad ? slot : slot - kFirstRoad + 1));
    TellResources();
}

bool OwnTown::Pay(const TownCost& cost) {
    // All or nothing: each cost must be covered before anything is taken. Having exactly enough
    // will do.
    if (!std::ranges::equal(cost.of, kept.have, std::less_equal())) return false;
    for (int resource = 0; resource < kResources; ++resource) kept.have[resource] -= cost.of[resource];
    TellResources();
    return true;
}

int OwnTown::Gain(int resource, double amount) {
    const Yields yields = Sum();
    const double room = resource == kPeople ? yields.homes : yields.store * (resource == kMetal ? 2 : 1);
    double& have = kept.have[resource];
    // Stops at the room but never takes away: with room for 300, 290 + 20 becomes 300, while 350
    // stays 350.
    const double before = std::exchange(have, std::max(have, std::min(have + amount, room)));
    // Counts the whole units crossed, not the fraction added: from 10.9 to 11.1 returns 1, from
    // 10.1 to 10.3 returns 0.
    return static_cast<int>(have) - static_cast<int>(before);
}

void OwnTown::StartWork(int slot, uint8_t status, int minutes) {
    // There must be a free place. Place 0 is skipped by PassMinute, so work put there would never
    // end.
    const int place = FreeQueuePlace();
    kept.queue[place] = slot;
    kept.slots[slot].status = status;
    kept.slots[slot].minutesLeft = std::max(minutes, 1);
    TellState(slot);
    TellWork(place);
}

void OwnTown::EndWork(int slot, bool done) {
    // The slot must be in the queue. Its place is emptied before TellWork, which then reports it
    // as free; the other places do not move up.
    const auto place = std::ranges::find(kept.queue, slot);
    *place = 0;
    TellWork(static_cast<int>(place - kept.queue.begin()));
    Building& one = kept.slots[slot];
    const uint8_t work = std::exchange(one.status, Struct_Normal);
    // A building cancelled while being made vanishes; other work just stops and leaves the
    // building as it was. Nothing is paid back here.
    if (!done) return work == Struct_Making ? Remove(slot) : TellState(slot);
    for (auto& [other, piece] : kept.slots) {
        // Walls are upgraded together: finishing one piece raises every wall piece by a level. Any
        // other work touches only its own slot.
        if (other != slot && !(work == Struct_Upgrade && one.type == kWall && piece.type == kWall)) continue;
        // The level goes up first, because the hit points below are filled to the maximum of the
        // new level.
        piece.level += work == Struct_Upgrade;
        if (work != Struct_Search) piece.hp = MaxHp(piece);
        TellState(other);
    }
    if (work == Struct_Repair) {
        Tell(27, PacketWriter().Write<uint8_t>(one.type));
    } else if (work == Struct_Search) {
        const int stone = Gain(kStone, owner.server.Chance("town").Roll(20, 60)),
                  metal = Gain(kMetal, owner.server.Chance("town").Roll(10, 40));
        // Both rolls are well above zero, so two zeros mean that there was no room for either.
        if (!stone && !metal) TellFull();
        Tell(30,
             PacketWriter().Write<uint8_t>(3).Write<int32_t>(place - kept.queue.begin(), stone, metal, 0, 0));
    } else {
        Tell(17, PacketWriter().Write<uint16_t>(one.type).Write<uint8_t>(work == Struct_Upgrade ? 2 : 3));
    }
    // A finished building counts in Sum from now on, so the yields are told again along with the
    // stock.
    TellResources();
}

// It takes half of the hit points at once, and burns until the brigade comes or nothing is left to burn.
void OwnTown::Ignite(int slot) {
    Building& one = kept.slots.at(slot);
    one.hp = MaxHp(one) / 2;
    // Anything but 0 means burning. PassMinute counts it up, and TellFire below reads it, so it
    // must be set first.
    one.burnsFor = 1;
    TellState(slot);
    TellFire(slot);
    SayInChat(owner, "一座小屋著火了！拖動畫面就能找到它，火滅後點它的名字修理。");
}

void OwnTown::FightFire(int slot) {
    Building& one = kept.slots.at(slot);
    // One finished station linked to the burning building is enough. A station being upgraded or
    // repaired still serves.
    const auto comes = [&](const auto& entry) {
        const Building& station = entry.second;
        return station.type == kFireStation && station.status != Struct_Making &&
               Grid().AreLinked(TownRules::Footprint(one.type, one.place),
                                TownRules::Footprint(station.type, station.place));
    };
    if (!one.burnsFor || std::ranges::none_of(kept.slots, comes)) return;
    // Cleared before telling, since TellFire reads it. The lost hit points stay lost until a
    // repair.
    one.burnsFor = 0;
    TellFire(slot, /*wasPutOut=*/true);
}

void OwnTown::PassMinute() {
    ++kept.minutes;
    // The queue is walked by place, so EndWork may empty the current one without upsetting the
    // loop.
    for (int place = 1; place <= MaxTownMaking; ++place)
        if (const int slot = kept.queue[place])
            --kept.slots[slot].minutesLeft > 0 ? TellWork(place) : EndWork(slot, true);
    std::vector<int> cottages;
    int harvest = 0;
    for (auto& [slot, one] : kept.slots) {
        // A fire starts at 1, so the eighth minute after it makes 9 and brings the first try. The
        // brigade tries again each minute, so a road laid later still helps.
        if (one.burnsFor && ++one.burnsFor > kBrigadeMinutes) FightFire(slot);
        // After 60 minutes the fire goes out by itself, without giving back hit points.
        if (one.burnsFor > kBurntOutMinutes) one.burnsFor = 0, TellFire(slot);
        if (one.type == kCottage && one.status == Struct_Normal) cottages.push_back(slot);
        // Harvest follows the town's clock, not the time of sowing: a field sown at minute 119
        // yields its first 20 food at minute 120.
        if (one.sowings && kept.minutes % kHour == 0) {
            --one.sowings;
            TellSowings(slot);
            harvest += kHarvest;
        }
    }
    int food = Gain(kFood, harvest);
    // A harvest is at least 20, so a gain of 0 means the store was already full.
    if (harvest && !food) TellFull();
    // The amount travels in one byte, so 600 food is told as 255, 255 and 90.
    for (constexpr int kMostTold = 255; food > 0; food -= kMostTold)
        Tell(19, PacketWriter().Write<uint8_t>(3, std::min(food, kMostTold)));
    if (kept.minutes >= kept.nextFire && !cottages.empty() &&
        gGameRuleFunc::IsTownSceneNum(owner.character->scene)) {
        Ignite(cottages[owner.server.Chance("town").Roll(0, static_cast<int>(cottages.size()) - 1)]);
        // Counted from the actual fire, not from when it was due: due at 300 but lit at 450 sets
        // the next to 750.
        kept.nextFire = kept.minutes + kFireMinutes;
    }
    const Yields yields = Sum();
    // Sum gives the yield of 18 minutes. Smithy levels adding up to 3 make 30 metal, about 1.67 a
    // minute; the fractions add up in the stock.
    for (const int resource : {kMetal, kStone, kFood}) Gain(resource, yields.each[resource] / 18.0);
    Gain(kPeople, (yields.prosperity / 3.0 + yields.homes * 0.02) / 60);
    if (kept.minutes % kHour == 0)
        kept.taxes += TownRules::Calc_ProduceTax(yields.prosperity, kept.have[kPeople], yields.homes);
    // The whole sum is offered each minute while the owner is in a town scene, and is cleared only
    // once GiveGold accepts it.
    if (gGameRuleFunc::IsTownSceneNum(owner.character->scene) && GiveGold(owner, kept.taxes)) kept.taxes = 0;
    TellResources();
}

// --- Telling

void OwnTown::Tell(int kind, const PacketText& fields) {
    // What the owner misses while away is not kept for later; TellAll gives the full state
    // instead.
    if (gGameRuleFunc::IsTownSceneNum(owner.character->scene)) owner.Send(93, kind, fields);
}

// Add and TellAll share this layout, so a change in the order or width of a field reaches both
// messages.
PacketWriter OwnTown::Record(int slot) const {
    const Building& one = kept.slots.at(slot);
    const TownPlace at = TownRules::CLxyrToGSxyr(one.place, one.type);
    PacketWriter out;
    out.Write<uint8_t>(slot)
        .Write<uint16_t>(one.type)
        .Write<uint8_t>(at.x, at.y, one.level)
        .Write<bool>(at.turned);
    out.Write<uint8_t>(one.status).Write<uint16_t>(one.hp, 0).Write<double>(0.0).Write<uint8_t>(0, 0, 0);
    return out.Write<double>(one.sowings).WriteBytes({std::string(24, '\0')});
}

void OwnTown::TellAll() {
    PacketWriter structures, roads, searchable;
    int count = 0;
    for (const auto& [slot, one] : kept.slots) {
        const TownPlace at = TownRules::CLxyrToGSxyr(one.place, one.type);
        if (slot < kFirstRoad)
            structures.WriteBytes(Record(slot)), ++count;
        else
            roads.Write<uint8_t>(slot - kFirstRoad + 1, at.x, at.y).Write<uint16_t>(one.hp);
    }
    Tell(1, PacketWriter().Write<int32_t>(owner.Id()).Write<uint8_t>(count).WriteBytes(structures));
    // The number comes from Count but the entries from slots 101 up. They agree only because roads
    // are kept to that range.
    Tell(13, PacketWriter().Write<uint8_t>(Count(kRoad)).WriteBytes(roads));
    for (int place = 1; place <= MaxTownMaking; ++place) TellWork(place);
    for (int index = 1; index <= 100; ++index)
        searchable.Write<bool>(
            CanSearch(owner.server.Table<CBuildingDataManager>().BuildingIdxToBuildingID(index)));
    Tell(26, searchable);
    // Record carries no fire, so burning buildings are told separately, after the structures
    // themselves.
    for (const auto& [slot, one] : kept.slots)
        if (one.burnsFor) TellFire(slot);
    TellResources();
}

void OwnTown::TellResources() {
    const auto [metal, stone, food, people] = kept.have;
    Tell(10, PacketWriter().Write<double>(metal, stone, food, people));
    // Bound by position, so the names must follow the order of the fields in Yields.
    const auto [each, store, homes, prosperity, power] = Sum();
    Tell(21, PacketWriter().Write<uint16_t>(each[kMetal], each[kStone], each[kFood], store, homes, prosperity,
                                            0, power));
}

void OwnTown::TellFull() {
    if (gGameRuleFunc::IsTownSceneNum(owner.character->scene))
        SayInChat(owner, "小鎮放不下更多了，穀倉升級後裝得多。");
}

void OwnTown::TellState(int slot) {
    const Building& one = kept.slots.at(slot);
    Tell(6, PacketWriter()
                .Write<uint8_t>(slot)
                .Write<uint16_t>(one.type)
                .Write<uint8_t>(one.status)
                .Write<uint16_t>(one.hp)
                .Write<uint8_t>(one.level, 0));
}

void OwnTown::TellFire(int slot, bool wasPutOut) {
    const Building& one = kept.slots.at(slot);
    const int burns = one.burnsFor ? 1 : 0;  // 0: it is over
    // Three cases differ by kind and the last two bytes: burning sends 1, 1, 1, burnt out 1, 0, 0,
    // and put out 6, 2, 0.
    Tell(19, PacketWriter()
                 .Write<uint8_t>(wasPutOut ? 6 : 1)
                 .Write<int32_t>(owner.Id())
                 .Write<uint8_t>(slot)
                 .Write<uint16_t>(one.type)
                 .Write<uint8_t>(wasPutOut ? 2 : burns, burns));
}

void OwnTown::TellSowings(int slot) {
    Tell(55, PacketWriter()
                 .Write<int32_t>(owner.Id())
                 .Write<uint8_t>(slot)
                 .Write<int32_t>(kept.slots.at(slot).sowings));
}

// The client works out how long the whole takes, and is told how much of that is done.
void OwnTown::TellWork(int place) {
    PacketWriter out;
    out.Write<uint8_t>(place, kept.queue[place]);
    // A free place sends only its number and a 0, with no time after them.
    if (const Building* one = Find(kept.queue[place])) {
        // A building being made is timed by its own level, other work by the next: an upgrade from
        // level 2 takes the minutes of level 3.
        const int level = one->level + (one->status != Struct_Making);
        const int all = one->status == Struct_Search
                            ? SearchTime
                            : TownRules::Calc_BuildCost(Data(one->type), level).minutes;
        // Work of 30 minutes with 12 left is told as 18.
        out.Write<int32_t>(all - one->minutesLeft);
    }
    Tell(4, out);
}
