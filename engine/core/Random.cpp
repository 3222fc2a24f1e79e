#include "engine/core/Random.h"

#include <algorithm>
#include <random>

namespace {

std::minstd_rand& Source() {
    static std::minstd_rand source{std::random_device{}()};
    return source;
}

}  // namespace

void SeedRandom(unsigned seed) { Source().seed(seed); }

int RandomInt(int first, int last) {
    return std::uniform_int_distribution(first, std::max(first, last))(Source());
}

float RandomFloat(float first, float last) {
    return std::uniform_real_distribution(first, std::max(first, last))(Source());
}
