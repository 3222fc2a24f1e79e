#pragma once
#include <cstdint>

// What stands on a map.
enum class E_HumKind : uint8_t {
    None,
    Player,   // the one who plays here
    Players,  // the others
    MapNpc,
    FollowNpc,
    SceneElm,
    GarNpc,
    MineNpc,
    OwnerNpc,
    Divide,
    WPlayers,
    Soldier,
    Machine,
    CtrlMach,
    AutoFollow,
    CtrlSold,
    ForeignNpc,
    MazeBlock,
    HomeFur,
    Traffic,
    Camp,
    GdThing,
    HomePillar,
};
