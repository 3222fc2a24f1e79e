/*
 * Builds the fighters that a fight works with, out of a beast's table entry, a character or a pet,
 * and writes them into packets. Each is a copy, so what happens to it in a fight leaves its source
 * as it was. The three makers fill in level, element, skills and equipment first, then let Reckon
 * turn attributes and worn things into the five combat values, and choose the plain attack. That
 * order matters: Reckon reads the level and adds to the skills, and WeaponOf reads the equipment.
 * PetOf wraps the maker for pets with a check and a bonus for loyalty.
 */
#include "sample/server/fight/Fighter.h"

#include <algorithm>
#include <span>

#include "client/base/data/CItemDataManager.h"
#include "client/base/data/CNpcDataManager.h"
#include "client/base/net/PacketWriter.h"
#include "client/base/rules/CombatValues.h"
#include "client/base/rules/LevelRules.h"
#include "client/base/rules/RoleRules.h"
#include "client/base/types/E_WeaponKind.h"
#include "client/base/types/GTransWordsFunc.h"
#include "client/base/types/gItemConst.h"
#include "client/base/types/gSkillConst.h"
#include "sample/server/GameServer.h"
#include "sample/server/actions/Pets.h"
#include "sample/server/chars/Boosts.h"
#include "sample/server/fight/Skills.h"
#include "sample/server/items/Equipment.h"
#include "sample/server/items/ItemTable.h"

namespace {

// Counted from 0, while the places given to WornAt count from 1: the weapon lies at place 3.
constexpr size_t kHand = 2;  // in the list of equipment

// The same numbers that the player reads in the bag's form, of the level, the attributes and what is worn.
void Reckon(Fighter& one, const std::array<uint16_t, 5>& attributes, std::span<const CarriedThing> worn,
            const CItemDataManager& items) {
    using enum E_AttrKind;
    // The order of the rows is also the order of stats.Equip, which is filled by index below. A
    // row that is moved or put in between would give a bonus to the wrong value.
    constexpr struct {
        int Fighter::* number;
        E_AttrKind value, bonus;
    } kValues[] = {{&Fighter::attack, Atk, EAtk},
                   {&Fighter::defence, Def, EDef},
                   {&Fighter::magic, MAtk, EMAtk},
                   {&Fighter::resistance, MDef, EMDef},
                   {&Fighter::speed, Spd, ESpd}};
    CombatStats stats{.Level = gGameRuleFunc::CalcTrueLv(one.level, one.degree),
                      .Element = one.element,
                      .Job = static_cast<E_CareerType>(one.job),
                      .IsPlayer = one.IsCharacter()};
    std::ranges::copy(attributes, stats.Base.begin());
    for (const CarriedThing& piece : worn) {
        // A thing lends its skill at level 1. emplace leaves an existing entry alone, so a skill
        // already known at level 4 stays at 4, provided that the maker has entered it before.
        if (const auto skill = items.GetOneItem(piece.item).SkillLink) one.skills.emplace(skill, 1);
        // Half the beatLevel, at most 50: 12 gives 6, and 120 gives 50. It is set and not summed,
        // so of several such pieces the last one counts.
        if (items.IsBeatEnhaceCriWe(piece.item)) one.critical = std::min(piece.beatLevel / 2, 50);
        for (size_t i = 0; i < std::size(kValues); ++i)
            stats.Equip[i] += BonusOf(piece, kValues[i].bonus, items);
    }
    // Penalties can't push a value below 0.
    for (const auto& row : kValues) one.*row.number = std::max(0, CombatValue(row.value, stats));
}

// Reads the fighter's own list, so the equipment must have been copied into it before.
E_WeaponKind WeaponOf(const Fighter& one, const CItemDataManager& items) {
    return static_cast<E_WeaponKind>(items.GetOneItem(one.equipment[kHand]).Kind);
}

uint16_t PlainAttackOf(const COneNpcData& npc, E_WeaponKind weapon) {
    // A bare-handed npc whose NpcKind isn't 0 attacks in the manner of monsters, chosen by
    // HangKind. All others use the normal skill of their weapon, or of the empty hand.
    if (weapon != E_WeaponKind::Empty || npc.NpcKind == 0) return gGameRuleFunc::GetNormalSkill(weapon, 1);
    return npc.HangKind ? gSkillConst::C_Skill_Monster_1 : gSkillConst::C_Skill_Monster_4;
}

}  // namespace

