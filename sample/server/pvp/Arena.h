#pragma once
// The arena and the lists of the best. Besides the players
// they name sixty champions who are never in the game.
#include <array>
#include <cstdint>

class GameServer;
class Visitor;
struct PacketText;

struct ArenaRecord {  // a character's State
    struct Chest {
        enum State : uint8_t { None, Ready, Opened } state = None;
        uint16_t kind = 0;
    };
    std::array<Chest, 3> chests;
    int wins = 0, winsToday = 0, energy = 10;
    int minutesToEnergy = 120, minutesToClearing = 360;
    int day = 0;
    uint8_t rewardedPlace = 0;  // of the last day, until its reward is taken
    uint8_t offlineFights = 0;  // 1 on, 2 off
};

// Rankings.cpp
int ArenaPlaceOf(Visitor& one);                 // 0 without a win
int PlaceInGroupOf(Visitor& one);               // among today's ten
void SendTodaysGroup(Visitor& one);             // to all in it
PacketText LooksOfTheBest(GameServer& server);  // of two champions, whom two people of the meadow look like
