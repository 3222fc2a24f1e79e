#pragma once
#include <random>

// Chance as the game needs it: any of the whole numbers from `first` to `last`.
inline int RandomInt(int first, int last) {
    static std::minstd_rand random{std::random_device{}()};
    return std::uniform_int_distribution(first, last)(random);
}
