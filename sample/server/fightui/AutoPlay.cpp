// The clearing in the forest where beasts keep coming, and the server's part in automatic play: it repairs or
// takes off what has worn out, and brings home who asks for it.
#include <cmath>

#include "sample/server/Commands.h"
#include "sample/server/GameServer.h"
#include "sample/server/actions/Pets.h"
#include "sample/server/fight/FightWilds.h"
#include "sample/server/fight/Fights.h"
#include "sample/server/items/Equipment.h"
#include "sample/server/items/Ground.h"
#include "sample/server/items/ItemTable.h"
#include "sample/server/items/Things.h"

namespace {

constexpr int kForest = 103, kClearingX = 520, kClearingY = 620, kClearingReach = 240;
constexpr int kLegsOfPeace = 3;
// Beasts uses positions in this list as strength, so a new beast has to go where its strength
// belongs.
constexpr uint16_t kBeasts[] = {12001, 12002, 12003}, kGiant = 12005;  // the weakest first
constexpr uint16_t kLoot[] = {35702, 35703, 33001, 33001};
// Damage counts upwards. With 10 for each fight a new weapon is worn out after 20 fights and
// broken after 25.
constexpr int kWeapon = 3, kWearOfAFight = 10, kWornOut = 200, kBroken = 250;

// Until the visit ends: the client's button for stopping tells nobody.
struct Automatic {
    bool isOn = false, removesBroken = false;
    std::vector<uint16_t> repairTools;
};
struct InClearing {
    int legs = 0;
    bool meetsGiants = false;
};

// The client has sent the list, so each entry must be a repair tool before Take is tried. The
// search ends at the first one taken, so a repair costs a single tool.
bool Repair(Visitor& one) {
    const auto& items = Items(one);
    return std::ranges::any_of(one.State<Automatic>().repairTools,
                               [&](uint16_t tool) { return items.IsRepairTool(tool) && Take(one, tool); });
}

// These beasts have hard skins.
void WearWeapon(Visitor& one, Pet* pet) {
    // A reference, so that the changes below reach the weapon itself. Without a pet it is the
    // character's own.
    CarriedThing& weapon = pet ? pet->equipment[kWeapon - 1] : WornAt(*one.character, kWeapon);
    if (!weapon.item) return;
    const uint8_t owner = pet ? pet->place : 0;
    // Messages about a pet's weapon begin with the pet's place, those about the character's have
    // nothing there. Each call makes a new writer.
    const auto ofOwner = [&] { return pet ? PacketWriter().Write<uint8_t>(owner) : PacketWriter(); };
    if (weapon.damage < kBroken) {
        // The cap turns 245 into 250 instead of 255, and a broken weapon wears no further.
        weapon.damage = static_cast<uint8_t>(std::min(weapon.damage + kWearOfAFight, kBroken));
        one.Send(23, pet ? 28 : 27, ofOwner().Write<uint8_t>(kWeapon, weapon.damage));
    }
    // Repair comes last in the condition, so no tool is spent on a weapon below 200. The damage
    // becomes 0 while the message is written, which also keeps a weapon just repaired from being
    // taken off below.
    if (weapon.damage >= kWornOut && Repair(one))
        one.Send(23, 140, PacketWriter().Write<uint8_t>(4, kWeapon, weapon.damage = 0, owner));
    if (weapon.damage >= kBroken && one.State<Automatic>().removesBroken)
        one.Ask(23, pet ? 18 : 12, ofOwner().Write<uint8_t>(kWeapon, 0));
}

void AfterHunt(Visitor& one, const FightOutcome& outcome) {
    // Only a victory brings loot, but the weapons wear however the fight ended.
    if (outcome.result == FightOutcome::Won) GiveOrDrop(one, {one.server.Chance("clearing").Pick(kLoot)});
    WearWeapon(one, nullptr);
    if (Pet* pet = one.character->State<Pets>().Fighting()) WearWeapon(one, pet);
}

std::vector<Fighter> Beasts(Visitor& one) {
    // The exchange clears the wish as it reads it, so giants come for one fight only.
    if (std::exchange(one.State<InClearing>().meetsGiants, false)) {
        Fighter giant = Fighter::Beast(one.server, kGiant);
        giant.attack = giant.magic = giant.hp = giant.maxHp = 30'000;
        return {giant, giant};
    }
    Dice& dice = one.server.Chance("clearing");
    // A position in kBeasts: 0 below level 5, 1 from level 5 and 2 from level 10. It limits both
    // number and kind, so at level 7 at most two beasts come, out of the first two kinds.
    const int strongest = std::min<int>(one.character->level / 5, std::size(kBeasts) - 1);
    std::vector<Fighter> beasts;
    for (int count = dice.Roll(1, 1 + strongest); count > 0; --count)
        beasts.push_back(Fighter::Beast(one.server, kBeasts[dice.Roll(0, strongest)]));
    return beasts;
}

void Walk(Visitor& one) {
    const Character& at = *one.character;
    // The clearing is a circle: 180 and 150 away from its middle is inside, at about 234, while
    // 180 and 160 is just outside. Automatic play brings beasts even when the wilds are not awake.
    if (at.scene != kForest || std::hypot(at.x - kClearingX, at.y - kClearingY) > kClearingReach ||
        !(one.server.State<Wilds>().awake || one.State<Automatic>().isOn) || one.IsResident())
        return;
    // The leg is counted before the other conditions, so the third can bring a fight, and if one
    // is impossible then, the next leg tries again. Beasts is called only after all of them, so a
    // refusal here doesn't use up the giants.
    if (++one.State<InClearing>().legs < kLegsOfPeace || !CanFight(one) || MeetsNoBeasts(one)) return;
    StartFight(one, {.enemies = Beasts(one), .mayCatch = true, .done = AfterHunt});
}

void Start(Visitor& one, PacketReader& in) {
    // Emptied first, so a second start doesn't add to the old list of tools, and a start without
    // the needed item leaves automatic play off.
    Automatic& play = one.State<Automatic>() = {};
    const auto& items = Items(one);
    if (std::ranges::none_of(one.character->bag,
                             [&](auto& place) { return items.IsAutoTool(place.second.item); }))
        return one.Send(23, 79);
    in.Skip(1);  // whether it walks, which shows by itself
    play.isOn = true;
    play.removesBroken = in.Read<bool>();
    const bool repairs = in.Read<bool>();
    // The number of tools is read in any case, but the list itself only if repairs are wanted.
    for (int tools = in.Read<uint8_t>(); repairs && tools > 0; --tools)
        play.repairTools.push_back(in.Read<uint16_t>());
}

void Stop(Visitor& one, PacketReader&) { one.State<Automatic>() = {}; }

void GoHome(Visitor& one, PacketReader&) {
    const auto [scene, x, y] = Character::kBirthplaces[0];
    // IsFighting also covers watching and the way back to the map, and the request is simply
    // dropped then.
    if (!IsFighting(one)) one.MoveTo(scene, x, y);
}

const Answers kAnswers{{23, 76, Ignore}, {23, 78, Start}, {23, 79, Stop}, {5, 8, GoHome}};
const On kWalk{Hooks::Walk, Walk, /*order=*/-1};  // before the beasts of the whole forest
// Any fight starts the peace anew, not only one in the clearing.
const On kBack{Hooks::AfterFight,
               [](Visitor& one, const FightOutcome&) { one.State<InClearing>().legs = 0; }};
const Commands kCommands{
    {"giants-next", [](Visitor& one, CommandWords&) { one.State<InClearing>().meetsGiants = true; }},
    {"wear-weapon", [](Visitor& one, CommandWords& words) {
         // The first word is the item and the second its damage. With 195 the next hunt brings it
         // to 205, past the point where a repair is tried.
         one.character->equipment[kWeapon - 1] = static_cast<uint16_t>(words.Number());
         WornAt(*one.character, kWeapon).damage = static_cast<uint8_t>(words.Number());
         SendEquipment(one);
     }}};

}  // namespace
