/*
 * Turns experience, levels and attribute points into a character's new limits, and tells the
 * client about each step. GiveExperience and SetLevel store the experience first and then go
 * through Reach, which gives points, recovers the character, tells the scene and calls the
 * NewLevel hooks. AddAttribute also recovers the character to get new limits, but puts the old
 * life and spirit back.
 */
#include "sample/server/growth/Growth.h"

#include "client/base/rules/LevelRules.h"
#include "sample/server/GameServer.h"
#include "sample/server/events/Events.h"
#include "sample/server/fight/Skills.h"

namespace {

constexpr int kPointsOfLevel = 3;

void TellLimits(Visitor& visitor) {
    TellAttr(visitor, E_AttrKind::MaxHp, visitor.character->maxHp);
    TellAttr(visitor, E_AttrKind::MaxSp, visitor.character->maxSp);
}

void Reach(Visitor& visitor, int level) {
    Character& one = *visitor.character;
    // Without a change there are no points, no recovery and no hooks.
    if (level == one.level) return;
    // From level 10 to 12 this gives 6 points; on the way down it gives 0, and none are taken
    // back.
    one.attributePoints += std::max(level - one.level, 0) * kPointsOfLevel;
    one.level = Narrow<uint8_t>(level);
    // Comes after the new level is stored and before the limits and life are told, so that the
    // client gets the new numbers.
    one.Recover();
    TellAttr(visitor, E_AttrKind::Lv, level);
    TellAttr(visitor, E_AttrKind::AttrPot, one.attributePoints);
    TellLimits(visitor);
    SetLife(visitor, one.hp, one.sp);
    visitor.SendToScene(5, 18, PacketWriter().Write<int32_t>(one.id).Write<uint8_t>(level));
    // Last, because hooks such as LearnFromTree read the level that has just been stored.
    Hooks::NewLevel(visitor);
}

const EventActions kActions{{"gain-experience", [](Visitor& one, CommandWords& words) {
                                 GiveExperience(one, words.Number());
                                 return Then::GoOn;
                             }}};
const Commands kCommands{
    {"experience", [](Visitor& one, CommandWords& words) { GiveExperience(one, words.Number()); }},
    {"level", [](Visitor& one, CommandWords& words) { SetLevel(one, words.Number()); }},
    {"life", [](Visitor& one, CommandWords& words) { SetLife(one, words.Number(), one.character->sp); }},
};

}  // namespace

// The sign travels apart from the amount: -5 is written as 2 and then 5, while 0 counts as
// positive.
PacketText AttrFields(E_AttrKind kind, int32_t value, int32_t parameter) {
    constexpr uint8_t kPositive = 1, kNegative = 2;
    return PacketWriter()
        .Write<uint8_t>(kind, value < 0 ? kNegative : kPositive)
        .Write<int32_t>(std::abs(value), parameter);
}

void TellAttr(Visitor& visitor, E_AttrKind kind, int32_t value, int32_t parameter) {
    visitor.Send(8, 1, AttrFields(kind, value, parameter));
}

int32_t ExperienceOf(int level, int degree) {
    return Limit<int32_t>(static_cast<int64_t>(gGameRuleFunc::GetNeedTExp(level, degree)));
}

// Never below the present level, so losing experience doesn't cost a level.
int LevelFor(int32_t experience, int level, int degree) {
    return std::max(level, gGameRuleFunc::GetLv(experience, degree, level));
}

void GiveExperience(Visitor& visitor, int32_t amount) {
    Character& one = *visitor.character;
    // Added in 64 bits, so that a large gain is cut to the limit instead of overflowing.
    one.experience = Limit<int32_t>(int64_t{one.experience} + amount);
    TellAttr(visitor, E_AttrKind::Exp, one.experience);
    // One by one: the client marks new points only for the very next level.
    for (const int level = LevelFor(one.experience, one.level, one.degree); one.level < level;)
        Reach(visitor, one.level + 1);
}

void SetLevel(Visitor& visitor, int level) {
    Character& one = *visitor.character;
    // Experience is set to fit the level, even downwards; a total left too high would let the next
    // GiveExperience raise the level again.
    one.experience = ExperienceOf(level, one.degree);
    TellAttr(visitor, E_AttrKind::Exp, one.experience);
    Reach(visitor, level);
}

// The client is told what was stored after clamping, not what was asked. New limits must be in
// place before the call.
void SetLife(Visitor& visitor, int32_t hp, int32_t sp) {
    Character& one = *visitor.character;
    TellAttr(visitor, E_AttrKind::Hp, one.hp = std::clamp(hp, 0, one.maxHp));
    TellAttr(visitor, E_AttrKind::Sp, one.sp = std::clamp(sp, 0, one.maxSp));
}

void AddAttribute(Visitor& visitor, int which, int points) {
    Character& one = *visitor.character;
    // A wrong index throws here, before anything has changed.
    uint16_t& value = one.attributes.at(which);
    value = Limit<uint16_t>(value + points);
    // Recover changes these two, so they are kept and put back; more points shouldn't heal
    // anybody.
    const int32_t hp = one.hp, sp = one.sp;
    one.Recover();
    TellAttr(visitor, kAttributeKinds[which], value);
    TellLimits(visitor);
    SetLife(visitor, hp, sp);
    LearnFromTree(visitor);
}
