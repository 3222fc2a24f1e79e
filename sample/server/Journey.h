#pragma once
#include "sample/server/GameServer.h"

struct Journey {
    uint16_t shown = 0;  // the scene that the client shows
};

// The client may still speak of the last scene.
inline bool IsOnTheWay(Visitor& one) {
    return !one.IsResident() && one.State<Journey>().shown != one.character->scene;
}
