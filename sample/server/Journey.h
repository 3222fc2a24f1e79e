#pragma once
#include <utility>

#include "sample/server/GameServer.h"

struct Journey {
    std::pair<uint16_t, uint8_t> shown;  // the scene and storey that the client shows
};

inline std::pair<uint16_t, uint8_t> SceneAndStorey(const Visitor& one) {
    return {one.character->scene, one.storey};
}

// The client may still speak of the last scene.
inline bool IsOnTheWay(Visitor& one) {
    return !one.IsResident() && one.State<Journey>().shown != SceneAndStorey(one);
}
