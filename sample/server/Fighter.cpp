/*
 * Turns beasts, players and pets into one common kind of fighter, and writes fighters into
 * messages. Each maker first fills in level, equipment and skills, then has the fighting values
 * reckoned from them and the attributes, and last picks the plain attack. The result holds its own
 * copies of the numbers, so wounds taken in a fight don't touch the character or pet by
 * themselves.
 */
#include "sample/server/Fighter.h"

#include <algorithm>

#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/RoleRules.h"
#include "client/base/types/E_WeaponKind.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/types/gSkillConst.h"
#include "sample/server/GameServer.h"
#include "sample/server/Pets.h"
#include "sample/server/Skills.h"

namespace {

constexpr size_t kHand = 2;  // in the list of equipment

// Of the level, the attributes, and what is worn already.
void Reckon(Fighter& one, const std::array<uint16_t, 5>& attributes, const CItemDataManager& items) {
    // Each degree counts as 100 levels: level 20 in degree 1 reckons as 120.
    const int level = one.level + 100 * one.degree;
    one.attack = level + 2 * attributes[Character::kStrength];
    // Multiplied before it is halved, and rounded down: level 10 with constitution 15 gives 10 +
    // 45 / 2 = 32.
    one.defence = level + 3 * attributes[Character::kConstitution] / 2;
    one.magic = level + 2 * attributes[Character::kIntelligence];
    one.resistance = level + 3 * attributes[Character::kWisdom] / 2;
    one.speed = level / 2 + attributes[Character::kAgility];
    constexpr std::pair<E_AttrKind, int Fighter::*> kBonuses[] = {{E_AttrKind::EAtk, &Fighter::attack},
                                                                  {E_AttrKind::EDef, &Fighter::defence},
                                                                  {E_AttrKind::EMAtk, &Fighter::magic},
                                                                  {E_AttrKind::EMDef, &Fighter::resistance},
                                                                  {E_AttrKind::ESpd, &Fighter::speed}};
    for (const uint16_t worn : one.equipment) {
        const COneItemData& item = items.GetOneItem(worn);
        // emplace leaves a skill that is already there at its level; only a new one starts at 1.
        // That is why the makers enter learned skills before they call this.
        if (item.SkillLink) one.skills.emplace(item.SkillLink, 1);
        // The floor of 0 holds after every item and not just at the end, so the order of the slots
        // can matter: an attack of 10 with -15 and then +5 ends at 5, not at 0.
        for (const auto& [what, number] : kBonuses)
            one.*number = std::max(0, one.*number + BonusOf(item, what));
    }
}

E_WeaponKind WeaponOf(const Fighter& one, const CItemDataManager& items) {
    return static_cast<E_WeaponKind>(items.GetOneItem(one.equipment[kHand]).Kind);
}

// An armed one, or one whose NpcKind is 0, gets the normal skill for its weapon, even if that is
// Empty. For the others HangKind decides between two monster skills.
uint16_t PlainAttackOf(const COneNpcData& npc, E_WeaponKind weapon) {
    if (weapon != E_WeaponKind::Empty || npc.NpcKind == 0) return gGameRuleFunc::GetNormalSkill(weapon, 1);
    return npc.HangKind ? gSkillConst::C_Skill_Monster_1 : gSkillConst::C_Skill_Monster_4;
}

}  // namespace

// Values are stored with 100 as their zero, so that they can also lower something: 115 means +15
// and 90 means -10. An item that names the same attribute twice gets the sum, here +5.
int BonusOf(const COneItemData& item, E_AttrKind what) {
    constexpr int kNothing = 100;
    int sum = 0;
    for (size_t i = 0; i < std::size(item.Attribute); ++i)
        if (item.Attribute[i] == static_cast<int>(what)) sum += item.Value[i] - kNothing;
    return sum;
}

Fighter Fighter::Beast(GameServer& server, uint16_t number) {
    const COneNpcData& npc = server.Table<CNpcDataManager>().FindOne(number);
    Fighter beast{.id = number,
                  .name = GTransWordsFunc::ToLocalStr(npc.Name.Str(), true),
                  .level = npc.Level,
                  .element = npc.Element};
    // A beast has at least 1 life, even if its table row says 0, so it doesn't enter the fight
    // already fallen.
    beast.hp = beast.maxHp = std::max(1, npc.MaxHP);
    beast.sp = beast.maxSp = npc.MaxSP;
    for (const uint16_t skill : npc.Skill)
        if (skill) beast.skills[skill] = 1;
    Reckon(beast, {npc.Stg, npc.Con, npc.Int, npc.Wis, npc.Agi}, server.Table<CItemDataManager>());
    beast.plainAttack = PlainAttackOf(npc, E_WeaponKind::Empty);
    return beast;
}

