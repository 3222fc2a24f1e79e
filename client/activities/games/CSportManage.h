#pragma once
// The paid mini-games: which one is open, and what a play of each costs. The server opens and closes them.
#include <cstdint>
#include <vector>

#include "client/base/app/CBaseManage.h"

class PacketReader;

class CSportManage final : public CBaseManage {
public:
    uint8_t Sport_Kind = 0;  // of the game that is open; 0 for none

    bool IsOpenSport(uint8_t kind) const { return InfoOf(kind).IsOpen; }
    // For one play, in points and in tickets or coins. 0 where that way of paying isn't offered.
    uint16_t GetCosts(uint8_t kind) const { return InfoOf(kind).Costs; }
    uint16_t GetTokens(uint8_t kind) const { return InfoOf(kind).Tokens; }

    void Open(PacketReader& in);
    void Close();
    void RevCostInfo(PacketReader& in);
    static void SedCloseSport();  // the player has left the game
    void ResetOnLogout() override;

private:
    struct rPayGameInfo {
        bool IsOpen = false;
        uint16_t Costs = 0, Tokens = 0;
    };
    rPayGameInfo InfoOf(uint8_t kind) const;

    std::vector<rPayGameInfo> PayGameInfos;  // by kind
};
