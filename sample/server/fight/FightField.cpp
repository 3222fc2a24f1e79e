/*
 * Holds the fighters of both sides and works out what their commands do, without clock or
 * messages. A round goes through BeginRound for the order, then Act, UseItem, Catch or Escapes for
 * those whose turn it is, then EndRound, which clears the commands. Skills and blows meet in
 * Perform, which picks the targets and hands each to Harm or Help, then to PutUnder. Results come
 * back as FightAction, while states that end gather in m_news until TakeStateNews. Fighters who
 * leave are marked as gone and stay in the deque, so that pointers to them last.
 */
#include "sample/server/fight/FightField.h"

#include <algorithm>
#include <utility>

#include "client/base/data/COneItemData.h"
#include "client/base/data/CSkillDataManager.h"
#include "client/base/rules/FightRules.h"
#include "client/base/rules/RoleRules.h"
#include "client/base/types/gSkillConst.h"
#include "sample/server/Dice.h"

using namespace gSkillConst;
using State = FighterState;

namespace {

// The order in which characters fill the back column of their side.
constexpr uint8_t kRowsFromTheMiddle[] = {2, 3, 1, 4};
constexpr int kCounterChance = 40, kSkillChance = 35;  // in a hundred
constexpr int kOfHeroes = 180, kOfBeasts = 70;         // percent of damage, so that a beginner wins, and soon
enum Whom { kEnemy, kFriend, kAnybody, kSelf, kOthers, kOtherFriend };
enum Family : uint8_t { kSeal = 1, kVary, kFaint, kBoost = 5 };

// How messages name a state: the first row whose range holds its value.
constexpr struct Naming {
    // As the first match wins, a row for a single value must stand before a range that may hold it
    // too, as with the kBoost rows.
    uint8_t first, last;
    E_AttrKind attribute;
    uint8_t family, place;
} kNamings[] = {
    {SealStart, SealEnd, E_AttrKind::Seal, kSeal, 0},
    {AttUp_Speed, AttUp_Speed, E_AttrKind::AgiUp, kBoost, 5},
    {AttUp_Defen, AttUp_Defen, E_AttrKind::ConUp, kBoost, 2},
    {AttUp_Atk, AttUp_Atk, E_AttrKind::StgUp, kBoost, 1},
    {AttUpStart, AttUpEnd, E_AttrKind::AttUp, kBoost, 7},
    {VaryStart, VaryEnd, E_AttrKind::Vary, kVary, 0},
    {FaintStart, FaintEnd, E_AttrKind::Faint, kFaint, 0},
};

// What states do to the numbers, in percent.
constexpr struct {
    // 100 leaves a number as it is. A blow of 200 against somebody under AttUp_Defen does 140.
    uint8_t value;
    int deals, takes, speed;
} kEffects[] = {
    {AttUp_Speed, 100, 100, 150}, {AttUp_Defen, 100, 70, 100},    {AttUp_magnify, 150, 100, 100},
    {AttUp_Atk, 130, 100, 100},   {Vary_boundary, 100, 40, 100},  {Faint_Reduce, 60, 100, 100},
    {Faint_Slow, 100, 100, 50},   {Faint_DefDown, 100, 130, 100},
};
using Effect = std::remove_cvref_t<decltype(kEffects[0])>;

bool IsUnder(const Fighter& one, uint8_t value) {
    return std::ranges::count(one.states, value, &State::value);
}

// Effects apply one after another, each cut to a whole number: a speed of 100 under AttUp_Speed
// and Faint_Slow goes to 150, then to 75.
int WithStates(int number, const Fighter& one, int Effect::* percent) {
    for (const Effect& effect : kEffects)
        if (IsUnder(one, effect.value)) number = number * effect.*percent / 100;
    return number;
}

// 0 is a command without a skill. Catching and using items have ids within the range of the
// weapons and must be kept out.
bool IsPlainAttack(uint16_t skill) {
    return skill == 0 ||
           (skill >= C_Skill_Hand && skill <= C_Skill_NPCBazooka && skill != C_Skill_Catch &&
            skill != C_Skill_CatchFail && skill != C_Skill_UseItem && skill != C_Skill_MoUseItem);
}

bool Harms(const COneSkillData& skill) { return skill.FightWay == AtkM_ja || skill.FightWay == AtkM_am; }

// Levels are kept under the id that CheckNewSkill gives, not under the skill's own. 0 means that
// the fighter doesn't know it.
int LevelOf(const Fighter& one, uint16_t skill) {
    const auto known = one.skills.find(gGameRuleFunc::CheckNewSkill(skill));
    return known == one.skills.end() ? 0 : known->second;
}

// In percent; each level adds a twentieth.
int PowerOf(const Fighter& one, const COneSkillData& skill) {
    // Level 1 gives 20/20, level 5 gives 24/20, so a skill of 150 percent reaches 180 at level 5.
    // An unknown skill, as from an item, counts as level 1, and a VariableD of 0 as 100 percent.
    return (skill.VariableD ? skill.VariableD : 100) * (19 + std::max(1, LevelOf(one, skill.ID))) / 20;
}

int ElementPercent(int attacking, int defending) {
    // Elements 1 to 4 form a ring: 1 beats 2, 2 beats 3, 3 beats 4, and 4 beats 1, since 4 % 4 + 1
    // is 1. Any other number beats nothing and gives 100 percent.
    const auto beats = [](int one, int other) { return one >= 1 && one <= 4 && other == one % 4 + 1; };
    return beats(attacking, defending) ? 125 : beats(defending, attacking) ? 80 : 100;
}

bool MayReach(const Fighter& actor, const COneSkillData& skill, const Fighter& other) {
    // Skills of AtkM_life reach just the fallen, and all others just those with life left.
    if (other.gone || (other.hp == 0) != (skill.FightWay == AtkM_life)) return false;
    const bool isSelf = &actor == &other, isFriend = actor.cell.IsLeft() == other.cell.IsLeft();
    switch (skill.TargetKind) {
        case kEnemy:
            return !isFriend;
        case kFriend:
            return isFriend;
        case kSelf:
            return isSelf;
        case kOthers:
            return !isSelf;
        case kOtherFriend:
            return isFriend && !isSelf;
        default:
            return true;
    }
}

void Restore(int& value, int most, int amount, E_AttrKind what, FightAction::Hit& hit) {
    // At 90 of 100, an amount of 30 restores 10. A negative amount restores nothing. The value
    // must not be above its most, or clamp has no valid range.
    const int gained = std::clamp(amount, 0, most - value);
    value += gained;
    if (gained) hit.changes.push_back({what, gained});
}

}  // namespace