int BonusOf(const COneItemData& item, E_AttrKind what) {
    int sum = 0;
    // Values are stored shifted by kNoChange, so that a smaller one is a penalty. An attribute
    // that is listed twice is summed.
    for (size_t i = 0; i < std::size(item.Attribute); ++i)
        if (item.Attribute[i] == static_cast<int>(what)) sum += item.Value[i] - gItemConst::kNoChange;
    return sum;
}

// What the item box tells: each level counts twice, and two attributes share that.
int BonusOf(const CarriedThing& piece, E_AttrKind what, const CItemDataManager& items) {
    constexpr int kPlainSpar = 52;
    const COneItemData& item = items.GetOneItem(piece.item);
    const int plain = BonusOf(item, what);
    // Levels improve only what the thing already gives: a missing bonus stays 0, and a penalty
    // doesn't shrink.
    if (plain <= 0) return plain;
    const bool isLifeOfHolySword = what == E_AttrKind::EMHp && gItemConst::IsHolySword(piece.item);
    // Three sources add up to one number of levels: the beatLevel, the enhancement, which counts
    // threefold for the life of a holy sword, and the spar, if it is of the plain kind.
    const int levels = piece.beatLevel +
                       (isLifeOfHolySword ? 3 : 1) * gGameRuleFunc::GetEnhanceLevel(piece.enhancement) +
                       (items.GetKind(piece.spar) == kPlainSpar ? items.GetLevel(piece.spar) : 0);
    // Every entry of the item must give something for the levels to be shared; one that gives
    // nothing or takes away leaves them doubled. A plain 10 with 3 levels becomes 13 when shared
    // and 16 otherwise.
    const bool shares = std::ranges::all_of(
        item.Attribute, [&](int kind) { return BonusOf(item, static_cast<E_AttrKind>(kind)) > 0; });
    return plain + (shares ? levels : 2 * levels);
}

Fighter Fighter::Beast(GameServer& server, uint16_t number) {
    const COneNpcData& npc = server.Table<CNpcDataManager>().FindOne(number);
    Fighter beast{.id = number,
                  .name = GTransWordsFunc::ToLocalStr(npc.Name.Str(), true),
                  .level = npc.Level,
                  .element = npc.Element};
    // At least 1, so that a beast without life in its table doesn't enter the fight already
    // fallen.
    beast.hp = beast.maxHp = std::max(1, npc.MaxHP);
    beast.sp = beast.maxSp = npc.MaxSP;
    // Zeros are empty entries; without the test they would become a skill numbered 0.
    for (const uint16_t skill : npc.Skill)
        if (skill) beast.skills[skill] = 1;
    Reckon(beast, {npc.Stg, npc.Con, npc.Int, npc.Wis, npc.Agi}, {}, Items(server));
    beast.plainAttack = PlainAttackOf(npc, E_WeaponKind::Empty);
    beast.tall = server.Table<CNpcDataManager>().GetBodySizeKind(number) == E_JmaPicSize::_256;
    return beast;
}

