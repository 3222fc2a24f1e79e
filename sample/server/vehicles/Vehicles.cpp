/*
 * Lets players drive vehicles from their bags, from setting one down to putting it away. Driving
 * holds the state of a ride: Park fills in place and item, Board sets isAboard, and PutVehicleAway
 * clears it all, so requests have to come in that order. Wear and fuel stay on the carried thing,
 * which is looked up anew for each use. Hooks end a ride when the scene doesn't suit the vehicle,
 * when the thing has left the bag or when it is worn out. A vehicle for a guild also founds a crew
 * on boarding, which is left before the ride is cleared.
 */
#include "sample/server/vehicles/Vehicles.h"

#include "client/base/data/CSceneDataManager.h"
#include "client/base/data/CTrafficSettingDataMgr.h"
#include "client/base/data/DataMgrs.h"
#include "client/base/rules/SceneRules.h"
#include "client/base/rules/TrafficRules.h"
#include "client/base/types/E_TrafficKind.h"
#include "client/base/types/gTransportationConst.h"
#include "sample/server/Commands.h"
#include "sample/server/GameServer.h"
#include "sample/server/Residents.h"
#include "sample/server/actions/Pets.h"
#include "sample/server/chars/Figures.h"
#include "sample/server/fight/Fights.h"
#include "sample/server/items/ItemTable.h"
#include "sample/server/items/Things.h"
#include "sample/server/social/Guilds.h"
#include "sample/server/social/SocialChat.h"
#include "sample/server/social/SocialTeams.h"

using namespace gGameRuleFunc;

