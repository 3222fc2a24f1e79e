/*
 * Draws a prize from a weighted list and shows the client that same list, so the chances on
 * display are those of the draw.
 */
#include "sample/server/shop/ShopLuckyBags.h"

#include "sample/server/GameServer.h"

namespace {

struct Prize {
    uint16_t item;
    uint8_t quantity;
    uint16_t weight;
};
constexpr Prize kPrizes[] = {{21691, 1, 5},   {25960, 1, 15},  {22008, 1, 30},
                             {34107, 1, 100}, {35142, 1, 100}, {35300, 5, 150},
                             {33003, 3, 200}, {33200, 5, 200}, {33006, 5, 200}};
// Must change along with kPrizes: a client that names this version is sent no list.
constexpr uint8_t kVersion = 1;

void TellContents(Visitor& one, PacketReader& in) {
    PacketWriter contents = PacketWriter().Write<uint16_t>(in.Read<uint16_t>());
    if (in.Read<uint8_t>() != kVersion) {
        PacketWriter weights = contents.Write<uint8_t>(kVersion);
        for (const Prize& prize : kPrizes) {
            weights.Write<uint16_t>(prize.weight);
            contents.Write<uint16_t>(prize.item).Write<uint8_t>(prize.quantity);
        }
        one.Send(91, 3, weights);
    }
    one.Send(91, 2, contents);
}

const Answers kAnswers{{91, 1, TellContents}};

}  // namespace

std::pair<uint16_t, int> DrawFromLuckyBag(Visitor& one) {
    int all = 0;
    for (const Prize& prize : kPrizes) all += prize.weight;
    // The weights add up to 1000. A lot of 6 passes the first prize's 5 and, with 1 left, falls to
    // the second. As the lot is at most the sum, the loop ends inside the list without a check.
    int lot = one.server.Chance("lucky bags").Roll(1, all);
    const Prize* prize = kPrizes;
    while ((lot -= prize->weight) > 0) ++prize;
    return {prize->item, prize->quantity};
}