Fighter Fighter::Of(Visitor& visitor) {
    const Character& one = *visitor.character;
    // Life is raised to at least 1, so a character enters standing. The makers for pets have no
    // such floor, which is why PetOf checks.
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
    // Has to come before Reckon, or a worn thing's level 1 would be in the way of the learned
    // level.
    for (const auto& [skill, learned] : one.State<Skills>().learned) fighter.skills[skill] = learned.level;
    const CItemDataManager& items = Items(visitor);
    std::vector<CarriedThing> worn;
    for (int place = 1; place <= std::ssize(one.equipment); ++place)
        worn.push_back(WornAt(*visitor.character, place));
    Reckon(fighter, one.attributes, worn, items);
    // Added after Reckon, so neither this bonus nor the upgrades pass through its formula or its
    // floor of 0.
    fighter.attack += AttackBonus(visitor);
    // The order of these pointers must be that of the character's upgrades, since both advance
    // together.
    for (size_t i = 0; int* value : {&fighter.attack, &fighter.defence, &fighter.magic, &fighter.resistance,
                                     &fighter.speed})
        *value += one.upgrades[i++];
    fighter.plainAttack = gGameRuleFunc::GetNormalSkill(WeaponOf(fighter, items), 0);
    return fighter;
}

Fighter Fighter::Of(Visitor& master, const Pet& pet) {
    const COneNpcData& npc = master.server.Table<CNpcDataManager>().FindOne(pet.npc);
    // The element comes from the table of its kind, level and degree from the pet itself. Without
    // a name of its own it goes by the name of its kind, for which a whole beast is made and
    // dropped.
    Fighter fighter{.kind = E_HumKind::FollowNpc,
                    .id = pet.npc,
                    .master = master.Id(),
                    .petPlace = pet.place,
                    .name = pet.name.bytes.empty() ? Beast(master.server, pet.npc).name : pet.name,
                    .level = pet.level,
                    .element = npc.Element,
                    .degree = pet.degree,
                    .look = pet.look,
                    .hp = pet.hp,
                    .maxHp = pet.MaxHp(),
                    .sp = pet.sp,
                    .maxSp = pet.MaxSp()};
    // Only the item numbers are copied, and nothing checks the length: the fighter's list must
    // have room for all that a pet wears.
    std::ranges::transform(pet.equipment, fighter.equipment.begin(), &CarriedThing::item);
    // The levels belong to the npc's skills from the second on: skillLevels[0] is that of
    // npc.Skill[1]. The first one isn't taken over, and the table must hold one entry more than
    // there are levels.
    for (size_t i = 0; i < pet.skillLevels.size(); ++i)
        if (npc.Skill[i + 1]) fighter.skills[npc.Skill[i + 1]] = pet.skillLevels[i];
    const CItemDataManager& items = Items(master);
    Reckon(fighter, pet.attributes, pet.equipment, items);
    fighter.plainAttack = PlainAttackOf(npc, WeaponOf(fighter, items));
    return fighter;
}

std::optional<Fighter> Fighter::PetOf(Visitor& master) {
    const Pet* pet = master.character->State<Pets>().Fighting();
    // A fallen pet stays out, since Of would copy its hp of 0 as it is.
    if (!pet || pet->hp <= 0) return std::nullopt;
    Fighter fighter = Of(master, *pet);
    // A loyal one tries harder: by a tenth at most, and none less than at first.
    const int more = std::max(0, pet->faith - Pet().faith) / 4;
    for (int* power : {&fighter.attack, &fighter.magic}) *power = *power * (100 + more) / 100;
    return fighter;
}

std::array<std::pair<E_AttrKind, int>, 5> Fighter::Strength() const {
    using enum E_AttrKind;
    return {{{Atk, attack}, {Def, defence}, {MAtk, magic}, {MDef, resistance}, {Spd, speed}}};
}

// The order and width of the fields are what the reader of the packet relies on, so neither can
// change on this side alone. The cell must be set before. Unlike in Looks, no count goes before
// the equipment.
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
    // The count includes an empty slot 0, written here as a pair of zeros, so that equipment[0]
    // lands in slot 1. Each slot takes two numbers, the item and a 0.
    out.Write<uint8_t>(1 + equipment.size()).Write<uint16_t>(0, 0);  // the slots count from 1
    for (const uint16_t item : equipment) out.Write<uint16_t>(item, 0);
    return out.Write<uint8_t>(0);  // nothing of a pet
}
