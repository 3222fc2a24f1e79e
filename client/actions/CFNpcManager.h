#pragma once
// Turns what the server says of pets into changes of the players' records.
#include <cstdint>

#include "engine/core/Component.h"

class PacketReader;

class CFNpcManager final : public Component {
public:
    void RevInitFNpc(PacketReader& in);          // all of the own ones
    void RevSetGoFightFNpc(PacketReader& in);    // the one that walks out and fights
    void DisGoFightNpc();                        // comes back
    void RevCancelGoFightNpc(PacketReader& in);  // so does anybody's
};