// Leaves out who is gone, so the tests needn't.
template <class Test>
std::vector<Fighter*> FightField::Those(Test test) {
    std::vector<Fighter*> found;
    for (Fighter& one : fighters)
        if (!one.gone && test(one)) found.push_back(&one);
    return found;
}

// Answers whether any state ended. The test is asked twice about a state, so it must give the same
// answer both times and change nothing.
template <class Test>
bool FightField::EndStates(Fighter& one, Test test) {
    return std::erase_if(one.states, [&](const State& state) {
        if (test(state)) m_news.push_back({one.cell, state, /*ended=*/true});
        return test(state);
    });
}

std::vector<FightField::StateNews> FightField::TakeStateNews() { return std::exchange(m_news, {}); }

// --- Who stands where

Fighter* FightField::At(Cell cell) {
    // A cell counts as free once its fighter is gone, and may be given to another one.
    const auto found =
        std::ranges::find_if(fighters, [&](auto& one) { return !one.gone && one.cell == cell; });
    return found == fighters.end() ? nullptr : &*found;
}

Fighter* FightField::Add(Fighter fighter, bool left) {
    // The columns run from 1, the left side's back, to 4, the right side's back, with 2 and 3
    // meeting in the middle.
    const uint8_t back = left ? 1 : 4, front = left ? 2 : 3;
    std::vector<Cell> cells;
    // A pet belongs in front of its master: with a master in row 3 on the left it gets column 2,
    // row 3. The master must have been added before, or no cell is found this way.
    for (const Fighter* master :
         Those([&](auto& one) { return one.IsCharacter() && one.id == fighter.master; }))
        cells.push_back({front, master->cell.row});
    for (const uint8_t row : kRowsFromTheMiddle)
        if (fighter.IsCharacter()) cells.push_back({back, row});
    if (!fighter.Owner())  // pairs that a skill reaches together, with a free row between them at first
        cells = {{front, 2}, {back, 2}, {front, 4}, {back, 4}, {front, 3}, {back, 3}, {front, 1}, {back, 1}};
    if (fighter.tall) cells.insert(cells.begin(), {front, 3});
    if (const Fighter* before = At({front, 3}); before && before->tall) {  // hides who stands there
        // Row 2 of the front becomes the last resort, also for those who didn't have it among
        // their cells.
        std::erase(cells, Cell{front, 2});
        cells.push_back({front, 2});
    }
    const auto free = std::ranges::find_if(cells, [&](Cell cell) { return !At(cell); });
    // Nothing has been added at this point; callers take null for a full side.
    if (free == cells.end()) return nullptr;
    fighter.cell = *free;
    return &fighters.emplace_back(std::move(fighter));
}

