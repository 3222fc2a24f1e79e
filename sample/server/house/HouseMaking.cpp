// Making things at the machines of a house.
#include <cmath>

#include "client/base/data/CCompound2DataManager.h"
#include "client/base/types/gSpecialItem.h"
#include "sample/server/GameServer.h"
#include "sample/server/house/House.h"
#include "sample/server/items/ItemTable.h"
#include "sample/server/items/Things.h"
#include "sample/server/shop/ShopPoints.h"
#include "sample/server/social/SocialChat.h"

using namespace gFurConst;

namespace {

// Finishing early costs a point for each 180 seconds begun; a bought material costs 3 points for
// each level of the item.
constexpr int kSecondsForPoint = 180, kPointsForLevel = 3;

// The recipe points into the server's recipe table and isn't owned here, so the table's records
// must stay where they are as long as an order exists.
struct Order {
    const COneCompoundItemRdData* recipe = nullptr;
    int batches = 0;
    double passed = 0;  // seconds, until it was last started

    // Timez counts minutes: with Timez 2, 3 batches and 100 seconds passed, 360 - 100 = 260 are
    // left. While the order runs this stays as it was at the start, since Halt alone adds the time
    // of the run.
    double Left() const { return recipe->Timez * 60.0 * batches - passed; }
};
// Rows are numbered from 1, so running is 0 when nothing is being made, and one order at most runs
// at a time. Start sets running, since and timer together; Halt cancels the timer and turns the
// time since then into passed.
struct Orders {
    std::map<uint8_t, Order> rows;
    uint8_t running = 0;
    double since = 0;
    ServerClock::Timer timer = 0;
};

Orders& OrdersOf(Visitor& one) { return one.character->State<Orders>(); }
void SendRow(Visitor& one, int kind, uint8_t row) { one.Send(64, kind, PacketWriter().Write<uint8_t>(row)); }

void SendOrders(Visitor& one) {
    PacketWriter out;
    for (const auto& [row, order] : OrdersOf(one).rows)
        out.Write<uint8_t>(row)
            .Write<uint16_t>(order.recipe->ItemId)
            .Write<uint32_t>(std::llround(order.passed * 1000))
            .Write<uint8_t>(order.batches);
    if (!OrdersOf(one).rows.empty()) one.Send(64, 1, out);
}

// The recipe of that number, if it is made at that furniture of the own house.
const COneCompoundItemRdData* ReadRecipe(Visitor& one, PacketReader& in) {
    // Both numbers are read before the check, so that the caller's next read begins at the same
    // place whether there is a machine or not.
    const rdRE_Furniture* machine = OwnPiece(one, in.Read<uint16_t>());
    const auto place = in.Read<uint16_t>();
    if (!machine) return nullptr;
    const auto& table = one.server.Table<CCompound2DataManager>();
    std::vector<COneCompoundItemRdData> recipes;
    table.FindUtensil(machine->ID, recipes);
    // A work platform also makes what its tools can. Its contents are numbers of other pieces,
    // with 0 for an empty place, so each is looked up for its item.
    for (const uint16_t tool : machine->ContentIdxAry)
        if (machine->ID == WorkPlatformID && tool) table.FindUtensil(OwnPiece(one, tool)->ID, recipes);
    // The client names a recipe by its index in the table. The address must be that of the table's
    // record, as the local copies end with this call.
    for (const auto& recipe : recipes)
        if (table.FindOneIdx(recipe.ItemId) == place) return &table.FindOne(recipe.ItemId);
    return nullptr;
}

// The materials count from 1 in StuffAry, and one listed twice adds up: 2 and 3 of an item for 2
// batches make 10.
std::map<uint16_t, int> Needs(const COneCompoundItemRdData& recipe, int batches) {
    std::map<uint16_t, int> needs;
    for (int i = 1; i <= recipe.StuffNum; ++i)
        needs[recipe.StuffAry.at(i).StuffId] += recipe.StuffAry[i].Num * batches;
    return needs;
}

void Halt(Visitor& one) {
    Orders& orders = OrdersOf(one);
    one.server.clock.Cancel(orders.timer);
    // Setting running to 0 here makes a second Halt harmless. The time added is capped at what was
    // left: with 100 seconds left, a run of 130 adds 100.
    if (const uint8_t row = std::exchange(orders.running, 0)) {
        Order& order = orders.rows.at(row);
        order.passed += std::min(order.Left(), one.server.clock.Now() - orders.since);
    }
}

// Herbs beside a French window bring twice as much, as the list of recipes says.
bool BringsTwice(const House& house, const COneCompoundItemRdData& recipe) {
    constexpr int kNear = 6;
    // Find gives 0 without herbs, and no piece has that number, so the search then ends at end().
    // Distance is columns plus rows: 4 and 2 is near enough, 4 and 3 is not.
    const auto herbs = house.pieces.find(house.Find(SpecFur_Grass));
    if (recipe.MachineId != SpecFur_Grass || herbs == house.pieces.end()) return false;
    return std::ranges::any_of(house.pieces, [&at = herbs->second](const auto& entry) {
        const rdRE_Furniture& one = entry.second;
        return one.ID == SpecFur_FrenchWindow && one.IsPlaced() && one.FloorIdx == at.FloorIdx &&
               std::abs(one.X - at.X) + std::abs(one.Y - at.Y) <= kNear;
    });
}

// Furniture goes into the house's store, all else into the bag.
void Finish(Visitor& one, uint8_t row, int points = 0) {
    Halt(one);
    Order& order = OrdersOf(one).rows.at(row);
    // The order counts as done before the product is handed over. If there is no room, the row
    // stays with nothing left, and continuing it later comes straight back here through Start.
    order.passed += order.Left();
    const auto& items = Items(one);
    const uint16_t product = order.recipe->ItemId;
    const bool isFurniture =
        items.IsCanPutInHome(product) == 0 && items.GetFurPutKind(product) != FurPutKind_4;
    House& house = HouseOf(one.server, one.Id());
    const auto store = [&] {
        return AddPiece(one.server, house, {.ID = product, .UseStatus = FurUseStatus_Retain}) != 0;
    };
    if (isFurniture ? !store() : !Give(one, product, order.recipe->MakeNum * order.batches, Giving::Silent))
        return SendRow(one, isFurniture ? 7 : 6, row);
    if (BringsTwice(house, *order.recipe)) store();
    // The reference order ends with this row, so nothing below may use it.
    OrdersOf(one).rows.erase(row);
    one.Send(64, 4, PacketWriter().Write<uint8_t>(row).Write<uint16_t>(points));
    constexpr uint8_t kPetsGetUp = 12;
    SendToHouse(one.server, house, 65, 15, PacketWriter().Write<uint8_t>(kPetsGetUp));
}

// The rest of the request: where the blueprint is, and who works.
void Start(Visitor& one, uint8_t row, PacketReader& in) {
    Orders& orders = OrdersOf(one);
    in.Skip(2);
    const auto maker = in.Read<uint8_t>();
    const auto npc = in.Read<int32_t>();
    // Only an order whose product found no room has no time left; it needs no worker or timer,
    // just another try.
    if (orders.rows.at(row).Left() <= 0) return Finish(one, row);
    one.Send(64, 10, PacketWriter().Write<uint8_t>(maker).Write<int32_t>(maker ? npc : 0));
    orders.running = row;
    orders.since = one.server.clock.Now();
    // The timer covers just the rest: an order of 360 seconds halted after 100 gets 260.
    orders.timer = one.After(orders.rows.at(row).Left(), [row](Visitor& later) { Finish(later, row); });
    SendRow(one, 2, row);
}

// What the request offers, if that is just what the recipe needs.
bool TakeMaterials(Visitor& one, std::map<uint16_t, int> needs, PacketReader& in) {
    // The needs are worked down by what is offered and must all end at 0. Gas counts through both
    // cans: 5 needed, 2 and 3 offered, leaves 0.
    std::array<int, 2> gas{};
    for (int& can : gas) {
        in.Skip(1);
        can = in.Read<uint16_t>();
        needs[C_GasID] -= can;
    }
    // A slot named twice is summed and a piece named twice counts once, so nothing can pay for two
    // needs.
    std::map<uint8_t, int> slots;
    std::set<uint16_t> pieces;
    for (int left = in.Read<uint8_t>(); left > 0; --left) {
        const auto slot = in.Read<uint8_t>();
        slots[slot] += in.Read<uint8_t>();
    }
    for (int left = in.Read<uint8_t>(); left > 0; --left) pieces.insert(in.Read<uint16_t>());
    for (const auto& [slot, count] : slots) {
        const auto thing = one.character->bag.find(slot);
        if (thing == one.character->bag.end() || thing->second.quantity < count) return false;
        needs[thing->second.item] -= count;
    }
    for (const uint16_t number : pieces) {
        if (!MayRemove(one, number) || OwnPiece(one, number)->HoldsAnything()) return false;
        --needs[OwnPiece(one, number)->ID];
    }
    // Too much is refused like too little, and an item that the recipe doesn't need ends below 0.
    if (std::ranges::any_of(needs, [](const auto& need) { return need.second != 0; })) return false;
    // This hook burns the gas when it succeeds, so it comes after all other checks; only then are
    // things and pieces taken.
    if ((gas[0] || gas[1]) && !Hooks::TakeGas(one, gas[0], gas[1])) return false;
    for (const auto& [slot, count] : slots) TakeAt(one, slot, count);
    for (const uint16_t number : pieces) RemovePiece(one.server, *HouseAround(one), number);
    return true;
}

// The client only sends the worker home.
void Refuse(Visitor& one) {
    constexpr int kNotNow = 73108;
    one.Send(64, 11);
    ShowText(one, kNotNow);
}

void Make(Visitor& one, PacketReader& in) {
    Orders& orders = OrdersOf(one);
    const COneCompoundItemRdData* recipe = ReadRecipe(one, in);
    const int batches = in.Read<uint8_t>();
    uint8_t row = 1;
    while (orders.rows.contains(row)) ++row;
    // TakeMaterials stands last because it takes things away: any other reason to refuse must be
    // found first. The row is the lowest free one, 2 when 1 and 3 are in use.
    if (!recipe || !batches || orders.running || row > MaxMakingThingNum ||
        !TakeMaterials(one, Needs(*recipe, batches), in))
        return Refuse(one);
    orders.rows[row] = {recipe, batches};
    SendOrders(one);
    Start(one, row, in);
}

// Also while the player visits somebody.
void Continue(Visitor& one, PacketReader& in) {
    // The machine is sought in the player's own house, wherever he is, and not through OwnPiece,
    // which goes by the house around him.
    const auto& pieces = HouseOf(one.server, one.Id()).pieces;
    const auto machine = pieces.find(in.Read<uint16_t>());
    const auto row = in.Read<uint8_t>();
    const Orders& orders = OrdersOf(one);
    const auto found = orders.rows.find(row);
    machine != pieces.end() && !orders.running && found != orders.rows.end() &&
            found->second.recipe->MachineId == machine->second.ID
        ? Start(one, row, in)
        : Refuse(one);
}

void Pause(Visitor& one, PacketReader& in) {
    const auto row = in.Read<uint8_t>();
    // Without the check for 0, a request for row 0 would match running while nothing is being
    // made.
    if (row && row == OrdersOf(one).running) Halt(one), SendRow(one, 3, row);
}

void Abort(Visitor& one, PacketReader& in) {
    const auto row = in.Read<uint8_t>();
    // Halt looks the running row up, so it must come before the erasing. The materials aren't
    // given back.
    if (row == OrdersOf(one).running) Halt(one), one.Send(64, 9);
    if (OrdersOf(one).rows.erase(row)) SendRow(one, 5, row);
}

void FinishNow(Visitor& one, PacketReader& in) {
    constexpr int kTooFewPoints = 1100002;
    Orders& orders = OrdersOf(one);
    const auto row = in.Read<uint8_t>();
    if (!row || row != orders.running) return;
    // Left doesn't know the present run, so its time is taken off here: 400 left at the start and
    // 30 seconds run leave 370, which cost 3 points. This has to be reckoned before Finish, which
    // ends the run.
    const auto price = static_cast<int>(
        std::ceil((orders.rows.at(row).Left() - (one.server.clock.Now() - orders.since)) / kSecondsForPoint));
    if (BalancesOf(one).points < price) return ShowText(one, kTooFewPoints);
    Finish(one, row, price);
    TakePoints(one, price);
}

// One turn of the hourglass finishes the running order.
void TurnHourglass(Visitor& one, PacketReader& in) {
    const auto place = in.Read<uint8_t>();
    const uint8_t row = OrdersOf(one).running;
    // With no order running, the hourglass isn't used up.
    if (!row || one.character->ItemAt(place) != gSpecialItem::SpItem_TimeCloak) return;
    Finish(one, row);
    UseOnce(one, place);
}

void BuyMaterials(Visitor& one, PacketReader& in) {
    const COneCompoundItemRdData* recipe = ReadRecipe(one, in);
    if (!recipe) return;
    for (const auto& [item, need] : Needs(*recipe, std::min<int>(in.Read<uint16_t>(), kMostInStack))) {
        // Only what is missing gets bought, and 255 at most, as the count is sent in one byte: 300
        // needed and 20 owned give 255, not 280.
        const int count = std::min(need - CountOf(one, item), 255);
        const int price = Items(one).GetLevel(item) * count * kPointsForLevel;
        // Skipped, while the others are still bought: what he has enough of, what is itself made
        // at a machine, what has no price and what finds no room. TakePoints comes last because it
        // takes the points.
        if (count <= 0 || one.server.Table<CCompound2DataManager>().GetMachineId(item) || !price ||
            !HasRoomFor(one, item, count) || !TakePoints(one, price))
            continue;
        Give(one, item, count, Giving::Silent);
        one.Send(64, 21,
                 PacketWriter().Write<uint8_t>(1).Write<int32_t>(price).Write<uint16_t>(item).Write<uint8_t>(
                     count));
    }
}

const Answers kAnswers{{64, 1, Make},      {64, 2, Continue},     {64, 3, Pause},          {64, 4, Abort},
                       {64, 5, FinishNow}, {64, 7, BuyMaterials}, {23, 108, TurnHourglass}};
// An order stands still while its owner is away: leaving halts it with its time kept, and entering
// only sends the list, so he has to continue it himself.
const On kEnter{Hooks::EnterGame, SendOrders}, kLeave{Hooks::LeaveGame, Halt};

}  // namespace
