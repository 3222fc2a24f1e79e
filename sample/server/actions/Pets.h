#pragma once
// The pets that go with a character. They change only through these functions, which tell the clients.
#include <vector>

#include "client/base/types/E_AttrKind.h"
#include "sample/server/Character.h"
#include "sample/server/Hooks.h"

class PacketWriter;
class Visitor;

constexpr int kPetPlaces = 4;
constexpr int kHasSuchAPet = 1709005;  // a text

struct Pet {
    uint8_t place = 0;  // with its master from 1 to 4, in the inn from 1 to 10
    uint16_t npc = 0, look = 0;
    PacketText name;
    uint8_t level = 1, degree = 0, faith = 60, potential = 0;
    int32_t experience = 0, hp = 0, sp = 0;
    std::array<uint16_t, 5> attributes{};  // as a character's
    std::array<uint8_t, 3> skillLevels{};  // of the skills that the table gives its kind
    std::array<int32_t, 3> skillExperience{};
    std::array<CarriedThing, 6> equipment{};  // likewise as a character's; the item 0 is nothing
    WornLimits wornLimits;
    bool fought = false;  // when it was given away to be kept somewhere

    int32_t MaxHp() const;
    int32_t MaxSp() const;
};

// character.State<Pets>()
struct Pets {
    std::vector<Pet> line;             // in the order in which they joined
    uint8_t fighting = 0, ridden = 0;  // places; 0 for none

    // Nothing when there is none.
    Pet* At(int place);
    Pet* OfKind(int npc);
    Pet* Fighting() { return At(fighting); }
};

// Not when there is no room, or one of its kind is there already. Then both tell why.
bool HasRoomForPet(Visitor& visitor, int npc);
Pet* GivePet(Visitor& visitor, uint16_t npc, int level = 1);
Pet* GivePet(Visitor& visitor, Pet pet);  // that was kept somewhere
std::optional<Pet> TakePet(Visitor& visitor, int place);

void SendPetToFight(Visitor& visitor, int place);  // 0 calls it back
void Ride(Visitor& visitor, int place);            // 0 gets off

void TellPetAttr(Visitor& visitor, const Pet& pet, E_AttrKind kind, int32_t value, int32_t parameter = 0);
void PractisePetSkill(Visitor& visitor, Pet& pet, uint16_t skill);    // likewise better with use
void GivePetExperience(Visitor& visitor, Pet& pet, int32_t amount);   // with the levels that it is good for
void SetPetLife(Visitor& visitor, Pet& pet, int32_t hp, int32_t sp);  // as far as there is room
void AddPetAttribute(Visitor& visitor, Pet& pet, int which, int points);  // Character::kStrength and so on

// From its place to its skills, as the lists of pets and of the inn begin.
void WritePetValues(PacketWriter& out, const Pet& pet);

namespace Hooks {
inline constinit Hook<void(Visitor&, uint16_t npc)> PetDismissed;  // by the player, for good
inline constinit Hook<bool(Visitor&, const Pet&)> PetIsAway;       // and neither fights nor is ridden
}  // namespace Hooks