bool FightField::SideStands(bool left) const {
    return std::ranges::any_of(fighters,
                               [&](auto& one) { return one.Stands() && one.cell.IsLeft() == left; });
}

// --- Choosing

bool FightField::CanChoose(const Fighter& one) {
    // Any state of the family kSeal takes the choice away, whatever its value.
    return one.Stands() && !std::ranges::count(one.states, kSeal, &State::family) &&
           !IsUnder(one, Faint_Chaos);
}

bool FightField::MayCommand(const Fighter& one, const FightCommand& command) const {
    const uint16_t skill = command.skill;
    // These need neither a known skill nor enough sp. For the rest, Exists is asked before
    // FindOne.
    if (command.item || IsPlainAttack(skill) || skill == C_Skill_Def || skill == C_Skill_Esc ||
        skill == C_Skill_Catch)
        return true;
    return LevelOf(one, skill) > 0 && m_skills.Exists(skill) && one.sp >= m_skills.FindOne(skill).ReduceSP;
}

// Helps a friend in need if it can; otherwise strikes, now and then with a skill.
FightCommand FightField::Think(const Fighter& one) {
    const auto isEnemy = [&](const Fighter& other) { return other.cell.IsLeft() != one.cell.IsLeft(); };
    std::vector<FightCommand> tricks;
    for (const auto& [id, level] : one.skills) {
        const COneSkillData& skill = m_skills.FindOne(id);
        if (!MayCommand(one, {id}) || id == FirstSkill) continue;
        const bool isCare = skill.FightWay == AtkM_addhp || skill.FightWay == AtkM_life;
        const bool isForEnemies = Harms(skill) || skill.TargetKind == kEnemy || skill.TargetKind == kOthers;
        for (const Fighter* other : Those([&](auto& other) { return MayReach(one, skill, other); })) {
            // Harmful skills are weighed for enemies and helpful ones for friends, even where the
            // skill itself would reach both.
            if (isEnemy(*other) != isForEnemies) continue;
            // Less than half of the life is need enough, as 49 of 100, and ends the search at
            // once. The fallen, whom AtkM_life reaches, are at 0 and so qualify.
            if (isCare && other->hp < other->maxHp / 2) return {id, other->cell};
            // A state is worth a try where it isn't in force yet. Each pair of skill and target is
            // an entry of its own, so a skill with more targets has more entries.
            if (Harms(skill) || (!isCare && skill.FightWay != AtkM_dis && !IsUnder(*other, skill.HitStatus)))
                tricks.push_back({id, other->cell});
        }
    }
    if (!tricks.empty() && m_dice.Percent(kSkillChance)) return m_dice.Pick(tricks);
    auto enemies = Those([&](auto& other) { return other.Stands() && isEnemy(other); });
    return {0, enemies.empty() ? Cell() : m_dice.Pick(enemies)->cell};
}

// --- A round

