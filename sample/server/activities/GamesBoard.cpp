// The route board: each payment deals a new board unless it is locked. The price is taken for each run.
#include "client/base/types/gGameSysConst.h"
#include "sample/server/GameServer.h"
#include "sample/server/activities/Games.h"

using gGameSysConst::Sport_TurnGame;

namespace {

enum Request : uint8_t { kNewBoard = 1, kDouble, kPayPoints, kPayTickets, kBoard };

struct Cell {
    // 0 for a plain prize. The good ones have their own, by which Run finds the cell that luck
    // asks for.
    uint8_t rank = 0;
    GamePrize prize;
};

constexpr Cell kGood[] = {{1, {36206}},  {31, {36205}}, {32, {36207}},
                          {61, {34441}}, {62, {26001}}, {63, {34007, 3}}};
constexpr GamePrize kPlain[] = {{33001, 2}, {33002, 2}, {33003}, {33006, 2}, {33210, 3}, {33100},
                                {33101},    {33200, 2}, {34008}, {30001, 5}, {30002, 3}, {30004}};

struct Board {
    std::array<Cell, 20> cells;
    bool doubled = false;

    // Counts from 1, as the client does, and doesn't check the range.
    Cell& At(int number) { return cells[static_cast<size_t>(number - 1)]; }
};

void Deal(Visitor& one) {
    Board& board = one.State<Board>();
    Dice& dice = Games::Chance(one);
    // Also wipes the ranks of the last board, on which the search for free cells below depends.
    for (Cell& cell : board.cells) cell = {0, dice.Pick(kPlain)};
    for (const Cell& good : kGood) {
        // Drawn again until the cell is a plain one, so no good prize replaces another. With 6
        // good ones for 20 cells there is always one free.
        Cell* cell = &dice.Pick(board.cells);
        while (cell->rank) cell = &dice.Pick(board.cells);
        *cell = good;
    }
    auto fields = PacketWriter().Write<uint8_t>(kBoard);
    for (const auto& [rank, prize] : board.cells)
        fields.Write<uint8_t>(rank).Write<uint16_t>(prize.item).Write<uint8_t>(prize.quantity);
    one.Send(57, 12, fields);
}

void Obey(Visitor& one, PacketReader& in) {
    if (one.State<GameVisit>().kind != Sport_TurnGame) return;
    if (in.Read<uint8_t>() == kDouble) {
        one.State<Board>().doubled = true;
        one.Send(57, 12, PacketWriter().Write<uint8_t>(kDouble, 1));
    } else if (const bool locked = in.Read<bool>(); !locked) {
        Deal(one);
    }
}

void Run(Visitor& one, PacketReader& in) {
    Board& board = one.State<Board>();
    // Doubling holds for one run. It doubles both the price and the prize: 30 points instead of
    // 15, and 6 pieces instead of 3.
    const int stake = std::exchange(board.doubled, false) ? 2 : 1;
    if (!Games::Pay(one, Sport_TurnGame, in.Read<uint8_t>(), stake))
        return one.Send(71, Sport_TurnGame, PacketWriter().Write<uint8_t>(2));
    GameVisit& visit = one.State<GameVisit>();
    const int luck = std::exchange(visit.luck, 0);
    visit.lampCell = Games::Chance(one).Roll(1, std::ssize(board.cells));
    // Luck moves the lamp to the cell with that rank. If no cell has it, the lamp stays where the
    // dice put it.
    for (int cell = 1; cell <= std::ssize(board.cells); ++cell)
        if (luck && board.At(cell).rank == luck) visit.lampCell = cell;
    GamePrize prize = board.At(visit.lampCell).prize;
    // The largest quantity on the board is 5, so twice that fits a byte.
    prize.quantity = static_cast<uint8_t>(prize.quantity * stake);
    Games::Win(one, prize);
    one.Send(71, Sport_TurnGame, PacketWriter().Write<uint8_t>(3, visit.lampCell, prize.quantity));
}

const Answers kAnswers{{57, 12, Obey}, {71, 21, Run}};

}  // namespace

void Games::OpenBoard(Visitor& one) {
    // A doubling left from an earlier visit must not raise the price of the first run.
    one.State<Board>().doubled = false;
    Deal(one);
}
