#pragma once
// Where the vehicles that carry the player to a fixed place go.
#include <cstdint>
#include <span>

enum class E_TransmiKind;

namespace gTransportationConst {

struct Destination {
    int Name = 0;  // the number of its message text
    uint16_t Scene = 0;
    int x = 0, y = 0;
};
// The server knows them by their place in this list, from 1.
std::span<const Destination> Destinations(E_TransmiKind kind);

inline constexpr int C_TransmiFuel = 500;  // a vehicle must last for longer than this

}  // namespace gTransportationConst