std::vector<Fighter*> FightField::BeginRound() {
    auto order = Those([](auto& one) { return one.command.has_value(); });
    // Guards must be set before the sort below, which reads them, and before the first blow, which
    // they weaken.
    for (Fighter* one : order) one->guards = one->command->skill == C_Skill_Def;
    // Who guards comes first at whatever speed, then the faster before the slower. Equals keep
    // their order in the list, as the sort is stable.
    std::ranges::stable_sort(order, std::greater(), [](const Fighter* one) {
        return std::pair(one->guards, WithStates(one->speed, *one, &Effect::speed));
    });
    return order;
}

std::vector<FightAction> FightField::EndRound() {
    std::vector<FightAction> poisoned;
    for (Fighter& one : fighters) {
        // Done for the gone as well, so that nobody carries a command into the next round.
        one.command.reset();
        one.guards = false;
        for (State& state : one.states) {
            --state.rounds;
            // A twelfth of the full life, at least 1, but not the last point: with 15 of 240 left,
            // 20 is cut to 14 and 1 remains. At 1 the damage is 0 and nothing is reported.
            const int damage = std::min(one.hp - 1, std::max(1, one.maxHp / 12));
            if (state.value != Faint_Poision || !one.Stands() || damage == 0) continue;
            one.hp -= damage;
            poisoned.push_back({one.cell, 0, {{.cell = one.cell, .changes = {{E_AttrKind::Hp, -damage}}}}});
        }
        if (!one.gone) EndStates(one, [](const State& state) { return state.rounds <= 0; });
    }
    return poisoned;
}

// What was meant for an enemy who is no longer there goes to another one.
Fighter* FightField::Aim(const Fighter& actor, const COneSkillData& skill, Cell aim) {
    if (skill.TargetKind == kSelf) aim = actor.cell;
    // The fighter who was meant is kept if the skill can still reach it. Skills for friends find
    // no substitute and come to nothing.
    if (Fighter* meant = At(aim); meant && MayReach(actor, skill, *meant)) return meant;
    const auto others =
        Those([&](auto& other) { return skill.TargetKind == kEnemy && MayReach(actor, skill, other); });
    return others.empty() ? nullptr : others.front();
}

FightAction FightField::Act(Fighter& actor, const FightCommand& command) {
    if (command.skill == C_Skill_Def) return {actor.cell, C_Skill_Def, {{actor.cell}}};
    // Asked again at the moment of acting: a skill that the fighter can no longer pay for becomes
    // the plain attack built below.
    if (!IsPlainAttack(command.skill) && MayCommand(actor, command))
        return Perform(actor, m_skills.FindOne(command.skill), command.target);
    COneSkillData plain{};
    // A command without a usable plain skill strikes with the fighter's own weapon.
    plain.ID = command.skill && IsPlainAttack(command.skill) ? command.skill : actor.plainAttack;
    plain.FightWay = AtkM_ja;
    return Perform(actor, plain, command.target);
}

FightAction FightField::Perform(Fighter& actor, const COneSkillData& skill, Cell aim) {
    FightAction action{actor.cell, skill.ID};
    const Fighter* aimed = Aim(actor, skill, aim);
    // Returns before sp is taken, so a skill without a target costs nothing.
    if (!aimed) return action;
    actor.sp = std::max(0, actor.sp - skill.ReduceSP);
    const int area =
        IsPlainAttack(skill.ID) ? 0 : m_skills.GetRange(skill.ID, std::max(1, LevelOf(actor, skill.ID)));
    // The area lies around the fighter aimed at, not around the actor, and holds those whom the
    // skill may reach by its kind. Plain blows have area 0.
    auto targets = Those([&](const Fighter& other) {
        return MayReach(actor, skill, other) &&
               gGameRuleFunc::IsInSkillArea(area, aimed->cell.col, aimed->cell.row, other.cell.col,
                                            other.cell.row);
    });
    // The actor comes first, then the one aimed at, then the rest in the order of the list. This
    // is also the order of the hits.
    std::ranges::stable_sort(targets, {}, [&](auto* other) {
        return other == &actor ? 0 : other == aimed ? 1 : 2;
    });
    for (Fighter* target : targets) {
        FightAction::Hit& hit = action.hits.emplace_back(target->cell);
        // Harm writes to the last hit of the action, which must be the one just added for this
        // target.
        Harms(skill) ? Harm(actor, skill, *target, action) : Help(actor, skill, *target, hit);
        // No state for who dodged or fell. Skills of AtkM_dis name in HitStatus what they take
        // away, so it isn't laid on here.
        if (hit.works && target->Stands() && skill.FightWay != AtkM_dis) PutUnder(skill, *target, hit);
    }
    if (targets.size() > 1) action.counter = 0;  // nobody hits back out of a crowd
    if (action.counter) Wound(actor, action.counter);
    return action;
}

