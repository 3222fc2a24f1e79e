#pragma once
// The paid mini-games of the mall's game room. Each play is paid for when it starts, and its prize is in the
// bag before the client shows it. Tours: `server luck N` lets the next play win prize N, or that of rank N;
// `server won` holds while the last prize lies in the bag.
#include <array>
#include <cstdint>

class Dice;
class Visitor;

struct GamePrize {
    uint16_t item = 0;
    uint8_t quantity = 1;
};

// State of a visitor.
struct GameVisit {
    uint8_t kind = 0;  // of the game that is open
    int luck = 0;
    // The last outcome
    GamePrize won;
    std::array<int, 3> wheels{};
    int lampCell = 0;
    std::array<uint8_t, 8> cards{};
};

namespace Games {

enum Way : uint8_t { kPoints = 1, kTickets, kCoins };

// Takes the price of so many plays; nothing unless that game is open and the bag has a free cell.
bool Pay(Visitor& one, uint8_t kind, uint8_t way, int plays = 1);
void Win(Visitor& one, GamePrize prize, bool announced = false);
Dice& Chance(Visitor& one);

// What the cards and the board do when their games open and close.
void SettleCards(Visitor& one);
void OpenBoard(Visitor& one);

}  // namespace Games
