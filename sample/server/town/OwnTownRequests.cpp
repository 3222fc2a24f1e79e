// What a player may do in the own town.
#include "client/base/data/COneBuildingData.h"
#include "client/base/rules/SceneRules.h"
#include "sample/server/GameServer.h"
#include "sample/server/shop/ShopPoints.h"
#include "sample/server/social/SocialChat.h"
#include "sample/server/social/SocialTeams.h"
#include "sample/server/town/OwnTown.h"

using namespace gTownConst;
using Building = OwnTown::Building;

namespace {

// Enter puts every visitor down at this one spot. What keeps towns apart is the scene copy, not
// the place.
constexpr uint16_t kScene = 25000, kMiddleX = 1124, kMiddleY = 720;
// These go out as they stand, with the slot, in message 7: kNotNow is 2, kAtWork is 3, and 4 is
// skipped. Renumbering changes what the client is told.
enum Refusal { kBuildingLacksMaterial = 1, kNotNow, kAtWork, kNotThere = 5 };  // about a building
enum Result { kQueueIsFull = 1, kTaken, kLacksMaterial, kNotOnOffer, kLacksPoints };

// The enum type picks the overload, and with it the message: a Refusal is about one building and
// names its slot, a Result is about the request as a whole.
void Refuse(OwnTown& town, Refusal why, int slot) { town.Tell(7, PacketWriter().Write<uint8_t>(why, slot)); }
void Refuse(OwnTown& town, Result why) { town.Tell(28, PacketWriter().Write<uint8_t>(why)); }

bool IsThere(const Visitor& one) { return gGameRuleFunc::IsTownSceneNum(one.character->scene); }

// Turns a handler that wants a town into one that the answer table can hold. A request from
// outside a town scene is dropped without a reply.
template <void (*answer)(OwnTown&, PacketReader&)>
void InTown(Visitor& one, PacketReader& in) {
    if (OwnTown town(one); IsThere(one)) answer(town, in);
}

// For the requests that name a slot and the type of what stands there.
template <void (*answer)(OwnTown&, int slot, Building&)>
void About(Visitor& one, PacketReader& in) {
    // The packet must be read in this order: slot first, then the type inside the condition. A
    // type that differs from what stands in the slot means that the client's picture is out of
    // date, so the request is dropped in silence and the handler can rely on a building that
    // exists.
    OwnTown town(one);
    const int slot = in.Read<uint8_t>();
    if (Building* building = town.Find(slot);
        IsThere(one) && building && building->type == in.Read<uint16_t>())
        answer(town, slot, *building);
}

// Braces fix the order of the reads: X, Y, then the turn. A road has no third byte; its turn is
// set to true without reading, so one more read here would eat into whatever follows.
TownPlace ReadPlace(PacketReader& in, int type) {
    const TownPlace at{in.Read<uint8_t>(), in.Read<uint8_t>(), type == kRoad || in.Read<uint8_t>() != 0};
    return TownRules::GSxyrToCLxyr(at, type);
}

// --- Coming and going

void Enter(Visitor& one, PacketReader&) {
    constexpr int kLeaveTeamFirst = 1200135;  // each of them would see a town of his own
    if (IsThere(one)) return;                 // he has asked again before the answer
    if (IsInTeam(one)) return ShowText(one, kLeaveTeamFirst);
    auto& kept = OwnTown(one).kept;
    // Only a place in copy 0 is noted as home. Coming from another copy, he keeps the home noted
    // earlier, and Leave takes him there.
    if (one.sceneCopy == 0)
        std::tie(kept.homeScene, kept.homeX, kept.homeY) =
            std::tie(one.character->scene, one.character->x, one.character->y);
    // His own id serves as the number of the scene copy, which gives each owner a town to himself.
    one.MoveTo(kScene, kMiddleX, kMiddleY, one.Id());
}

void Leave(Visitor& one, PacketReader&) {
    if (!IsThere(one)) return;
    const auto& kept = OwnTown(one).kept;
    one.MoveTo(kept.homeScene, kept.homeX, kept.homeY);
}

// Starts over from the plan that a first visit uses, then sends the whole town again, because
// nothing the client had drawn holds any more.
void Reset(OwnTown& town, PacketReader&) {
    town.Found(OwnTown::Plan::New);
    town.TellAll();
}

// --- Building, moving, pulling down

void Place(OwnTown& town, int type, TownPlace place) {
    // Shared by Build and LayRoad. The checks run from what is offered at all, through the ground
    // and the queue, to the price. Paying is the last one, so that a request refused for another
    // reason costs nothing.
    const COneBuildingData& data = town.Data(type);
    // kNoBuilding stands for "nothing required" and always passes; otherwise at least one such
    // building of the given level must be counted.
    const auto has = [&](int other, int level) {
        return other == kNoBuilding || town.Count(other, level) > 0;
    };
    // A second required building is looked up only when StuffId[1] isn't zero.
    const bool offered = !TownRules::NoOpenBuild(type) && has(data.MachineId, data.MachineNeedLv) &&
                         (!data.StuffId[1] || has(data.StuffId[1], data.NeedLv[1]));
    // FreeSlot gives 0 when no slot is left for this type, and that is refused like a type that
    // has reached its MaxNum.
    if (!offered || town.Count(type) >= data.MaxNum || !town.FreeSlot(type)) return Refuse(town, kNotOnOffer);
    if (!town.Grid().CheckBuildingCanBuild(type, place)) return Refuse(town, kTaken);
    // Roads need no place in the queue, so they can be laid while it is full.
    if (type != kRoad && !town.FreeQueuePlace()) return Refuse(town, kQueueIsFull);
    if (!town.Pay(TownRules::Calc_BuildCost(data, 1))) return Refuse(town, kLacksMaterial);
    town.Add(town.FreeSlot(type), type, place);
}

void Build(OwnTown& town, PacketReader& in) {
    // The type has to be read before the place, since ReadPlace needs it to know whether a turn
    // byte follows.
    const int type = in.Read<uint16_t>();
    Place(town, type, ReadPlace(in, type));
}

void LayRoad(OwnTown& town, PacketReader& in) { Place(town, kRoad, ReadPlace(in, kRoad)); }

void Move(OwnTown& town, PacketReader& in) {
    in.Skip(1);
    const int slot = in.Read<uint8_t>();
    Building* one = town.Find(slot);
    // Roads can't be moved, only removed and laid anew.
    if (!one || one->type == kRoad) return Refuse(town, kNotNow, slot);
    if (one->status != Struct_Normal) return Refuse(town, kAtWork, slot);
    // The place is kept and checked in the form that ReadPlace returns, but the answer needs the
    // form that the client sent, hence the way back through CLxyrToGSxyr.
    const TownPlace place = ReadPlace(in, one->type), at = TownRules::CLxyrToGSxyr(place, one->type);
    if (!town.Grid(slot).CheckBuildingCanBuild(one->type, place)) return Refuse(town, kNotThere, slot);
    one->place = place;
    town.Tell(41, PacketWriter().Write<uint8_t>(slot, at.x, at.y).Write<bool>(at.turned));
}

void PullDown(OwnTown& town, int slot, Building& one) {
    // The hall stays for good. Any other building goes only while idle; work on it has to be ended
    // first, for example through Cancel.
    if (one.type == kHall) return Refuse(town, kNotNow, slot);
    one.status == Struct_Normal ? town.Remove(slot) : Refuse(town, kAtWork, slot);
}

void RemoveRoad(OwnTown& town, PacketReader& in) {
    // The client counts roads from 1, so 1 means slot kFirstRoad. A 0 gives kFirstRoad - 1, which
    // the next line turns away before it can hit a building.
    const int slot = OwnTown::kFirstRoad - 1 + in.Read<uint8_t>();
    if (slot >= OwnTown::kFirstRoad && town.Find(slot)) town.Remove(slot);
}

// --- Work

TownCost CostOf(OwnTown& town, const Building& one, int work) {
    if (work == Struct_Search) return {SearchTime, {SearchCost}};
    if (work == Struct_Repair)
        return TownRules::RepairCost(town.Data(one.type), one.level, one.hp, town.MaxHp(one));
    TownCost cost = TownRules::Calc_BuildCost(town.Data(one.type), one.level + 1);
    // People are asked for only when a building is first placed; an upgrade takes none.
    cost.of[kPeople] = 0;
    // An upgrade of one wall piece is charged for all of them: with 12 pieces counted, the cost is
    // taken 12 times.
    return cost.Times(one.type == kWall ? town.Count(kWall) : 1);
}

template <Status work>
void Start(OwnTown& town, int slot, Building& one) {
    const COneBuildingData& data = town.Data(one.type);
    // Repair wants a damaged building, an upgrade a whole one below its top level, and a search a
    // whole one at the top. Damage thus has to be repaired before anything else can start.
    const bool whole = one.hp == town.MaxHp(one), atTop = one.level >= data.MaxLevel;
    // Since one wall upgrade is paid for the whole wall, a second one must wait until no piece is
    // rising.
    const bool wallRises = std::ranges::any_of(town.kept.slots, [](const auto& entry) {
        return entry.second.type == kWall && entry.second.status == Struct_Upgrade;
    });
    const bool upgrades = whole && !atTop && one.type != kHall && !(one.type == kWall && wallRises) &&
                          (data.Kind != kNeedsInstitute || town.Count(kInstitute, 1));
    const bool allowed = work == Struct_Repair    ? !whole
                         : work == Struct_Upgrade ? upgrades
                                                  : whole && atTop && town.CanSearch(one.type);
    // Work in progress and fire are reported ahead of the general refusal, so that the player
    // learns the nearest reason. Paying again comes last.
    if (one.status != Struct_Normal) return Refuse(town, kAtWork, slot);
    if (one.burnsFor) return town.TellFire(slot);  // which says what to do about it
    if (!allowed || one.type == kRoad) return Refuse(town, kNotNow, slot);
    if (!town.FreeQueuePlace()) return Refuse(town, kQueueIsFull);
    const TownCost cost = CostOf(town, one, work);
    town.Pay(cost) ? town.StartWork(slot, work, cost.minutes) : Refuse(town, kBuildingLacksMaterial, slot);
}

void Cancel(OwnTown& town, int slot, Building& one) {
    if (one.status != Struct_Normal) town.EndWork(slot, /*done=*/false);
}

void Skip(OwnTown& town, PacketReader& in) {
    const size_t place = in.Read<uint8_t>();
    // Slot 0 means nobody, both for a place beyond the end of the queue and for an empty one. Any
    // other slot in the queue must hold a building, as Find is used unchecked below.
    const int slot = place < town.kept.queue.size() ? town.kept.queue[place] : 0;
    if (!slot) return;
    // The price follows the time left: 30 minutes cost 30 times CostPoint_PerMin.
    if (!TakePoints(town.owner, town.Find(slot)->minutesLeft * CostPoint_PerMin))
        return Refuse(town, kLacksPoints);
    town.EndWork(slot, /*done=*/true);
}

void Sow(OwnTown& town, PacketReader& in) {
    const int times = in.Read<uint8_t>(), slot = in.Read<uint8_t>();
    Building* field = town.Find(slot);
    // The limit itself may be reached: sowings plus the new times may equal MaxReFarmTimes but not
    // pass it.
    if (!field || field->type != kField || field->sowings + times > MaxReFarmTimes)
        return Refuse(town, kNotNow, slot);
    // Each sowing costs as much as a new kFlowerBed of level 1, whatever the level of the field.
    if (!town.Pay(TownRules::Calc_BuildCost(town.Data(kFlowerBed), 1).Times(times)))
        return Refuse(town, kBuildingLacksMaterial, slot);
    field->sowings += times;
    town.TellSowings(slot);
    SayInChat(town.owner, "種下去了。小鎮每過一小時收成一次，糧食就多一些。");
}

// The brigade of this town doesn't wait to be called, but it is asked all the same.
void CallBrigade(Visitor& one, PacketReader& in) {
    OwnTown town(one);
    if (const int slot = in.Read<uint8_t>(); town.Find(slot)) town.FightFire(slot);
}

// --- Buying: a point for each piece

bool Buy(OwnTown& town, std::array<int, 3> amounts) {
    // Points are taken for the sum of all three amounts at once, so he gets either everything or
    // nothing.
    if (!TakePoints(town.owner, amounts[kMetal] + amounts[kStone] + amounts[kFood]))
        return Refuse(town, kLacksPoints), false;
    for (const int resource : {kMetal, kStone, kFood}) town.kept.have[resource] += amounts[resource];
    town.TellResources();
    return true;
}

void BuyOne(OwnTown& town, PacketReader& in) {
    std::array<int, 3> amounts{};
    // The client counts resources from 1. A 0 wraps round to the largest size_t, and the check
    // below catches it together with numbers that are too high.
    const size_t resource = in.Read<uint8_t>() - 1;
    if (resource >= amounts.size()) return;
    amounts[resource] = in.Read<uint16_t>();
    Buy(town, amounts);
}

void BuyMissing(OwnTown& town, const TownCost& cost, int purpose) {
    std::array<int, 3> missing;
    // The stock is fractional and is cut down to whole pieces: with 99.6 in stock and 150 needed,
    // 51 are bought. Plenty of one resource doesn't make up for another, because each shortage
    // stops at 0. People aren't for sale.
    for (const int resource : {kMetal, kStone, kFood})
        missing[resource] = std::max(cost.of[resource] - static_cast<int>(town.kept.have[resource]), 0);
    if (Buy(town, missing)) town.Tell(29, PacketWriter().Write<uint8_t>(purpose));
}

void BuyForSlot(OwnTown& town, PacketReader& in) {
    // The purpose is also the kind of work that CostOf prices, and it goes back to the client
    // unchanged once the purchase is made.
    const int purpose = in.Read<uint8_t>();
    if (const Building* one = town.Find(in.Read<uint8_t>()))
        BuyMissing(town, CostOf(town, *one, purpose), purpose);
}

void BuyForType(OwnTown& town, PacketReader& in) {
    const int purpose = in.Read<uint8_t>();
    // Level 1 is what Place charges, so the purchase covers just what a new building lacks.
    BuyMissing(town, TownRules::Calc_BuildCost(town.Data(in.Read<uint16_t>()), 1), purpose);
}

// Enter stands bare because it is asked from outside a town; behind InTown it would never be
// answered.
const Answers kAnswers{
    {93, 1, Enter},
    {93, 2, Leave},
    {93, 3, InTown<Build>},
    {93, 4, About<PullDown>},
    {93, 5, About<Start<Struct_Upgrade>>},
    {93, 6, About<Start<Struct_Repair>>},
    {93, 7, About<Cancel>},
    {93, 9, CallBrigade},
    {93, 12, InTown<LayRoad>},
    {93, 13, InTown<RemoveRoad>},
    {93, 15, [](Visitor&, PacketReader&) {}},  // roads never wear here
    {93, 16, About<Start<Struct_Search>>},
    {93, 40, InTown<Move>},
    {93, 41, InTown<Skip>},
    {93, 42, InTown<Reset>},
    {93, 43, InTown<Sow>},
    {93, 51, InTown<BuyForSlot>},
    {93, 52, InTown<BuyOne>},
    {93, 53, InTown<BuyForType>},
};

// A town is founded with the first visit, and its time runs while its owner plays.
const On kVisit{Hooks::EnterScene, [](Visitor& one) {
                    if (!IsThere(one)) return;
                    OwnTown town(one);
                    // No slots at all is the sign of a town not yet founded. The clock below goes
                    // by the same sign.
                    if (town.kept.slots.empty()) town.Found(OwnTown::Plan::New);
                    town.TellAll();
                    // A fire that fell due while he was away is put off to at least 20 town
                    // minutes after his arrival: at minute 500, a fire set for 430 moves to 520,
                    // while one set for 700 stays.
                    town.kept.nextFire = std::max(town.kept.nextFire, town.kept.minutes + 20);
                    if (!std::exchange(town.kept.knowsTheClock, true))
                        SayInChat(one, "小鎮的時間過得快：一分鐘只要一秒，每小時收一次稅。");
                }};
const On kTime{Hooks::EnterGame, [](Visitor& one) {
                   if (one.IsResident()) return;
                   // Each tick is a minute of the town, wherever its owner is in the game, so a
                   // town hour takes 60 ticks.
                   one.Every(1, [](Visitor& owner) {
                       if (OwnTown town(owner); !town.kept.slots.empty()) town.PassMinute();
                   });
               }};
// His saved place becomes the home noted by Enter, so that he doesn't come back into the town
// scene.
const On kWakeAtHome{Hooks::LeaveGame, [](Visitor& one) {
                         if (!IsThere(one)) return;
                         const auto& kept = OwnTown(one).kept;
                         std::tie(one.character->scene, one.character->x, one.character->y) =
                             std::tie(kept.homeScene, kept.homeX, kept.homeY);
                     }};
const On kRich{Hooks::PrepareRich, [](Visitor& one) { OwnTown(one).Found(OwnTown::Plan::Grown); }};

// --- For tours. Buildings are named by their foremost cell: X Y.

int SlotAt(OwnTown& town, CommandWords& words) {
    // Braces make sure that X is taken from the words before Y.
    const TPoint cell{words.Number(), words.Number()};
    for (const auto& [slot, one] : town.kept.slots)
        if (one.place.Cell() == cell) return slot;
    throw std::runtime_error("nothing stands there");
}

const Commands kCommands{
    {"town-has",  // X Y TYPE [LEVEL]: it stands there, whole and idle
     [](Visitor& one, CommandWords& words) {
         OwnTown town(one);
         const Building& there = *town.Find(SlotAt(town, words));
         // The || runs left to right, so the type is read before the level, which is 1 when left
         // out.
         if (there.type != words.Number() || there.level != words.Number(1) ||
             there.status != Struct_Normal || there.hp != town.MaxHp(there))
             throw std::runtime_error(fmt::format("type {} of level {} in state {} stands there", there.type,
                                                  there.level, there.status));
     }},
    {"town-fire",
     [](Visitor& one, CommandWords& words) {
         OwnTown town(one);
         town.Ignite(SlotAt(town, words));
     }},
    {"town-stock",  // metal, stone, food, people
     [](Visitor& one, CommandWords& words) {
         OwnTown town(one);
         for (double& have : town.kept.have) have = words.Number();
         town.TellResources();
     }},
};

}  // namespace