void FightField::Harm(Fighter& actor, const COneSkillData& skill, Fighter& target, FightAction& action) {
    FightAction::Hit& hit = action.hits.back();
    const bool isSpell = skill.FightWay == AtkM_am;
    // Half the lead in speed, up to 15 percent: 130 against 110 dodges in 10 of 100. Spells can't
    // be dodged, and who guards or can't choose doesn't try.
    if (!isSpell && !target.guards && CanChoose(target) &&
        m_dice.Percent(std::clamp((target.speed - actor.speed) / 2, 0, 15))) {
        hit = {target.cell, false, FightAction::kDodges};
        return;
    }
    const auto force = [](int offence, int defence) {
        // An offence of 100 against a defence of 80 gives 10000 / 140, which is 71. The wide type
        // keeps the square from overflowing.
        return static_cast<int>(int64_t{offence} * offence / std::max(1, offence + defence / 2));
    };
    int damage = isSpell ? force(actor.magic, target.resistance) : force(actor.attack, target.defence);
    // Each percentage is applied to the last result and cut. From 71, with 100 for power and dice,
    // a hero reaches 127, a guarding target brings it to 63, and a favourable element to 78.
    for (const int percent : {PowerOf(actor, skill), m_dice.Roll(90, 110),
                              actor.Owner() ? kOfHeroes : kOfBeasts, target.guards ? 50 : 100,
                              ElementPercent(skill.Element ? skill.Element : actor.element, target.element)})
        damage = damage * percent / 100;
    if (!isSpell && actor.critical && m_dice.Percent(actor.critical)) damage *= 2;
    damage = std::max(1, WithStates(WithStates(damage, actor, &Effect::deals), target, &Effect::takes));
    if (target.guards) hit.reaction = FightAction::kGuards;
    // The full damage is reported, even where the target had less life left; Wound stops at 0.
    hit.changes.push_back({E_AttrKind::Hp, -damage});
    Wound(target, damage);
    if (!target.Stands()) return;
    action.counterIsMagic = isSpell;
    // A mirrored spell comes back whole. A guard hits back in 40 of 100 cases, with half the force
    // of its own attack. Perform deals this out later, once it knows that there was a single
    // target.
    if (isSpell ? IsUnder(target, Vary_Mirror) : target.guards && m_dice.Percent(kCounterChance))
        action.counter = std::max(1, isSpell ? damage : force(target.attack, actor.defence) / 2);
}

// A blow wakes who sleeps.
void FightField::Wound(Fighter& one, int damage) {
    one.hp = std::max(0, one.hp - damage);
    // Who falls loses every state, and so starts without any when revived.
    EndStates(one, [&](const State& state) { return one.hp == 0 || state.value == Seal_Sleep; });
}

void FightField::Help(const Fighter& actor, const COneSkillData& skill, Fighter& target,
                      FightAction::Hit& hit) {
    // With magic 80 and a power of 120 percent, 96 life is restored, or half of that, 48, as sp.
    const int way = skill.FightWay, amount = std::max(1, actor.magic * PowerOf(actor, skill) / 100);
    if (way == AtkM_addhp || way == AtkM_AddHPSP)
        Restore(target.hp, target.maxHp, amount, E_AttrKind::Hp, hit);
    if (way == AtkM_addSp || way == AtkM_AddHPSP)
        Restore(target.sp, target.maxSp, amount / 2, E_AttrKind::Sp, hit);
    if (way == AtkM_life)
        Restore(target.hp, target.maxHp, std::max(1, target.maxHp / 3), E_AttrKind::Hp, hit);
    if (way == AtkM_dis)
        EndStates(target, [&](const State& state) {
            // AttUp_AllRec clears whatever isn't a boost; any other value ends just the state of
            // that same value.
            return skill.HitStatus == AttUp_AllRec ? state.family != kBoost : state.value == skill.HitStatus;
        });
}

