#pragma once
// Tries to break the game: plays tours up to a random step, and does there what no tour would. docs/wild.md
// tells what each run checks.
#include <cstdint>
#include <string>
#include <vector>

namespace Wild {

struct Options {
    std::string world;  // the packed one
    uint32_t seed = 1;
    int rounds = 1;  // each in one of the tours
    int count = 0;   // of messages or moves in a round
    std::vector<std::string> tours;
};

// Each answers whether the game has stood it; what went wrong is printed.
bool Server(const Options& options);
bool Player(const Options& options);
bool Line(const Options& options);
bool Outage(const Options& options);         // `count` is the moves made while the server is frozen
bool Interruptions(const Options& options);  // `count` is how often in a round
bool Order(const Options& options);
bool Late(const Options& options);
bool Day(const Options& options);      // `count` is the most megabytes
bool Evening(const Options& options);  // `count` is how many strangers come in a round

// `tour --wild KIND WORLD SEED ROUNDS COUNT TOUR…`, from KIND on.
bool Run(const std::vector<std::string>& words);

}  // namespace Wild