namespace {

constexpr uint8_t kVehicles = 15;
constexpr uint16_t kRaft = 48005, kFuelCan = 35900;
constexpr int kFuelInCan = 600, kWearOfLeg = 1;
constexpr uint16_t kTown = 101, kForest = 103, kLake = 104;

struct Place {
    uint16_t scene, x, y;
};
// Where a saucer goes, as the texts from 1100100 on call them.
constexpr Place kDestinations[] = {
    {kTown, 1010, 1020},  {kTown, 1015, 1860},  {kTown, 1860, 1245}, {kTown, 1024, 720},  {kTown, 1240, 740},
    {kTown, 1060, 1600},  {kLake, 400, 620},    {kLake, 1020, 600},  {kLake, 1000, 260},  {kLake, 1620, 580},
    {kLake, 1020, 940},   {kLake, 340, 820},    {kLake, 420, 540},   {kForest, 190, 560}, {kForest, 600, 560},
    {kForest, 1400, 540}, {kForest, 1740, 560}, {kForest, 980, 430}, {kTown, 1010, 240}};
// The first spot is also where the sailor starts, and where he begins again after an interruption.
constexpr Place kSailorsRound[] = {
    {kLake, 700, 480}, {kLake, 1100, 440}, {kLake, 1300, 640}, {kLake, 860, 760}};

// Null when nothing is driven, and also when the place now holds some other item. CheckBag ends
// the ride on this.
CarriedThing* VehicleOf(Visitor& one) {
    const Driving& driving = one.State<Driving>();
    const auto found = one.character->bag.find(driving.place);
    return found != one.character->bag.end() && found->second.item == driving.item ? &found->second : nullptr;
}

PacketWriter Whose(Visitor& one) {
    PacketWriter out;
    out.Write<uint8_t>(one.State<Driving>().place).Write<int32_t>(one.Id());
    return out;
}

// Furnished and town scenes allow no vehicle at all; elsewhere the land type of the scene decides.
bool FitsScene(Visitor& one, uint16_t item) {
    const uint16_t scene = one.character->scene;
    return !IsFurSysSceneNum(scene) && !IsTownSceneNum(scene) &&
           FitsLand(item, one.server.Table<CSceneDataManager>().GetLandType(scene));
}

void Park(Visitor& one, PacketReader& in) {
    const auto place = in.Read<uint8_t>();
    const auto item = in.Read<uint16_t>();
    // Lets him choose another vehicle without boarding the first. If he is aboard one, its place
    // stays set and the test below refuses the new one.
    if (!one.State<Driving>().isAboard) PutVehicleAway(one);  // one that he never got into
    const auto& items = Items(one);
    const bool forCrew = items.IsTrafficOrgTool(item);
    const auto thing = one.character->bag.find(place);
    // Refusals are silent. A worn-out vehicle can't be set down, only the leader of a team may
    // drive, the whole team must fit the seats, and a vehicle for a crew needs a guild and no
    // team.
    if (thing == one.character->bag.end() || thing->second.item != item ||
        !(forCrew || items.IsTrafficTool(item)) || thing->second.used >= GetTrafficDurable(item) ||
        one.State<Driving>().place || IsInCrew(one) || one.character->State<Pets>().ridden ||
        !FitsScene(one, item) || &LeaderOf(one) != &one || std::ssize(TeamOf(one)) > SeatsOf(item) ||
        (forCrew && (IsInTeam(one) || !GuildOf(one))))
        return;
    one.State<Driving>() = {place, item};
    PacketWriter out = Whose(one);
    out.Write<uint16_t>(item).Write<int32_t>(one.character->x, one.character->y);
    // Others aren't shown a crew's vehicle at this point; they first hear of it when it is
    // boarded.
    if (forCrew) return one.Send(kVehicles, 26, out);
    out.Write<uint8_t>(thing->second.element, thing->second.elementValue);
    one.Send(kVehicles, 18, out);
    one.SendToOthers(kVehicles, 12, out);
}

void Board(Visitor& one, PacketReader&) {
    const CarriedThing* vehicle = VehicleOf(one);
    // Only the first boarding counts. The null test has to stand in front, or isAboard would be
    // set without a vehicle.
    if (!vehicle || std::exchange(one.State<Driving>().isAboard, true)) return;
    one.SendToScene(
        kVehicles, 10,
        Whose(one).Write<uint16_t>(vehicle->item).Write<uint8_t>(vehicle->element, vehicle->elementValue));
    if (Items(one).IsTrafficOrgTool(vehicle->item)) FoundCrew(one);
}

void Show(Visitor& viewer, Visitor& one) {
    // A vehicle that is only parked isn't shown to those who meet him later.
    if (const CarriedThing* vehicle = VehicleOf(one); vehicle && one.State<Driving>().isAboard)
        viewer.Send(23, 115,
                    PacketWriter()
                        .Write<int32_t>(one.Id())
                        .Write<uint16_t>(vehicle->item)
                        .Write<uint8_t>(vehicle->element, vehicle->elementValue));
}

// --- Wear and fuel

// Fuel is spent first.
void Wear(Visitor& one, int amount) {
    CarriedThing* vehicle = VehicleOf(one);
    if (!vehicle || one.IsResident()) return;
    // With 4 units of fuel and an amount of 10, 4 are burnt and 6 go into wear. Wear stops at the
    // durability of the vehicle.
    const int burnt = std::min<int>(amount, vehicle->firing), full = GetTrafficDurable(vehicle->item);
    vehicle->firing = static_cast<uint16_t>(vehicle->firing - burnt);
    vehicle->used = std::min(vehicle->used + amount - burnt, full);
    // Sent even for an amount of 0, which is how Refuel and the "wear" command report new values.
    one.Send(kVehicles, 14, Whose(one).Write<int32_t>(vehicle->used).Write<uint16_t>(vehicle->firing));
    if (vehicle->used < full) return;
    // The thing stays in the bag with full wear, so Park refuses it until it is repaired. The
    // message below takes the item from the thing, because Driving is empty by then.
    PutVehicleAway(one);
    one.Send(kVehicles, 15, PacketWriter().Write<int32_t>(one.Id()).Write<uint16_t>(vehicle->item));
}

bool Refuel(Visitor& one, uint8_t place, uint8_t) {
    const auto can = one.character->bag.find(place);
    // False says that this item isn't dealt with here; a can that is refused still returns true,
    // as he has been told why.
    if (can == one.character->bag.end() || can->second.item != kFuelCan) return false;
    constexpr int kDriveFirst = 1709605, kIsFull = 1709606;
    CarriedThing* vehicle = VehicleOf(one);
    // A can goes in whole or not at all, and the tank holds as much as the durability: with 1000,
    // 400 units leave room for a can and 401 don't.
    const bool fits = vehicle && vehicle->firing + kFuelInCan <= GetTrafficDurable(vehicle->item);
    if (!fits) return ShowText(one, vehicle ? kIsFull : kDriveFirst), true;
    TakeAt(one, place);
    vehicle->firing += kFuelInCan;
    Wear(one, 0);
    return true;
}

void FlyTo(Visitor& one, PacketReader& in) {
    using gTransportationConst::C_TransmiFuel;
    // Destinations are counted from 1, in the order of the table, so entries must not be
    // reordered.
    const auto number = in.Read<uint8_t>();
    const CarriedThing* vehicle = VehicleOf(one);
    if (!vehicle || IsTransmiTool(vehicle->item) != E_TransmiKind::UFO || number < 1 ||
        number > std::size(kDestinations))
        return;
    // What is left of the vehicle and its fuel must exceed the cost of the flight. With just as
    // much, Wear would reach the full durability and take the saucer away before the flight.
    if (GetTrafficDurable(vehicle->item) - vehicle->used + vehicle->firing <= C_TransmiFuel)
        return one.Send(kVehicles, 23);
    Wear(one, C_TransmiFuel);
    const auto [scene, x, y] = kDestinations[number - 1];
    one.MoveTo(scene, x, y);
}

// --- What ends a ride

void Travel(Visitor& one) {
    const uint16_t item = one.State<Driving>().item;
    // A boat is put away on every journey, even to a scene where it could sail.
    if (item && (!FitsScene(one, item) || GetTrafficWayKind(item) == E_TrafficWay::Sea)) PutVehicleAway(one);
}

// He will come back on foot.
void Land(Visitor& one) {
    Character& character = *one.character;
    std::tie(character.scene, character.x, character.y) = FootingNear(one);
}

void CheckBag(Visitor& one) {
    // Runs every second, so a ride ends soon after its vehicle has been sold, moved or otherwise
    // left its place.
    if (!VehicleOf(one)) PutVehicleAway(one);
}

bool HasNoSeat(Visitor& leader, Visitor& member) {
    const uint16_t item = leader.State<Driving>().item;
    // True forbids the team. The leader's team counts him too: with 2 seats and a team of 2,
    // nobody else can join.
    return IsInCrew(leader) || IsInCrew(member) || member.State<Driving>().place ||
           (item && std::ssize(TeamOf(leader)) >= SeatsOf(item));
}

bool TradeIn(Visitor& one, uint8_t place, uint8_t) {
    const uint16_t vehicle = Items(one).TrafficExchangeItemToTrafficId(one.character->ItemAt(place));
    if (!Items(one).Exists(vehicle)) return false;
    // Room is checked while he still holds the item, so he doesn't lose it for a vehicle that he
    // can't take.
    if (!FindRoom(one, vehicle)) return SayNoRoom(one), true;
    TakeAt(one, place);
    return Give(one, vehicle);
}

// --- A resident who sails

// Whoever takes him along has him ashore, without his raft.
void Sail(Visitor& sailor, size_t leg) {
    constexpr double kRest = 2, kWaits = 1;
    // Tries again with the same leg until he is free, so his round goes on after a team or a
    // fight.
    if ((IsInTeam(sailor) || IsFighting(sailor)) && !sailor.State<Driving>().isAboard)
        return void(sailor.After(kWaits, [leg](Visitor& one) { Sail(one, leg); }));
    if (!sailor.State<Driving>().isAboard) {
        const auto [scene, x, y] = kSailorsRound[0];
        sailor.MoveTo(scene, x, y);
        // Removes the raft left from an earlier round, since Drive gives him a new one.
        Take(sailor, kRaft);
        if (!Drive(sailor, kRaft)) return;
    }
    // Legs count on without end and wrap round the four spots: leg 5 leads to spot 1.
    const Place& goal = kSailorsRound[leg % std::size(kSailorsRound)];
    sailor.After(WalkResident(sailor, goal.x, goal.y) + kRest, [leg](Visitor& one) { Sail(one, leg + 1); });
}

void AddSailor(GameServer& server) {
    const auto [scene, x, y] = kSailorsRound[0];
    // Starts with leg 1, because he already stands at spot 0.
    Sail(server.AddResident(Character::Named("船夫阿浪", scene, x, y, 3)), 1);
}

const Answers kAnswers{
    {15, 14, Park},
    {15, 17, Park},
    {15, 7, Board},
    {15, 18, Board},
    {15, 10, [](Visitor& one, PacketReader&) { PutVehicleAway(one); }},
    {15, 13, Ignore},  // has heard of a break
    {69, kNoKind, FlyTo},
};
const On kStart{Hooks::Start, AddSailor, 5};  // after the town's residents, whose numbers stay
const On kEnterGame{Hooks::EnterGame, [](Visitor& one) { one.Every(1, CheckBag); }};
const On kLeaveGame{Hooks::LeaveGame, Land, 9};
const On kIntroduce{Hooks::Introduce, Show};
const On kWalk{Hooks::Walk, [](Visitor& one) { Wear(one, kWearOfLeg); }};
// At -1 it runs before the crews' handler, which then finds the crew already dissolved if the
// vehicle had to go.
const On kTravel{Hooks::Travel, Travel, -1};
const On kUse{Hooks::UseItem, Refuel};
const On kTradeIn{Hooks::UseItem, TradeIn};
const On kForbidTeam{Hooks::ForbidTeam, HasNoSeat};
const Commands kCommands{{"drive",
                          [](Visitor& one, CommandWords& words) {
                              if (!Drive(one, Narrow<uint16_t>(words.Number())))
                                  throw std::runtime_error("that can't be driven here");
                          }},
                         {"wear", [](Visitor& one, CommandWords& words) {
                              CarriedThing* vehicle = VehicleOf(one);
                              if (!vehicle) throw std::runtime_error("no vehicle is driven");
                              vehicle->used = words.Number();
                              Wear(one, 0);
                          }}};

}  // namespace