// Life is raised to at least 1, so a character with none left can still enter a fight. The learned
// skills go in before Reckon, which adds those linked to worn items.
Fighter Fighter::Of(Visitor& visitor) {
    const Character& one = *visitor.character;
    Fighter fighter{.kind = E_HumKind::Players,
                    .id = one.id,
                    .name = one.name,
                    .level = one.level,
                    .element = one.element,
                    .degree = one.degree,
                    .job = one.job,
                    .figure = one.figure,
                    .face = one.face,
                    .hair = one.hair,
                    .body = one.body,
                    .colours1 = one.colours1,
                    .colours2 = one.colours2,
                    .equipment = one.equipment,
                    .hp = std::max(1, one.hp),
                    .maxHp = std::max(1, one.maxHp),
                    .sp = one.sp,
                    .maxSp = one.maxSp};
    for (const auto& [skill, learned] : one.State<Skills>().learned) fighter.skills[skill] = learned.level;
    const CItemDataManager& items = visitor.server.Table<CItemDataManager>();
    Reckon(fighter, one.attributes, items);
    fighter.plainAttack = gGameRuleFunc::GetNormalSkill(WeaponOf(fighter, items), 0);
    return fighter;
}

// Empty when no pet is set to fight or when it has no life left. Element and skill numbers come
// from the row of its kind; level, attributes and skill levels are the pet's own.
std::optional<Fighter> Fighter::PetOf(Visitor& master) {
    const Pet* pet = master.character->State<Pets>().Fighting();
    if (!pet || pet->hp <= 0) return {};
    const COneNpcData& npc = master.server.Table<CNpcDataManager>().FindOne(pet->npc);
    Fighter fighter{.kind = E_HumKind::FollowNpc,
                    .id = pet->npc,
                    .master = master.Id(),
                    .petPlace = pet->place,
                    .name = pet->name.bytes.empty() ? Beast(master.server, pet->npc).name : pet->name,
                    .level = pet->level,
                    .element = npc.Element,
                    .degree = pet->degree,
                    .look = pet->look,
                    .hp = pet->hp,
                    .maxHp = pet->MaxHp(),
                    .sp = pet->sp,
                    .maxSp = pet->MaxSp()};
    // Writes one number for each thing the pet wears, without checking the room, so its list must
    // not be longer than the fighter's.
    std::ranges::transform(pet->equipment, fighter.equipment.begin(), &CarriedThing::item);
    // The levels belong to the kind's skills from entry 1 on: level 0 in the list goes with
    // Skill[1]. Entry 0 is not used for pets, although a wild beast takes it, too.
    for (size_t i = 0; i < pet->skillLevels.size(); ++i)
        if (npc.Skill[i + 1]) fighter.skills[npc.Skill[i + 1]] = pet->skillLevels[i];
    const CItemDataManager& items = master.server.Table<CItemDataManager>();
    Reckon(fighter, pet->attributes, items);
    fighter.plainAttack = PlainAttackOf(npc, WeaponOf(fighter, items));
    return fighter;
}

// The order and width of the writes are the record's layout. Life takes 32 bits and spirit 16, and
// the name, whose length varies, comes before the equipment.
PacketText Fighter::Record() const {
    PacketWriter out;
    out.Write<uint8_t>(kind).Write<int32_t>(id).Write<uint16_t>(petPlace).Write<int32_t>(master);
    out.Write<uint8_t>(cell.col, cell.row);
    out.Write<int32_t>(maxHp).Write<uint16_t>(maxSp).Write<int32_t>(hp).Write<uint16_t>(sp);
    out.Write<uint8_t>(level, element, degree, job).Write<uint16_t>(look, 0);
    out.Write<uint8_t>(figure, hair).Write<int32_t>(colours1, colours2).WriteText(name);
    for (const uint16_t item : equipment) out.Write<uint16_t>(item);
    return out;
}

PacketText Fighter::Looks() const {
    PacketWriter out;
    out.Write<int32_t>(id).Write<uint8_t>(level, figure, face, hair, body).Write<int32_t>(colours1, colours2);
    out.Write<uint8_t>(element).WriteText(name);
    // The count includes slot 0, which is written as a pair of zeros: with six slots of equipment
    // it is 7, followed by seven pairs of words.
    out.Write<uint8_t>(1 + equipment.size()).Write<uint16_t>(0, 0);  // the slots count from 1
    for (const uint16_t item : equipment) out.Write<uint16_t>(item, 0);
    return out.Write<uint8_t>(0);  // nothing of a pet
}