void FightField::PutUnder(const COneSkillData& skill, Fighter& target, FightAction::Hit& hit) {
    const uint8_t value = skill.HitStatus;
    const auto naming = std::ranges::find_if(
        kNamings, [&](const Naming& row) { return value >= row.first && value <= row.last; });
    // A value outside all ranges lays no state on.
    if (naming == std::end(kNamings)) return;
    // Growing and shrinking undo each other.
    const uint8_t opposite = value == AttUp_magnify  ? Faint_Reduce
                             : value == Faint_Reduce ? AttUp_magnify
                                                     : 0;
    // If the opposite was in force, ending it is the whole effect, and the new state isn't added.
    if (EndStates(target, [&](const State& state) { return state.value == opposite; })) return;
    // The extra round makes up for the current one, which EndRound counts down too: a skill of 1
    // round starts at 2 and lasts through the next round.
    const State state{skill.ID, value, naming->family, naming->place, 1 + std::max<int>(1, skill.Round)};
    const auto held = std::ranges::find_if(target.states, [&](const State& other) {
        return other.family == state.family && other.place == state.place;
    });
    if (held != target.states.end()) {
        // One state per family and place. The same skill renews it, another one leaves it as it
        // is, and neither reports a change.
        if (held->skill == skill.ID) *held = state;
        return;
    }
    target.states.push_back(state);
    hit.changes.push_back({naming->attribute});
    if (value == AttUp_magnify) m_news.push_back({target.cell, state, /*ended=*/false});
}

FightAction FightField::UseItem(Fighter& actor, const COneItemData& item, Cell aim, int used) {
    // An item linked to a skill acts as that skill, and what was used of it before doesn't count.
    if (item.SkillLink) return Perform(actor, m_skills.FindOne(item.SkillLink), aim);
    FightAction action{actor.cell, actor.IsCharacter() ? C_Skill_UseItem : C_Skill_MoUseItem};
    Fighter* target = At(aim);
    // Without a hit the caller keeps the item.
    if (!target || !target->Stands()) return action;
    FightAction::Hit& hit = action.hits.emplace_back(aim);
    // What was used before is taken off: a bonus of 500 with 200 used gives 300 at most. A target
    // in full health still gets its hit, but without changes.
    Restore(target->hp, target->maxHp, BonusOf(item, E_AttrKind::Hp) - used, E_AttrKind::Hp, hit);
    Restore(target->sp, target->maxSp, BonusOf(item, E_AttrKind::Sp) - used, E_AttrKind::Sp, hit);
    return action;
}

// The weaker a beast is, in life and in level, the more easily it is caught.
FightAction FightField::Catch(Fighter& actor, Cell aim, const std::function<bool(const Fighter&)>& possible) {
    Fighter* beast = Aim(actor, COneSkillData{}, aim);
    if (!beast) return {};
    // The dice are thrown only if the beast may be kept. At equal levels full life gives 20
    // percent and half life 60; each level that the actor is above adds 4. A caught beast leaves
    // its cell at once.
    beast->gone = possible(*beast) &&
                  m_dice.Percent(100 - 80 * beast->hp / beast->maxHp + 4 * (actor.level - beast->level));
    return {actor.cell, beast->gone ? C_Skill_Catch : C_Skill_CatchFail, {{beast->cell, beast->gone}}};
}

// Always from those who are no further than oneself.
bool FightField::Escapes(const Fighter& one) {
    int ahead = 0;
    for (const Fighter& other : fighters)
        if (other.Stands() && other.cell.IsLeft() != one.cell.IsLeft())
            ahead = std::max(ahead, other.level - one.level);
    // Each level that the strongest standing enemy is ahead costs 10 percent: 3 levels leave 70,
    // and from 7 on it stays at 30.
    return m_dice.Percent(std::max(30, 100 - 10 * ahead));
}
