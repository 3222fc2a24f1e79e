// What a player does within his bag: moving, swapping, throwing away and selling.
#include "sample/server/GameServer.h"
#include "sample/server/items/Ground.h"
#include "sample/server/items/ItemTable.h"
#include "sample/server/items/Things.h"
#include "sample/server/shop/ShopPoints.h"

namespace {

// Tested one by one with &, so an item can carry several: a Restrict of 18 is 16 + 2, bound and
// not for sale.
constexpr int kBound = 2, kNoSale = 16, kNoThrowing = 128;  // bits of Restrict

// Nothing where something is held, such as goods for sale.
CarriedThing* At(Visitor& one, uint8_t slot) {
    // The pointer leads into the bag itself, so changes through it count at once. It holds until
    // that slot is erased, even if other slots come or go.
    const auto found = one.character->bag.find(slot);
    return found == one.character->bag.end() || Hooks::HoldsPlace(one, slot) ? nullptr : &found->second;
}

void Move(Visitor& one, PacketReader& in) {
    const auto from = in.Read<uint8_t>(), quantity = in.Read<uint8_t>(), to = in.Read<uint8_t>();
    CarriedThing *source = At(one, from), *target = At(one, to);
    if (!source || from == to || quantity < 1 || quantity > source->quantity) return;
    if (target) {
        if (target->item != source->item || !Items(one).GetCanOverlap(source->item) ||
            target->quantity + quantity > kMostInStack)
            return;
        target->quantity += quantity;
    } else {
        // Only a whole stack frees its old slot, so only then is that slot named as being left;
        // otherwise the rest still lies there.
        if (!FitsAt(one, source->item, to, quantity == source->quantity ? from : 0)) return;
        (one.character->bag[to] = *source).quantity = quantity;
    }
    // Source is still valid after bag[to] was added, as a std::map doesn't move its entries.
    // Moving 5 of 12 leaves 7; moving all 12 leaves 0, and the slot goes.
    if ((source->quantity -= quantity) == 0) one.character->bag.erase(from);
    one.Send(23, 10, PacketWriter().Write<uint8_t>(from, quantity, to));
}

void Swap(Visitor& one, PacketReader& in) {
    const auto first = in.Read<uint8_t>(), second = in.Read<uint8_t>();
    CarriedThing *a = At(one, first), *b = At(one, second);
    // Each thing is tried at the other's slot, which is named as being left because its present
    // content moves away.
    if (!a || !b || !FitsAt(one, a->item, second, second) || !FitsAt(one, b->item, first, first)) return;
    std::swap(*a, *b);
    SendBag(one);
}

// What is worn, or bound to its owner, can't lie on the ground;
// he is asked whether it shall be gone for good.
void Throw(Visitor& one, PacketReader& in) {
    const auto slot = in.Read<uint8_t>(), quantity = in.Read<uint8_t>();
    const CarriedThing* thing = At(one, slot);
    if (!thing || quantity < 1 || quantity > thing->quantity) return;
    const int restrictions = Items(one).GetRestrict(thing->item);
    if (restrictions & kNoThrowing) return;
    if (restrictions & kBound || Items(one).IsEquipItemId(thing->item))
        return one.Send(
            23, 212, PacketWriter().Write<uint8_t>(0, slot).Write<uint16_t>(thing->item).Write<uint8_t>(0));
    CarriedThing thrown = *thing;
    thrown.quantity = quantity;
    // The ground comes first: the bag loses the thing only if the drop worked.
    if (DropAtFeet(one, thrown)) TakeAt(one, slot, quantity);
}

void Dispose(Visitor& one, PacketReader& in) {
    const auto slot = in.Read<uint8_t>();
    const COneItemData& item = Items(one).GetOneItem(one.character->ItemAt(slot));
    // The tests run from left to right, so the quantity is read and the thing taken only if the
    // first two pass, and points follow only a successful TakeAt.
    if (item.ID && !(item.Restrict & kNoThrowing) && TakeAt(one, slot, in.Read<uint8_t>()))
        GivePurple(one, item.PurplePoint);
}

void Sell(Visitor& one, PacketReader& in) {
    const auto slot = in.Read<uint8_t>();
    if (!At(one, slot)) return;
    // Copied, because the erase below destroys the entry while the reply still needs its quantity.
    const CarriedThing thing = *At(one, slot);
    const COneItemData& item = Items(one).GetOneItem(thing.item);
    // Counted in 64 bits, as 50 pieces at 50,000,000 make 2,500,000,000, more than an int32_t
    // holds.
    const int64_t gold = int64_t{item.SellPrice} * thing.quantity;
    // Gold beyond kMostGold refuses the whole sale; no part of the stack is sold.
    if (item.Restrict & kNoSale || gold > kMostGold - one.character->gold) return;
    one.character->bag.erase(slot);
    one.character->gold += static_cast<int32_t>(gold);
    one.Send(27, 6, PacketWriter().Write<int32_t>(gold).Write<uint8_t>(slot, thing.quantity));
    GivePurple(one, item.PurplePoint);
}

void Furnish(Visitor& one) {
    constexpr std::pair<uint16_t, int> kThings[] = {{33210, 12}, {22008, 1}, {21691, 1},
                                                    {17001, 1},  {25959, 1}, {33211, 1},
                                                    {34171, 3},  {34268, 1}, {30334, 1}};
    for (const auto& [item, quantity] : kThings) Give(one, item, quantity);
    one.character->attributePoints += 12;
}

void EmptyBag(Visitor& one, CommandWords&) {
    // Walks over a copy, since TakeAt removes entries from the bag and erasing the current one
    // would break the loop.
    for (const auto& [place, thing] : std::map(one.character->bag)) TakeAt(one, place, thing.quantity);
}

const Answers kAnswers{{23, 10, Move}, {23, 135, Swap}, {23, 3, Throw}, {23, 124, Dispose}, {27, 3, Sell}};
const On kRich{Hooks::PrepareRich, Furnish, -1};
const On kDemo{Hooks::PrepareDemo, [](Visitor& one) { Give(one, 34171); }};
const Commands kCommands{{"empty-bag", EmptyBag}};

}  // namespace
