// Repairs, lost property and exchange cards.
#include "sample/server/GameServer.h"
#include "sample/server/events/Events.h"
#include "sample/server/items/ItemTable.h"
#include "sample/server/items/Things.h"

namespace {

// Gives null for an empty bag place, so callers must check it. The pointer leads to the bag's own
// entry, so clearing the damage through it changes the bag itself.
CarriedThing* At(Visitor& one, uint8_t place) {
    const auto found = one.character->bag.find(place);
    return found == one.character->bag.end() ? nullptr : &found->second;
}

// --- Repairs

void Repair(Visitor& one, PacketReader& in) {
    const auto item = in.Read<uint16_t>();
    const auto place = in.Read<uint8_t>(), toolPlace = in.Read<uint8_t>();
    CarriedThing *thing = At(one, place), *tool = At(one, toolPlace);
    // All checks come before the tool is taken, so a refused request costs nothing. Comparing the
    // two pointers rejects a request that names one place as both the thing and its tool.
    if (!thing || !tool || thing == tool || thing->item != item || !thing->damage ||
        !Items(one).IsRepairTool(tool->item))
        return;
    TakeAt(one, toolPlace);
    thing->damage = 0;
    one.Send(23, 140, PacketWriter().Write<uint8_t>(1, 1, place).Write<int32_t>(0).Write<uint8_t>(0));
}

// --- Lost property: things found on the road, the same for everybody.

struct Lost {
    // The key is the number by which a client claims a piece, and it stays with the piece when
    // others are taken: once 1 is given back, the next list starts with 2.
    std::map<uint16_t, CarriedThing> pieces{
        {1, {.item = 10001, .damage = 120}}, {2, {.item = 10011, .damage = 30, .beatLevel = 3}},
        {3, {.item = 21001, .damage = 200}}, {4, {.item = 21002}},
        {5, {.item = 21003, .damage = 60}},  {6, {.item = 10001, .beatLevel = 1, .enhancement = 6}},
        {7, {.item = 10011, .damage = 90}}};
};

Then ListLost(Visitor& one, CommandWords&) {
    const auto& pieces = one.character->State<Lost>().pieces;
    PacketWriter out = PacketWriter().Write<uint16_t>(pieces.size());
    for (const auto& [number, piece] : pieces) {
        out.Write<uint16_t>(piece.item).Write<uint8_t>(piece.damage).Write<uint16_t>(piece.spar);
        out.Write<uint8_t>(piece.beatLevel, piece.differ)
            .Write<uint16_t>(piece.modeling)
            .Write<int32_t>(number);
        out.Write<uint8_t>(piece.saddleLevel).Write<uint16_t>(piece.enhancement);
    }
    one.Send(86, 1, out);
    return Then::GoOn;  // the form doesn't tell when it closes
}

// Each number is handled by itself, so one failure doesn't stop the rest. For 1, 1, 3 with enough
// room, the first 1 is given and erased, the second is no longer found, 3 is given, and the
// closing message carries 2 instead of 1.
void GetBack(Visitor& one, PacketReader& in) {
    auto& pieces = one.character->State<Lost>().pieces;
    bool all = true;
    for (int left = in.Read<uint8_t>(); left > 0; --left) {
        const auto found = pieces.find(in.Read<uint16_t>());
        if (found == pieces.end() || !Give(one, found->second, Giving::Silent)) {
            all = false;
            continue;
        }
        // Must come before the erase, which makes `found` invalid.
        one.Send(86, 2, PacketWriter().Write<uint16_t>(found->second.item));
        pieces.erase(found);
    }
    one.Send(86, 3, PacketWriter().Write<uint8_t>(all ? 1 : 2));
}

// --- Exchange cards: all have the same list.

constexpr std::pair<uint16_t, uint8_t> kChoices[] = {{33001, 5}, {33002, 3}, {33003, 1},
                                                     {35960, 1}, {10001, 1}, {21002, 1}};

void SendChoices(Visitor& one, uint8_t place, uint16_t card) {
    PacketWriter out = PacketWriter().Write<uint8_t>(2).Write<uint16_t>(1, card);
    out.Write<uint8_t>(1, std::size(kChoices));
    for (const auto& [item, quantity] : kChoices) out.Write<uint16_t>(item).Write<uint8_t>(quantity);
    one.Send(23, 108, out);
    one.Send(23, 108, PacketWriter().Write<uint8_t>(4, place));
}

// One request serves two steps: action 1 asks for the list, and any other value is an exchange,
// for which the number of cards, the entry and the item are read as well.
void UseCard(Visitor& one, PacketReader& in) {
    constexpr int kAskForList = 1;
    const auto action = in.Read<uint8_t>(), place = in.Read<uint8_t>();
    const uint16_t card = At(one, place) ? At(one, place)->item : 0;
    if (!Items(one).IsGECItem(card)) return;
    if (action == kAskForList) return SendChoices(one, place, card);
    const auto cards = in.Read<uint8_t>(), entry = in.Read<uint8_t>();
    // Entries count from 1, so 1 to 6 are valid, and entry 2 is kChoices[1], three of 33002.
    if (entry < 1 || entry > std::size(kChoices)) return;
    const auto [item, quantity] = kChoices[entry - 1];
    if (item != in.Read<uint16_t>()) return;
    // Room is checked before the cards are taken, so a full bag costs no card. Two cards for entry
    // 1 need room for 5 * 2 = 10 pieces.
    if (!HasRoomFor(one, item, quantity * cards)) return SayNoRoom(one);
    if (!TakeAt(one, place, cards)) return;
    Give(one, item, quantity * cards, Giving::Silent);
    PacketWriter out = PacketWriter().Write<uint8_t>(3).Write<uint16_t>(card).Write<uint8_t>(cards);
    // This is the quantity for one card, not the total; the number of cards stands earlier in the
    // message.
    one.Send(23, 108, out.Write<uint16_t>(item).Write<uint8_t>(quantity));
}

const Answers kAnswers{{23, 84, Repair}, {86, 2, GetBack}, {23, 133, UseCard}};
const EventActions kActions{{"list-lost-property", ListLost}};
const EventTests kTests{{"lost-property", [](Visitor& one, CommandWords&) {
                             return !one.character->State<Lost>().pieces.empty();
                         }}};

}  // namespace
