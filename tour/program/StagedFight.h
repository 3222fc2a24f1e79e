#pragma once
// Plays the server's part in a fight that has no rules: who stands where, and who does what to whom, is up to
// the caller. For looking at motions and for timing them.
#include <optional>
#include <vector>

#include "client/fight/FightTypes.h"

class Visitor;

class StagedFight {
public:
    struct Actor {
        FightCell cell;
        int npc = 0;  // 0 is a character: the player the first time, then strangers
    };
    static constexpr int kLife = 999;

    static std::optional<StagedFight>& Current(Visitor& player);
    StagedFight(Visitor& player, uint8_t ground, std::vector<Actor> actors);

    // On all whom the skill reaches at its highest level. `life` is what each gains or loses.
    void Perform(uint16_t skill, FightCell actor, FightCell aim, int life, uint8_t reaction = 0);
    void NewRound();
    void Refresh();  // full life for all, and no states
    void End();

private:
    Visitor& m_player;
    std::vector<Actor> m_actors;
    FightCell m_own;
};
