/*
 * Draws its numbers from one generator, seeded at the first call.
 */
#include "client/types/Random.h"

#include <algorithm>
#include <random>

int RandomInt(int first, int last) {
    static std::minstd_rand random{std::random_device{}()};
    // A last below first yields first.
    return std::uniform_int_distribution(first, std::max(first, last))(random);
}
