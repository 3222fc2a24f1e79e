#pragma once
// Chance that falls the same way for the same seed.
#include <algorithm>
#include <random>

class Dice {
public:
    explicit Dice(std::seed_seq& seed) : m_source(seed) {}

    int Roll(int first, int last) {  // both included
        return std::uniform_int_distribution(first, std::max(first, last))(m_source);
    }
    bool Percent(int chance) { return Roll(1, 100) <= chance; }
    template <class List>
    decltype(auto) Pick(List& list) {  // which must not be empty
        return *std::next(std::begin(list), Roll(0, static_cast<int>(std::size(list)) - 1));
    }

private:
    std::mt19937 m_source;
};
