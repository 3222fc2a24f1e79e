#pragma once
// One who stands on the field of a fight: a character, a pet or a beast, with the numbers that count there.
#include <array>
#include <map>
#include <optional>
#include <vector>

#include "client/base/types/E_HumKind.h"
#include "client/base/types/PacketText.h"

class CItemDataManager;
class GameServer;
class Visitor;
enum class E_AttrKind : uint8_t;
struct CarriedThing;
struct COneItemData;
struct Pet;

int BonusOf(const COneItemData& item, E_AttrKind what);  // by wearing or using it
int BonusOf(const CarriedThing& piece, E_AttrKind what, const CItemDataManager& items);  // as it was improved

// Columns 1 and 2 are the left side, 3 and 4 the right one; rows are 1 to 4.
struct Cell {
    uint8_t col = 0, row = 0;
    bool IsLeft() const { return col < 3; }
    bool operator==(const Cell&) const = default;
};

struct FightCommand {
    uint16_t skill = 0;  // 0 is the plain attack
    Cell target;
    uint16_t item = 0;  // that is used in place of a skill
    uint8_t itemPlace = 0;
    bool fromPicnicBox = false;  // rather than the bag
    bool isNothing = false;      // the turn has been spent otherwise
};

// A seal, a boost, a shield or a poison. A fighter has one for each family and place.
struct FighterState {
    uint16_t skill;
    uint8_t value;  // gSkillConst::FightState
    uint8_t family, place;
    int rounds;  // that it still lasts
};

struct Fighter {
    E_HumKind kind = E_HumKind::MapNpc;
    int32_t id = 0;      // of a character, or the number of an NPC
    int32_t master = 0;  // of a pet
    uint8_t petPlace = 0;
    PacketText name;
    uint8_t level = 1, element = 0, degree = 0, job = 0;
    uint16_t look = 0;  // the NPC whose look a pet has, 0 for its own
    uint8_t figure = 0, face = 0, hair = 0, body = 0;
    int32_t colours1 = 444'444'444, colours2 = 444'444'444;
    std::array<uint16_t, 6> equipment{};

    int hp = 1, maxHp = 1, sp = 0, maxSp = 0;
    int attack = 1, defence = 0, magic = 1, resistance = 0, speed = 1;
    int critical = 0;                    // of a hundred strikes, those that hit twice as hard
    uint16_t plainAttack = 0;            // the skill whose motion it has
    bool tall = false;                   // its name would lie beneath the portraits if it stood high up
    std::map<uint16_t, uint8_t> skills;  // with their levels

    // What the fight makes of it.
    Cell cell;
    std::optional<FightCommand> command;
    std::vector<FighterState> states;
    bool guards = false;
    bool gone = false;  // has fled, or was caught

    bool IsCharacter() const { return kind == E_HumKind::Players; }
    bool Stands() const { return !gone && hp > 0; }
    int32_t Owner() const { return IsCharacter() ? id : master; }  // who commands it; 0 for a beast

    static Fighter Beast(GameServer& server, uint16_t npc);  // as the table of people has it
    static Fighter Of(Visitor& one);
    static Fighter Of(Visitor& master, const Pet& pet);
    static std::optional<Fighter> PetOf(Visitor& one);  // the one that fights, if it is on its feet

    std::array<std::pair<E_AttrKind, int>, 5> Strength() const;  // attack to speed, as messages name them

    PacketText Record() const;  // as the list of fighters has it
    PacketText Looks() const;   // of a character whom the client may not know
};
