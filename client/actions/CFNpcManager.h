#pragma once
// Turns what the server says of pets into changes of the players' records.
#include <cstdint>

#include "engine/core/Component.h"

class CFollowNpc;
class Cplayer;
class PacketReader;

class CFNpcManager final : public Component {
public:
    static Ref<CFollowNpc> GetPlayerFNpc(int iNpcID);  // the own player's; empty when there is none

    // Reports a pet to the service that keeps a record of them, if the operator has named one.
    enum Report : uint8_t { Joined, FullyGrown };
    static void SendWebFNpcData(int NPCID, Report Statue);

    // --- The own player's
    void RevInitFNpc(PacketReader& in);  // all of them
    void RevSetFNpcAttr(PacketReader& in);
    void RevSetGoFightFNpc(PacketReader& in);  // the one that walks out and fights
    void DisGoFightNpc();                      // comes back
    void RevChangePetModelingResult(PacketReader& in);

    // --- Anybody's
    void RevAddFollowNpc(PacketReader& in);
    void RevDelFollowNpc(PacketReader& in);
    void RevChangeName(PacketReader& in);
    void RevCancelGoFightNpc(PacketReader& in);
    void RevRidePet(PacketReader& in);
    void RevNotRidePet(PacketReader& in);

    // --- Of those who are there when one comes
    void RevLoginInitGoFightFNpc(PacketReader& in);
    void RevIntoSceneFNpc(PacketReader& in);
    void RevRidePetToMe(PacketReader& in);

private:
    void SendOutEarlyOne(Cplayer& player);

    // The pet that fights may be named before the player has it.
    struct {
        int player = 0, npc = 0;
    } m_early;
};
