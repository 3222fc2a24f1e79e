/*
 * Moves food between a character's bag and the numbered places of his picnic box, and reports
 * moves and bites to the client. A request goes through PutInOrTakeOut, which asks for the box
 * itself before PutIn or TakeOut acts, while eating comes in through EatFromPicnicBox. All work on
 * the character's one State<PicnicBox>, which TellContent sends when he enters the game.
 */
#include "sample/server/household/PicnicBox.h"

#include "client/base/net/PacketWriter.h"
#include "client/base/types/gSpecialItem.h"
#include "sample/server/GameServer.h"
#include "sample/server/items/ItemTable.h"
#include "sample/server/items/Things.h"

namespace {

enum News : uint8_t { kPacked = 1, kEmptied, kEaten };

void Pack(Visitor& one) {
    Give(one, gSpecialIDConst::PicnicBoxID);
    one.character->State<PicnicBox>().food = {{1, {33401, 5}}, {2, {33402, 3}}, {4, {33200, 2}}};
}

void TellPacked(Visitor& one, uint8_t place, bool isNew) {
    const CarriedThing& thing = one.character->State<PicnicBox>().food.at(place);
    one.Send(23, 217,
             PacketWriter()
                 .Write<uint8_t>(kPacked, place)
                 .Write<uint16_t>(thing.item)
                 .Write<uint8_t>(thing.quantity)
                 .Write<bool>(isNew));
}

void TellContent(Visitor& one) {
    for (const auto& [place, thing] : one.character->State<PicnicBox>().food) TellPacked(one, place, false);
}

void PutIn(Visitor& one, uint8_t slot, uint8_t place) {
    constexpr int kPlaces = 15;
    auto& food = one.character->State<PicnicBox>().food;
    const auto& bag = one.character->bag;
    // A filled place is refused even for the same food, so nothing is merged or overwritten here.
    if (!bag.contains(slot) || place < 1 || place > kPlaces || food.contains(place)) return;
    const int kind = Items(one).GetKind(bag.at(slot).item);
    if (kind != 23 && kind != 24 && kind != 32) return;  // the client keeps nothing else there
    food[place] = *TakeAt(one, slot, bag.at(slot).quantity);
    TellPacked(one, place, true);
}

void TakeOut(Visitor& one, uint8_t place) {
    auto& food = one.character->State<PicnicBox>().food;
    if (!food.contains(place)) return;
    // Given first and erased after, so food that finds no room in the bag stays in the box.
    if (!Give(one, food[place])) return SayNoRoom(one);
    food.erase(place);
    one.Send(23, 217, PacketWriter().Write<uint8_t>(kEmptied, place));
}

void PutInOrTakeOut(Visitor& one, PacketReader& in) {
    // The second byte is a bag slot when packing, but a place in the box when emptying; only
    // packing reads a third.
    const auto what = in.Read<uint8_t>(), from = in.Read<uint8_t>();
    if (!CountOf(one, gSpecialIDConst::PicnicBoxID)) return;
    if (what == kPacked) PutIn(one, from, in.Read<uint8_t>());
    if (what == kEmptied) TakeOut(one, from);
}

const Answers kAnswers{{23, 131, PutInOrTakeOut}};
const On kRich{Hooks::PrepareRich, Pack};
const On kEnter{Hooks::EnterGame, TellContent};

}  // namespace

void EatFromPicnicBox(Visitor& one, uint8_t place) {
    auto& food = one.character->State<PicnicBox>().food;
    if (!food.contains(place)) return;
    // A place left at quantity 0 would still count as filled, so it goes with its last piece.
    if (--food[place].quantity == 0) food.erase(place);
    one.Send(23, 217, PacketWriter().Write<uint8_t>(kEaten, place, 0).Write<uint16_t>(0, 0));
}
