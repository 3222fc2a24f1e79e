/*
 * Opens and closes the mini-games, and plays those with wheels and the doll machine. Open notes
 * the kind in GameVisit, and Pay accepts only that kind, so a play needs its game to be opened
 * first. From there a play goes through Pay to the choice of a prize and on to Win, which notes
 * the prize and hands it over; the client hears of it last. Prices and prize lists stand in one
 * table, and the route board uses Pay, Win and Chance as well.
 */
#include "sample/server/activities/Games.h"

#include "client/base/types/gGameSysConst.h"
#include "client/base/types/gSpecialItem.h"
#include "sample/server/GameServer.h"
#include "sample/server/items/Ground.h"
#include "sample/server/shop/ShopPoints.h"

using namespace gGameSysConst;
using namespace gSpecialItem;

namespace {

using PrizeList = std::array<GamePrize, 10>;  // the best first

struct Game {
    uint8_t kind;
    // The price of one play, either in points or in tokens. Tickets and coins cost the same
    // number.
    uint16_t points, tokens;
    PrizeList prizes{};  // of those with wheels
};

// clang-format off
constexpr Game kGames[] = {
    {Sport_CatchDoll, 10, 1},
    {Sport_Poke, 10, 1},
    {Sport_TurnGame, 15, 1},
    {Sport_Slotmach, 5, 1,
     {{{36207}, {26001}, {36204}, {33100}, {34007, 2}, {33003, 2}, {33006, 2}, {33210, 2}, {33002}, {33001}}}},
    {Sport_Slotmach2, 20, 2,
     {{{36205}, {61063}, {61064}, {61065}, {26004}, {23003}, {61062}, {34008, 2}, {30004, 2}, {30002, 3}}}},
    {Sport_Slotmach3, 30, 3,
     {{{36206}, {36205}, {35301}, {34441}, {34238}, {34168}, {34107}, {34007, 3}, {33200, 3}, {33101}}}},
    {Sport_PrizeRollThird, 10, 1,
     {{{36200}, {36201}, {36202}, {36203}, {36204}, {36205}, {36206}, {36207}, {34008}, {33003}}}},
};
// clang-format on

// By the doll's look.
constexpr uint16_t kDolls[] = {36200, 36208, 36201, 36209, 36202, 36203, 36210};
// Also the thing for which Pay looks for room before it takes the price.
constexpr GamePrize kConsolation{33210};

const Game* Find(uint8_t kind) {
    const auto game = std::ranges::find(kGames, kind, &Game::kind);
    return game != std::end(kGames) ? game : nullptr;
}

void SendPrices(Visitor& one) {
    auto fields = PacketWriter().Write<uint8_t>(3, Sport_TurnGame, std::size(kGames));
    for (const Game& game : kGames)
        fields.Write<uint8_t>(game.kind).Write<bool>(true).Write<uint16_t>(game.points, game.tokens);
    one.Send(57, 3, fields);
}

void Open(Visitor& one, PacketReader& in) {
    const Game* game = Find(in.Read<uint8_t>());
    // An unknown kind is answered with 1 and leaves the open game as it was.
    if (!game) return one.Send(57, 3, PacketWriter().Write<uint8_t>(1));
    Games::SettleCards(one);
    one.State<GameVisit>().kind = game->kind;
    // A first prize with the item 0 means that the game has no list, as only those with wheels do.
    if (game->prizes[0].item) {
        auto list = PacketWriter().Write<uint8_t>(game->kind == Sport_PrizeRollThird ? 6 : 3,
                                                  game->prizes.size() + 1);
        list.Write<uint16_t>(0);  // positions count from 1
        for (const GamePrize& prize : game->prizes) list.Write<uint16_t>(prize.item);
        one.Send(71, game->kind, list);
    }
    one.Send(57, 1, PacketWriter().Write<uint8_t>(game->kind).Write<uint16_t>(0).Write<uint8_t>(0));
    if (game->kind == Sport_TurnGame) Games::OpenBoard(one);
}

void Leave(Visitor& one, PacketReader&) {
    Games::SettleCards(one);
    // Once the kind is 0, Pay refuses every play, and a second request to leave is not answered.
    if (std::exchange(one.State<GameVisit>().kind, 0)) one.Send(57, 2);
}

// Three equal pictures for the best prizes, two for the next ones, none for the rest. On the rolls each
// animal is the prize that it shows.
void Spin(Visitor& one, PacketReader& in) {
    // The kind comes from the packet itself. Once Pay has accepted it, it equals the open one,
    // which Open took from the table, so Find below can't return null.
    const uint8_t kind = in.Kind();
    if (!Games::Pay(one, kind, in.Read<uint8_t>()))
        return one.Send(71, kind, PacketWriter().Write<uint8_t>(2));
    const bool rolls = kind == Sport_PrizeRollThird;
    // Positions up to triples show three equal pictures, those up to pairs two. On the slot
    // machines that is 1 to 4, 5 to 7, and nothing for 8 to 10; on the rolls 1 to 8, 9, and 10.
    const int pictures = rolls ? 8 : 16, triples = rolls ? 8 : 4, pairs = rolls ? 9 : 7;
    GameVisit& visit = one.State<GameVisit>();
    Dice& dice = Games::Chance(one);
    // A quarter of the plays share the triples evenly, the others the rest. On a slot machine each
    // of the first 4 prizes has 25 / 4 = 6.25 percent, and each of the other 6 has 12.5.
    int position = dice.Percent(25) ? dice.Roll(1, triples) : dice.Roll(triples + 1, 10);
    // Used up by one play and kept within 1 to 10, as it becomes an index below.
    if (visit.luck) position = std::clamp(std::exchange(visit.luck, 0), 1, 10);

    // For a triple the picture follows from the prize. The slot machines count backwards, so
    // position 1 shows picture 16 and position 4 shows 13; the rolls show the position itself.
    // Without a triple any picture will do.
    const int first = position > triples ? dice.Roll(1, pictures)
                      : rolls            ? position
                                         : pictures + 1 - position;
    // Moves on from the first picture and wraps around: from 15 of 16 by 3, (15 + 3 - 1) % 16 + 1
    // = 2. The steps stay below the number of pictures, so it can't come back to the first.
    const auto other = [&](int least, int most) {
        return (first + dice.Roll(least, most) - 1) % pictures + 1;
    };
    // The steps 1 to 3 and 4 to 7 don't overlap, so where both wheels differ from the first they
    // also differ from each other.
    visit.wheels = {first, position <= pairs ? first : other(1, 3),
                    position <= triples ? first : other(4, 7)};
    const GamePrize prize = Find(kind)->prizes[static_cast<size_t>(position - 1)];
    Games::Win(one, prize);
    const auto [a, b, c] = visit.wheels;
    one.Send(71, kind, PacketWriter().Write<uint8_t>(rolls ? 3 : 1, position, a, b, c, prize.quantity));
}

void Grab(Visitor& one, PacketReader& in) {
    if (!Games::Pay(one, Sport_CatchDoll, in.Read<uint8_t>()))
        return one.Send(71, Sport_CatchDoll, PacketWriter().Write<uint8_t>(2));
    const auto look = in.Read<uint8_t>();
    // The client reports the look of the doll, from 1. Every other value, 0 included, means that
    // none was caught and brings the consolation prize.
    const bool caught = look >= 1 && look <= std::size(kDolls);
    const GamePrize prize = caught ? GamePrize{kDolls[look - 1]} : kConsolation;
    Games::Win(one, prize);
    one.Send(71, Sport_CatchDoll,
             PacketWriter()
                 .Write<uint8_t>(3)
                 .Write<int32_t>(prize.item)
                 .Write<uint8_t>(prize.quantity)
                 .Write<bool>(caught));
}

const Answers kAnswers{{75, 4, Open},  {57, 1, Leave}, {71, 7, Grab}, {71, 8, Spin},
                       {71, 10, Spin}, {71, 19, Spin}, {71, 14, Spin}};
const On kEnter{Hooks::EnterGame, SendPrices};
const Commands kCommands{
    {"luck", [](Visitor& one, CommandWords& words) { one.State<GameVisit>().luck = words.Number(); }},
    {"won", [](Visitor& one, CommandWords&) {
         if (!CountOf(one, one.State<GameVisit>().won.item))
             throw std::runtime_error("the prize isn't in the bag");
     }}};

}  // namespace

bool Games::Pay(Visitor& one, uint8_t kind, uint8_t way, int plays) {
    // Checked before anything is taken, so a refusal here is free.
    if (one.State<GameVisit>().kind != kind || !FindRoom(one, kConsolation.item)) return false;
    const Game& game = *Find(kind);
    if (way == kPoints) return TakePoints(one, game.points * plays);
    // A way that is none of the three takes nothing and fails.
    return (way == kTickets || way == kCoins) &&
           Take(one, way == kTickets ? SpItem_GameTicket : SpItem_GameCoin, game.tokens * plays);
}

void Games::Win(Visitor& one, GamePrize prize, bool announced) {
    // Noted for the command "won", which looks for this item in the bag.
    one.State<GameVisit>().won = prize;
    GiveOrDrop(one, {prize.item, prize.quantity}, announced ? Giving::Announced : Giving::Silent);
}

Dice& Games::Chance(Visitor& one) { return one.server.Chance("games"); }
