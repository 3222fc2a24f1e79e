#pragma once
// How a feature starts a fight and learns how it went. FightField.h has the rules.
//
//   StartFight(visitor, {.enemies = {Fighter::Beast(visitor.server, 12001)},
//                        .done = [](Visitor& one, const FightOutcome& outcome) { … }});
#include <functional>

#include "client/base/types/E_FWSType.h"
#include "client/base/types/E_WarType.h"
#include "sample/server/Hooks.h"
#include "sample/server/fight/Fighter.h"

struct FightOutcome {
    enum Result { Won, Lost, Fled } result;  // who leaves the game or the scene has fled
    int rounds = 0;
    int64_t damage = 0;           // that the player's side has done
    std::vector<int32_t> beaten;  // the ids of the enemies who have fallen or were caught
};

// The background. Their drawings lie in sample/content/fights.
enum class FightGround : uint8_t { OfScene, Meadow = 50, Wood, Cave, Cliff, Castle, Arena, LakeAtNight };

struct FightPlan {
    // Up to eight, who act by themselves. Their numbers may be changed at will, and Fighter::Of makes the
    // double of a character.
    std::vector<Fighter> enemies;
    std::vector<int32_t> opponents;  // or players and residents, with their pets, by their ids
    FightGround ground{};
    E_FWSType field = E_FWSType::FWS_Normal;
    E_WarType style = E_WarType::War_Server;  // War_Event lets the client's event go on afterwards
    bool mayFlee = true, mayCatch = false, mayJoin = true;
    bool rewards = true;      // experience and gold for each beast
    bool harms = true;        // otherwise nobody leaves with less life or spirit than before
    int mostRounds = 0;       // after which the player's side has lost
    int attackPercent = 100;  // of the players' own
    // For each player and resident who took part, once its client shows the map again.
    std::function<void(Visitor&, const FightOutcome&)> done;
};

// False, and nothing happens, when somebody is busy (see CanFight) or there is nobody to fight against.
bool StartFight(Visitor& leader, FightPlan plan);
// The fighter who chooses now has done something else in its turn,
// such as changing clothes. Nothing outside fights.
void SpendTurn(Visitor& one);
// For the recordings: what the player, or the pet that fights, has put on there; 0 for nothing.
void RecordWorn(Visitor& one, bool isPet, int place, uint16_t item);
void ChangePetInFight(Visitor& one);  // for the one that is to fight now; it takes the turns of both
bool IsFighting(const Visitor& one);  // or watching, or on the way back to the map
bool CanFight(const Visitor& one);    // in a scene, and neither at a fight nor at a replay
// Whether a player of a team that is to fight still talks or trades. Unless it waits already, all hear of it.
bool MustWait(const std::vector<Visitor*>& team, bool waits);

namespace Hooks {
// Who else goes into a fight with somebody: add their ids.
inline constinit Hook<void(Visitor&, std::vector<int32_t>& mates)> GatherParty;
// True keeps wild beasts and challengers away, as during an event or a trade.
inline constinit Hook<bool(Visitor&)> IsLeftInPeace;
// The client has come to the fight of an event, and waits for it to begin: true once that is taken care of.
inline constinit Hook<bool(Visitor&)> EventFight;
// A fight has ended for a player or resident who took part, while its field still covers his screen.
inline constinit Hook<void(Visitor&, const FightOutcome&)> FightEnds;
// After any fight, as `done` is.
inline constinit Hook<void(Visitor&, const FightOutcome&)> AfterFight;
}  // namespace Hooks
