/*
 * Fills the picnic box of a rich character, tells its client the content when it enters the game,
 * and takes pieces out again one by one.
 */
#include "sample/server/PicnicBox.h"

#include "client/base/net/PacketWriter.h"
#include "client/base/types/gSpecialItem.h"
#include "sample/server/GameServer.h"
#include "sample/server/Things.h"

namespace {

enum News : uint8_t { kPacked = 1, kEaten = 3 };

void Pack(Visitor& one) {
    Give(one, gSpecialIDConst::PicnicBoxID);
    one.character->State<PicnicBox>().food = {{1, {33401, 5}}, {2, {33402, 3}}, {4, {33200, 2}}};
}

void TellContent(Visitor& one) {
    for (const auto& [place, thing] : one.character->State<PicnicBox>().food)
        one.Send(23, 217,
                 PacketWriter()
                     .Write<uint8_t>(kPacked, place)
                     .Write<uint16_t>(thing.item)
                     .Write<uint8_t>(thing.quantity, 0));
}

const On kRich{Hooks::PrepareRich, Pack};
const On kEnter{Hooks::EnterGame, TellContent};

}  // namespace

void EatFromPicnicBox(Visitor& one, uint8_t place) {
    auto& food = one.character->State<PicnicBox>().food;
    // Without this, food[place] below would add an entry for a place that has none.
    if (!food.contains(place)) return;
    // No place stays with a quantity of 0: place 4 starts with 2, is erased by the second meal,
    // and a third is ignored.
    if (--food[place].quantity == 0) food.erase(place);
    one.Send(23, 217, PacketWriter().Write<uint8_t>(kEaten, place, 0).Write<uint16_t>(0, 0));
}