// On foot or on land his own place will do. Over water or in the air he gets the first destination
// listed for his scene, on the lake 400, 620, or the first of the whole table if the scene has
// none.
std::tuple<uint16_t, uint16_t, uint16_t> FootingNear(Visitor& one) {
    const Character& at = *one.character;
    const Driving& driving = one.State<Driving>();
    if (!driving.isAboard || GetTrafficWayKind(driving.item) == E_TrafficWay::Land)
        return {at.scene, at.x, at.y};
    const auto here = std::ranges::find(kDestinations, at.scene, &Place::scene);
    const auto [scene, x, y] = here != std::end(kDestinations) ? *here : kDestinations[0];
    return {scene, x, y};
}

int SeatsOf(uint16_t item) {
    return DataMgrs::TrafficSettingDataMgr->GetTrafficCapacity(GetTrafficKind(item));
}

bool Drive(Visitor& one, uint16_t item) {
    const uint8_t place = FindRoom(one, item);
    if (!Give(one, item, 1, Giving::Silent)) return false;
    // Goes through the same two requests as a client, so all the checks of Park apply. Board
    // ignores the content.
    for (const int parksAndGetsIn : {14, 7})
        one.Ask(kVehicles, parksAndGetsIn, PacketWriter().Write<uint8_t>(place).Write<uint16_t>(item));
    // Park refuses without an answer, so only the state shows whether it worked.
    return one.State<Driving>().item == item;
}

void PutVehicleAway(Visitor& one) {
    const uint8_t place = one.State<Driving>().place;
    if (!place) return;
    // The order matters: the crew is dissolved and the others are told while Driving still names
    // the place, and only then is it cleared.
    LeaveCrew(one);
    one.SendToOthers(kVehicles, 11, Whose(one));
    one.Send(kVehicles, 13, PacketWriter().Write<uint8_t>(place));
    one.State<Driving>() = {};
}
