// The bank: things, gold and more rows. It serves whoever asks, as there are many ways to open it.
#include "sample/server/items/Bank.h"

#include "client/base/rules/BankCells.h"
#include "sample/server/GameServer.h"
#include "sample/server/events/Events.h"
#include "sample/server/items/ItemTable.h"
#include "sample/server/items/Things.h"
#include "sample/server/shop/ShopPoints.h"

using BankCells::kInRow;

namespace {

Bank& BankOf(Visitor& one) { return one.character->State<Bank>(); }

TPoint SizeOf(Visitor& one, uint16_t item) {
    const COneItemData& data = Items(one).GetOneItem(item);
    // A thing without a width or height counts as one cell; with a size of 0 it would cover
    // nothing, and others could be laid over it.
    return data.ItemW && data.ItemH ? TPoint{data.ItemW, data.ItemH} : TPoint::One;
}

// The first cell of what covers this one; 0 for a free cell.
int HeadOf(Visitor& one, int cell) {
    for (const auto& [head, thing] : BankOf(one).things) {
        const TPoint size = SizeOf(one, thing.item);
        // Cells count from 1, row by row, so 1 is subtracted before splitting them into column and
        // row. If a row had 10 cells, cell 25 and head 14 would give x = 4 - 3 = 1 and y = 2 - 1 =
        // 1, which a thing of 2 by 2 covers.
        const int x = (cell - 1) % kInRow - (head - 1) % kInRow,
                  y = (cell - 1) / kInRow - (head - 1) / kInRow;
        if (x >= 0 && x < size.x && y >= 0 && y < size.y) return head;
    }
    return 0;
}

// Within the unlocked rows, with nothing in the way but what is leaving.
bool Fits(Visitor& one, uint16_t item, int head, int leaving = 0) {
    const TPoint size = SizeOf(one, item);
    // The first test keeps a thing from running over the right edge into the next row, the second
    // compares the cell below the head in its bottom row with the last unlocked one.
    if (head < 1 || (head - 1) % kInRow + size.x > kInRow ||
        head + (size.y - 1) * kInRow > BankCells::LastUsable(BankOf(one).unlocks))
        return false;
    // Walks the covered cells row by row: for a thing 2 wide, i = 3 is one cell right and one row
    // down.
    for (int i = 0; i < size.x * size.y; ++i)
        if (const int other = HeadOf(one, head + i % size.x + i / size.x * kInRow); other && other != leaving)
            return false;
    return true;
}

// How many of these can join what lies at a place of the bag or the bank.
int RoomOnStack(Visitor& one, const std::map<uint8_t, CarriedThing>& places, uint8_t at, CarriedThing thing) {
    const CarriedThing& stack = places.at(at);
    const bool joins = stack.item == thing.item && Items(one).GetCanOverlap(thing.item);
    // May be only a part: if 30 come to a stack with 10 left to fill, 10 join. Callers make sure
    // that the place is filled, as at() throws otherwise.
    return joins ? std::min<int>(thing.quantity, kMostInStack - stack.quantity) : 0;
}

int RoomAt(Visitor& one, uint8_t cell, const CarriedThing& thing, int leaving = 0) {
    // Only a head cell is a key here. A cell covered by a larger thing goes on to Fits, which
    // refuses it unless that thing is the one leaving.
    if (BankOf(one).things.contains(cell)) return RoomOnStack(one, BankOf(one).things, cell, thing);
    return Fits(one, thing.item, cell, leaving) ? thing.quantity : 0;
}

// Up to the firing; the levels follow.
PacketWriter Record(const CarriedThing& thing) {
    PacketWriter out;
    out.Write<uint16_t>(thing.item)
        .Write<uint8_t>(thing.quantity, thing.damage, thing.element, thing.elementValue);
    out.Write<uint16_t>(thing.spar).Write<double>(thing.until).Write<uint8_t>(thing.beatLevel, thing.differ);
    return out.Write<uint16_t>(thing.modeling, thing.madeFrom)
        .Write<int32_t>(thing.used)
        .Write<uint16_t>(thing.firing);
}

// Kept apart from Record because PutAt writes the cell between the two, while SendBank writes it
// before both and SaveSlot leaves it out.
PacketText Levels(const CarriedThing& thing) {
    return PacketWriter().Write<uint8_t>(thing.saddleLevel).Write<uint16_t>(thing.enhancement);
}

void Add(std::map<uint8_t, CarriedThing>& places, uint8_t at, const CarriedThing& thing) {
    // An existing stack keeps its other values and only grows. No limit is checked here, so the
    // quantity must have been measured with RoomAt or RoomOnStack before.
    if (const auto [there, isNew] = places.try_emplace(at, thing); !isNew)
        there->second.quantity += thing.quantity;
}

void PutAt(Visitor& one, uint8_t cell, const CarriedThing& thing) {
    Add(BankOf(one).things, cell, thing);
    one.Send(30, 10, Record(thing).Write<uint8_t>(cell).WriteBytes(Levels(thing)));
}

CarriedThing TakeOut(Visitor& one, uint8_t cell, int quantity) {
    auto& things = BankOf(one).things;
    // Copied before the stack shrinks, as the entry is erased when nothing remains. The cell must
    // be filled and hold at least this quantity.
    CarriedThing taken = things.at(cell);
    taken.quantity = static_cast<uint8_t>(quantity);
    if ((things[cell].quantity -= taken.quantity) == 0) things.erase(cell);
    one.Send(30, 5, PacketWriter().Write<uint8_t>(cell, quantity));
    return taken;
}

bool MayBeBanked(Visitor& one, uint8_t slot) {
    constexpr int kNoBank = 0x20;  // a bit of Restrict
    const auto& bag = one.character->bag;
    return bag.contains(slot) && !(Items(one).GetRestrict(bag.at(slot).item) & kNoBank);
}

// --- Things

// Onto the stacks of its kind, then into a free cell,
// as far as there is room. The client finds the same cells.
void SaveSlot(Visitor& one, uint8_t slot) {
    auto& things = BankOf(one).things;
    // Each round moves one part, until the slot is empty or TakeAt hands over nothing. With 30
    // pieces and two stacks that have 10 and 5 left to fill, the rounds move 10, 5, and then 15
    // into a free cell.
    while (MayBeBanked(one, slot)) {
        const CarriedThing thing = one.character->bag.at(slot);
        const auto stack = std::ranges::find_if(
            things, [&](const auto& lying) { return RoomAt(one, lying.first, thing) > 0; });
        const auto isFree = [&](int cell) { return !HeadOf(one, cell); };
        const uint8_t cell =
            stack != things.end() ? stack->first : BankCells::FindEmpty(SizeOf(one, thing.item), isFree);
        const auto part = TakeAt(one, slot, RoomAt(one, cell, thing));
        if (!part) return;
        Add(things, cell, *part);
        one.Send(30, 2, Record(*part).WriteBytes(Levels(*part)));
    }
}

void Save(Visitor& one, PacketReader& in) {
    while (!in.AtEnd()) SaveSlot(one, in.Read<uint8_t>());
    one.Send(30, 7);
}

void Draw(Visitor& one, PacketReader& in) {
    const auto& things = BankOf(one).things;
    bool isFull = false;
    while (!in.AtEnd()) {
        const auto cell = in.Read<uint8_t>();
        if (!things.contains(cell)) continue;
        // Whole stacks only, and the bank lets go after the bag has accepted. One without room
        // stays, the next cells are still tried, and the player is told once at the end.
        if (Give(one, things.at(cell), Giving::Silent))
            TakeOut(one, cell, things.at(cell).quantity);
        else
            isFull = true;
    }
    if (isFull) SayNoRoom(one);
    one.Send(30, 6);
}

void DropOnBank(Visitor& one, PacketReader& in) {
    const auto cell = in.Read<uint8_t>(), slot = in.Read<uint8_t>();
    if (!MayBeBanked(one, slot)) return;
    if (const auto part = TakeAt(one, slot, RoomAt(one, cell, one.character->bag.at(slot))))
        PutAt(one, cell, *part);
}

void DropOnBag(Visitor& one, PacketReader& in) {
    const auto slot = in.Read<uint8_t>(), cell = in.Read<uint8_t>();
    auto& bag = one.character->bag;
    if (!BankOf(one).things.contains(cell)) return;
    // A copy, since TakeOut may erase the entry.
    const CarriedThing thing = BankOf(one).things.at(cell);
    const int room = bag.contains(slot)              ? RoomOnStack(one, bag, slot, thing)
                     : FitsAt(one, thing.item, slot) ? thing.quantity
                                                     : 0;
    if (!room) return;
    Add(bag, slot, TakeOut(one, cell, room));
    SendBag(one);
}

void Move(Visitor& one, PacketReader& in) {
    const auto from = in.Read<uint8_t>(), to = in.Read<uint8_t>();
    const auto& things = BankOf(one).things;
    if (from == to || !things.contains(from)) return;
    // Naming the old place as leaving lets a large thing shift by one cell over its own area.
    // TakeOut runs before PutAt starts, so the old cells are free by then; if only a part joins a
    // stack, the rest stays.
    if (const int room = RoomAt(one, to, things.at(from), from))
        return PutAt(one, to, TakeOut(one, from, room));
    // Without room the two trade places, which needs no further test of the cells because both
    // cover the same area.
    if (!things.contains(to) || SizeOf(one, things.at(from).item) != SizeOf(one, things.at(to).item)) return;
    // The target must be emptied first, or Add would count the arriving thing onto the one lying
    // there.
    const CarriedThing other = TakeOut(one, to, things.at(to).quantity);
    PutAt(one, to, TakeOut(one, from, things.at(from).quantity));
    PutAt(one, from, other);
}

void TellRows(Visitor& one, bool isNew) {
    one.Send(30, 11, PacketWriter().Write<uint8_t>(BankOf(one).unlocks).Write<bool>(isNew));
}

void Unlock(Visitor& one, PacketReader&) {
    int& unlocks = BankOf(one).unlocks;
    // Points are asked for only below the limit, at the price for the present count. The client
    // hears the count even if nothing was bought.
    const bool paid = unlocks < BankCells::kMostUnlocks && TakePoints(one, BankCells::CostOfNextRow(unlocks));
    unlocks += paid;
    TellRows(one, paid);
}

// --- Gold

void Deposit(Visitor& one, PacketReader& in) {
    const int amount = in.Read<int32_t>();
    // Compared with the room that is left, before any gold is taken, so a full bank costs the
    // player nothing.
    if (amount > kMostGold - BankOf(one).gold) return one.Send(29, 3);
    if (!TakeGold(one, amount)) return;
    BankOf(one).gold += amount;
    one.Send(29, 1, PacketWriter().Write<int32_t>(amount));
}

void Withdraw(Visitor& one, PacketReader& in) {
    const int amount = in.Read<int32_t>();
    if (amount > BankOf(one).gold) return;
    // The balance shrinks only after the character has received the gold.
    if (!GiveGold(one, amount)) return one.Send(26, 3);
    BankOf(one).gold -= amount;
    one.Send(29, 2, PacketWriter().Write<int32_t>(amount));
}

void SendBank(Visitor& one) {
    PacketWriter out;
    for (const auto& [cell, thing] : BankOf(one).things)
        out.Write<uint8_t>(cell).WriteBytes(Record(thing)).WriteBytes(Levels(thing));
    one.Send(30, 1, out);
    one.Send(29, 4, PacketWriter().Write<int32_t>(BankOf(one).gold));
    TellRows(one, /*isNew=*/false);
}

// The bag has too few cells for all that a rich player tries out.
void Furnish(Visitor& one) {
    constexpr uint16_t kRod = 34041, kWhistle = 34451, kVacuum = 25730, kPaper = 34200, kWarehouse = 34452,
                       kWood = 30001, kSaddle = 25208, kSaddleBall = 34056;
    // Replaces the whole bank, so earlier things are gone. The list then fills cells 1 to 8
    // without asking Fits, so a larger thing in it would overlap its neighbours.
    BankOf(one) = {.unlocks = 3, .gold = 120'000};
    uint8_t cell = 0;
    for (const CarriedThing thing : {CarriedThing{kRod},
                                     {kWhistle, 5},
                                     {kVacuum},
                                     {kPaper, 5},
                                     {kWarehouse},
                                     {kWood, 40},
                                     {kSaddle},
                                     {kSaddleBall, 3}})
        BankOf(one).things[++cell] = thing;
}

template <uint8_t Kind>
Then OpenForm(Visitor& one, CommandWords&) {
    // Kind is the second number of the message, 5 for the money form and 6 for the other. Nothing
    // is noted on the server, so the requests below don't depend on it.
    one.Send(29, Kind);
    return Then::WaitForClient;
}

// A pair can mean different things each way: 30, 1 coming in is Draw, while 30, 1 going out from
// SendBank lists the content.
const Answers kAnswers{{29, 1, Withdraw}, {29, 2, Deposit},    {30, 1, Draw},      {30, 2, Save},
                       {30, 3, Move},     {30, 4, DropOnBank}, {30, 5, DropOnBag}, {30, 11, Unlock}};
const EventActions kActions{{"open-money-bank", OpenForm<5>}, {"open-bank", OpenForm<6>}};
const On kRich{Hooks::PrepareRich, Furnish};
const On kEnter{Hooks::EnterGame, SendBank};

}  // namespace
