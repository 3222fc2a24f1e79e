#pragma once
// A tool can give the player the body of an NPC for a time,
// in which the own body can be taken back and left again.
#include "engine/core/Component.h"

class PacketReader;

class CChangeBodyManager final : public Component {
public:
    void UseChangeTool(uint8_t byIdx);  // in that place of the bag
    void UnChangeBody();                // asks how long it still lasts
    void Acquire_Yes();                 // from one body to the other
    void RevServerMsg(PacketReader& in);
};
