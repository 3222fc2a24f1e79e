#pragma once
// What the client asks of the server about the world boss.
#include "client/base/app/Managers.h"
#include "client/base/net/CConnect.h"
#include "client/base/net/PacketWriter.h"

enum class BossRequest : uint8_t {
    Ranking = 1,
    Fight,
    RankReward = 5,
    DamageReward,
    CreateTeam = 10,
    JoinTeam,
    LeaveTeam,
    TeamPage,
    BuyFight,
    TeamFight = 17,
    Kick,
    Disband,
    Life = 21,
    QuickFight
};

inline void Send(BossRequest request, const PacketText& fields = {}) {
    Manager<CConnect>()->SedMessage(189, static_cast<uint8_t>(request), fields);
}
