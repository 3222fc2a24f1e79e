// The wild beasts, and the two residents who make a living of them.
#include "sample/server/fight/FightWilds.h"

#include <algorithm>
#include <cmath>

#include "client/base/types/gRoleConst.h"
#include "sample/server/Commands.h"
#include "sample/server/GameServer.h"
#include "sample/server/actions/Pets.h"
#include "sample/server/fight/Fights.h"
#include "sample/server/fight/Skills.h"
#include "sample/server/growth/Growth.h"
#include "sample/server/social/SocialTeams.h"

namespace {

// The numbers count up from the first, so kLantern is 12004; a new name in between would shift
// those behind it.
enum Beast : uint16_t { kJelly = 12001, kMushroom, kBeetle, kLantern };
constexpr uint16_t kForest = 103, kLake = 104, kCaveMouth = 105;
constexpr int kShortestPeace = 1500, kLongestPeace = 2200;  // map units of walking
constexpr double kBreath = 10;                              // seconds after a flight

// A beast that is listed twice has two entries to be drawn: in the forest two of four are
// kMushroom. In a scene that isn't listed nothing attacks.
const std::map<uint16_t, std::vector<uint16_t>> kHaunts{
    {kForest, {kJelly, kMushroom, kMushroom, kBeetle}},
    {kLake, {kJelly, kJelly, kMushroom}},
    {kCaveMouth, {kBeetle, kLantern}},
};

// The point is the end of the latest leg. That leg is taken off the peace only at the next call of
// Walk, when he names a new end.
struct Walked {
    int x = 0, y = 0;
    double peace = 0;  // how far it is to the next beasts
    double leg = 0;    // that he has set out on; his client names its end
};

struct Flight {
    double restsUntil = 0;
};

Dice& DiceOf(Visitor& one) { return one.server.Chance("wilds"); }

void BeginPeace(Visitor& one) {
    // The stored point must be where he stands now, or the first leg would be measured from an old
    // place or even from another scene.
    one.State<Walked>() = {one.character->x, one.character->y,
                           one.IsResident() ? 0.0 : DiceOf(one).Roll(kShortestPeace, kLongestPeace)};
}

// As many as a beginner can deal with.
void Walk(Visitor& one) {
    Walked& walked = one.State<Walked>();
    const Character& at = *one.character;
    // The right side is complete before it is assigned, so the distance still uses the old point.
    // With a peace of 1500, a first leg of 400 leaves 1500, and the next call brings it to 1100.
    walked = {at.x, at.y, walked.peace - walked.leg, std::hypot(at.x - walked.x, at.y - walked.y)};
    const auto haunt = kHaunts.find(at.scene);
    // Peace goes on falling while another condition holds him back, so the beasts come at the
    // first step that meets them all.
    if (walked.peace > 0 || haunt == kHaunts.end() || one.IsResident() || !one.server.State<Wilds>().awake ||
        !CanFight(one) || MeetsNoBeasts(one))
        return;
    FightPlan plan{.mayCatch = true};
    // The limit grows by one every five levels: one beast up to level 4, two at most at level 5,
    // four from level 15 on. Below level 5 it's a kJelly in every haunt.
    for (int count = DiceOf(one).Roll(1, std::min(4, 1 + at.level / 5)); count > 0; --count)
        plan.enemies.push_back(
            Fighter::Beast(one.server, at.level < 5 ? +kJelly : DiceOf(one).Pick(haunt->second)));
    StartFight(one, std::move(plan));
}

// --- The residents

struct Hunter {
    const char* name;
    uint16_t scene, x, y;
    uint8_t figure, hair, level, element;
    uint16_t weapon, pet;
    std::vector<uint16_t> skills, prey;  // who has no prey waits for a challenge
};
// clang-format off
const Hunter kHunters[] = {
    {"獵人阿岩", kForest, 1100, 770, gRoleConst::Role_Man,   3, 14, 1, 10001, 14081, {13003, 13010}, {kBeetle, kMushroom, kLantern, kJelly, kMushroom}},
    {"劍客小楓", kLake,    330, 470, gRoleConst::Role_Woman, 2, 12, 4, 10001, 14162, {13007, 13017}, {}},
};
// clang-format on
constexpr double kHuntersRest = 4;  // seconds

// Only at home, and while somebody is there to see it. In a team he would draw the others into each fight.
void Hunt(Visitor& one, const Hunter& hunter) {
    // Holding the hunter by reference is fine for a timer, as kHunters lasts as long as the
    // program.
    const auto later = [&hunter](Visitor& rested) { Hunt(rested, hunter); };
    // Away from home or in a team he looks again after his rest, so the hunt goes on by itself
    // once he is back.
    if (IsInTeam(one) || one.character->scene != hunter.scene) return void(one.After(kHuntersRest, later));
    // Here no timer is set. With nobody around, or residents only, the hunt stops until Enter
    // starts it again.
    if (!CanFight(one) || std::ranges::all_of(one.server.Around(one), &Visitor::IsResident)) return;
    FightPlan plan{.mayCatch = true, .harms = false};
    for (const uint16_t beast : hunter.prey) plan.enemies.push_back(Fighter::Beast(one.server, beast));
    // Only the hunter himself sets the next timer; for another visitor this does nothing.
    plan.done = [later, id = one.Id()](Visitor& back, const FightOutcome&) {
        if (back.Id() == id) back.After(kHuntersRest, later);
    };
    StartFight(one, std::move(plan));
}

void MoveIn(GameServer& server) {
    for (const Hunter& hunter : kHunters) {
        Character character =
            Character::Named(hunter.name, hunter.scene, hunter.x, hunter.y, hunter.figure, hunter.hair);
        character.element = hunter.element;
        character.attributes = {14, 14, 8, 8, 8};
        character.equipment[0] = 0;  // bareheaded
        character.equipment[2] = hunter.weapon;
        Visitor& one = server.AddResident(std::move(character));
        // This pointer marks him as a hunter. Enter looks for it in everybody around, and finds
        // null in the others.
        one.State<const Hunter*>() = &hunter;
        SetLevel(one, hunter.level);
        for (const uint16_t skill : hunter.skills) TeachSkill(one, skill);
        // The pet has half the level of its master: 7 for one of level 14.
        if (const Pet* pet = GivePet(one, hunter.pet, hunter.level / 2)) SendPetToFight(one, pet->place);
    }
}

void Enter(Visitor& one) {
    BeginPeace(one);
    for (Visitor* other : one.server.Around(one))
        if (const Hunter* hunter = other->State<const Hunter*>()) Hunt(*other, *hunter);
}

const On kStart{Hooks::Start, MoveIn};
const On kEnter{Hooks::EnterScene, Enter, /*order=*/20};
const On kWalk{Hooks::Walk, Walk};
// The new peace puts the next beasts at least kShortestPeace away. Who has fled also rests by the
// clock, which MeetsNoBeasts checks, however far he walks.
const On kBack{Hooks::AfterFight, [](Visitor& one, const FightOutcome& outcome) {
                   BeginPeace(one);  // whoever he has fought with
                   if (outcome.result == FightOutcome::Fled)
                       one.State<Flight>().restsUntil = one.server.clock.Now() + kBreath;
               }};
// Until then Walk still counts the way down but starts no fight.
const Commands kCommands{
    {"wilds-wake", [](Visitor& one, CommandWords&) { one.server.State<Wilds>().awake = true; }}};

}  // namespace

bool MeetsNoBeasts(Visitor& one) {
    // Who has never fled has a restsUntil of 0, so the clock doesn't hold him back.
    return Hooks::IsLeftInPeace(one) || &LeaderOf(one) != &one ||
           one.server.clock.Now() < one.State<Flight>().restsUntil;
}
