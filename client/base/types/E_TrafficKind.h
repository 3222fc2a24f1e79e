#pragma once
#include <cstdint>

// The kinds of vehicles. Those from Max on are defined by the vehicle table.
enum class E_TrafficKind : uint8_t {
    None = 0,
    Motor = 1,
    Blanket = 2,
    Car = 3,
    Raft = 4,
    Canoe = 5,
    Balloon = 6,
    SailBoat = 7,
    Aircraft = 8,
    AirPlane = 9,
    SteamBoat = 10,
    Convertible = 11,
    Yacht = 12,
    UFO = 13,
    Robot = 14,
    LifeBoat = 15,
    Submarine = 16,
    LandingCraft = 17,
    BalloonNY = 22,
    Max = 23,
};

// How one travels; None is on foot.
enum class E_TrafficWay : uint8_t { None, Land, Sea, Sky };

// What a vehicle does on the map: it stands there, or somebody rides it.
enum class E_TrafficUse : uint8_t { None, Throw, Use };

// The vehicles that carry the player to a place of a fixed list.
enum class E_TransmiKind { None, UFO, Submarine, LandingCraft, GoldenCloud };
