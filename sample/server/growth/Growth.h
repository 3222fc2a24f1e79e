#pragma once
// A character's level, experience, life and attributes.
// They change only through these functions, which tell the client.
#include "client/base/types/E_AttrKind.h"
#include "sample/server/Character.h"
#include "sample/server/Hooks.h"

// Only tells. The parameter names a skill.
void TellAttr(Visitor& visitor, E_AttrKind kind, int32_t value, int32_t parameter = 0);
PacketText AttrFields(E_AttrKind kind, int32_t value, int32_t parameter = 0);  // as all such messages end

// With the levels that it is good for, which bring points to give out and new strength. For what a fight
// brings, see Boosted in Boosts.h.
void GiveExperience(Visitor& visitor, int32_t amount);
void SetLevel(Visitor& visitor, int level);
void SetLife(Visitor& visitor, int32_t hp, int32_t sp);      // as far as there is room
void AddAttribute(Visitor& visitor, int which, int points);  // Character::kStrength and so on

// The rules, for characters and pets alike.
int32_t ExperienceOf(int level, int degree);  // with which it begins
int LevelFor(int32_t experience, int level, int degree);
inline constexpr E_AttrKind kAttributeKinds[] = {E_AttrKind::Str, E_AttrKind::Con, E_AttrKind::Int,
                                                 E_AttrKind::Wis, E_AttrKind::Agi};

namespace Hooks {
inline constinit Hook<void(Visitor&)> NewLevel;
}  // namespace Hooks
